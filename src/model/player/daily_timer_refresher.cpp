#include "model/player/daily_timer_refresher.h"

#include <algorithm>
#include <optional>

#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "data/root/follow_tables.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/progress.h"
#include "framework/core/threading/coroutine_runner.h"
#include "model/missions/missions.h"
#include "model/player/current_player.h"
#include "net/requests/progress_requests.h"
#include "net/requests/start_requests.h"

namespace Brannick::Model {
namespace {

// The server's clock and this one may differ a little.
constexpr int64_t kLater = 2;

}  // namespace

void DailyTimerRefresher::Init() {
  Data::FollowTables<Tables::PlayerMissionRef>(*_services.DataRoot(), *this,
                                               &DailyTimerRefresher::ScheduleMissions);
  ScheduleMissions();
  _previousDailyJobs = NextDailyJobs();
  if (_previousDailyJobs <= _services.ProjectedServerTime()->GetTimeSeconds()) {
    SendAndSchedule();
  } else {
    Schedule(_previousDailyJobs + kLater);
  }
}

void DailyTimerRefresher::SendAndSchedule() {
  Send<Net::DailyRefreshRequest>(_services, this).Finally([this] { OnResponse(); });
}

void DailyTimerRefresher::OnResponse() {
  const int64_t next = NextDailyJobs();
  const int64_t now = _services.ProjectedServerTime()->GetTimeSeconds();
  Schedule(_previousDailyJobs < next ? next + kLater : now + TIME_OFFSET_SECONDS);
  _previousDailyJobs = next;
}

void DailyTimerRefresher::Schedule(int64_t timestamp) {
  auto* const runner = _services.CoroutineRunner();
  if (!runner) return;
  runner->Stop(_scheduled);
  const Base::Callback<void()> send(this, [this] { SendAndSchedule(); });
  _scheduled = runner->ScheduleWithTimestamp(send, timestamp, _services.ProjectedServerTime());
}

// Badges tell of a mission that can be claimed, wherever the player is.
void DailyTimerRefresher::ScheduleMissions() {
  auto* const runner = _services.CoroutineRunner();
  if (!runner) return;
  runner->Stop(_scheduledMissions);
  std::optional<int64_t> end;
  for (const auto& entry : _services.DataRoot()->PlayerMissionsCache().Data()) {
    const Tables::PlayerMissionRef& mission = entry.second->Data();
    if (mission.Status() != Tables::MissionStatus::Started) continue;
    end = std::min(end.value_or(mission.MissionEndTs()), mission.MissionEndTs());
  }
  if (!end) return;
  const int64_t now = _services.ProjectedServerTime()->GetTimeSeconds();
  const Base::Callback<void()> ask(this,
                                   [this] { Send<Net::GetMissionsRequest>(_services, this); });
  _scheduledMissions = runner->ScheduleWithTimestamp(ask, std::max(*end, now) + kLater,
                                                     _services.ProjectedServerTime());
}

int64_t DailyTimerRefresher::NextDailyJobs() const {
  return _services.DataRoot()->CurrentPlayer().Get().NextDailyJobsTs();
}

}  // namespace Brannick::Model
