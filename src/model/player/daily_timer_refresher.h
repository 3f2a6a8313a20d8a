#pragma once

#include <cstdint>
#include <memory>

#include "app/contract/forward.h"
#include "base/liveness.h"
#include "platform/frame/routine.h"

namespace Brannick::Model {

// Asks the server for changes when the player's next day has begun.
class DailyTimerRefresher final : public Base::Living {
 public:
  // The client asks for changes this many seconds after the scheduled time of the server's daily
  // jobs. If the jobs are late, the client asks again after the same interval.
  static constexpr int64_t TIME_OFFSET_SECONDS = 30;

  explicit DailyTimerRefresher(ServiceLocator& services) : _services(services) {}

  // Called when the player is logged in.
  void Init();

 private:
  void SendAndSchedule();
  void OnResponse();
  void Schedule(int64_t timestamp);
  int64_t NextDailyJobs() const;
  int64_t GetTimestampToWait() const { return NextDailyJobs() + TIME_OFFSET_SECONDS; }

  ServiceLocator& _services;
  Platform::RoutineHandle _scheduled;
  int64_t _previousDailyJobs = 0;
};

}  // namespace Brannick::Model
