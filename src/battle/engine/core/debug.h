#pragma once

#include <span>
#include <string>
#include <string_view>

#include "base/callback.h"

namespace Brannick::Core::Battle {

// The battle logs through these two hooks. They write to the console until the application replaces
// them.
class Debug {
 public:
  using InfoHook = Base::Callback<void(std::string_view message)>;
  using ErrorHook =
      Base::Callback<void(std::string_view message, std::span<const std::string> additionalInfo)>;

  static InfoHook& LogInfoDelegate();
  static ErrorHook& LogErrorDelegate();

  static void Log(std::string_view message);
  static void LogError(std::string_view message, std::span<const std::string> additionalInfo = {});
};

}  // namespace Brannick::Core::Battle
