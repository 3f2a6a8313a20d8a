#pragma once

#include "platform/scene/component.h"
#include "platform/scene/handle.h"

namespace Platform {
class Animator;
}

namespace Ostrel::Vantic {

// Advances an animation by a random time, so that copies of an object don't move in step.
class AnimationRandomizer : public Platform::Component {
 public:
  void OnEnabled() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::Animator> _animator;
  float _randomTimeSeconds = 10;
};

}  // namespace Ostrel::Vantic
