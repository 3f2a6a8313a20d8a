#pragma once

#include <cstdint>
#include <memory>

#include "app/contract/forward.h"
#include "base/liveness.h"
#include "platform/frame/routine.h"

namespace Brannick::Model {

// Asks the server for what is new when the player's next day begins, and when one of his missions
// is over.
class DailyTimerRefresher final : public Base::Living {
 public:
  // How long a server that is late with its daily jobs is left alone.
  static constexpr int64_t TIME_OFFSET_SECONDS = 30;

  explicit DailyTimerRefresher(ServiceLocator& services) : _services(services) {}

  // Once the player is logged in.
  void Init();

 private:
  void SendAndSchedule();
  void OnResponse();
  void Schedule(int64_t timestamp);
  void ScheduleMissions();
  int64_t NextDailyJobs() const;

  ServiceLocator& _services;
  Platform::RoutineHandle _scheduled;
  Platform::RoutineHandle _scheduledMissions;
  int64_t _previousDailyJobs = 0;
};

}  // namespace Brannick::Model
