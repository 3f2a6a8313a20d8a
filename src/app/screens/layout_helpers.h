#pragma once

#include <string>

#include "app/contract/extended_behaviour.h"
#include "platform/scene/handle.h"
#include "platform/scene/scene_event.h"

namespace Platform {
class Animator;
struct AnimationClip;
}  // namespace Platform

namespace Brannick::App {

// One name for several things that a button or an animation is to do.
class VanticEventRouter : public ExtendedBehaviour {
 public:
  void TryInvoke() { _event(); }

  void Describe(Platform::Fields& fields) override;

 private:
  Platform::SceneEvent<> _event;
};

// When a clip of the animator ends, the one after it is shown as it ends.
class SkipNext : public ExtendedBehaviour {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void OnStateExit(const Platform::AnimationClip& clip);

  Platform::Handle<Platform::Animator> _animator;
  std::string _clip;
};

}  // namespace Brannick::App
