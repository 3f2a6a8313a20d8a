// This file is compiled without access control, since it counts private members that nothing else
// needs to read.
#include "tests/robot/held_references.h"

#include <algorithm>

#include "platform/device/application.h"
#include "platform/fields/class_info.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "ui/cards/offers/offer_sections.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"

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

HeldReferences HeldReferences::Count() {
  const auto& runtime = Platform::Runtime::Current();
  const auto& application = Platform::Application::Current();
  HeldReferences references;
  for (const auto& run : runtime._routines._runs)
    references.Routines += Platform::RoutineHandle(run).IsRunning() ? 1 : 0;
  for (const auto* const countdown : runtime.FindAll<Brannick::Ui::GenericTimerBehaviour>(true))
    references.Routines -= countdown->_ticking.IsRunning() ? 1 : 0;
  for (const auto* const offers : runtime.FindAll<Brannick::Ui::OffersSectionBehaviour>(true))
    references.Routines -= offers->_refresh.IsRunning() ? 1 : 0;
  const auto add = [&](const std::string& place, size_t held) {
    size_t& most = references.PerObject[place];
    most = std::max(most, held);
    return held;
  };
  for (const auto& phase : runtime._phases)
    references.Subscriptions += add("frames", HandlersOf(phase));
  references.Subscriptions +=
      add("application", HandlersOf(application.Paused) + HandlersOf(application.FocusChanged) +
                             HandlersOf(application.Quitting));
  for (const auto* const transform : runtime.FindAll<Platform::Transform>(true)) {
    const Platform::GameObject& object = transform->Object();
    const std::string path = object.Path();
    add("parts of " + path, object.ChildCount());
    references.Subscriptions += add(path, HoldersOf(object));
    for (const auto* const component : object.GetAll<Platform::Component>()) {
      references.Subscriptions +=
          add(path + ":" + std::string(component->Class().Name()), HoldersOf(*component));
    }
  }
  return references;
}

std::string HeldReferences::GrowthSince(const HeldReferences& before, size_t most) const {
  std::string growth;
  for (const auto& [place, held] : PerObject) {
    const auto old = before.PerObject.find(place);
    if (old == before.PerObject.end() || held <= old->second + most) continue;
    growth += std::to_string(old->second) + " -> " + std::to_string(held) + " " + place + "\n";
  }
  return growth;
}

}  // namespace Robot
