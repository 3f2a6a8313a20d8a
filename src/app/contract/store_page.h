#pragma once

#include <string_view>

#include "framework/services/device/device_info.h"

namespace Brannick {

// The game's page in the platform's store, where it is updated and rated.
constexpr std::string_view StorePage() {
  using namespace Ostrel::Vantic;
  return DeviceInfo::Platform == Devices::Platform::Android
             ? "market://details?id=com.bevitor.brannick"
             : "itms-apps://itunes.apple.com/app/id1046000101";
}

}  // namespace Brannick
