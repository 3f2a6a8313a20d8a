#include <string>

#include "app/contract/extended_behaviour.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/handle.h"
#include "platform/scene/scene_event.h"

namespace Brannick::App {
namespace {

// Lets a button or an animation run several actions with a single call.
class VanticEventRouter : public ExtendedBehaviour {
 public:
  void TryInvoke() { _event(); }

  void Describe(Platform::Fields& fields) override;

 private:
  Platform::SceneEvent<> _event;
};

// When the clip `_clip` ends, this jumps to the end of the clip after it.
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
  _animator->Update(0);  // shows the change in this frame already
}

void SkipNext::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.SameObject(FIELDS(_animator));
  fields(FIELDS(_clip));
}

}  // namespace Brannick::App
