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

// The handle of one job of the thread pool. The job uses it to sleep and to learn that it must end.
// Other threads use it to wake the job. The handle may be kept after the job has ended.
class IThreadRun {
 public:
  virtual ~IThreadRun() = default;

  // Both overloads return when Resume is called. They return at once if Resume was called before,
  // or after a shutdown. With `milliseconds`, Wait also returns when this time is over. `debugInfo`
  // tells monitors what the job is waiting for.
  virtual void Wait(std::string_view debugInfo) = 0;
  virtual void Wait(int32_t milliseconds, std::string_view debugInfo) = 0;
  virtual void Resume(std::string_view debugInfo) = 0;

  // Asks the job to end. Long jobs must check IsShutdown in their loop.
  virtual void Shutdown() = 0;
  virtual bool IsShutdown() const = 0;

  // Called before and after the job waits for the network. During that time, a shutdown doesn't
  // wait for the job.
  virtual void NetworkRequestWait() = 0;
  virtual void NetworkRequestResume() = 0;
  virtual bool IsWaitingForNetwork() const = 0;

  // Describes the last operation on this handle.
  virtual std::string LastDebugInfo() const = 0;
};

class IThreadStatusNotifier {
 public:
  virtual ~IThreadStatusNotifier() = default;
  virtual void SetState(ThreadStatus threadStatus) = 0;
};

class ThreadRun final : public IThreadRun {
 public:
  // The cancellation belongs to the thread. So Shutdown also ends the thread after this job.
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

  // Called when the job has ended. From then on, this handle doesn't affect the thread, which may
  // already run other jobs.
  void Finish();

 private:
  using Milliseconds = std::chrono::milliseconds;

  void Sleep(std::string debugInfo, std::optional<Milliseconds> atMost);
  void Notify(ThreadStatus status);  // call this only while holding _lock
  void SetNetworkWait(bool isWaiting, std::string_view debugInfo);

  const std::stop_token _cancellationToken;

  mutable std::mutex _lock;
  std::optional<std::stop_source> _cancellation;  // empty once the job has finished
  std::weak_ptr<IThreadStatusNotifier> _notifier;
  std::string _lastDebugInfo = "ThreadRun constructor";
  bool _isWaitingForNetwork = false;
  bool _isAwake = false;   // set by Resume until a wait consumes it
  bool _isAsleep = false;  // in a wait that hasn't been ended yet
  std::condition_variable_any _wake;
};

}  // namespace Ostrel::Core::Threading
