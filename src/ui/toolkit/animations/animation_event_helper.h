#pragma once

#include "app/contract/extended_behaviour.h"
#include "platform/scene/scene_event.h"

namespace Brannick::Ui {

// Clips call it at a certain moment, and it calls what the layout has bound to that.
class AnimationEventHelper : public ExtendedBehaviour {
 public:
  void InvokeEvent() { _event(); }
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::SceneEvent<> _event;
};

}  // namespace Brannick::Ui
