#pragma once

#include <string_view>

namespace Ostrel::Core {

// What the application was built for. All of it is off in a build for players.
struct CodeStatics {
  // True in programs that hold the developer tools.
  static bool IsDevelopmentBuild();
  static bool EnableDevelopmentTools() { return IsDevelopmentBuild(); }
  // The folder beside the program with the files that come with it.
  static std::string_view PackedFolder() {
    return IsDevelopmentBuild() ? "packed_for_developers" : "packed";
  }
  // Looks for mistakes in the code while it runs, and logs them as errors.
#ifdef SHIPPED_BUILD
  static constexpr bool UseDebugCodeChecks = false;
#else
  static constexpr bool UseDebugCodeChecks = true;
#endif
  // Runs inside the editor of the scenes.
  static constexpr bool IsEditor = false;
};

}  // namespace Ostrel::Core
