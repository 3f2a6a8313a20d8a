#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "base/enum_names.h"

namespace Ostrel::Core::Threading {

// Whether a pool thread is running a job. It counts as waiting while it sleeps, waits for the
// network or has no job.
enum class ThreadStatus : int32_t { Unknown, Running, Waiting };

constexpr auto EnumNames(ThreadStatus) {
  using enum ThreadStatus;
  return std::to_array<Base::EnumEntry>(
      {{Unknown, "Unknown"}, {Running, "Running"}, {Waiting, "Waiting"}});
}

// The state of the system thread itself.
enum class ThreadState { Unstarted, Running, Stopped };

constexpr auto EnumNames(ThreadState) {
  using enum ThreadState;
  return std::to_array<Base::EnumEntry>(
      {{Unstarted, "Unstarted"}, {Running, "Running"}, {Stopped, "Stopped"}});
}

// The data of a pool thread for monitors. Can be read from any thread.
class IThreadPoolThreadInfo {
 public:
  virtual ~IThreadPoolThreadInfo() = default;
  virtual int32_t ThreadNumber() const = 0;
  // The name of the thread's last job. It begins with "(finished)" once that job has ended.
  virtual std::string CurrentActionName() const = 0;
  virtual bool IsShutdown() const = 0;
  virtual std::string ThreadName() const = 0;
  virtual ThreadState State() const = 0;
  virtual ThreadStatus Status() const = 0;
  // The time since the job began or last resumed after a wait. 0 while the thread waits.
  virtual double RunningTimeMilliseconds() const = 0;
  virtual std::string LastDebugInfo() const = 0;
  virtual bool IsWaitingForNetwork() const = 0;
};

struct ThreadStatusChange {
  double Timestamp = 0;
  ThreadStatus Status = ThreadStatus::Unknown;
};

// Fake data, for trying out a monitor without a thread.
class ThreadPoolThreadInfoMock final : public IThreadPoolThreadInfo {
 public:
  struct Values {
    int32_t ThreadNumber = 0;
    std::string CurrentActionName;
    bool IsShutdown = false;
    std::string ThreadName;
    ThreadState State = ThreadState::Unstarted;
    ThreadStatus Status = ThreadStatus::Unknown;
    double RunningTimeMilliseconds = 0;
    std::string LastDebugInfo;
    std::vector<ThreadStatusChange> StatusChangeHistory;
  };

  explicit ThreadPoolThreadInfoMock(Values values) : Shown(std::move(values)) {}

  int32_t ThreadNumber() const override { return Shown.ThreadNumber; }
  std::string CurrentActionName() const override { return Shown.CurrentActionName; }
  bool IsShutdown() const override { return Shown.IsShutdown; }
  std::string ThreadName() const override { return Shown.ThreadName; }
  ThreadState State() const override { return Shown.State; }
  ThreadStatus Status() const override { return Shown.Status; }
  double RunningTimeMilliseconds() const override { return Shown.RunningTimeMilliseconds; }
  std::string LastDebugInfo() const override { return Shown.LastDebugInfo; }
  bool IsWaitingForNetwork() const override { return false; }

  Values Shown;
};

}  // namespace Ostrel::Core::Threading
