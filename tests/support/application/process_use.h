#pragma once

#include <malloc.h>

#include <algorithm>
#include <cstdint>
#include <filesystem>
#include <string>

#include "framework/core/threading/thread_pool.h"

// The resources that the process uses, to compare them before and after an action.
struct ProcessUse {
  static ProcessUse Measure() {
    const auto count = [](const char* folder, const auto& counts) {
      return std::ranges::count_if(std::filesystem::directory_iterator(folder), counts);
    };
    // Counts files only, since network connections open and close at any time.
    const auto isFile = [](const std::filesystem::directory_entry& entry) {
      std::error_code closed;
      return std::filesystem::read_symlink(entry, closed).is_absolute();
    };
    // Adds up the memory inside and outside the heap, since malloc uses either for large blocks,
    // depending on free space.
    const struct mallinfo2 memory = mallinfo2();
    return {.OpenFiles = count("/proc/self/fd", isFile),
            .Threads = count("/proc/self/task", [](const auto&) { return true; }),
            .HeapKilobytes = static_cast<int64_t>((memory.uordblks + memory.hblkhd) / 1024)};
  }

  // Leaves out the threads of `pool`, which end with this run of the game. Their number varies,
  // since it depends on how many jobs once ran at the same time.
  static ProcessUse Measure(const Ostrel::Core::Threading::ThreadPool& pool) {
    ProcessUse use = Measure();
    const auto own = pool.GetThreadsInfo();
    use.Threads -= static_cast<int64_t>(own.FreeThreads.size() + own.ThreadsInUse.size());
    return use;
  }

  // Describes how much more the process uses than before. Empty for up to one file, two threads and
  // `mostKilobytes` more, since a file or a thread may just be opening or closing.
  std::string GrowthSince(const ProcessUse& before, int64_t mostKilobytes = 1000) const {
    const int64_t files = OpenFiles - before.OpenFiles;
    const int64_t threads = Threads - before.Threads;
    const int64_t kilobytes = HeapKilobytes - before.HeapKilobytes;
    if (files <= 1 && threads <= 2 && kilobytes <= mostKilobytes) return "";
    return std::to_string(files) + " files, " + std::to_string(threads) + " threads and " +
           std::to_string(kilobytes) + " kB more";
  }

  int64_t OpenFiles = 0;
  int64_t Threads = 0;
  int64_t HeapKilobytes = 0;
};
