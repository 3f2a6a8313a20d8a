/*
 * Shows a control's state as a colour tint or as an animation. DoStateTransition looks up the
 * colour and the trigger for the state and calls both hooks; ColorTintTransition and
 * AnimationTransition each implement one and leave the other empty. The tint goes to the graphics
 * that a MultiImageTargetGraphics on the same object lists, and the trigger goes to the animator
 * of a CustomAnimatorProvider there. If that component is missing or the object is inactive, the
 * state change has no effect here.
 */
#include "framework/core/engine/ostrel_transition.h"

#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/graphic.h"

namespace Ostrel::Vantic {
namespace {

const Platform::Registered<OstrelTransition, ColorTintTransition, AnimationTransition,
                           CustomAnimatorProvider, MultiImageTargetGraphics,
                           MultiImageTargetGraphicsGetter, MultiImageTargetGraphicsList>
    registered;

}  // namespace

void OstrelTransition::DoStateTransition(const Platform::SelectionColors& colors,
                                         const Platform::SelectionTriggers& triggers,
                                         Platform::SelectionState state, bool instant) {
  DoColorTint(colors.Of(state), colors.Multiplier, colors.FadeDuration, instant);
  DoAnimation(triggers, triggers.Of(state));
}

void MultiImageTargetGraphicsGetter::Describe(Platform::Fields& fields) {
  MultiImageTargetGraphics::Describe(fields);
  fields.SameObject(FIELDS(_transform));
  fields(FIELDS(_useCache));
}

// Collects the graphics on the first call and, with `_useCache`, returns that same list from then
// on. Graphics added to the object later are then not tinted. Without the cache, each call
// searches the children again, and the returned reference shows the new contents.
const MultiImageTargetGraphics::List& MultiImageTargetGraphicsGetter::Graphics() {
  if (_useCache && _isCached) return _graphics;
  _graphics.clear();
  if (_transform) {
    for (Platform::Graphic* const graphic :
         _transform->Object().GetAllInChildren<Platform::Graphic>())
      _graphics.emplace_back(graphic);
  }
  // Set even if `_transform` is null, so an empty result is cached too.
  _isCached = true;
  return _graphics;
}

void MultiImageTargetGraphicsList::Describe(Platform::Fields& fields) {
  MultiImageTargetGraphics::Describe(fields);
  fields(FIELDS(_graphics));
}

void ColorTintTransition::DoColorTint(const Platform::Color& color, float colorMultiplier,
                                      float fadeDuration, bool instant) {
  if (!Object().IsActiveInHierarchy()) return;
  auto* const targets = Object().Get<MultiImageTargetGraphics>();
  if (!targets) return;
  // The multiplier is applied once, before the loop, so all targets fade to the same colour.
  const Platform::Color tint = color * colorMultiplier;
  for (const auto& graphic : targets->Graphics()) {
    // Handles in a cached or laid-out list can be empty, so each one is checked. An instant change
    // is a fade of length 0.
    if (graphic) graphic->CrossFadeColor(tint, instant ? 0 : fadeDuration, true, true);
  }
}

void CustomAnimatorProvider::Describe(Platform::Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(_animator));
}

Platform::Animator* CustomAnimatorProvider::Animator() const {
  return _animator.Get();
}

void AnimationTransition::DoAnimation(const Platform::SelectionTriggers& triggers,
                                      std::string_view triggerName) {
  // An empty name means that the state has no animation; the triggers set earlier are then left
  // alone.
  if (!Object().IsActiveInHierarchy() || triggerName.empty()) return;
  const auto* const provider = Object().Get<CustomAnimatorProvider>();
  Platform::Animator* const animator = provider ? provider->Animator() : nullptr;
  if (!animator || !animator->IsActiveAndEnabled() || !animator->HasGraph()) return;
  // Clears pending triggers first. Otherwise, one from an earlier state that the animator hasn't
  // consumed yet could still fire and compete with the new one. The new trigger may be among those
  // cleared, so it has to be set after the loop.
  for (const std::string& other :
       {triggers.Normal, triggers.Pressed, triggers.Highlighted, triggers.Disabled})
    animator->ResetTrigger(other);
  animator->SetTrigger(triggerName);
}

}  // namespace Ostrel::Vantic
