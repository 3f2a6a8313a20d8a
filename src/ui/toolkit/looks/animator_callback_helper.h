#pragma once

#include <string>
#include <vector>

#include "app/contract/extended_behaviour.h"
#include "base/callback.h"
#include "base/ordered_map.h"
#include "platform/scene/handle.h"

namespace Platform {
class Animator;
}

namespace Brannick::Ui {

// Sets triggers of an animator and calls back when their animations have ended.
class AnimatorCallbackHelper : public ExtendedBehaviour {
 public:
  using Action = Base::Callback<void()>;

  // Calls back at once if there is nothing to play. If the same action is passed again before the
  // animation ends, it is still called only once.
  void SetTrigger(const std::string& triggerName, Action onEnded);
  // Called by the animation, with the name of its trigger.
  void InvokeAnimationEventCallbacks(const std::string& message);
  const Platform::Handle<Platform::Animator>& Animator() const { return _animator; }

  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Animator> _animator;

  // Set at run time, not by layouts.
  Base::OrderedMap<std::string, std::vector<Action>> _eventNamesToListeners;
};

}  // namespace Brannick::Ui
