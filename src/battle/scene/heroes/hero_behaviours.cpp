#include "battle/scene/heroes/hero_behaviours.h"

#include <cmath>

#include "app/contract/sounds.h"
#include "battle/scene/enemies/enemy_hero.h"
#include "battle/scene/grid/grid_projectiles.h"
#include "battle/scene/heroes/hero_widgets.h"
#include "battle/scene/hud/marked_target.h"
#include "model/heroes/hero_sounds.h"
#include "platform/animation/tweens.h"
#include "platform/effects/material.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/configs/battle_configs.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<ChangeAttackPower, ChangeAttackRateBehaviour, ChangeHealthBehaviour,
                           ChangeManaEnemyHeroBehaviour, CommandUpdateElementColorBehaviour,
                           ChangeHealthPlayerHeroBehaviour, EnemyAttackBehaviour,
                           EnemyHeroDieBehaviour, HeroHitBehaviour, HeroResurrectBehaviour,
                           EnemyHeroResurrectBehaviour, SuddenDeathEffectBehaviour>
    registered;

}  // namespace

void ChangeAttackPower::Show(const Battle::CommandChangeAttackPower& command) {
  if (!command.ColorChange) View().AttackPower().SetCurrent(command.CurrentValue);
}

void ChangeAttackRateBehaviour::Show(const Battle::CommandChangeAttackRate& command) {
  View().AttackRate().SetCurrent(command.CurrentValue);
}

void ChangeHealthBehaviour::Show(const Battle::CommandChangeHealth& command) {
  View().Health().SetCurrent(command.CurrentValue);
}

void ChangeManaEnemyHeroBehaviour::Show(const Battle::CommandChangeMana& command) {
  View().Mana().SetCurrent(command.CurrentValue);
}

void CommandUpdateElementColorBehaviour::Show(const Battle::CommandUpdateElementColor&) {
  View().UpdateElementColor();
}

void ChangeHealthPlayerHeroBehaviour::Init(VanticBattleHero& view) {
  ChangeHealthBehaviour::Init(view);
  ShowHealthy();
}

void ChangeHealthPlayerHeroBehaviour::ShowHealthy() {
  StopRoutines();
  _healthIdleAnimation = true;
  _idleDieResurrectAnimation = true;
  _isPlayingDeathAnimation = false;
  _lowHealthSwitch->SetState(false);
  _deadSwitch->SetState(false);
  SetGrayscale(0);
}

void ChangeHealthPlayerHeroBehaviour::Show(const Battle::CommandChangeHealth& command) {
  ChangeHealthBehaviour::Show(command);
  ShowState();
}

void ChangeHealthPlayerHeroBehaviour::ShowState() {
  const int64_t health = View().Health().Current();
  const auto threshold = static_cast<int64_t>(_showLowHealthThresholdPercent / 100 *
                                              static_cast<float>(View().Health().Max()));
  const bool isHealthy = health <= 0 || health > threshold;
  if (isHealthy != _healthIdleAnimation) {
    _healthIdleAnimation = isHealthy;
    _lowHealthSwitch->SetState(!isHealthy);
    if (!isHealthy) View().Speak(&Model::HeroSounds::PlayHeroAlmostDie);
  }
  const bool isAlive = health > 0;
  if (isAlive == _idleDieResurrectAnimation) return;
  _idleDieResurrectAnimation = isAlive;
  StopRoutines();
  _isPlayingDeathAnimation = !isAlive;
  if (isAlive) {
    PlaySound(Sounds::Revival);
    _deadSwitch->SetState(false);
    SetGrayscale(0);
  } else {
    StartRoutine(PlayDeath());
  }
}

// If another screen hides the battle, the death animation ends at once.
void ChangeHealthPlayerHeroBehaviour::CustomOnDisable() {
  ChangeHealthBehaviour::CustomOnDisable();
  if (std::exchange(_isPlayingDeathAnimation, false)) _deadSwitch->SetState(true);
}

Platform::Routine ChangeHealthPlayerHeroBehaviour::PlayDeath() {
  Platform::Tween::Property(
      *this, [](const auto& from) { return from._grayscaleAmount; },
      [](auto& to, float amount) { to.SetGrayscale(amount); }, 1, _deathSeconds);
  co_await Platform::WaitSeconds(_deathSeconds);
  _deadSwitch->SetState(true);
  _isPlayingDeathAnimation = false;
}

void ChangeHealthPlayerHeroBehaviour::SetGrayscale(float amount) {
  if (amount == 0) Platform::Tween::KillAllOf(*this);
  _grayscaleAmount = amount;
  for (const auto& image : _imagesToGrayScaleWhenDie) {
    if (!image) continue;
    if (!image->Material()) image->SetMaterial(std::make_shared<Platform::Material>());
    image->Material()->SetFloat("_GrayscaleEffectAmount", amount);
  }
}

void ChangeHealthPlayerHeroBehaviour::Describe(Platform::Fields& fields) {
  ChangeHealthBehaviour::Describe(fields);
  fields(FIELDS(_showLowHealthThresholdPercent, _lowHealthSwitch, _deadSwitch, _deathSeconds));
  fields.Optional(FIELDS(_imagesToGrayScaleWhenDie));
}

Platform::Routine EnemyAttackBehaviour::DoCommand(
    Battle::Ref<const Battle::CommandEnemyAttack> command) {
  PlaySound(Sounds::Attack);
  View().Speak(&Model::HeroSounds::PlayAttackVoiceOver);
  auto* const manager = &CommandsManager();
  Platform::Finally playChained(
      {manager, [manager, command] { manager->PlayInternalCommands(*command->ChainedCommands); }});
  const float delay = View().VanticGameController().BattleSpeedConfig()->DelayNextEnemyAttack();
  if (delay >= 0 && !command->IsLastAttacker) {
    StartRoutine(Attack(command, std::move(playChained)));
    co_await Platform::WaitSeconds(delay);
    co_return;
  }
  Platform::Routine attack = Attack(command, std::move(playChained));
  co_await attack;
}

Platform::Routine EnemyAttackBehaviour::Attack(
    Battle::Ref<const Battle::CommandEnemyAttack> command, Platform::Finally /*playChained*/) {
  auto& controller = View().VanticGameController();
  const float speed = controller.BattleSpeedConfig()->BattleEnemyAttackAnimationSpeed();
  if (_heroImageHitAnimator) _heroImageHitAnimator->AnimateAttack({}, speed);
  co_await Platform::WaitSeconds(_windUpSeconds / speed);
  const auto* const target = controller.GetVanticBattleHero(command->Target);
  if (!target) co_return;
  // Aims at a varying point near the middle. The point depends on the id of the attack, because
  // effects must not use the random numbers of the battle.
  const auto turn = static_cast<float>(command->CommandId() % 16) / 16 * 6.283F;
  const Platform::Vector3 middle = target->MiddlePointTransform().Position();
  const Platform::Vector3 end{middle.X + std::cos(turn) * _attackEndPositionRandomRange,
                              middle.Y + std::sin(turn) * _attackEndPositionRandomRange, middle.Z};
  const Platform::Handle<MovableProjectile> projectile(
      controller.GridProjectiles().CreateEffectFromPool(
          _attackProjectilePoolName, {.Start = View().MiddlePointTransform().Position(),
                                      .End = end,
                                      .Color = View().BattleHero().HeroColor(),
                                      .IsRotated = true,
                                      .Speed = speed}));
  co_await Platform::WaitWhile(
      [&projectile] { return projectile && !projectile->IsAnimationEnded(); });
}

void EnemyAttackBehaviour::Describe(Platform::Fields& fields) {
  VanticHeroBehaviourBase::Describe(fields);
  fields.Optional(FIELDS(_heroImageHitAnimator));
  fields(FIELDS(_attackProjectilePoolName, _attackEndPositionRandomRange, _windUpSeconds));
}

void EnemyHeroDieBehaviour::Init(VanticBattleHero& view) {
  VanticHeroBehaviourBase::Init(view);
  _newest.Reset();
  _isPlayingDeathAnimation = false;
}

void EnemyHeroDieBehaviour::UnSubscribeToCommandsManager() {
  VanticHeroBehaviourBase::UnSubscribeToCommandsManager();
  _isPlayingDeathAnimation = false;
}

Platform::Routine EnemyHeroDieBehaviour::DoCommand(
    Battle::Ref<const Battle::CommandHeroDie> command) {
  if (!_newest.Take(*command)) co_return;
  _isPlayingDeathAnimation = true;
  auto& controller = View().VanticGameController();
  auto* const marked = controller.FindPart<VanticMarkedTarget>();
  if (marked && marked->IsCurrentTarget(View())) marked->SetTarget(View());
  const float delay = controller.BattleSpeedConfig()->DelayEnemyDeath();
  if (delay > 0) co_await Platform::WaitSeconds(delay);
  PlaySound(Sounds::EnemiesGo);
  View().ShowDeath();
  _heroImageHitAnimator->AnimateDeath({this, &EnemyHeroDieBehaviour::OnDeathAnimationFinished});
}

void EnemyHeroDieBehaviour::Cancel() {
  StopRoutines();
  _isPlayingDeathAnimation = false;
}

void EnemyHeroDieBehaviour::CustomOnDisable() {
  VanticHeroBehaviourBase::CustomOnDisable();
  _isPlayingDeathAnimation = false;
}

void EnemyHeroDieBehaviour::OnDeathAnimationFinished() {
  _isPlayingDeathAnimation = false;
  View().VanticGameController().CloseBattleTooltipOnHero(View());
}

void EnemyHeroDieBehaviour::Describe(Platform::Fields& fields) {
  VanticHeroBehaviourBase::Describe(fields);
  fields(FIELDS(_heroImageHitAnimator));
}

void HeroHitBehaviour::Show(const Battle::CommandChangeHealth& command) {
  if (_hitAnimator && command.ChangeValue < 0) {
    _hitAnimator->AnimateHit(View().HitAnimationSpeed());
  }
  PlaySoundOf(command);
}

void HeroHitBehaviour::PlaySoundOf(const Battle::CommandChangeHealth& command) const {
  using enum Battle::ChangeHealthType;
  if (command.CurrentValue >= 1 && command.ChangeValue >= 0) return;
  const auto stopVoices = [&] {
    View().Speak(&Model::HeroSounds::StopHitVoiceOver);
    View().Speak(&Model::HeroSounds::StopDyingVoiceOver);
  };
  if (command.CurrentValue < 1) {
    stopVoices();
    PlaySound(Sounds::Death);
    View().Speak(&Model::HeroSounds::PlayDyingVoiceOver);
    return;
  }
  const auto play = [&](std::string_view sound) {
    stopVoices();
    PlaySound(sound);
  };
  switch (command.ChangeHealthType) {
    case NormalAttack:
    case WeakAttack:
    case StrongAttack:
    case CriticalAttack:
    case HeroMissing:
    case SharedDamage:
    case ReflectedDamage:
      play(Sounds::Hit);
      return View().Speak(&Model::HeroSounds::PlayHitVoiceOver);
    case Poison:
      return play(Sounds::Poison);
    case Frost:
      return play(Sounds::Frost);
    case Burn:
      return play(Sounds::Burn);
    case Bleed:
      return play(Sounds::Bleed);
    case Delirium:
      return play(Sounds::Delirium);
    default:
      return;
  }
}

void HeroHitBehaviour::Describe(Platform::Fields& fields) {
  VanticHeroBehaviourBase::Describe(fields);
  fields.Optional(FIELDS(_hitAnimator));
}

// The switch is still on if the hero was revived before. Turns it off first, so that the new
// revival is visible too.
void HeroResurrectBehaviour::Show(const Battle::CommandHeroResurrect&) {
  _resurrectSwitch->SetState(false);
  _resurrectSwitch->SetState(true);
}

void HeroResurrectBehaviour::Describe(Platform::Fields& fields) {
  VanticHeroBehaviourBase::Describe(fields);
  fields(FIELDS(_resurrectSwitch));
}

void EnemyHeroResurrectBehaviour::Show(const Battle::CommandHeroResurrect&) {
  PlaySound(Sounds::Revival);
  View().ShowRevival();
}

void SuddenDeathEffectBehaviour::Init(VanticBattleHero& view) {
  _view = &view;
  _suddenDeathActiveSwitch->SetState(false);
  VanticCommandReceiverBase::Init(view.VanticGameController().VanticCommandsManager());
}

Platform::Routine SuddenDeathEffectBehaviour::DoCommand(
    Battle::Ref<const Battle::CommandSuddenDeath> /*command*/) {
  _suddenDeathActiveSwitch->SetState(false);
  co_await Platform::NextFrame();
  _suddenDeathActiveSwitch->SetState(true);
}

void SuddenDeathEffectBehaviour::Describe(Platform::Fields& fields) {
  VanticCommandReceiverBase::Describe(fields);
  fields(FIELDS(_suddenDeathActiveSwitch));
}

}  // namespace Brannick::BattleScene
