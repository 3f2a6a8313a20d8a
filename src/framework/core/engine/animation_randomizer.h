#pragma once

#include "platform/scene/component.h"
#include "platform/scene/handle.h"

namespace Platform {
class Animator;
}

namespace Ostrel::Vantic {

// Starts an animation at some point of it, so that copies don't play in step.
class AnimationRandomizer : public Platform::Component {
 public:
  void OnEnabled() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Animator> _animator;
  float _randomTimeSeconds = 10;
};

}  // namespace Ostrel::Vantic
