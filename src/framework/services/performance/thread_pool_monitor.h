#pragma once

#include <memory>

#include "base/liveness.h"
#include "framework/core/kernel/application_controller.h"
#include "framework/core/log/logger.h"
#include "framework/core/threading/coroutine_runner.h"
#include "framework/core/threading/thread_pool.h"

namespace Ostrel::Vantic::Performance::Threading {

// Logs an error for each background job that works too long without a pause.
class ThreadPoolMonitor : public Base::Living {
 public:
  ThreadPoolMonitor(std::shared_ptr<Core::IOstrelLogger> logger,
                    Wrappers::ICoroutineRunner& coroutineRunner,
                    Core::IApplicationController& applicationController,
                    std::shared_ptr<Core::Threading::ThreadPool> threadPool);

 private:
  static constexpr double DELAY_SECONDS = 2;
  static constexpr double THREAD_MAX_WORK_TIME_MILLISECONDS = 5000;

  Platform::Routine CheckThreads();
  void CheckOnce();

  Core::OstrelLoggerWrapper _logger;
  const std::shared_ptr<Core::Threading::ThreadPool> _threadPool;
  bool _isRunning = true;
  // Whether to skip the next check, because running times are wrong after the application was in
  // the background.
  bool _resetNextCheck = false;
};

}  // namespace Ostrel::Vantic::Performance::Threading
