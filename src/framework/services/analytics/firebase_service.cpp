/*
 * Passes the user id, custom keys and waiting actions to the crash report service once its
 * dependencies are checked; until then they wait in the FirebaseService. The state of the check
 * lives in an Application object outside the service. Initialize starts the check if it is idle,
 * or registers for the result of a running one, and OnChecked hands over what was stored. Events
 * and purchases are not sent.
 */
#include "framework/services/analytics/firebase_service.h"

#include <mutex>
#include <utility>

#include "base/callback.h"
#include "base/format.h"
#include "framework/core/kernel/process_state.h"

namespace Ostrel::Analytics {
namespace {

using Vantic::Ports::DependencyStatus;

// Idle also follows a failed check, so a later Initialize tries again.
enum class State { Idle, Checking, Ready };

// The state of the crash report service, which survives restarts of the game. The service first
// checks whether the device supports it. The result can arrive on any thread, and goes to the
// FirebaseService of the current run.
struct Application {
  Analytics::State GetState() {
    const std::lock_guard lock(Lock);
    return State;
  }

  std::mutex Lock;
  Analytics::State State = State::Idle;
  Base::Callback<void(DependencyStatus)> Checked;
};

const std::shared_ptr<Application>& TheApplication() {
  auto& application = Kernel::ProcessState::Current().Slot<std::shared_ptr<Application>>();
  if (!application) application = std::make_shared<Application>();
  return application;
}

}  // namespace

FirebaseService::FirebaseService(std::shared_ptr<Core::IOstrelLogger> logger,
                                 std::shared_ptr<Core::Threading::IDispatcher> dispatcher,
                                 std::shared_ptr<Vantic::Ports::ICrashReports> crashReports)
    : _logger(std::move(logger)),
      _dispatcher(std::move(dispatcher)),
      _crashReports(std::move(crashReports)) {}

bool FirebaseService::IsInitialized() {
  return TheApplication()->GetState() == State::Ready;
}

void FirebaseService::Initialize() {
  const std::shared_ptr<Application> application = TheApplication();
  State state;
  {
    // The state is read and claimed and the receiver replaced under one lock, so that two runs
    // cannot both start a check, and a result goes to either the old or the new receiver.
    const std::lock_guard lock(application->Lock);
    state = application->State;
    if (state == State::Idle) application->State = State::Checking;
    const Base::Callback<void(DependencyStatus)> checked(this, &FirebaseService::OnChecked);
    application->Checked = [dispatcher = _dispatcher, checked](DependencyStatus status) {
      dispatcher->TryExecuteOnMainThreadAsync([=] { checked(status); });
    };
  }
  // Called after the lock is released, because OnChecked runs stored actions, and IsInitialized
  // within one would lock the same mutex again.
  if (state == State::Ready) OnChecked(DependencyStatus::Available);
  if (state != State::Idle) return;
  _logger->Info("initializing Firebase");
  // The callback holds the Application and not this service, which may be gone when the result
  // arrives.
  _crashReports->CheckDependencies([application](DependencyStatus status) {
    Base::Callback<void(DependencyStatus)> checked;
    {
      const std::lock_guard lock(application->Lock);
      application->State = status == DependencyStatus::Available ? State::Ready : State::Idle;
      checked = application->Checked;
    }
    checked(status);
  });
}

void FirebaseService::OnChecked(DependencyStatus status) {
  // A failure keeps the stored values for a later successful check.
  if (status != DependencyStatus::Available) {
    return _logger->Warning(
        Base::Format("Could not resolve all Firebase dependencies: {0}", status));
  }
  if (!_userIdentifier.empty()) _crashReports->SetUserId(std::exchange(_userIdentifier, {}));
  for (const auto& [key, value] : std::exchange(_customData, {}))
    _crashReports->SetCustomKey(key, value);
  // The exchange empties the list first, so that a later OnChecked does not run the same actions
  // again.
  for (const auto& action : std::exchange(_executeOnInitialize, {}))
    action();
}

void FirebaseService::SendEvent(const AnalyticsEvent&) {
  if (TheApplication()->GetState() == State::Idle) {
    _logger->Info("cannot send event, Firebase not initialized");
  }
}

void FirebaseService::SendPurchaseEvent(const AnalyticsPurchaseEvent&) {
  if (TheApplication()->GetState() == State::Idle) {
    _logger->Info("cannot send purchase event, Firebase not initialized");
  }
}

// Stores the id even if the service is ready and gets it at once. Otherwise, a queued call of
// OnChecked could replace it with the id that was stored before.
void FirebaseService::SetUserId(std::string_view id) {
  if (id.empty()) return;
  _userIdentifier = id;
  if (IsInitialized()) _crashReports->SetUserId(id);
}

void FirebaseService::SetCustomKey(std::string_view key, std::string_view value) {
  if (key.empty() || value.empty()) return;
  // Stored even if the service is ready, for the same reason as in SetUserId.
  _customData.Set(key, std::string(value));
  if (IsInitialized()) _crashReports->SetCustomKey(key, value);
}

void FirebaseService::ExecuteWhenInitialized(Base::Callback<void()> action) {
  // The state can be Ready before OnChecked has run, so an action passed in between runs before
  // the stored ones.
  IsInitialized() ? action() : _executeOnInitialize.push_back(std::move(action));
}

}  // namespace Ostrel::Analytics
