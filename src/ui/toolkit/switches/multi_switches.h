#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "platform/effects/gradient.h"
#include "platform/math/vector.h"
#include "platform/ui/button.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Ostrel::Vantic {
class OstrelButton;
}
namespace Platform {
class Animator;
class CanvasGroup;
class Component;
class GameObject;
class Graphic;
class Image;
class Material;
class ParticleSystem;
class RectTransform;
class Sprite;
class SpriteRenderer;
class TrailRenderer;
class Transform;
class TweenAnimation;
}  // namespace Platform

// Switches for different properties of objects and components.
namespace Brannick::Ui {

class PlayAudio;

// Has an object for each state, and shows only the one of the current state.
class MultiSwitchGameObjectActive
    : public MultiSwitchWithArray<Platform::Handle<Platform::GameObject>> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetObject(const Platform::Handle<Platform::GameObject>& object, bool value, Mode) override;
};

class MultiSwitchComponentEnabled
    : public MultiSwitchWithArray<Platform::Handle<Platform::Component>> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetObject(const Platform::Handle<Platform::Component>& object, bool value, Mode) override;
};

class MultiSwitchButtonInteractable
    : public MultiSwitchWithArray<Platform::Handle<Ostrel::Vantic::OstrelButton>> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetObject(const Platform::Handle<Ostrel::Vantic::OstrelButton>& object, bool value,
                 Mode) override;
};

class MultiSwitchCanvasGroup
    : public MultiSwitchWithArray<Platform::Handle<Platform::CanvasGroup>> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetObject(const Platform::Handle<Platform::CanvasGroup>& object, bool value, Mode) override;
};

// Plays the tween of the state from its beginning.
class MultiSwitchTweenRestart
    : public MultiSwitchWithArray<Platform::Handle<Platform::TweenAnimation>> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetObject(const Platform::Handle<Platform::TweenAnimation>& object, bool value,
                 Mode) override;
};

// The animator has a parameter for each state. This class sets the parameter of the current state
// to true and the others to false. An animator forgets its parameters while it is disabled, so this
// class can set them again afterwards.
class MultiSwitchAnimatorBool : public MultiSwitchWithArray<std::string> {
 public:
  using MultiSwitch::SetState;
  void SetState(int value, Mode animationMode) override {
    MultiSwitchWithArray::SetState(value, animationMode);
  }
  void SetStateAndPersistence(int value, bool persistsAfterDisable);
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;
  void CustomOnDisable() override;
  void SetObject(const std::string& name, bool value, Mode) override;

 private:
  Platform::Handle<Platform::Animator> _animator;
  bool _persistStateAfterDisable = true;

  // Set at run time, not by layouts.
  Base::OrderedMap<std::string, bool> _animatorValues;
};

// Writes the number of the state into a parameter of the animator.
class MultiSwitchAnimatorInt : public BasicMultiSwitch {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetStateInternal(int oldValue, int newValue, Mode) override;

 private:
  Platform::Handle<Platform::Animator> _animator;
  std::string _stateName;
};

class MultiSwitchAudio : public BasicMultiSwitch {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetStateInternal(int oldValue, int newValue, Mode) override;

 private:
  std::vector<Platform::Handle<PlayAudio>> _audio;
};

// The base class of the following switches, which set one property of one target. The target is set
// in the layout, or else is on the same object.
template <class Target, class Value>
class MultiSwitchValue : public BasicMultiSwitch {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetStateInternal(int oldValue, int newValue, Mode) override {
    const Value* const value = NewEntry(_values, oldValue, newValue);
    if (value && _target) Apply(*_target, *value);
  }
  virtual void Apply(Target& target, const Value& value) = 0;

 private:
  Platform::Handle<Target> _target;
  std::vector<Value> _values;
};

#define VALUE_SWITCH(Name, Target, Value)                    \
  class Name : public MultiSwitchValue<Target, Value> {      \
   protected:                                                \
    void Apply(Target& target, const Value& value) override; \
  }

struct RectTransformConfig {
  Platform::Vector2 _sizeDelta;
  Platform::Vector2 _anchoredPosition;

  void Describe(Platform::Fields& fields);
};

struct ColorMinMax {
  Platform::Color Color1;
  Platform::Color Color2;

  void Describe(Platform::Fields& fields);
};

using MaterialPointer = std::shared_ptr<Platform::Material>;
using SpritePointer = std::shared_ptr<Platform::Sprite>;

VALUE_SWITCH(MultiSwitchCanvasGroupAlpha, Platform::CanvasGroup, float);
VALUE_SWITCH(MultiSwitchAnchoredPosition, Platform::RectTransform, Platform::Vector2);
VALUE_SWITCH(MultiSwitchScale, Platform::Transform, Platform::Vector3);
VALUE_SWITCH(MultiSwitchRectTransformSizeDelta, Platform::RectTransform, Platform::Vector2);
VALUE_SWITCH(MultiSwitchRectTransformDimensions, Platform::RectTransform, RectTransformConfig);
VALUE_SWITCH(MultiSwitchColor, Platform::Graphic, Platform::Color);
VALUE_SWITCH(MultiSwitchButtonLook, Platform::Button, Platform::ButtonLook);
VALUE_SWITCH(MultiSwitchMaterial, Platform::Graphic, MaterialPointer);
VALUE_SWITCH(MultiSwitchSprite, Platform::Image, SpritePointer);
VALUE_SWITCH(MultiSwitchSpriteRenderedSprite, Platform::SpriteRenderer, SpritePointer);
VALUE_SWITCH(MultiSwitchSpriteRendererColor, Platform::SpriteRenderer, Platform::Color);
VALUE_SWITCH(MultiSwitchTrailColor, Platform::TrailRenderer, Platform::Gradient);
VALUE_SWITCH(MultiSwitchParticleStartColor, Platform::ParticleSystem, Platform::Color);
VALUE_SWITCH(MultiSwitchParticleStartColorRandomBetweenTwoColors, Platform::ParticleSystem,
             ColorMinMax);
VALUE_SWITCH(MultiSwitchParticleColorOverLifeTime, Platform::ParticleSystem, Platform::Gradient);
#undef VALUE_SWITCH

// Gives several graphics the colour of the state.
class MultiSwitchColorMultipleGraphics : public BasicMultiSwitch {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetStateInternal(int oldValue, int newValue, Mode) override;

 private:
  std::vector<Platform::Handle<Platform::Graphic>> _graphics;
  std::vector<Platform::Color> _colors;
};

}  // namespace Brannick::Ui
