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

// Has something grow for a moment and shrink again, some times over.
class BumpBehaviour : public SceneObject {
 public:
  // One that is under way goes on.
  void Bump();
  // Jumps to where the present movement leads.
  void Stop() { _bumpAnimation.Complete(); }

  void Describe(Platform::Fields& fields) override;

 private:
  void Grow();
  void Shrink();
  void EndBump();

  Platform::Handle<Platform::RectTransform> _rect;
  float _startScale = 1;
  float _scale = 1.15F;
  float _duration = 0.12F;                               // of each way
  int32_t _amountOfBumps = 1;                            // endless from 0 down
  Platform::Handle<Platform::Animator> _parentAnimator;  // would hold the scale

  // At run time.
  Platform::Tween _bumpAnimation;
  bool _bumping = false;
  bool _parentAnimatorSavedState = false;
  int32_t _amountOfBumpsLeft = 0;
};

}  // namespace Brannick::Ui
