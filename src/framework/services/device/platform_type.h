#pragma once

#include <array>

#include "base/enum_names.h"

// A namespace of its own: elsewhere the type would hide the namespace of the engine.
namespace Ostrel::Vantic::Devices {

enum class Platform { Unsupported, iOS, Android };

constexpr auto EnumNames(Platform) {
  using enum Platform;
  return std::to_array<Base::EnumEntry>(
      {{Unsupported, "Unsupported"}, {iOS, "iOS"}, {Android, "Android"}});
}

}  // namespace Ostrel::Vantic::Devices
