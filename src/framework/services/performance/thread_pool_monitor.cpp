#include "framework/services/performance/thread_pool_monitor.h"

#include <utility>

#include "base/format.h"

namespace Ostrel::Vantic::Performance::Threading {

ThreadPoolMonitor::ThreadPoolMonitor(std::shared_ptr<Core::IOstrelLogger> logger,
                                     Wrappers::ICoroutineRunner& coroutineRunner,
                                     Core::IApplicationController& applicationController,
                                     std::shared_ptr<Core::Threading::ThreadPool> threadPool)
    : _logger(std::move(logger), "THREAD_POOL"), _threadPool(std::move(threadPool)) {
  const auto stop = [this](const Core::EventArgs&) { _isRunning = false; };
  applicationController.AddOnApplicationQuit({this, stop});
  applicationController.AddOnApplicationReload({this, stop});
  applicationController.AddOnApplicationFocus(
      {this, [this](const auto&) { _resetNextCheck = true; }});
  coroutineRunner.Run(CheckThreads());
}

Platform::Routine ThreadPoolMonitor::CheckThreads() {
  while (true) {
    co_await Platform::WaitSeconds(DELAY_SECONDS);
    if (!_isRunning) co_return;
    if (!std::exchange(_resetNextCheck, false)) CheckOnce();
  }
}

void ThreadPoolMonitor::CheckOnce() {
  using Core::Threading::ThreadStatus;
  for (const auto& thread : _threadPool->GetThreadsInfo().ThreadsInUse) {
    if (thread->Status() != ThreadStatus::Running ||
        thread->RunningTimeMilliseconds() < THREAD_MAX_WORK_TIME_MILLISECONDS) {
      continue;
    }
    _logger.Error(Base::Format("thread {0} is running for over {1} [ms]",
                               thread->CurrentActionName(), THREAD_MAX_WORK_TIME_MILLISECONDS),
                  {thread->LastDebugInfo()});
  }
}

}  // namespace Ostrel::Vantic::Performance::Threading
