#pragma once

#include <vector>

#include "battle/scene/heroes/hero_behaviour_base.h"
#include "platform/frame/routine.h"

namespace Platform {
class CanvasGroup;
class Label;
}  // namespace Platform

namespace Brannick::BattleScene {

// A number that floats up from a combatant, with the type of the health change below it.
class AttackNumbersVisualizer : public SceneObject {
 public:
  using Records = std::vector<Battle::Ref<const Battle::CommandChangeHealth>>;
  using Action = Base::Callback<void()>;

  struct Manner {
    float Scale = 1;
    bool IsAlone = true;     // false if older numbers are visible, which must first make room
    bool HasFreeTop = true;  // whether there is free space between the corner displays
  };
  // Shows the sum of these health changes, which must all have the same type.
  void Setup(const Records& records, Manner manner, Action onAnimationFinished);
  // Returns the number's upper edge. The combatant's next older number must stay above it.
  float Top() const { return _top; }
  // Moves above `edge` to make room for a newer number. Fades out instead if there is too little
  // space, or if called again.
  void RiseAbove(float edge);
  void Describe(Platform::Fields& fields) override;

 private:
  void Float(bool isAlone);
  float Ceiling() const;
  void AnimationFinished() { _onAnimationFinished(); }

  Platform::Handle<Platform::Label> _numbers;
  Platform::Handle<Platform::Label> _info;
  Platform::Handle<Platform::CanvasGroup> _canvasGroup;
  float _animationSeconds = 0.9F;
  float _rise = 16;

  // Set at run time, not by layouts.
  float _scale = 1;
  float _top = 0;  // the upper edge after rising
  bool _hasMadeRoom = false;
  bool _hasFreeTop = true;
  Action _onAnimationFinished;
};

// Shows the numbers of one combatant one after another. Waiting numbers of the same type are added
// up.
class AttackNumbersAnimator : public VanticHeroBehaviourBase<Battle::CommandChangeHealth> {
 public:
  void SetPool(VanticBattleHero::Pool pool) { _pool = std::move(pool); }
  void ReturnToPool();
  void Describe(Platform::Fields& fields) override;

 protected:
  void Show(const Battle::CommandChangeHealth& command) override;

 private:
  Platform::Routine PlayAnimations();
  bool HasFreeTop() const;
  void GenerateLabel(const AttackNumbersVisualizer::Records& records);
  void ReturnLabel(AttackNumbersVisualizer& label);
  void MakeRoom(const AttackNumbersVisualizer& newest) const;

  Platform::Handle<Platform::Transform> _positioner;
  float _nextDelay = 0.2F;
  float _scale = 1;  // size of the floating numbers

  // Set at run time, not by layouts.
  VanticBattleHero::Pool _pool;
  std::vector<Platform::Handle<AttackNumbersVisualizer>> _instances;
  std::vector<AttackNumbersVisualizer::Records> _commandsToPlay;
  Platform::RoutineHandle _playAnimationsEnumerator;
};

}  // namespace Brannick::BattleScene
