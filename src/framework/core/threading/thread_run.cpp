#include "framework/core/threading/thread_run.h"

#include <utility>

namespace Ostrel::Core::Threading {

ThreadRun::ThreadRun(std::stop_source cancellation, std::weak_ptr<IThreadStatusNotifier> notifier)
    : _cancellationToken(cancellation.get_token()),
      _cancellation(std::move(cancellation)),
      _notifier(std::move(notifier)) {}

void ThreadRun::Wait(std::string_view debugInfo) {
  Sleep("Wait() : " + std::string(debugInfo), std::nullopt);
}

void ThreadRun::Wait(int32_t milliseconds, std::string_view debugInfo) {
  Sleep("Wait(" + std::to_string(milliseconds) + ") : " + std::string(debugInfo),
        Milliseconds(milliseconds));
}

void ThreadRun::Sleep(std::string debugInfo, std::optional<Milliseconds> atMost) {
  const bool isNeglected = IsShutdown();
  if (isNeglected) debugInfo += " => neglected because of shutdown";
  std::unique_lock lock(_lock);
  _lastDebugInfo = std::move(debugInfo);
  if (isNeglected) return Notify(ThreadStatus::Waiting);
  const auto isAwake = [this] { return _isAwake; };
  _isAsleep = !_isAwake;
  if (_isAsleep) Notify(ThreadStatus::Waiting);
  if (atMost) {
    _wake.wait_for(lock, _cancellationToken, *atMost, isAwake);
  } else {
    _wake.wait(lock, _cancellationToken, isAwake);
  }
  _isAwake = _isAsleep = false;
  if (!_cancellationToken.stop_requested()) Notify(ThreadStatus::Running);
}

void ThreadRun::Resume(std::string_view debugInfo) {
  {
    const std::lock_guard lock(_lock);
    _lastDebugInfo = "Resume() : " + std::string(debugInfo);
    _isAwake = true;
    // A sleeping job counts as running from now on, not only once the system has woken its thread.
    // The status of a job that is working or waiting for the network doesn't change.
    const bool hasSlept = std::exchange(_isAsleep, false);
    if (hasSlept && !_cancellationToken.stop_requested()) Notify(ThreadStatus::Running);
  }
  _wake.notify_all();
}

void ThreadRun::Shutdown() {
  {
    const std::lock_guard lock(_lock);
    _lastDebugInfo = "Shutdown()";
    if (_cancellation) _cancellation->request_stop();
  }
  Resume("shutdown");
}

void ThreadRun::Finish() {
  const std::lock_guard lock(_lock);
  _cancellation.reset();
  _notifier.reset();
}

void ThreadRun::NetworkRequestWait() {
  SetNetworkWait(true, "NetworkRequestWait()");
}

void ThreadRun::NetworkRequestResume() {
  SetNetworkWait(false, "NetworkRequestResume()");
}

void ThreadRun::SetNetworkWait(bool isWaiting, std::string_view debugInfo) {
  const std::lock_guard lock(_lock);
  _isWaitingForNetwork = isWaiting;
  _lastDebugInfo = debugInfo;
  Notify(isWaiting ? ThreadStatus::Waiting : ThreadStatus::Running);
}

bool ThreadRun::IsWaitingForNetwork() const {
  const std::lock_guard lock(_lock);
  return _isWaitingForNetwork;
}

std::string ThreadRun::LastDebugInfo() const {
  const std::lock_guard lock(_lock);
  return _lastDebugInfo;
}

void ThreadRun::Notify(ThreadStatus status) {
  if (const auto notifier = _notifier.lock()) notifier->SetState(status);
}

}  // namespace Ostrel::Core::Threading
