/*
 * Applies states to objects, components, animators, sounds and effects. Switches based on
 * `MultiSwitchWithArray` get a call of `SetObject` for each existing entry, first with false for
 * the others and then with true for the selected one. Those based on `MultiSwitchValue` get one
 * call of `Apply` with the value of the new state. The remaining ones implement `SetStateInternal`
 * directly. The code that applies a state here ignores the animation mode, so `ForceInstant` makes
 * no difference.
 */
#include "ui/toolkit/switches/multi_switches.h"

#include "framework/core/engine/game_object_extensions.h"
#include "framework/core/engine/ostrel_button.h"
#include "platform/animation/animator.h"
#include "platform/animation/tween_animation.h"
#include "platform/effects/particle_system.h"
#include "platform/effects/trail_renderer.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/sprite_renderer.h"
#include "ui/toolkit/audio/play_audio.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<
    MultiSwitchGameObjectActive, MultiSwitchComponentEnabled, MultiSwitchButtonInteractable,
    MultiSwitchCanvasGroup, MultiSwitchTweenRestart, MultiSwitchAnimatorBool,
    MultiSwitchAnimatorInt, MultiSwitchAudio, MultiSwitchCanvasGroupAlpha,
    MultiSwitchAnchoredPosition, MultiSwitchScale, MultiSwitchRectTransformSizeDelta,
    MultiSwitchRectTransformDimensions, MultiSwitchColor, MultiSwitchButtonLook,
    MultiSwitchMaterial, MultiSwitchSprite, MultiSwitchSpriteRenderedSprite,
    MultiSwitchSpriteRendererColor, MultiSwitchTrailColor, MultiSwitchParticleStartColor,
    MultiSwitchParticleStartColorRandomBetweenTwoColors, MultiSwitchParticleColorOverLifeTime,
    MultiSwitchColorMultipleGraphics>
    registered;

}  // namespace

// For classes whose only field is the inherited `_objects`. `MultiSwitchWithArray` doesn't
// describe this list itself, so each subclass has to.
#define DESCRIBE_LIST(Name)                       \
  void Name::Describe(Platform::Fields& fields) { \
    BasicMultiSwitch::Describe(fields);           \
    fields.PerState(FIELDS(_objects));            \
  }
DESCRIBE_LIST(MultiSwitchGameObjectActive)
DESCRIBE_LIST(MultiSwitchComponentEnabled)
DESCRIBE_LIST(MultiSwitchButtonInteractable)
DESCRIBE_LIST(MultiSwitchCanvasGroup)
DESCRIBE_LIST(MultiSwitchTweenRestart)
#undef DESCRIBE_LIST

void MultiSwitchGameObjectActive::SetObject(const Platform::Handle<Platform::GameObject>& object,
                                            bool value, Mode) {
  // The handle needs no check here or in the similar methods below, as the base class skips empty
  // ones.
  Ostrel::Vantic::GameObjectExtensions::ChangeActive(object, value);
}

void MultiSwitchComponentEnabled::SetObject(const Platform::Handle<Platform::Component>& object,
                                            bool value, Mode) {
  object->SetEnabled(value);
}

void MultiSwitchButtonInteractable::SetObject(
    const Platform::Handle<Ostrel::Vantic::OstrelButton>& object, bool value, Mode) {
  object->SetInteractable(value);
}

void MultiSwitchCanvasGroup::SetObject(const Platform::Handle<Platform::CanvasGroup>& object,
                                       bool value, Mode) {
  // The group stays active when it is off, so input has to be turned off along with the alpha.
  object->SetAlpha(value ? 1 : 0);
  object->SetInteractable(value);
  object->SetBlocksRayCasts(value);
}

void MultiSwitchTweenRestart::SetObject(const Platform::Handle<Platform::TweenAnimation>& object,
                                        bool value, Mode) {
  // Tweens of other states are left as they are; nothing here stops or rewinds them.
  if (value) object->Restart();
}

void MultiSwitchAnimatorBool::SetStateAndPersistence(int value, bool persistsAfterDisable) {
  SetState(value, Mode::Default);
  // Read only when the object is enabled or disabled, so it doesn't affect the state just set.
  _persistStateAfterDisable = persistsAfterDisable;
}

void MultiSwitchAnimatorBool::SetObject(const std::string& name, bool value, Mode) {
  // An empty name stands for a state without a parameter. The base class only skips empty handles,
  // not empty strings.
  if (name.empty()) return;
  // Recorded even without an animator, because `CustomOnEnable` sets the parameters again from
  // this map.
  _animatorValues[name] = value;
  if (_animator) _animator->SetBool(name, value);
}

void MultiSwitchAnimatorBool::CustomOnEnable() {
  MultiSwitchWithArray::CustomOnEnable();
  // The state itself survived, so setting it again would count as no change and wouldn't reach the
  // animator. The recorded values, including the false ones, have to be written here.
  if (!_persistStateAfterDisable || !_animator) return;
  for (const auto& [name, value] : _animatorValues)
    _animator->SetBool(name, value);
}

void MultiSwitchAnimatorBool::CustomOnDisable() {
  MultiSwitchWithArray::CustomOnDisable();
  if (_persistStateAfterDisable) return;
  // Cleared before the state is reset, because `SetState` records values again: leaving state 2
  // for -1 enters every named parameter as false.
  _animatorValues.Clear();
  // Makes the next state count as a change. If state 2 were kept, setting 2 after enabling would
  // be ignored as a repetition.
  SetState(-1, Mode::Default);
}

void MultiSwitchAnimatorBool::Describe(Platform::Fields& fields) {
  MultiSwitchWithArray::Describe(fields);
  fields.PerState(FIELDS(_objects));
  fields.SameObject(FIELDS(_animator));
  fields(FIELDS(_persistStateAfterDisable));
}

void MultiSwitchAnimatorInt::SetStateInternal(int, int newValue, Mode) {
  // There is no list here, so every number is written, also -1 and a repeated state. This
  // `_stateName` is the animator's parameter, not the enumerator's name that `MultiSwitch` keeps
  // in a private field of the same name.
  if (_animator && !_stateName.empty()) _animator->SetInteger(_stateName, newValue);
}

void MultiSwitchAnimatorInt::Describe(Platform::Fields& fields) {
  BasicMultiSwitch::Describe(fields);
  fields.SameObject(FIELDS(_animator));
  fields(FIELDS(_stateName));
}

void MultiSwitchAudio::SetStateInternal(int oldValue, int newValue, Mode) {
  const auto* const audio = NewEntry(_audio, oldValue, newValue);
  // The entry may be missing, and so may the sound in it. Setting the same state again doesn't
  // replay the sound.
  if (audio && *audio) (*audio)->Play();
}

void MultiSwitchAudio::Describe(Platform::Fields& fields) {
  BasicMultiSwitch::Describe(fields);
  fields.PerState(FIELDS(_audio));
}

void MultiSwitchColorMultipleGraphics::SetStateInternal(int oldValue, int newValue, Mode) {
  const Platform::Color* const color = NewEntry(_colors, oldValue, newValue);
  // For a state without a colour, the graphics keep the one they have.
  if (!color) return;
  for (const auto& graphic : _graphics) {
    if (graphic) graphic->SetColor(*color);
  }
}

void MultiSwitchColorMultipleGraphics::Describe(Platform::Fields& fields) {
  BasicMultiSwitch::Describe(fields);
  fields(FIELDS(_graphics));
  fields.PerState(FIELDS(_colors));
}

// The body is only visible in this file. A class in another file that derives from
// `MultiSwitchValue` with a new pair of types has nothing to instantiate it from.
template <class Target, class Value>
void MultiSwitchValue<Target, Value>::Describe(Platform::Fields& fields) {
  BasicMultiSwitch::Describe(fields);
  fields.SameObject(FIELDS(_target));
  fields.PerState(FIELDS(_values));
}

void RectTransformConfig::Describe(Platform::Fields& fields) {
  fields(FIELDS(_sizeDelta, _anchoredPosition));
}

void ColorMinMax::Describe(Platform::Fields& fields) {
  fields(FIELDS(Color1, Color2));
}

// This and the following `Apply` methods run only if the state has changed and has a value, and
// the target exists. Otherwise, for example in state -1, the property keeps its last value.
void MultiSwitchCanvasGroupAlpha::Apply(Platform::CanvasGroup& target, const float& value) {
  target.SetAlpha(value);
}
void MultiSwitchAnchoredPosition::Apply(Platform::RectTransform& target,
                                        const Platform::Vector2& value) {
  target.SetAnchoredPosition(value);
}
void MultiSwitchScale::Apply(Platform::Transform& target, const Platform::Vector3& value) {
  target.SetLocalScale(value);
}
void MultiSwitchRectTransformSizeDelta::Apply(Platform::RectTransform& target,
                                              const Platform::Vector2& value) {
  target.SetSizeDelta(value);
}
// Each entry holds size and position together, so a single state change sets both.
void MultiSwitchRectTransformDimensions::Apply(Platform::RectTransform& target,
                                               const RectTransformConfig& value) {
  target.SetSizeDelta(value._sizeDelta);
  target.SetAnchoredPosition(value._anchoredPosition);
}
void MultiSwitchButtonLook::Apply(Platform::Button& target, const Platform::ButtonLook& value) {
  target.SetLook(value);
}
void MultiSwitchColor::Apply(Platform::Graphic& target, const Platform::Color& value) {
  target.SetColor(value);
}
// The base class checks that the state has an entry, not what is in it: an empty pointer is passed
// on as it is. The same holds for the sprites below.
void MultiSwitchMaterial::Apply(Platform::Graphic& target, const MaterialPointer& value) {
  target.SetMaterial(value);
}
void MultiSwitchSprite::Apply(Platform::Image& target, const SpritePointer& value) {
  target.SetSprite(value);
}
void MultiSwitchSpriteRenderedSprite::Apply(Platform::SpriteRenderer& target,
                                            const SpritePointer& value) {
  target.SetSprite(value);
}
void MultiSwitchSpriteRendererColor::Apply(Platform::SpriteRenderer& target,
                                           const Platform::Color& value) {
  target.SetColor(value);
}
void MultiSwitchTrailColor::Apply(Platform::TrailRenderer& target,
                                  const Platform::Gradient& value) {
  target.SetColors(value);
}
void MultiSwitchParticleStartColor::Apply(Platform::ParticleSystem& target,
                                          const Platform::Color& value) {
  target.SetStartColor(value);
}
// Sets the same property as `MultiSwitchParticleStartColor`, but from two colours. If both
// switches have the same target, the one that applies its state last decides.
void MultiSwitchParticleStartColorRandomBetweenTwoColors::Apply(Platform::ParticleSystem& target,
                                                                const ColorMinMax& value) {
  target.SetStartColor({value.Color1, value.Color2});
}
void MultiSwitchParticleColorOverLifeTime::Apply(Platform::ParticleSystem& target,
                                                 const Platform::Gradient& value) {
  target.SetColorOverLifetime(value);
}

}  // namespace Brannick::Ui
