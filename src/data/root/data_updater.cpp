/*
 * Brings graphics and static data up to date after the server's answers, one update at a time.
 * UpdateAfterWebResponse schedules UpdateData, which compares local and remote versions and
 * returns if nothing differs. Otherwise a chain of callbacks runs: OnUpdateStart blocks input, the
 * graphics helper finishes first, CheckStaticDataAndContinue loads static data, and OnUpdateEnd
 * unblocks input. `_updateInProgress` stays true over the whole chain. Apart from this, focus and
 * pause events measure how long the player was away and may send a request.
 */
#include "data/root/data_updater.h"

#include <chrono>

#include "app/contract/application_controller.h"
#include "app/contract/input_blocker.h"
#include "app/contract/panels_manager.h"
#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/graphic_files_helper.h"
#include "data/root/player_login_manager.h"
#include "data/root/static_data_helper.h"
#include "data/tables/static/versions.h"
#include "framework/core/threading/coroutine_runner.h"
#include "net/requests/event_requests.h"
#include "net/requests/start_requests.h"
#include "platform/device/host.h"
#include "services/log/logs_composer.h"

namespace Brannick::Data {
namespace {

// Uses the device's uptime, since the server's time may be corrected between two calls.
double Now() {
  // Sleep has to count. Otherwise a device that was locked for an hour could seem to have been
  // away for only seconds.
  return std::chrono::duration<double>(Platform::Host::Current().Clock().UptimeWithSleep()).count();
}

}  // namespace

DataUpdater::DataUpdater(ServiceLocator& services,
                         std::shared_ptr<Ostrel::Core::IOstrelLogger> logger)
    : _services(services),
      _logger(
          std::make_shared<Ostrel::Core::OstrelLoggerWrapper>(std::move(logger), "DATA_UPDATER")) {
  if (auto* const application = services.ApplicationController()) {
    application->AddOnApplicationFocus({this, &DataUpdater::OnAppFocused});
    application->AddOnApplicationPause({this, &DataUpdater::OnAppPaused});
  }
}

void DataUpdater::UpdateAfterWebResponse(const Net::INetworkRequest* request) {
  std::string triggeredBy;
  // The text is built now because the coroutine goes on after this call has returned, when the raw
  // pointer may no longer be valid.
  if (request) triggeredBy = "\ntriggered by request: " + request->Endpoint();
  if (auto* const runner = _services.CoroutineRunner()) {
    runner->Run(UpdateLater(std::move(triggeredBy)));
  }
}

Platform::Routine DataUpdater::UpdateLater(std::string triggeredBy) {
  // The updater may be destroyed during the two frames, so no member may be used after the wait
  // until `self` has been checked. `triggeredBy` is taken by value for the same reason.
  const Base::Weak<DataUpdater> self(this);
  co_await Platform::WaitFrames(2);
  if (self) self->UpdateData(triggeredBy);
}

void DataUpdater::UpdateData(const std::string& triggeredBy) {
  const GraphicFilesHelper& graphics = *_services.GraphicFilesHelper();
  const StaticDataHelper& staticData = *_services.StaticDataHelper();
  // Several answers can arrive close together. A check that finds an update running is dropped,
  // not queued.
  if (_updateInProgress || staticData.IsUpdateInProgress()) {
    return _logger->Info("update already in progress, skipping" + triggeredBy);
  }
  // Without a remote checksum there is nothing to compare, and the graphics update has to wait as
  // well.
  if (staticData.RemoteCrc().empty()) {
    return _logger->Info("static data global crc is empty, skipping");
  }
  if (!graphics.IsUpdateRequired() && !staticData.IsUpdateRequired()) return;
  if (graphics.IsUpdateRequired()) {
    _logger->Info(Base::Format("graphic data update required{0}\nlocal: {1}\nremote: {2}",
                               triggeredBy, graphics.LocalUpdateTimestamp(),
                               graphics.RemoteUpdateTimestamp()));
  }
  if (staticData.IsUpdateRequired()) {
    _logger->Info("static data update required" + triggeredBy +
                  "\nlocal: " + staticData.LocalCrc() + "\nremote: " + staticData.RemoteCrc());
  }
  // Must come before the helper is called: if only static data has changed, UpdateIfRequired calls
  // back at once, inside this function.
  OnUpdateStart();
  _services.GraphicFilesHelper()->UpdateIfRequired(
      {this, [this] { CheckStaticDataAndContinue(); }});
}

void DataUpdater::CheckStaticDataAndContinue() {
  // Also called when only graphics have changed. Input stays blocked, and later checks are
  // skipped, until this callback arrives.
  _services.StaticDataHelper()->LoadStaticData({this, [this] { OnUpdateEnd(); }});
}

void DataUpdater::OnUpdateStart() {
  _updateInProgress = true;
  const auto* const panels = _services.PanelsManager();
  if (panels && panels->InputBlocker()) {
    panels->InputBlocker()->Block(InputBlockReason::StaticDataUpdate, *this);
  }
}

void DataUpdater::OnUpdateEnd() {
  const auto* const panels = _services.PanelsManager();
  if (panels && panels->InputBlocker()) panels->InputBlocker()->Unblock(*this);
  if (_services.LoginManager()->IsLoggedIn()) {
    LogsComposer::AddToBatch(LogsComposer::LogsBatchName::NeverLoadingOffers,
                             "Static data update ended", "STATIC_DATA_UPDATE");
    Send<Net::GetEventsRequest>(_services, this);
    Send<Net::GetOffersRequest>(_services, this);
  }
  _updateInProgress = false;
}

void DataUpdater::OnBackground() {
  _pausedTime = Now();
}

// A return to the game usually calls this twice. The second call measures almost no time, so it
// doesn't refresh again.
void DataUpdater::OnForeground() {
  // Empty until the game first goes to the background, so the focus event at the start of the game
  // is ignored.
  if (!_pausedTime) return;
  const double now = Now();
  const double secondsAway = now - *_pausedTime;
  // Measures the next call from here. With a pause at 100 s and returns at 115 s and 115.1 s, the
  // first gives 15 and refreshes, the second gives 0.1 and doesn't.
  _pausedTime = now;
  if (secondsAway > MAX_SECONDS_IN_BACKGROUND) Refresh();
}

void DataUpdater::Refresh() {
  if (_services.LoginManager()->IsLoggedIn()) Send<Net::EmptyRequest>(_services, this, true);
}

}  // namespace Brannick::Data
