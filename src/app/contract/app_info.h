#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Brannick {

// The version and the branch of this build.
struct GameVersion {
  static constexpr std::string_view GetVersion() { return "1.0.1"; }
  static constexpr int32_t GetBuildNumber() { return 1046; }
  static constexpr std::string_view GetBuildBranch() { return "release/1.0"; }
  static constexpr bool IsMasterBranch() { return GetBuildBranch() == "master"; }
  // Version and build number.
  static std::string GetBundleIdentifier() {
    return std::string(GetVersion()) + "." + std::to_string(GetBuildNumber());
  }
};

struct AppInfo {
  // The version of the game, for requests, reports and the log.
  static std::string AppVersion() { return GameVersion::GetBundleIdentifier(); }
};

}  // namespace Brannick
