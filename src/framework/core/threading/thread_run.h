#pragma once

#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <stop_token>
#include <string>
#include <string_view>

#include "framework/core/threading/thread_info.h"

namespace Ostrel::Core::Threading {

// The handle of one job of the thread pool. The job itself sleeps by it and learns that it must
// end; other threads wake it. It may be kept after the job has ended.
class IThreadRun {
 public:
  virtual ~IThreadRun() = default;

  // Both return at the next Resume, at once when it came before, and at once after a shut-down. The
  // second one also returns when the time is over. The text tells a monitor what is waited for.
  virtual void Wait(std::string_view debugInfo) = 0;
  virtual void Wait(int32_t milliseconds, std::string_view debugInfo) = 0;
  virtual void Resume(std::string_view debugInfo) = 0;

  // Asks the job to end: a long one tests IsShutdown in its loop.
  virtual void Shutdown() = 0;
  virtual bool IsShutdown() const = 0;

  // Mark the stretch in which the job is blocked on the network. Nobody waits for its end then.
  virtual void NetworkRequestWait() = 0;
  virtual void NetworkRequestResume() = 0;
  virtual bool IsWaitingForNetwork() const = 0;

  // What was done last with this handle.
  virtual std::string LastDebugInfo() const = 0;
};

class IThreadStatusNotifier {
 public:
  virtual ~IThreadStatusNotifier() = default;
  virtual void SetState(ThreadStatus threadStatus) = 0;
};

class ThreadRun final : public IThreadRun {
 public:
  // The cancellation is the thread's: it ends with this job once the job is shut down.
  ThreadRun(std::stop_source cancellation, std::weak_ptr<IThreadStatusNotifier> notifier);

  void Wait(std::string_view debugInfo) override;
  void Wait(int32_t milliseconds, std::string_view debugInfo) override;
  void Resume(std::string_view debugInfo) override;
  void Shutdown() override;
  bool IsShutdown() const override { return _cancellationToken.stop_requested(); }
  void NetworkRequestWait() override;
  void NetworkRequestResume() override;
  bool IsWaitingForNetwork() const override;
  std::string LastDebugInfo() const override;

  // The job has ended, and its thread goes on to others that this handle must not disturb.
  void Finish();

 private:
  using Milliseconds = std::chrono::milliseconds;

  void Sleep(std::string debugInfo, std::optional<Milliseconds> atMost);
  void Notify(ThreadStatus status);  // with the lock held
  void SetNetworkWait(bool isWaiting, std::string_view debugInfo);

  const std::stop_token _cancellationToken;

  mutable std::mutex _lock;
  std::optional<std::stop_source> _cancellation;  // none once finished
  std::weak_ptr<IThreadStatusNotifier> _notifier;
  std::string _lastDebugInfo = "ThreadRun constructor";
  bool _isWaitingForNetwork = false;
  bool _isAwake = false;   // set by Resume until a wait consumes it
  bool _isAsleep = false;  // in a wait that nobody has ended yet
  std::condition_variable_any _wake;
};

}  // namespace Ostrel::Core::Threading
