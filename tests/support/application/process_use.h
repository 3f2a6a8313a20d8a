#pragma once

#include <malloc.h>

#include <algorithm>
#include <cstdint>
#include <filesystem>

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
    return {.OpenFiles = count("/proc/self/fd", isFile),
            .Threads = count("/proc/self/task", [](const auto&) { return true; }),
            .HeapKilobytes = mallinfo2().uordblks / 1024};
  }

  int64_t OpenFiles = 0;
  int64_t Threads = 0;
  size_t HeapKilobytes = 0;
};
