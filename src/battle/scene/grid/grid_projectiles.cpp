/*
 * Flies projectiles for the shots in the battle record and holds back the chained commands of a
 * shot until its projectile arrives. Each attack handler starts a routine, which flies a pooled
 * projectile and then hands the chained commands to the commands manager. A shot without a target
 * splits off its mana changes, which get flights of their own to the heroes. The attack handlers
 * return false, so the playback doesn't wait for them. `EndGridCommand` returns true instead, and
 * its routine confirms the command once the hits have arrived.
 */
#include "battle/scene/grid/grid_projectiles.h"

#include <algorithm>

#include "app/contract/sounds.h"
#include "base/format.h"
#include "battle/combat/heroes/hero.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "framework/core/engine/prefab_pool.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/toolkit/configs/battle_configs.h"
#include "ui/toolkit/pools/prefab_pools_manager.h"

namespace Brannick::BattleScene {

namespace {

const Platform::Registered<VanticGridProjectiles> registered;

// True if the shot also changes mana. `PlayMiss` then chooses another end point and another
// animation.
bool NeedCreateManaReturnProjectile(const Battle::CommandPlayerAttack& command) {
  return std::ranges::any_of(*command.ChainedCommands, [](const auto& chained) {
    return chained->template Is<Battle::CommandChangeMana>();
  });
}

}  // namespace

void VanticGridProjectiles::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_hitPoolName, _attackProjectilePoolName, _fogManaPoolName, _manaGainEffectPoolName,
                _projectileNoHitTrigger, _projectileNoHitNoManaTrigger,
                _noHitProjectileTargetReturnPoint, _noHitProjectileTargetOutsideScreen));
}

void VanticGridProjectiles::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  VanticCommandsManager& commands = controller.VanticCommandsManager();
  commands.Listen(this, &VanticGridProjectiles::PlayerAttackCommand);
  commands.Listen(this, &VanticGridProjectiles::PlayerAttackBlockedByItem);
  commands.Listen(this, &VanticGridProjectiles::EndGridCommand);
}

void VanticGridProjectiles::ReturnToPool() {
  // The routines must stop first. A stopped routine never reaches its decrement, so the counters
  // are reset here, or `AreAnyFlying` would stay true in the next battle.
  _routines.Stop();
  _attackingProjectiles = _manaProjectiles = _projectilesForAutoBattle = 0;
  if (!_controller) return;
  for (auto* const projectile :
       _controller->AnimationsContainer().GetAllInChildren<MovableProjectile>(true))
    projectile->ReturnToPool();
}

MovableProjectile* VanticGridProjectiles::CreateEffectFromPool(
    std::string_view poolName, const SkillAnimationEffect::Flight& flight) const {
  const auto pool = _controller->PrefabPoolsManager().GetPool(poolName);
  if (!pool) {
    GLog::Error(Base::Format("Can't get pool with name: {0}", poolName));
    return nullptr;
  }
  Platform::GameObject* const object = pool->GetOrCreate(&_controller->AnimationsContainer());
  auto* const projectile = object ? object->Get<MovableProjectile>() : nullptr;
  if (!projectile) {
    GLog::Error(Base::Format(
        "Returned GameObject from pool: {0} doesn't have component with class type: {1}", poolName,
        "MovableProjectile"));
    // The object came from the pool, so it goes back even though it can't be used.
    if (object) pool->Return(object);
    return nullptr;
  }
  object->MakeLast();
  object->SetActive(true);
  SkillAnimationEffect::Flight faster = flight;
  // The config holds a factor, not a speed: a speed of 10 with a factor of 1.5 becomes 15.
  faster.Speed *= _controller->BattleSpeedConfig()->BattleAttackGridProjectileSpeed();
  projectile->Init(pool, faster, {}, {});
  return projectile;
}

// Takes its arguments by value. The callers pass a temporary `Flight`, which is gone before they
// reach `co_await flight`.
Platform::Routine VanticGridProjectiles::Fly(std::string poolName,
                                             SkillAnimationEffect::Flight flight,
                                             std::string trigger) {
  // Nothing flies while another screen hides the board.
  co_await Platform::WaitUntil([this] { return IsActiveAndEnabled(); });
  // If the projectile couldn't be created or is destroyed in flight, the handle is empty and the
  // wait ends, so the consequences of the shot are still shown.
  const Platform::Handle<MovableProjectile> projectile(CreateEffectFromPool(poolName, flight));
  if (projectile && !trigger.empty()) projectile->SetAdditionalAnimatorTrigger(trigger);
  co_await Platform::WaitWhile(
      [&projectile] { return projectile && !projectile->IsAnimationEnded(); });
}

void VanticGridProjectiles::Flash(std::string_view poolName, const Place& at,
                                  Battle::ElementColor color) const {
  // A flash is a projectile that starts and ends at the same place. Nothing waits for it.
  CreateEffectFromPool(poolName, {.Start = at, .End = at, .Color = color});
}

bool VanticGridProjectiles::PlayerAttackCommand(const Battle::CommandPlayerAttack& command) {
  if (_shot.IsFirst()) PlaySound(Sounds::TileFlight);
  // The routine gets a `Ref` to the command, because it goes on after this handler has returned.
  _routines.Start(command.Target ? PlayHit(&command) : PlayMiss(&command));
  return false;
}

Platform::Routine VanticGridProjectiles::PlayHit(
    Battle::Ref<const Battle::CommandPlayerAttack> command) {
  // If the target isn't on the screen, no projectile flies, and the consequences of the hit are
  // shown at once.
  if (const VanticBattleHero* const target = _controller->GetVanticBattleHero(command->Target)) {
    ++_attackingProjectiles;
    const Place start = _controller->VanticGrid().GetPosition(command->Position);
    // Only the height comes from the target, so the shot stays in the column of its tile.
    const Place end{start.X, target->MiddlePointTransform().Position().Y, 0};
    Platform::Routine flight =
        Fly(_attackProjectilePoolName, {.Start = start, .End = end, .Color = command->Color}, {});
    co_await flight;
    Flash(_hitPoolName, end, command->Color);
    // No `co_await` follows before the chained commands are handed over, so `WaitForHits` can't
    // run in between and confirm too early.
    --_attackingProjectiles;
  }
  _controller->VanticCommandsManager().PlayInternalCommands(*command->ChainedCommands);
}

Platform::Routine VanticGridProjectiles::PlayMiss(
    Battle::Ref<const Battle::CommandPlayerAttack> command) {
  ++_projectilesForAutoBattle;
  const bool bringsMana = NeedCreateManaReturnProjectile(*command);
  // A shot that brings mana ends at the return point, from which the mana then flies to the hero.
  // Again, only the height of the point is used.
  const auto& target =
      bringsMana ? _noHitProjectileTargetReturnPoint : _noHitProjectileTargetOutsideScreen;
  const Place start = _controller->VanticGrid().GetPosition(command->Position);
  const Place end{start.X, target->Position().Y, 0};
  Platform::Routine flight =
      Fly(_attackProjectilePoolName, {.Start = start, .End = end, .Color = command->Color},
          bringsMana ? _projectileNoHitTrigger : _projectileNoHitNoManaTrigger);
  co_await flight;
  // Mana changes wait for their own flights, which begin where this shot ended. The other commands
  // are shown now, in their original order.
  const auto rest = Battle::CommandList::New();
  for (const auto& chained : *command->ChainedCommands) {
    if (chained->Is<Battle::CommandChangeMana>()) {
      _routines.Start(PlayMana(chained, end, command->Color));
    } else {
      rest->Add(chained);
    }
  }
  --_projectilesForAutoBattle;
  _controller->VanticCommandsManager().PlayInternalCommands(*rest);
}

// The command must be a `CommandChangeMana`, which `PlayMiss` has checked. If its hero isn't on
// the screen, the change is shown at once, without a flight.
Platform::Routine VanticGridProjectiles::PlayMana(Battle::Ref<Battle::ICommand> command,
                                                  Place start, Battle::ElementColor color) {
  const VanticBattleHero* const hero =
      _controller->GetVanticBattleHero(command->As<Battle::CommandChangeMana>()->Hero);
  if (hero) {
    ++_manaProjectiles;
    const Place end = hero->MiddlePointTransform().Position();
    Platform::Routine flight =
        Fly(_fogManaPoolName, {.Start = start, .End = end, .Color = color, .IsRotated = true}, {});
    co_await flight;
    Flash(_manaGainEffectPoolName, end, color);
    --_manaProjectiles;
  }
  _controller->VanticCommandsManager().PlayInternalCommand(command);
}

bool VanticGridProjectiles::PlayerAttackBlockedByItem(
    const Battle::CommandPlayerAttackBlockedByItem& command) {
  if (_shot.IsFirst()) PlaySound(Sounds::TileFlight);
  _routines.Start(PlayBlocked(&command));
  return false;
}

Platform::Routine VanticGridProjectiles::PlayBlocked(
    Battle::Ref<const Battle::CommandPlayerAttackBlockedByItem> command) {
  const VanticGrid& grid = _controller->VanticGrid();
  // This flight goes from slot to slot, so unlike a hit it needn't be vertical.
  const Place end = grid.GetPosition(command->TargetPosition);
  Platform::Routine flight = Fly(_attackProjectilePoolName,
                                 {.Start = grid.GetPosition(command->ProjectileStartingPosition),
                                  .End = end,
                                  .Color = command->Color},
                                 {});
  co_await flight;
  Flash(_hitPoolName, end, command->Color);
  _controller->VanticCommandsManager().PlayInternalCommands(*command->ChainedCommands);
}

bool VanticGridProjectiles::EndGridCommand(const Battle::CommandEndGridActions& /*command*/) {
  // Asked here, while this command is being played. Later, in the routine, the answer could be
  // about another command.
  _routines.Start(WaitForHits(_controller->VanticCommandsManager().IsInternalRecord()));
  return true;
}

// If the end of the grid actions is itself an internal command, waiting for all internal commands
// would mean waiting for itself. Otherwise the consequences of the hits must be over too, not just
// their flights.
Platform::Routine VanticGridProjectiles::WaitForHits(bool isInternal) {
  co_await Platform::WaitWhile([this, isInternal] {
    return _attackingProjectiles > 0 ||
           (!isInternal && _controller->VanticCommandsManager().IsPlayingInternalCommands());
  });
  _controller->VanticCommandsManager().ConfirmOfCommandExecution<Battle::CommandEndGridActions>(
      {this, &VanticGridProjectiles::EndGridCommand});
}

}  // namespace Brannick::BattleScene
