#include "model/player/daily_timer_refresher.h"

#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "data/root/projected_server_time.h"
#include "framework/core/threading/coroutine_runner.h"
#include "model/player/current_player.h"
#include "net/requests/start_requests.h"

namespace Brannick::Model {

void DailyTimerRefresher::Init() {
  _previousDailyJobs = NextDailyJobs();
  if (_previousDailyJobs <= _services.ProjectedServerTime()->GetTimeSeconds()) {
    SendAndSchedule();
  } else {
    Schedule(_previousDailyJobs + TIME_OFFSET_SECONDS);
  }
}

void DailyTimerRefresher::SendAndSchedule() {
  Send<Net::DailyRefreshRequest>(_services, this).Finally([this] { OnResponse(); });
}

// A server that is late with its daily jobs is asked again soon.
void DailyTimerRefresher::OnResponse() {
  const int64_t next = NextDailyJobs();
  const int64_t from =
      _previousDailyJobs < next ? next : _services.ProjectedServerTime()->GetTimeSeconds();
  _previousDailyJobs = next;
  Schedule(from + TIME_OFFSET_SECONDS);
}

void DailyTimerRefresher::Schedule(int64_t timestamp) {
  auto* const runner = _services.CoroutineRunner();
  if (!runner) return;
  runner->Stop(_scheduled);
  const Base::Callback<void()> send(this, [this] { SendAndSchedule(); });
  _scheduled = runner->ScheduleWithTimestamp(send, timestamp, _services.ProjectedServerTime());
}

int64_t DailyTimerRefresher::NextDailyJobs() const {
  return _services.DataRoot()->CurrentPlayer().Get().NextDailyJobsTs();
}

}  // namespace Brannick::Model
