/*
 * Projects the server's clock forward by adding the device's uptime since the last timestamp
 * arrived. Each update of the WorldState table sets a new starting point, so the time can jump
 * forward or back at that moment.
 */
#include "data/root/projected_server_time.h"

#include <chrono>
#include <cmath>

#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/follow_tables.h"
#include "data/tables/player/server_state.h"
#include "platform/device/host.h"
#include "services/log/glog.h"

namespace Brannick::Data {
namespace {

// Extends the wait for the server's next second, so that rounding errors can't end it too early.
constexpr double kRounding = 0.001;

double DeviceSeconds() {
  return std::chrono::duration<double>(Platform::Host::Current().Clock().UptimeWithSleep()).count();
}

}  // namespace

ProjectedServerTime::ProjectedServerTime(DataRoot& dataRoot) : _dataRoot(dataRoot) {
  FollowTables<Tables::WorldState>(dataRoot, *this, &ProjectedServerTime::OnDataUpdated);
  Update(dataRoot.WorldState().ServerTimestamp());
}

double ProjectedServerTime::Now() const {
  return static_cast<double>(_serverTimestamp) + (DeviceSeconds() - _deviceTime);
}

double ProjectedServerTime::SecondsToNextTick() const {
  const double now = Now();
  // At 100.25 this gives 101 - 100.25 + 0.001 = 0.751 seconds. At exactly 100 it gives 1.001, not
  // 0.
  return std::floor(now) + 1 - now + kRounding;
}

void ProjectedServerTime::OnDataUpdated() {
  Update(_dataRoot.WorldState().ServerTimestamp());
}

void ProjectedServerTime::Update(int64_t serverTimestamp) {
  GLog::Info(Base::Format("updating projected server timestamp: {0}", serverTimestamp));
  // The timestamp and the uptime belong together: changing only one would shift Now().
  _serverTimestamp = serverTimestamp;
  _deviceTime = DeviceSeconds();
}

}  // namespace Brannick::Data
