#pragma once

#include "battle/scene/heroes/vantic_battle_hero.h"

namespace Ostrel::Vantic {
class HoldableOstrelButton;
class OstrelButton;
}  // namespace Ostrel::Vantic
namespace Platform {
class Label;
}
namespace Brannick::Model {
class IHeroInstance;
}
namespace Brannick::Ui {
class TextSetter;
class TutorialTag;
}  // namespace Brannick::Ui

namespace Brannick::BattleScene {

class ChangeHealthPlayerHeroBehaviour;
class PlayerHeroSkillController;

// The card of one of the player's heroes in the team row. A tap uses his skill, and holding the
// card opens a tooltip about him.
class VanticBattlePlayerHero : public VanticBattleHero {
 public:
  using HeroPointer = std::shared_ptr<Model::IHeroInstance>;

  void Init(Battle::IBattleHero& hero, BattleScene::VanticGameController& controller, Pool pool);
  // Sets up the card for the preview before the fight. If `pool` is null, the card keeps the pool
  // that it has.
  void SetupFromHeroInstance(const Model::IHeroInstance& hero, Pool pool);
  // Before the fight: the actions for a tap, for the hint button, and for holding the card.
  struct Actions {
    Base::Callback<void()> Click;
    Base::Callback<void()> Hint;
    Base::Callback<void()> HoldBegin;
  };
  void SetActions(Actions actions) { _actions = std::move(actions); }

  PlayerHeroSkillController& SkillController() const;
  Platform::Transform& MiddlePointTransform() const override;
  bool IsPlayingDeathAnimation() const override;
  void ReturnToPool() override;

  void TutorialTagChangeActive(bool isActive) const;
  void OnClick();
  void OnHintClick();
  void OnHoldBegin();
  void OnHoldEnd();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  struct Looks {
    uint64_t AvatarFile = 0;
    int Level = 0;
    int Stars = 0;
    uint32_t SkillLevel = 0;
    bool IsInPreBattle = false;
  };
  void ShowLooks(const Looks& looks);

  Platform::Handle<Platform::RectTransform> _middlePointTransform;
  Platform::Handle<Ui::TextSetter> _heroLevelLabel;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _skillAvatarImage;
  Platform::Handle<Ui::TextSetter> _mightSetter;
  Platform::Handle<Ui::MultiSwitch> _isHigherQualitySwitch;
  Platform::Handle<Ostrel::Vantic::OstrelButton> _hintButton;
  Platform::Handle<Platform::Label> _skillLevelTxt;
  Platform::Handle<Ui::MultiSwitch> _showSkillLevelSwitch;
  Platform::Handle<Ostrel::Vantic::HoldableOstrelButton> _button;
  Platform::Handle<PlayerHeroSkillController> _skillController;
  Platform::Handle<Ui::TutorialTag> _tutorialTag;

  // Set at run time, not by layouts.
  Actions _actions;
  Platform::Handle<ChangeHealthPlayerHeroBehaviour> _changeHealthPlayerHeroBehaviour;
};

}  // namespace Brannick::BattleScene
