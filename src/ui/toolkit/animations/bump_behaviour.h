#pragma once

#include <cstdint>

#include "app/contract/scene_object.h"
#include "platform/animation/tween.h"
#include "platform/scene/handle.h"

namespace Platform {
class Animator;
class RectTransform;
}  // namespace Platform

namespace Brannick::Ui {

// Makes a rectangle grow for a moment and shrink again, one or more times.
class BumpBehaviour : public SceneObject {
 public:
  // Does nothing during a bump.
  void Bump();
  // Jumps to the end of the current movement, which is either growing or shrinking. The remaining
  // movements still follow.
  void Stop() { _bumpAnimation.Complete(); }

  void Describe(Platform::Fields& fields) override;

 private:
  void Grow();
  void Shrink();
  void EndBump();

  Platform::Handle<Platform::RectTransform> _rect;
  float _startScale = 1;
  float _scale = 1.15F;
  float _duration = 0.12F;     // in seconds, for growing and again for shrinking
  int32_t _amountOfBumps = 1;  // endless if 0 or less
  // Disabled during a bump, because it would overwrite the scale.
  Platform::Handle<Platform::Animator> _parentAnimator;

  // Set at run time, not by layouts.
  Platform::Tween _bumpAnimation;
  bool _bumping = false;
  bool _parentAnimatorSavedState = false;
  int32_t _amountOfBumpsLeft = 0;
};

}  // namespace Brannick::Ui
