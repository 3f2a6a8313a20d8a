#pragma once

#include <time.h>

namespace Bench {

// Returns the CPU time of this thread in seconds, which doesn't depend on other threads.
inline double CpuSeconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

}  // namespace Bench
