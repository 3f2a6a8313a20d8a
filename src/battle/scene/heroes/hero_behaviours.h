#pragma once

#include "battle/engine/core/battle_commands.h"
#include "battle/scene/heroes/hero_behaviour_base.h"

namespace Platform {
class Graphic;
}
namespace Brannick::Ui {
class MultiSwitch;
}

// What the view of a combatant does when something happens to him.
namespace Brannick::BattleScene {

class HeroHitAnimatorBase;
class HeroImageHitAnimator;
class VanticEnemyHero;

class ChangeAttackPower : public VanticHeroBehaviourBase<Battle::CommandChangeAttackPower> {
 protected:
  void Show(const Battle::CommandChangeAttackPower& command) override;
};

// Hits may land in another order than they were dealt in, so the newest one says how much is left.
template <class Command, class TVanticHeroType = VanticBattleHero>
class NewestValueBehaviour : public VanticHeroBehaviourBase<Command, TVanticHeroType> {
 public:
  void Init(VanticBattleHero& view) override {
    VanticHeroBehaviourBase<Command, TVanticHeroType>::Init(view);
    _newest.Reset();
  }

 protected:
  Platform::Routine DoCommand(Battle::Ref<const Command> command) override {
    if (_newest.Take(*command)) this->Show(*command);
    co_return;
  }

 private:
  NewestRecord _newest;
};

class ChangeAttackRateBehaviour
    : public NewestValueBehaviour<Battle::CommandChangeAttackRate, VanticEnemyHero> {
 protected:
  void Show(const Battle::CommandChangeAttackRate& command) override;
};

class ChangeHealthBehaviour : public NewestValueBehaviour<Battle::CommandChangeHealth> {
 protected:
  void Show(const Battle::CommandChangeHealth& command) override;
};
using ChangeHealthEnemyHeroBehaviour = ChangeHealthBehaviour;

class ChangeManaEnemyHeroBehaviour : public NewestValueBehaviour<Battle::CommandChangeMana> {
 protected:
  void Show(const Battle::CommandChangeMana& command) override;
};

class CommandUpdateElementColorBehaviour
    : public VanticHeroBehaviourBase<Battle::CommandUpdateElementColor> {
 protected:
  void Show(const Battle::CommandUpdateElementColor& command) override;
};

// A card that is close to death, dead or back to life.
class ChangeHealthPlayerHeroBehaviour : public ChangeHealthBehaviour {
 public:
  void Init(VanticBattleHero& view) override;
  bool IsPlayingDeathAnimation() const { return _isPlayingDeathAnimation; }
  // Follows the shown health.
  void ShowHealthy();
  void ShowState();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;
  void Show(const Battle::CommandChangeHealth& command) override;

 private:
  Platform::Routine PlayDeath();
  void SetGrayscale(float amount);

  float _showLowHealthThresholdPercent = 25;
  Platform::Handle<Ui::MultiSwitch> _lowHealthSwitch;
  Platform::Handle<Ui::MultiSwitch> _deadSwitch;
  std::vector<Platform::Handle<Platform::Graphic>> _imagesToGrayScaleWhenDie;
  float _deathSeconds = 0.5F;

  // At run time.
  float _grayscaleAmount = 0;
  bool _healthIdleAnimation = true;
  bool _idleDieResurrectAnimation = true;
  bool _isPlayingDeathAnimation = false;
};

// The enemy strikes, and what that causes comes when the blow lands. It comes also when the enemy
// leaves before.
class EnemyAttackBehaviour
    : public VanticHeroBehaviourBase<Battle::CommandEnemyAttack, VanticEnemyHero> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandEnemyAttack> command) override;

 private:
  Platform::Routine Attack(Battle::Ref<const Battle::CommandEnemyAttack> command,
                           Platform::Finally playChained);

  Platform::Handle<HeroImageHitAnimator> _heroImageHitAnimator;
  std::string _attackProjectilePoolName = "Battle_EnemyAttackProjectile";
  float _attackEndPositionRandomRange = 12;
  float _windUpSeconds = 0.3F;
};

class EnemyHeroDieBehaviour
    : public VanticHeroBehaviourBase<Battle::CommandHeroDie, VanticEnemyHero> {
 public:
  void Init(VanticBattleHero& view) override;
  void UnSubscribeToCommandsManager() override;
  bool IsPlayingDeathAnimation() const { return _isPlayingDeathAnimation; }
  // It is alive again.
  void Cancel();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandHeroDie> command) override;

 private:
  void OnDeathAnimationFinished();

  Platform::Handle<HeroImageHitAnimator> _heroImageHitAnimator;

  // At run time.
  NewestRecord _newest;
  bool _isPlayingDeathAnimation = false;
};

// The hit itself, and what is heard of any change of health.
class HeroHitBehaviour : public VanticHeroBehaviourBase<Battle::CommandChangeHealth> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void Show(const Battle::CommandChangeHealth& command) override;

 private:
  void PlaySoundOf(const Battle::CommandChangeHealth& command) const;

  Platform::Handle<HeroHitAnimatorBase> _hitAnimator;
};

class HeroResurrectBehaviour : public VanticHeroBehaviourBase<Battle::CommandHeroResurrect> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void Show(const Battle::CommandHeroResurrect& command) override;

 private:
  Platform::Handle<Ui::MultiSwitch> _resurrectSwitch;
};

// Enemies bring each other back, too.
class EnemyHeroResurrectBehaviour
    : public VanticHeroBehaviourBase<Battle::CommandHeroResurrect, VanticEnemyHero> {
 protected:
  void Show(const Battle::CommandHeroResurrect& command) override;
};

// Every blow of the sudden death shows its effect anew.
class SuddenDeathEffectBehaviour : public VanticCommandReceiverBase<Battle::CommandSuddenDeath>,
                                   public IVanticHeroBehaviour {
 public:
  void Init(VanticBattleHero& view) override;
  void UnSubscribeToCommandsManager() override {
    VanticCommandReceiverBase::UnSubscribeToCommandsManager();
  }
  void Describe(Platform::Fields& fields) override;

 protected:
  bool IsInterestedInCommand(const Battle::CommandSuddenDeath& command) const override {
    return _view->BattleHero().AsEnemy() ? command.AffectEnemies : command.AffectAllies;
  }
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandSuddenDeath> command) override;

 private:
  Platform::Handle<Ui::MultiSwitch> _suddenDeathActiveSwitch;

  // At run time.
  VanticBattleHero* _view = nullptr;
};

}  // namespace Brannick::BattleScene
