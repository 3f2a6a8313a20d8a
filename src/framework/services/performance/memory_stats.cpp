/*
 * Splits the program's memory into heap and the rest.
 */
#include "framework/services/performance/memory_stats.h"

#include <algorithm>

#include "base/format.h"
#include "platform/device/host.h"

namespace Ostrel::Vantic::Performance {

std::string MemoryStats::ToString() const {
  return Base::Format("GC: {0}MB Vantic: {1}MB", GCMemoryInUseMB(), VanticMemoryInUseMB());
}

MemoryStats MemoryStatsProvider::GetMemoryStats() const {
  const Platform::MemoryInUse memory = Platform::Host::Current().Device().MemoryInUse();
  // With a heap of 320 bytes and a total of 300, the rest is 0 rather than -20.
  return {memory.HeapBytes, std::max<int64_t>(memory.TotalBytes - memory.HeapBytes, 0)};
}

}  // namespace Ostrel::Vantic::Performance
