/*
 * Whenever the component is enabled, moves its animator forward by a random number of seconds from
 * 0 up to `_randomTimeSeconds`.
 */
#include "framework/core/engine/animation_randomizer.h"

#include "platform/animation/animator.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Ostrel::Vantic {
namespace {

const Platform::Registered<AnimationRandomizer> registered;

}  // namespace

void AnimationRandomizer::Describe(Platform::Fields& fields) {
  Component::Describe(fields);
  fields.SameObject(FIELDS(_animator));
  fields(FIELDS(_randomTimeSeconds));
}

void AnimationRandomizer::OnEnabled() {
  // Without an animator there is nothing to advance, and the component has no effect.
  if (!_animator) return;
  _animator->Update(Platform::Host::Current().Random().Range(0.0F, _randomTimeSeconds));
}

}  // namespace Ostrel::Vantic
