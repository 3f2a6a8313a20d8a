#pragma once

#include "battle/engine/core/battle_commands.h"
#include "battle/scene/heroes/hero_behaviour_base.h"
#include "battle/scene/playback/presentation_commands.h"

namespace Brannick::Ui {
class BumpBehaviour;
class MultiSwitch;
}  // namespace Brannick::Ui

namespace Brannick::BattleScene {

class VanticBattlePlayerHero;

// Shows on a card whether the hero's skill is ready, and when it is used.
class PlayerHeroSkillController : public SceneObject {
 public:
  void Init(VanticBattlePlayerHero& card);
  void ShowIdle();
  void ChangeMana(const Battle::CommandChangeMana& command);
  void OnSkillActivate();
  void OnSkillStatus(const CommandSkillStatus& command);
  // Dead heroes gain no mana.
  bool CanAddMana(const Battle::CommandChangeMana& command) const;
  // Whether the mana is full, both in the rules engine and on the bar.
  bool IsManaFull() const;
  // Updates the card to the displayed mana.
  void ShowState();
  void Describe(Platform::Fields& fields) override;

 private:
  void ShowRays(bool areShown) const;

  Platform::Handle<Ui::MultiSwitch> _readySwitch;
  Platform::Handle<Platform::RectTransform> _raised;  // rises from the row when the skill is ready
  float _height = 14;
  Platform::Handle<Platform::RectTransform> _rays;  // around the card, but behind everything else
  Platform::Handle<Ui::BumpBehaviour> _usedBump;

  // Set at run time, not by layouts.
  Platform::Handle<VanticBattlePlayerHero> _vanticBattlePlayerHero;
  NewestRecord _newest;
  bool _skillIdleAnimation = true;
  bool _usedSpecialAnimation = false;
};

class PlayerHeroChangeManaListener
    : public VanticHeroBehaviourBase<Battle::CommandChangeMana, VanticBattlePlayerHero> {
 protected:
  void Show(const Battle::CommandChangeMana& command) override;
};

// Shows the use of the hero's skill. Ignores skills that start by themselves, in reaction to an
// event.
class PlayerHeroSkillActivateListener : public VanticCommandReceiverBase<Battle::CommandUseSkill>,
                                        public IVanticHeroBehaviour {
 public:
  void Init(VanticBattleHero& view) override;
  void UnSubscribeToCommandsManager() override {
    VanticCommandReceiverBase::UnSubscribeToCommandsManager();
  }

 protected:
  bool IsInterestedInCommand(const Battle::CommandUseSkill& command) const override;
  Platform::Routine DoCommand(Battle::Ref<const Battle::CommandUseSkill> command) override;

 private:
  // Set at run time, not by layouts.
  Platform::Handle<VanticBattlePlayerHero> _vanticBattlePlayerHero;
};

// Shows the progress of a skill on the card. Can pause the playback of the battle until the card
// has played a special animation.
class PlayerHeroSkillStatusListener : public VanticCommandReceiverBase<CommandSkillStatus>,
                                      public IVanticHeroBehaviour {
 public:
  void Init(VanticBattleHero& view) override;
  void UnSubscribeToCommandsManager() override {
    VanticCommandReceiverBase::UnSubscribeToCommandsManager();
  }
  void Describe(Platform::Fields& fields) override;

 protected:
  bool IsInterestedInCommand(const CommandSkillStatus& command) const override;
  Platform::Routine DoCommand(Battle::Ref<const CommandSkillStatus> command) override;

 private:
  float _specialAnimationSeconds = 0.25F;

  // Set at run time, not by layouts.
  Platform::Handle<VanticBattlePlayerHero> _vanticBattlePlayerHero;
};

}  // namespace Brannick::BattleScene
