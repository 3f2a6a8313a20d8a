/*
 * Runs actions on the main thread after a delay, and passes network requests on to the input
 * blocker. A delayed call moves to the main thread if necessary, and a routine on the runner
 * component waits there. The input blocker is looked up at each call, so requests before the main
 * scene have no effect.
 */
#include "app/start/dispatcher.h"

#include "app/contract/input_blocker.h"
#include "app/contract/service_locator.h"
#include "platform/fields/class_info.h"
#include "services/log/glog.h"

namespace Brannick::App {
namespace {

const Platform::Registered<Dispatcher, NetworkRequestQueueBlocker> registered;

Platform::Routine CallAfter(double seconds, Base::Callback<void()> action) {
  // One frame passes even for a delay of 0, so the action doesn't run inside TryToDelayCall. A
  // delay of 1500 milliseconds waits another 1.5 seconds.
  co_await Platform::NextFrame();
  if (seconds > 0) co_await Platform::WaitRealSeconds(seconds);
  action();
}

IInputBlocker* TheInputBlocker() {
  const auto* const services = SceneObject::ServiceLocator();
  const auto* const panels = services ? services->PanelsManager() : nullptr;
  return panels ? panels->InputBlocker() : nullptr;
}

}  // namespace

bool CallDelayer::TryToDelayCall(int32_t delayInMilliseconds, Base::Callback<void()> actionToCall) {
  if (!actionToCall) {
    GLog::Error("Action to call is null");
    return false;
  }
  const auto start = [runner = _runner, delayInMilliseconds, action = std::move(actionToCall)] {
    if (runner) runner->StartRoutine(CallAfter(delayInMilliseconds / 1000.0, action));
  };
  // On other threads the result tells whether the dispatcher took the action, not whether it has
  // run.
  if (!_dispatcher->AmIOnTheMainThread()) return _dispatcher->TryExecuteOnMainThreadAsync(start);
  start();
  return true;
}

void NetworkRequestQueueBlocker::Block(const Net::INetworkRequest& request) {
  if (IInputBlocker* const blocker = TheInputBlocker()) blocker->BlockNetwork(request);
}

void NetworkRequestQueueBlocker::Unblock(const Net::INetworkRequest& request) {
  if (IInputBlocker* const blocker = TheInputBlocker()) blocker->Unblock(request);
}

bool NetworkRequestQueueBlocker::IsBlocking() const {
  const IInputBlocker* const blocker = TheInputBlocker();
  return blocker && blocker->IsBlocking();
}

}  // namespace Brannick::App
