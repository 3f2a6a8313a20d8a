#include "app/screens/layout_helpers.h"

#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::App {
namespace {

const Platform::Registered<VanticEventRouter, SkipNext> registered;

}  // namespace

void VanticEventRouter::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_event));
  fields.Call("TryInvoke", &VanticEventRouter::TryInvoke);
}

void SkipNext::CustomAwake() {
  ExtendedBehaviour::CustomAwake();
  if (_animator) _animator->Left().Add({this, &SkipNext::OnStateExit});
}

void SkipNext::OnStateExit(const Platform::AnimationClip& clip) {
  if (clip.Name != _clip) return;
  const auto next = _animator->CurrentClip(clip.Layer);
  if (!next) return;
  _animator->Play(next.Clip->Name, 1);
  _animator->Update(0);  // seen in this frame already
}

void SkipNext::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.SameObject(FIELDS(_animator));
  fields(FIELDS(_clip));
}

}  // namespace Brannick::App
