#pragma once

#include <array>
#include <vector>

#include "battle/scene/items/item_behaviours.h"

namespace Brannick::BattleScene {

// A bomb goes off. What it causes is held back and released at the moments at which its blast gets
// there; whatever is left is released when the blast is over, in the order of the records.
class DestroyBombBehaviourBase
    : public WaitForEndAnimationBehaviourBase<Battle::CommandDestroyItem, Battle::ItemBase>,
      public IVanticItemDestroyBehaviour {
 public:
  void Init(VanticItemBase& vanticItem) override;
  bool IsDestroyAnimationEnded() const override { return _isOver; }
  // Moments of its clip.
  void OnDestroyAnimationUnblockOtherAnimations() { OnEndAnimation(); }
  void OnDestroyAnimationEnded() {}
  void Describe(Platform::Fields& fields) override;

 protected:
  DestroyBombBehaviourBase() : WaitForEndAnimationBehaviourBase("Explode") {}

  virtual Platform::Routine Explode() = 0;

  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandDestroyItem> command) override;
  void DoAfterCommandExecutionConfirmed(const Battle::CommandDestroyItem& command) override;

  const Battle::CommandDestroyItem& Command() const { return *_command; }
  size_t CommandsCount() const { return _isReleased.size(); }
  bool IsReleased(size_t index) const { return _isReleased[index]; }
  // Null for a record of another kind.
  const Battle::CommandDestroyItem* DestructionAt(size_t index) const;
  void Release(size_t index);
  // All but destructions, the last one first.
  void ReleaseOthers();
  void ReleaseRest();
  float Speed() const;
  VanticGrid& Grid() const { return VanticItem().VanticGrid(); }
  // Of the bomb, in the space of the effects.
  Platform::Vector2 Place() const;

 private:
  void Finish();

  std::string _battleDestroyGridItemsAnimationsSpeedName = "BattleDestroyGridItemsAnimationsSpeed";

  // At run time.
  Battle::Ref<const Battle::CommandDestroyItem> _command;
  std::vector<bool> _isReleased;
  bool _isOver = true;
};

// Rocket parts fly from the bomb along its rows and columns, and destroy what they pass.
class DestroyDiodeBombBehaviour : public DestroyBombBehaviourBase {
 public:
  enum class RocketPartDirection : int32_t { Left, Right, Up, Down };
  struct RocketPartData {
    RocketPartDirection Direction = RocketPartDirection::Left;
    Battle::Point2Int Offset;  // of the slot where it starts
  };

 protected:
  Platform::Routine Explode() override;

 private:
  struct Entry {
    size_t Index;
    float Distance;  // from where its part starts
  };

  std::vector<Entry> TakeEntries() const;
  void ShowBeams() const;

  float _partSpeed = 2000;  // units in a second
  float _minDistance = 70;  // how far ahead of itself a part reaches

  // At run time.
  std::vector<RocketPartData> _rocketPartsData;  // of the bomb's kind
};

// One blast for all around it.
class DestroyRadialBombBehaviour : public DestroyBombBehaviourBase {
 protected:
  Platform::Routine Explode() override;
};

// A blast for the neighbours, and a projectile for what lies farther away.
class DestroySmallCrossBombBehaviour : public DestroyBombBehaviourBase {
 public:
  // In seconds, for a battle at the usual speed.
  void SetProjectileTime(float seconds) { _projectileAnimationTime = seconds; }
  void Describe(Platform::Fields& fields) override;

 protected:
  Platform::Routine Explode() override;

 private:
  Platform::Routine Fly(size_t index);

  float _projectileAnimationTime = 1;
};

// Lightning strikes each tile of its colour, one after another; then all of them burst.
class DestroyColorBombBehaviour : public DestroyBombBehaviourBase {
 public:
  // In seconds, for a battle at the usual speed.
  void SetTimes(float lightningDuration, float delayBetween, float additionalWait) {
    _lightningDuration = lightningDuration;
    _lightningDelayBetween = delayBetween;
    _additionalWaitTimeAfterAllLightning = additionalWait;
  }
  void Describe(Platform::Fields& fields) override;

 protected:
  Platform::Routine Explode() override;

 private:
  // Tells how long it takes until all have struck.
  float CreateLightnings();
  Platform::Routine Strike(size_t index, float delay, float lightningTime);
  void PlayBounce(size_t index, AnimationStateEnum state) const;

  float _lightningDuration = 0.5F;
  float _lightningDelayBetween = 0.25F;
  float _additionalWaitTimeAfterAllLightning = 1;

  // At run time.
  bool _isExploding = false;  // and no tile may begin to shake any more
};

// A circle grows over the whole board and destroys what it reaches.
class DestroyGiantColorBombBehaviour : public DestroyBombBehaviourBase {
 protected:
  Platform::Routine Explode() override;

 private:
  float _destroyRadius = 800;
  float _growTime = 0.8F;
};

// Puts the behaviour on the view that the bomb's kind goes off by.
void AddDestroyBombBehaviour(Platform::GameObject& object, const Battle::ItemBase& bomb);

}  // namespace Brannick::BattleScene
