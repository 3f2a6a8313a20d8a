#pragma once

namespace Ostrel::Core {

// What the application was built for. All of it is off in a shipped build.
struct CodeStatics {
#ifdef BRANNICK_DEVELOPMENT
  static constexpr bool IsDevelopmentBuild = true;
#else
  static constexpr bool IsDevelopmentBuild = false;
#endif
  static constexpr bool EnableDevelopmentTools = IsDevelopmentBuild;
  static constexpr bool UseDebugCodeChecks = IsDevelopmentBuild;
  // Runs inside the editor of the scenes.
  static constexpr bool IsEditor = false;
};

}  // namespace Ostrel::Core
