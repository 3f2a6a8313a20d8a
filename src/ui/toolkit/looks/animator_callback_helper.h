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

// Sets an animator's triggers and says when their animations have ended.
class AnimatorCallbackHelper : public ExtendedBehaviour {
 public:
  using Action = Base::Callback<void()>;

  // Ends at once where there is nothing to play. The same action is called once, however often it
  // was asked for meanwhile.
  void SetTrigger(const std::string& triggerName, Action onEnded);
  // For the animation, with the name of its trigger.
  void InvokeAnimationEventCallbacks(const std::string& message);
  const Platform::Handle<Platform::Animator>& Animator() const { return _animator; }

  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Animator> _animator;

  // At run time.
  Base::OrderedMap<std::string, std::vector<Action>> _eventNamesToListeners;
};

}  // namespace Brannick::Ui
