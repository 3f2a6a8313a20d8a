#pragma once

#include <string>
#include <string_view>

#include "framework/services/device/device_info.h"

namespace Brannick {

// The name of the application in the platform's store, and the beginning of its products' names.
constexpr std::string_view kPackageId = "com.brannick.game";

// The game's page in the platform's store, where it is updated and rated.
inline std::string StorePage() {
  using namespace Ostrel::Vantic;
  return DeviceInfo::Platform == Devices::Platform::Android
             ? "market://details?id=" + std::string(kPackageId)
             : "itms-apps://itunes.apple.com/app/id1046000101";
}

}  // namespace Brannick
