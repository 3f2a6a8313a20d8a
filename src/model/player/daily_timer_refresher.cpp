/*
 * Keeps a timer that asks the server for a refresh after the player's daily jobs are due. Init
 * sends at once if that time has passed, and otherwise waits for it. Each response schedules the
 * next request, so the cycle continues by itself.
 */
#include "model/player/daily_timer_refresher.h"

#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/player.h"
#include "framework/core/threading/coroutine_runner.h"
#include "model/player/current_player.h"
#include "net/requests/start_requests.h"

namespace Brannick::Model {

void DailyTimerRefresher::Init() {
  _previousDailyJobs = NextDailyJobs();
  if (_previousDailyJobs <= _services.ProjectedServerTime()->GetTimeSeconds()) {
    SendAndSchedule();
  } else {
    Schedule(GetTimestampToWait());
  }
}

void DailyTimerRefresher::SendAndSchedule() {
  Send<Net::DailyRefreshRequest>(_services, this).Finally([this] { OnResponse(); });
}

void DailyTimerRefresher::OnResponse() {
  const int64_t next = NextDailyJobs();
  const int64_t now = _services.ProjectedServerTime()->GetTimeSeconds();
  // A later time shows that the jobs are done. If it moves from 1000 to 87400, the next request is
  // due at 87430; if it is still 1000 at 1032, the client retries at 1062.
  Schedule(_previousDailyJobs < next ? GetTimestampToWait() : now + TIME_OFFSET_SECONDS);
  _previousDailyJobs = next;
}

void DailyTimerRefresher::Schedule(int64_t timestamp) {
  auto* const runner = _services.CoroutineRunner();
  if (!runner) return;
  // Stopping the previous routine keeps two timers from running side by side.
  runner->Stop(_scheduled);
  const Base::Callback<void()> send(this, [this] { SendAndSchedule(); });
  _scheduled = runner->ScheduleWithTimestamp(send, timestamp, _services.ProjectedServerTime());
}

int64_t DailyTimerRefresher::NextDailyJobs() const {
  return _services.DataRoot()->CurrentPlayer().Get().NextDailyJobsTs();
}

}  // namespace Brannick::Model
