#pragma once

#include <array>

#include "base/enum_names.h"

// This enum has its own namespace, because it would otherwise hide the engine's namespace.
namespace Ostrel::Vantic::Devices {

enum class Platform { Unsupported, iOS, Android };

constexpr auto EnumNames(Platform) {
  using enum Platform;
  return std::to_array<Base::EnumEntry>(
      {{Unsupported, "Unsupported"}, {iOS, "iOS"}, {Android, "Android"}});
}

}  // namespace Ostrel::Vantic::Devices
