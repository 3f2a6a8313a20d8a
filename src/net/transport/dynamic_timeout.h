#pragma once

#include <cstdint>
#include <memory>
#include <mutex>

#include "framework/core/log/logger.h"

namespace Brannick::Net {

// The time limit for answers. It grows on a slow connection, and shrinks again on a fast one. May
// be used from any thread.
class NetworkDynamicTimeout {
 public:
  struct Steps {
    int32_t InitialMilliseconds = 0;
    int32_t StepMilliseconds = 0;
    int32_t MaxIncrements = 0;
  };

  NetworkDynamicTimeout(std::shared_ptr<Ostrel::Core::IOstrelLogger> logger, Steps steps)
      : _logger(std::move(logger)), _steps(steps) {}

  int32_t CurrentTimestampMilliseconds() const;
  // Called when an answer took too long.
  void Increment();
  // Called when an answer has arrived.
  void Decrement(int64_t lastDurationMilliseconds);

 private:
  int32_t After(int32_t increments) const {
    return _steps.InitialMilliseconds + _steps.StepMilliseconds * increments;
  }

  const std::shared_ptr<Ostrel::Core::IOstrelLogger> _logger;
  const Steps _steps;
  mutable std::mutex _lock;
  int32_t _increments = 0;
};

}  // namespace Brannick::Net
