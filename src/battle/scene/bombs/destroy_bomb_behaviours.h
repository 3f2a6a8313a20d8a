#pragma once

#include <array>
#include <vector>

#include "battle/scene/items/item_behaviours.h"

namespace Brannick::BattleScene {

// Explodes a bomb. The items that the blast hits only burst when it reaches them. At the end of the
// blast, the remaining consequences of the explosion are shown in order.
class DestroyBombBehaviourBase
    : public WaitForEndAnimationBehaviourBase<Battle::CommandDestroyItem, Battle::ItemBase>,
      public IVanticItemDestroyBehaviour {
 public:
  void Init(VanticItemBase& vanticItem) override;
  bool IsDestroyAnimationEnded() const override { return _isOver; }
  // Called by events in the animation clip.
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
  // Returns the consequence of the explosion with this index, or null if it isn't the destruction
  // of an item.
  const Battle::CommandDestroyItem* DestructionAt(size_t index) const;
  void Release(size_t index);
  // Plays all consequences of the explosion that don't destroy an item, the last one first.
  void ReleaseOthers();
  void ReleaseRest();
  float Speed() const;
  VanticGrid& Grid() const { return VanticItem().VanticGrid(); }
  // Returns the bomb's position, relative to the container of the effects.
  Platform::Vector2 Place() const;

 private:
  void Finish();

  std::string _battleDestroyGridItemsAnimationsSpeedName = "BattleDestroyGridItemsAnimationsSpeed";

  // Set at run time, not by layouts.
  Battle::Ref<const Battle::CommandDestroyItem> _command;
  std::vector<bool> _isReleased;
  bool _isOver = true;
};

// Sends rocket parts along the bomb's rows and columns. They destroy the items that they pass.
class DestroyDiodeBombBehaviour : public DestroyBombBehaviourBase {
 public:
  enum class RocketPartDirection : int32_t { Left, Right, Up, Down };
  struct RocketPartData {
    RocketPartDirection Direction = RocketPartDirection::Left;
    Battle::Point2Int Offset;  // from the bomb to the slot where the part starts
  };

 protected:
  Platform::Routine Explode() override;

 private:
  struct Entry {
    size_t Index;
    float Distance;  // from the item to the start of its rocket part
  };

  std::vector<Entry> TakeEntries() const;
  void ShowBeams() const;

  float _partSpeed = 2000;  // units per second
  float _minDistance = 70;  // how far ahead of itself a rocket part destroys items

  // Set at run time, not by layouts.
  std::vector<RocketPartData> _rocketPartsData;  // depends on the kind of bomb
};

// Destroys everything around the bomb with a single blast.
class DestroyRadialBombBehaviour : public DestroyBombBehaviourBase {
 protected:
  Platform::Routine Explode() override;
};

// Destroys the neighbours with a blast, and an item farther away with a projectile.
class DestroySmallCrossBombBehaviour : public DestroyBombBehaviourBase {
 public:
  // In seconds, at normal battle speed.
  void SetProjectileTime(float seconds) { _projectileAnimationTime = seconds; }
  void Describe(Platform::Fields& fields) override;

 protected:
  Platform::Routine Explode() override;

 private:
  Platform::Routine Fly(size_t index);

  float _projectileAnimationTime = 1;
};

// Strikes each tile of the bomb's colour with lightning, one after another. Then all of them burst.
class DestroyColorBombBehaviour : public DestroyBombBehaviourBase {
 public:
  // In seconds, at normal battle speed.
  void SetTimes(float lightningDuration, float delayBetween, float additionalWait) {
    _lightningDuration = lightningDuration;
    _lightningDelayBetween = delayBetween;
    _additionalWaitTimeAfterAllLightning = additionalWait;
  }
  void Describe(Platform::Fields& fields) override;

 protected:
  Platform::Routine Explode() override;

 private:
  // Starts the lightning. Returns the seconds until the bomb explodes, after all its tiles have
  // been struck.
  float CreateLightnings();
  Platform::Routine Strike(size_t index, float delay, float lightningTime);
  void PlayBounce(size_t index, AnimationStateEnum state) const;

  float _lightningDuration = 0.5F;
  float _lightningDelayBetween = 0.25F;
  float _additionalWaitTimeAfterAllLightning = 1;

  // Set at run time, not by layouts.
  bool _isExploding = false;  // if true, no more tiles start to shake
};

// Grows a circle over the whole board that destroys everything it reaches.
class DestroyGiantColorBombBehaviour : public DestroyBombBehaviourBase {
 protected:
  Platform::Routine Explode() override;

 private:
  float _destroyRadius = 800;
  float _growTime = 0.8F;
};

// Adds the behaviour that plays the explosion of this kind of bomb.
void AddDestroyBombBehaviour(Platform::GameObject& object, const Battle::ItemBase& bomb);

}  // namespace Brannick::BattleScene
