#pragma once

#include "app/contract/extended_behaviour.h"
#include "platform/scene/scene_event.h"

namespace Brannick::Ui {

// Lets an animation clip call the operations that the layout has bound to `_event`.
class AnimationEventHelper : public ExtendedBehaviour {
 public:
  void InvokeEvent() { _event(); }
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::SceneEvent<> _event;
};

}  // namespace Brannick::Ui
