/*
 * Handles closed servers: a countdown with polling during maintenance, a countdown before it, and
 * buttons that reload the game or open its store page. While maintenance lasts, control goes round
 * a loop: Setup starts a routine, the routine waits and sends an empty request, and OnAnswered
 * either starts another wait or turns the reload switch on. Before maintenance, the end of the
 * countdown sends a single empty request.
 */
#include "app/screens/maintenance.h"

#include "app/contract/game_master.h"
#include "app/contract/service_locator.h"
#include "app/contract/store_page.h"
#include "base/number_text.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/server_state.h"
#include "net/requests/start_requests.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "services/log/glog.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::App {
namespace {

const Platform::Registered<MaintenanceTimerBehaviour, MaintenancaUpcoming, GameReload, OpenAppStore>
    registered;

}  // namespace

void MaintenanceTimerBehaviour::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Setup();
}

void MaintenanceTimerBehaviour::CustomOnDisable() {
  SceneObject::CustomOnDisable();
  // Ends a wait that is still running, so a disabled object does not go on to send its request.
  _polling.Stop();
}

// The alert's message is the number of seconds that the maintenance will take.
void MaintenanceTimerBehaviour::Setup() {
  const auto* const services = ServiceLocator();
  if (!services) return;
  const std::string message(services->DataRoot()->Alert().Msg().value_or(""));
  GLog::Info("MAINTENANCE MSG: " + message);
  // A missing message, or one that gives no whole number, counts as 0 seconds. With the clock at
  // 1000, the message "900" sets the timer's end to 1900.
  const int32_t seconds = Base::ParseWhole<int32_t>(message).value_or(0);
  _reloadSwitch->SetState(false);
  _timer->SetTimer(services->ProjectedServerTime()->Now() + seconds,
                   {this, &MaintenanceTimerBehaviour::TimerEnded});
  // Setup also runs again after an answer, so the previous routine is stopped first. Otherwise two
  // could poll side by side.
  _polling.Stop();
  _polling = StartRoutine(CheckMaintenanceIsInProgress());
}

void MaintenanceTimerBehaviour::TimerEnded() {
  // Only logs, because the countdown's end does not show that the servers are open. The reload
  // switch waits for OnAnswered.
  GLog::Info("maintenance timer ended");
}

Platform::Routine MaintenanceTimerBehaviour::CheckMaintenanceIsInProgress() {
  // Waits and asks once. The repetition comes from OnAnswered, so a slow answer delays the next
  // request instead of letting requests pile up.
  co_await Platform::WaitSeconds(_refreshSeconds);
  SendRequest();
}

void MaintenanceTimerBehaviour::SendRequest() {
  Send<Net::EmptyRequest>(false).Finally([this](const auto& response) { OnAnswered(response); });
}

// The servers are open again if they answer anything but a maintenance alert. Plain text doesn't
// count as an answer.
void MaintenanceTimerBehaviour::OnAnswered(const FlatBuffersNetworkResponse& response) {
  // Going back through Setup rereads the alert's message and restarts the countdown as well as the
  // polling.
  if (response.AlertType() == Tables::AlertType::Maintenance) return Setup();
  if (response.IsPlainText()) {
    // Only the polling starts again here, and the countdown on show keeps running.
    _polling = StartRoutine(CheckMaintenanceIsInProgress());
    return;
  }
  _timer->HideTimer();
  _reloadSwitch->SetState(true);
}

void MaintenanceTimerBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_timer, _reloadSwitch, _refreshSeconds));
}

void MaintenancaUpcoming::CustomAwake() {
  SceneObject::CustomAwake();
  // The server may have announced the maintenance while the game was loading.
  Ui::FollowTables<Tables::UpcomingMaintenance>(*this, &MaintenancaUpcoming::Refresh);
  Refresh();
}

void MaintenancaUpcoming::Refresh() {
  SetMaintenanceTimestamp(Services().DataRoot()->UpcomingMaintenance().StartInSeconds());
}

void MaintenancaUpcoming::SetMaintenanceTimestamp(int64_t serverTimestamp) {
  const auto* const services = ServiceLocator();
  if (!services) return;
  // A start that is due or past hides the timer, and so does a timestamp of 0.
  if (services->ProjectedServerTime()->GetTimeSeconds() >= serverTimestamp) {
    return _timer->HideTimer();
  }
  _timer->SetTimer(static_cast<double>(serverTimestamp),
                   {this, &MaintenancaUpcoming::OnTimerFinished});
}

// Sends an empty request, because its answer will say that the servers are closed.
void MaintenancaUpcoming::OnTimerFinished() {
  Send<Net::EmptyRequest>(false);
}

void MaintenancaUpcoming::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_timer));
}

void GameReload::Reload() {
  const auto* const services = ServiceLocator();
  // Unlike the timers above, this does not give up without services: the reload is still
  // requested, with a null controller.
  IGameMaster::Reload(services ? services->ApplicationController() : nullptr, "", _isForced);
}

void GameReload::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_isForced));
  fields.Press("Reload", &GameReload::Reload);
}

void OpenAppStore::Open() {
  const std::string link = StorePage();
  GLog::Info("opening store: " + link);
  Platform::Host::Current().OpenLink(link);
}

void OpenAppStore::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Press("Open", &OpenAppStore::Open);
}

}  // namespace Brannick::App
