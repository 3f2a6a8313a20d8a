/*
 * Keeps the two hooks as function-local statics, so each is built on first use, even by code that
 * logs during static initialisation. Log and LogError fetch the hook again on every call, so a
 * replacement takes effect with the next message.
 */
#include "battle/engine/core/debug.h"

#include <iostream>

namespace Brannick::Core::Battle {

Debug::InfoHook& Debug::LogInfoDelegate() {
  static InfoHook hook = [](std::string_view message) { std::cout << message << '\n'; };
  return hook;
}

Debug::ErrorHook& Debug::LogErrorDelegate() {
  static ErrorHook hook = [](std::string_view message,
                             std::span<const std::string> additionalInfo) {
    // The extra lines come before the message; an empty span prints the message alone.
    for (const std::string& line : additionalInfo)
      std::cout << "ERROR " << line << '\n';
    std::cout << message << '\n';
  };
  return hook;
}

void Debug::Log(std::string_view message) {
  // A hook that tests false drops the message.
  if (LogInfoDelegate()) LogInfoDelegate()(message);
}

void Debug::LogError(std::string_view message, std::span<const std::string> additionalInfo) {
  if (LogErrorDelegate()) LogErrorDelegate()(message, additionalInfo);
}

}  // namespace Brannick::Core::Battle
