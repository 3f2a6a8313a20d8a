#pragma once

#include <string_view>

namespace Ostrel::Core {

// The kind of build. All flags are false in builds for players.
struct CodeStatics {
  // True in programs that contain the developer tools.
  static bool IsDevelopmentBuild();
  static bool EnableDevelopmentTools() { return IsDevelopmentBuild(); }
  // The folder, beside the program, with the files that come with it.
  static std::string_view PackedFolder() {
    return IsDevelopmentBuild() ? "packed_for_developers" : "packed";
  }
  // Whether to look for programming mistakes at run time and log them as errors.
#ifdef SHIPPED_BUILD
  static constexpr bool UseDebugCodeChecks = false;
#else
  static constexpr bool UseDebugCodeChecks = true;
#endif
  // Whether the game runs inside the scene editor.
  static constexpr bool IsEditor = false;
};

}  // namespace Ostrel::Core
