#include "ui/toolkit/looks/animator_callback_helper.h"

#include <algorithm>

#include "base/format.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<AnimatorCallbackHelper> registered;

}  // namespace

void AnimatorCallbackHelper::SetTrigger(const std::string& triggerName, Action onEnded) {
  GLog::Info(Base::Format("[ANIMATOR_CALLBACK] {0}: Animation started: {1}", Object().Name(),
                          triggerName));
  if (triggerName.empty() || !_animator) return onEnded();
  auto& listeners = _eventNamesToListeners[triggerName];
  if (std::ranges::find(listeners, onEnded) == listeners.end()) {
    listeners.push_back(std::move(onEnded));
  }
  _animator->SetTrigger(triggerName);
}

void AnimatorCallbackHelper::InvokeAnimationEventCallbacks(const std::string& message) {
  GLog::Info(
      Base::Format("[ANIMATOR_CALLBACK] {0}: Animation finished: {1}", Object().Name(), message));
  auto* const found = _eventNamesToListeners.Find(message);
  if (!found) return;
  // Listeners that are added during these calls wait for the next animation.
  const std::vector<Action> listeners = std::exchange(*found, {});
  GLog::Info(Base::Format("[ANIMATOR_CALLBACK] {0}: Amount of listeners {1}", Object().Name(),
                          listeners.size()));
  for (const Action& listener : listeners)
    listener();
}

void AnimatorCallbackHelper::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.SameObject(FIELDS(_animator));
  fields.Call("InvokeAnimationEventCallbacks",
              &AnimatorCallbackHelper::InvokeAnimationEventCallbacks);
  fields.Cue({.On = Platform::AnimationCue::Cause::AnyTrigger,
              .Events = {"InvokeAnimationEventCallbacks"}});
}

}  // namespace Brannick::Ui
