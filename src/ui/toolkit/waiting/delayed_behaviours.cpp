#include "ui/toolkit/waiting/delayed_behaviours.h"

#include "app/contract/game_master.h"
#include "app/contract/service_locator.h"
#include "data/root/projected_server_time.h"
#include "framework/core/threading/coroutine_runner.h"
#include "framework/services/assets/assets_loader.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<EnableWithDelay, GameAutoReload> registered;

}  // namespace

void EnableWithDelay::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  ShowTarget(false);
  const auto& services = Services();
  auto* const clock = services.ProjectedServerTime();
  _enabling = services.CoroutineRunner()->ScheduleWithTimestamp(
      [this] { ShowTarget(true); }, static_cast<int64_t>(clock->Now() + _delaySeconds), clock,
      this);
}

void EnableWithDelay::CustomOnDisable() {
  _enabling.Stop();
  ShowTarget(false);
}

void EnableWithDelay::ShowTarget(bool isShown) const {
  if (_target) _target->SetActive(isShown);
}

void EnableWithDelay::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_target, _delaySeconds));
}

void GameAutoReload::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  _stopwatch.emplace(Platform::Host::Current().Clock());
}

void GameAutoReload::OnUpdate() {
  // The time while files are loading doesn't count, since it can be long with a slow connection.
  // Each file arrives or reports a failure, so loading can't last forever.
  if (Services().AssetsLoader()->IsLoading()) RestartTimer();
  if (_delaySeconds <= 0 || !_stopwatch || _stopwatch->ElapsedSeconds() < _delaySeconds) return;
  _stopwatch.reset();
  IGameMaster::Reload(Services().ApplicationController(), "", true);
}

void GameAutoReload::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_delaySeconds));
}

}  // namespace Brannick::Ui
