// Nobody but this count wants to know what it reads, so the game has no way to ask for it: this
// file alone is compiled without access control.
#include "tests/robot/bonds.h"

#include "platform/device/application.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"

namespace Robot {
namespace {

size_t HoldersOf(const Base::Living& object) {
  const auto* const state = object._state.load();
  return state ? static_cast<size_t>(state->holders.load()) : 0;
}

template <class... Arguments>
size_t HandlersOf(const Platform::Event<Arguments...>& event) {
  const auto subscribers = event._handlers.Snapshot();
  if (!subscribers) return 0;
  return static_cast<size_t>(
      std::ranges::count_if(*subscribers, [](const auto& each) { return !each.expired(); }));
}

}  // namespace

Bonds Bonds::Count() {
  const auto& runtime = Platform::Runtime::Current();
  const auto& application = Platform::Application::Current();
  Bonds bonds;
  for (const auto& run : runtime._routines._runs)
    bonds.Routines += Platform::RoutineHandle(run).IsRunning() ? 1 : 0;
  for (const auto& phase : runtime._phases)
    bonds.Subscriptions += HandlersOf(phase);
  bonds.Subscriptions += HandlersOf(application.Paused) + HandlersOf(application.FocusChanged) +
                         HandlersOf(application.Quitting);
  for (const auto* const transform : runtime.FindAll<Platform::Transform>(true)) {
    bonds.Subscriptions += HoldersOf(transform->Object());
    for (const auto* const component : transform->Object().GetAll<Platform::Component>())
      bonds.Subscriptions += HoldersOf(*component);
  }
  return bonds;
}

}  // namespace Robot
