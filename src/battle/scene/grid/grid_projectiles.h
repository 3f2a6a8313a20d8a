#pragma once

#include "app/contract/scene_object.h"
#include "battle/engine/core/grid_commands.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/scene/screen/battle_part.h"
#include "platform/ui/graphic.h"

namespace Brannick::BattleScene {

// Flies in a straight line and is gone at its end.
class MovableProjectile : public Platform::Graphic {
 public:
  MovableProjectile() { SetRayCastTarget(false); }

  void Fly(Platform::Vector3 end, float seconds, Battle::ElementColor color);
  void Draw(Platform::Drawing& drawing) const override;

 private:
  void Leave();

  Battle::ElementColor _element = Battle::ElementColor::Red;
};

// Shows the shots of cleared tiles. What a shot causes is played when it arrives.
class VanticGridProjectiles : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;

  int AttackingProjectiles() const { return _attackingProjectiles; }
  int ManaProjectiles() const { return _manaProjectiles; }
  int ProjectilesForAutoBattle() const { return _projectilesForAutoBattle; }
  bool AreAnyFlying() const {
    return _attackingProjectiles + _manaProjectiles + _projectilesForAutoBattle > 0;
  }

 private:
  bool PlayerAttackCommand(const Battle::CommandPlayerAttack& command);
  bool PlayerAttackBlockedByItem(const Battle::CommandPlayerAttackBlockedByItem& command);
  bool EndGridCommand(const Battle::CommandEndGridActions& command);
  Platform::Routine PlayHit(Battle::Ref<const Battle::CommandPlayerAttack> command);
  Platform::Routine PlayMiss(Battle::Ref<const Battle::CommandPlayerAttack> command);
  Platform::Routine PlayBlocked(
      Battle::Ref<const Battle::CommandPlayerAttackBlockedByItem> command);
  Platform::Routine PlayMana(Battle::Ref<Battle::ICommand> command, Platform::Vector3 start,
                             Battle::ElementColor color);
  Platform::Routine WaitForHits(bool isInternal);
  // Returns how long it takes.
  float Shoot(Platform::Vector3 start, Platform::Vector3 end, Battle::ElementColor color) const;

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
  int _attackingProjectiles = 0;
  int _manaProjectiles = 0;
  int _projectilesForAutoBattle = 0;
};

}  // namespace Brannick::BattleScene
