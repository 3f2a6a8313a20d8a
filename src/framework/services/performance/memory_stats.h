#pragma once

#include <cstdint>
#include <string>

namespace Ostrel::Vantic::Performance {

struct MemoryStats {
  int64_t GCMemoryInUse = 0;      // bytes that the program has allocated
  int64_t VanticMemoryInUse = 0;  // all other bytes that the system has given to the program

  int64_t TotalMemoryInUseBytes() const { return GCMemoryInUse + VanticMemoryInUse; }
  double TotalMemoryInUseMegaBytes() const { return ToMegaBytes(TotalMemoryInUseBytes()); }
  float GCMemoryInUseMB() const { return static_cast<float>(ToMegaBytes(GCMemoryInUse)); }
  float VanticMemoryInUseMB() const { return static_cast<float>(ToMegaBytes(VanticMemoryInUse)); }
  std::string ToString() const;

  static double ToMegaBytes(int64_t bytes) { return static_cast<double>(bytes) / 1024 / 1024; }
};

class MemoryStatsProvider {
 public:
  MemoryStats GetMemoryStats() const;
};

using IMemoryStatsProvider = MemoryStatsProvider;

}  // namespace Ostrel::Vantic::Performance
