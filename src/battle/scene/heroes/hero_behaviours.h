#pragma once

#include "battle/engine/core/battle_commands.h"
#include "battle/scene/heroes/hero_behaviour_base.h"

namespace Platform {
class Graphic;
}
namespace Brannick::Ui {
class MultiSwitch;
}

// Components of a combatant's view. Each one shows one kind of event, such as a change of his mana.
namespace Brannick::BattleScene {

class HeroHitAnimatorBase;
class HeroImageHitAnimator;
class VanticEnemyHero;

class ChangeAttackPower : public VanticHeroBehaviourBase<Battle::CommandChangeAttackPower> {
 protected:
  void Show(const Battle::CommandChangeAttackPower& command) override;
};

// Ignores changes that are older than the last one shown, because hits may land in a different
// order than they were dealt.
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

// Shows on a card whether the hero is healthy, close to death or dead.
class ChangeHealthPlayerHeroBehaviour : public ChangeHealthBehaviour {
 public:
  void Init(VanticBattleHero& view) override;
  bool IsPlayingDeathAnimation() const { return _isPlayingDeathAnimation; }
  // Shows the hero as healthy, whatever his health is.
  void ShowHealthy();
  // Updates the card to the displayed health.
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

  // Set at run time, not by layouts.
  float _grayscaleAmount = 0;
  bool _healthIdleAnimation = true;
  bool _idleDieResurrectAnimation = true;
  bool _isPlayingDeathAnimation = false;
};

// Plays an enemy's attack. When the blow lands, shows the damage and its other consequences. If the
// enemy's view is removed before that, they are shown at that moment.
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
  // Stops the death animation, because the enemy was revived.
  void Cancel();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnDisable() override;
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandHeroDie> command) override;

 private:
  void OnDeathAnimationFinished();

  Platform::Handle<HeroImageHitAnimator> _heroImageHitAnimator;

  // Set at run time, not by layouts.
  NewestRecord _newest;
  bool _isPlayingDeathAnimation = false;
};

// Plays the hit animation, and the sounds of all health changes.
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

// Shows the revival of an enemy. Enemies can revive each other, too.
class EnemyHeroResurrectBehaviour
    : public VanticHeroBehaviourBase<Battle::CommandHeroResurrect, VanticEnemyHero> {
 protected:
  void Show(const Battle::CommandHeroResurrect& command) override;
};

// Plays the effect of the sudden death. Each new CommandSuddenDeath starts it again.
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

  // Set at run time, not by layouts.
  VanticBattleHero* _view = nullptr;
};

}  // namespace Brannick::BattleScene
