/*
 * Turns attack commands into flying projectiles and tells other code what is still in the air.
 * `Init` connects the private handlers to the commands manager, the handlers start routines in
 * `_routines`, and `ReturnToPool` ends them and resets the counters. Other code can start
 * projectiles of its own through `CreateEffectFromPool`, which needs `Init` first and doesn't
 * change the counters.
 */
#pragma once

#include <string>
#include <string_view>

#include "app/contract/scene_object.h"
#include "battle/engine/core/grid_commands.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/scene/grid/once_a_frame.h"
#include "battle/scene/playback/battle_routines.h"
#include "battle/scene/screen/battle_part.h"
#include "battle/scene/skills/skill_animation_effect.h"

namespace Brannick::BattleScene {

// Shows the shots that tiles fire when they are cleared. The consequences of a shot, such as the
// damage, are shown when it arrives.
class VanticGridProjectiles : public SceneObject, public IBattlePart {
 public:
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;

  // Hits that haven't arrived yet. `WaitForHits` holds the end of the grid actions until there are
  // none.
  int AttackingProjectiles() const { return _attackingProjectiles; }
  int ManaProjectiles() const { return _manaProjectiles; }
  // Shots without a target, whether or not they bring mana. The mana that flies on to a hero is
  // counted in `ManaProjectiles`.
  int ProjectilesForAutoBattle() const { return _projectilesForAutoBattle; }
  bool AreAnyFlying() const {
    return _attackingProjectiles + _manaProjectiles + _projectilesForAutoBattle > 0;
  }

  // Starts a projectile from the named pool. If that fails, logs an error and returns null.
  MovableProjectile* CreateEffectFromPool(std::string_view poolName,
                                          const SkillAnimationEffect::Flight& flight) const;

  void Describe(Platform::Fields& fields) override;

 private:
  using Place = Platform::Vector3;

  // These handlers return true if the command must wait for a confirmation. Of the three, only
  // `EndGridCommand` does.
  bool PlayerAttackCommand(const Battle::CommandPlayerAttack& command);
  bool PlayerAttackBlockedByItem(const Battle::CommandPlayerAttackBlockedByItem& command);
  bool EndGridCommand(const Battle::CommandEndGridActions& command);
  Platform::Routine PlayHit(Battle::Ref<const Battle::CommandPlayerAttack> command);
  Platform::Routine PlayMiss(Battle::Ref<const Battle::CommandPlayerAttack> command);
  Platform::Routine PlayBlocked(
      Battle::Ref<const Battle::CommandPlayerAttackBlockedByItem> command);
  Platform::Routine PlayMana(Battle::Ref<Battle::ICommand> command, Place start,
                             Battle::ElementColor color);
  Platform::Routine WaitForHits(bool isInternal);
  Platform::Routine Fly(std::string poolName, SkillAnimationEffect::Flight flight,
                        std::string trigger);
  void Flash(std::string_view poolName, const Place& at, Battle::ElementColor color) const;

  std::string _hitPoolName = "Battle_PlayerHeroHitEnemy";
  std::string _attackProjectilePoolName = "Battle_PlayerHeroAttackProjectile";
  std::string _fogManaPoolName = "Battle_PlayerHeroFogMana";
  std::string _manaGainEffectPoolName = "Battle_PlayerHeroManaGainEffect";
  // Triggers for a shot without a target: the first if it brings mana, the second if it doesn't.
  std::string _projectileNoHitTrigger = "AttackProjectilePast";
  std::string _projectileNoHitNoManaTrigger = "AttackProjectileScale";
  // Where shots without a target end, chosen in the same way. `PlayMiss` needs both, but uses only
  // their heights.
  Platform::Handle<Platform::RectTransform> _noHitProjectileTargetReturnPoint;
  Platform::Handle<Platform::RectTransform> _noHitProjectileTargetOutsideScreen;

  // Set at run time, not by layouts.
  BattleRoutines _routines;
  BattleScene::VanticGameController* _controller = nullptr;
  // A routine raises its counter before its flight and lowers it afterwards.
  int _attackingProjectiles = 0;
  int _manaProjectiles = 0;
  int _projectilesForAutoBattle = 0;
  OnceAFrame _shot;
};

}  // namespace Brannick::BattleScene
