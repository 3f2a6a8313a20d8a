#include "ui/toolkit/animations/bump_behaviour.h"

#include "platform/animation/animator.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<BumpBehaviour> registered;

Platform::Vector3 Uniform(float scale) {
  return {scale, scale, scale};
}

}  // namespace

void BumpBehaviour::Bump() {
  if (std::exchange(_bumping, true)) return;
  _amountOfBumpsLeft = _amountOfBumps;
  if (_parentAnimator) {
    _parentAnimatorSavedState = _parentAnimator->IsEnabled();
    _parentAnimator->SetEnabled(false);
  }
  Grow();
}

// The first bump starts at the current scale, later ones at `_startScale`.
void BumpBehaviour::Grow() {
  if (_bumpAnimation) {
    _bumpAnimation.ChangeValues(Uniform(_startScale), Uniform(_scale), _duration);
  } else {
    _bumpAnimation =
        Platform::Tweens::Scale(*_rect, Uniform(_scale), _duration).SetEase(Platform::Ease::Linear);
  }
  _bumpAnimation.OnComplete({this, &BumpBehaviour::Shrink}).Play();
}

void BumpBehaviour::Shrink() {
  _bumpAnimation.ChangeValues(Uniform(_scale), Uniform(_startScale), _duration)
      .OnComplete({this, &BumpBehaviour::EndBump})
      .Play();
}

void BumpBehaviour::EndBump() {
  if (--_amountOfBumpsLeft != 0) return Grow();
  _bumping = false;
  if (_parentAnimator) _parentAnimator->SetEnabled(_parentAnimatorSavedState);
}

void BumpBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_rect));
  fields.Optional(FIELDS(_parentAnimator));
  fields(FIELDS(_startScale, _scale, _duration, _amountOfBumps));
  fields.Call("Bump", &BumpBehaviour::Bump);
}

}  // namespace Brannick::Ui
