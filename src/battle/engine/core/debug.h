#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>

namespace Brannick::Core::Battle {

// The hooks through which the battle reports oddities; the application sets them once. Until then
// they write to the console.
class Debug {
 public:
  using InfoHook = std::function<void(std::string_view message)>;
  using ErrorHook =
      std::function<void(std::string_view message, std::span<const std::string> additionalInfo)>;

  static InfoHook& LogInfoDelegate();
  static ErrorHook& LogErrorDelegate();

  static void Log(std::string_view message);
  static void LogError(std::string_view message, std::span<const std::string> additionalInfo = {});
};

}  // namespace Brannick::Core::Battle
