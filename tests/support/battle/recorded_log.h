/*
 * Swaps the two global log delegates for ones that append to a list, and puts the earlier ones
 * back on destruction.
 */
#pragma once

#include <string>
#include <vector>

#include "battle/engine/core/debug.h"

namespace Brannick::Core::Battle {

// Records the battle's log lines during its lifetime.
class RecordedLog {
 public:
  RecordedLog() {
    Debug::LogErrorDelegate() = [this](std::string_view message, std::span<const std::string>) {
      lines.emplace_back(message);
    };
    Debug::LogInfoDelegate() = [this](std::string_view message) { lines.emplace_back(message); };
  }
  // The installed lambdas hold `this`, and a copy's destructor would restore the delegates while
  // the first object still records.
  RecordedLog(const RecordedLog&) = delete;
  RecordedLog& operator=(const RecordedLog&) = delete;
  ~RecordedLog() {
    Debug::LogErrorDelegate() = _error;
    Debug::LogInfoDelegate() = _info;
  }

  std::vector<std::string> lines;

 private:
  // Member initialisers run before the constructor's body, so these hold the delegates from before
  // the swap.
  Debug::ErrorHook _error = Debug::LogErrorDelegate();
  Debug::InfoHook _info = Debug::LogInfoDelegate();
};

}  // namespace Brannick::Core::Battle
