#include "framework/core/threading/thread_pool_thread.h"

#include <pthread.h>

#include <thread>

namespace Ostrel::Core::Threading {

ThreadPoolThread::ThreadPoolThread(int32_t threadNumber, std::shared_ptr<IOstrelLogger> logger,
                                   std::shared_ptr<ITimestampGenerator> timestampGenerator)
    : _threadNumber(threadNumber),
      _logger(std::move(logger)),
      _timestampGenerator(std::move(timestampGenerator)) {}

std::shared_ptr<IThreadRun> ThreadPoolThread::TryStart(std::string_view name, Job job) {
  auto run = std::make_shared<ThreadRun>(_cancellation, weak_from_this());
  {
    const std::lock_guard lock(_lock);
    if (_state == ThreadState::Stopped) return nullptr;
    if (_state == ThreadState::Unstarted) {
      std::thread([self = shared_from_this()] { self->ThreadMethod(); }).detach();
      _state = ThreadState::Running;
    }
    _run = run;
    _currentActionName = name.empty() ? "unnamed action" : name;
    _actionToExecute = std::move(job);
    _status = ThreadStatus::Running;  // the job counts as running even before the thread wakes up
    _runningSince = _timestampGenerator->GetMillisecondsFromStartupDouble();
  }
  _newAction.notify_one();
  return run;
}

void ThreadPoolThread::ThreadMethod() {
  // Thread names can't be longer than 15 characters.
  const std::string shortName = "Pool #" + std::to_string(_threadNumber);
  pthread_setname_np(pthread_self(), shortName.substr(0, 15).c_str());
  while (const Job job = TakeJob())
    job(Run());
}

ThreadPoolThread::Job ThreadPoolThread::TakeJob() {
  std::unique_lock lock(_lock);
  _status = ThreadStatus::Waiting;
  _newAction.wait(lock, [this] { return _actionToExecute || IsCancelled(); });
  // Even a cancelled thread runs the job that it was given, because someone may wait for the
  // result.
  if (!_actionToExecute) {
    _state = ThreadState::Stopped;
    return nullptr;
  }
  _status = ThreadStatus::Running;
  _runningSince = _timestampGenerator->GetMillisecondsFromStartupDouble();
  return std::exchange(_actionToExecute, nullptr);
}

void ThreadPoolThread::MarkFinished() {
  const std::lock_guard lock(_lock);
  _currentActionName = "(finished) " + _currentActionName;
}

void ThreadPoolThread::Shutdown() {
  _cancellation.request_stop();
  // Run() takes the lock, so TakeJob can't miss the notification below. TakeJob either sees the
  // stop request or is already waiting.
  const auto run = Run();
  _newAction.notify_one();
  if (run) run->Shutdown();
}

void ThreadPoolThread::SetState(ThreadStatus threadStatus) {
  if (threadStatus != ThreadStatus::Running && threadStatus != ThreadStatus::Waiting) {
    if (_logger) _logger->Error("unknown thread status: " + Base::EnumText(threadStatus));
    return;
  }
  const std::lock_guard lock(_lock);
  _status = threadStatus;
  _runningSince = _timestampGenerator->GetMillisecondsFromStartupDouble();
}

std::shared_ptr<ThreadRun> ThreadPoolThread::Run() const {
  const std::lock_guard lock(_lock);
  return _run;
}

std::string ThreadPoolThread::CurrentActionName() const {
  const std::lock_guard lock(_lock);
  return _currentActionName;
}

std::string ThreadPoolThread::ThreadName() const {
  if (State() == ThreadState::Unstarted) return "null";
  return "Pellwick Thread Pool thread #" + std::to_string(_threadNumber);
}

ThreadState ThreadPoolThread::State() const {
  const std::lock_guard lock(_lock);
  return _state;
}

ThreadStatus ThreadPoolThread::Status() const {
  const std::lock_guard lock(_lock);
  return _status;
}

double ThreadPoolThread::RunningTimeMilliseconds() const {
  const std::lock_guard lock(_lock);
  if (_status != ThreadStatus::Running) return 0;
  return _timestampGenerator->GetMillisecondsFromStartupDouble() - _runningSince;
}

std::string ThreadPoolThread::LastDebugInfo() const {
  const auto run = Run();
  return run ? run->LastDebugInfo() : "";
}

bool ThreadPoolThread::IsWaitingForNetwork() const {
  const auto run = Run();
  return run && run->IsWaitingForNetwork();
}

}  // namespace Ostrel::Core::Threading
