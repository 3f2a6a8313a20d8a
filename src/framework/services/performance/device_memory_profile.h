#pragma once

#include <array>
#include <cstdint>

#include "base/enum_names.h"

namespace Ostrel::Vantic::Performance {

// The quality of the graphics: their size in percent of the full size.
enum class DeviceGraphicsQuality : int32_t { Quality50 = 50, Quality75 = 75, Quality100 = 100 };

constexpr auto EnumNames(DeviceGraphicsQuality) {
  using enum DeviceGraphicsQuality;
  return std::to_array<Base::EnumEntry>(
      {{Quality100, "Quality100"}, {Quality75, "Quality75"}, {Quality50, "Quality50"}});
}

namespace DeviceMemoryProfile {

inline constexpr std::array PossibleQualities = {DeviceGraphicsQuality::Quality100,
                                                 DeviceGraphicsQuality::Quality75,
                                                 DeviceGraphicsQuality::Quality50};

// Returns the quality for a device with this much memory.
constexpr DeviceGraphicsQuality DeviceMemoryQuality(int32_t physicalMemoryMB) {
  if (physicalMemoryMB <= 1024) return DeviceGraphicsQuality::Quality50;
  if (physicalMemoryMB <= 2048) return DeviceGraphicsQuality::Quality75;
  return DeviceGraphicsQuality::Quality100;
}

}  // namespace DeviceMemoryProfile

}  // namespace Ostrel::Vantic::Performance
