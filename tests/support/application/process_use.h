#pragma once

#include <malloc.h>

#include <algorithm>
#include <cstdint>
#include <filesystem>
#include <string>

#include "framework/core/threading/thread_pool.h"

// What the process holds, to be compared before and after.
struct ProcessUse {
  static ProcessUse Measure() {
    const auto count = [](const char* folder, const auto& counts) {
      return std::ranges::count_if(std::filesystem::directory_iterator(folder), counts);
    };
    // Connections come and go by themselves.
    const auto isFile = [](const std::filesystem::directory_entry& entry) {
      std::error_code closed;
      return std::filesystem::read_symlink(entry, closed).is_absolute();
    };
    // Large blocks lie in the heap or beside it, as there is room.
    const struct mallinfo2 memory = mallinfo2();
    return {.OpenFiles = count("/proc/self/fd", isFile),
            .Threads = count("/proc/self/task", [](const auto&) { return true; }),
            .HeapKilobytes = static_cast<int64_t>((memory.uordblks + memory.hblkhd) / 1024)};
  }

  // A run's pool keeps as many threads as there once were jobs at a time, which is chance. They go
  // with the run, so only those of others count.
  static ProcessUse Measure(const Ostrel::Core::Threading::ThreadPool& pool) {
    ProcessUse use = Measure();
    const auto own = pool.GetThreadsInfo();
    use.Threads -= static_cast<int64_t>(own.FreeThreads.size() + own.ThreadsInUse.size());
    return use;
  }

  // Empty when it holds no more than before, but for what is just being opened or closed.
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
