#pragma once

#include <vector>

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "platform/scene/handle.h"
#include "ui/cards/heroes/hero_slots.h"

namespace Platform {
class Animator;
}

namespace Brannick::Ui {

class MultiSwitch;
class TextSetter;

// Shows a hero as he is now, and with one more star.
class AscendComparison : public SceneObject {
 public:
  void Setup(const HeroPointer& hero) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<HeroInstanceCardBehaviour> _cardBase;
  Platform::Handle<HeroInstanceCardBehaviour> _cardNext;
  Platform::Handle<TextSetter> _maxLevel;
  Platform::Handle<TextSetter> _might;
  Platform::Handle<TextSetter> _attack;
  Platform::Handle<TextSetter> _defense;
  Platform::Handle<TextSetter> _health;
  Platform::Handle<TextSetter> _skill;
};

// The preview of an ascension, with the heroes who are given up for it. The player confirms it
// here.
class AscendPopup : public SceneObject {
 public:
  void Show(const HeroPointer& hero, const std::vector<HeroPointer>& required,
            Base::Callback<void()> onAscend);
  void Hide();
  bool IsActive() const;
  void OnClickAscend();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _multiSwitch;
  Platform::Handle<AscendComparison> _comparison;
  Platform::Handle<HeroSlotGridCollection> _grid;

  // Set at run time, not by layouts.
  Base::Callback<void()> _onAscend;
};

// The effect that plays while the server ascends the hero. The player can continue when the effect
// has ended and the server has answered.
class AscendEffectBehaviour : public SceneObject {
 public:
  void Setup(const HeroPointer& hero, Base::Callback<void()> onFinish);
  void SetWaitingForResponse(bool isWaiting);
  void SetAnimationEnded(bool hasEnded);
  bool CanContinue() const { return _isPlaying && !_waitingForResponse && _animationEnded; }
  void OnClickContinue();
  // Stops and hides the effect. Called if the server refuses, and at the end.
  void Cancel();
  void Describe(Platform::Fields& fields) override;

 private:
  void OnComplete() const;

  Platform::Handle<MultiSwitch> _shownSwitch;
  Platform::Handle<MultiSwitch> _continueSwitch;
  Platform::Handle<AscendComparison> _comparison;
  Platform::Handle<Platform::Animator> _animator;

  // Set at run time, not by layouts.
  Base::Callback<void()> _onFinish;
  bool _isPlaying = false;
  bool _waitingForResponse = false;
  bool _animationEnded = false;
};

}  // namespace Brannick::Ui
