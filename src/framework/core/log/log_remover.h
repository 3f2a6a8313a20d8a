/*
 * Cleans up old logs with the help of a shared LogIO, which supplies the list of files and the
 * path of the run's own file, which is spared.
 */
#pragma once

#include <memory>

#include "framework/core/kernel/container.h"
#include "framework/core/log/log_interfaces.h"

namespace Ostrel::Core {

class LogIO;

class LogRemover final : public IOstrelLoggerCleaner {
 public:
  using Parameters = Core::Parameters<LogIO>;

  explicit LogRemover(std::shared_ptr<LogIO> logIO) : _logIO(std::move(logIO)) {}

  int CleanUp(int keepLogsAmount) override;

 private:
  const std::shared_ptr<LogIO> _logIO;
};

}  // namespace Ostrel::Core
