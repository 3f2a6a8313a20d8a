/*
 * Fills a hero's card in one of two ways and routes its input. `Init` binds the card to a hero of
 * the running fight, while `SetupFromHeroInstance` only shows a hero of the team before the fight;
 * both go through `ShowLooks`. The handlers for tapping and holding then check `HasBattleHero`:
 * with a battle hero they call the game controller, without one they use the callbacks from
 * `SetActions`. `ReturnToPool` clears the pictures and callbacks, because the card will be used
 * again for another hero.
 */
#include "battle/scene/players/player_hero.h"

#include "app/contract/service_locator.h"
#include "battle/combat/heroes/hero.h"
#include "battle/scene/heroes/hero_behaviours.h"
#include "battle/scene/players/player_skill.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/records/conversions.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_button.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/hero_instance.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"
#include "ui/toolkit/tutorials/tutorial_tag.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<VanticBattlePlayerHero> registered;

}  // namespace

void VanticBattlePlayerHero::Describe(Platform::Fields& fields) {
  VanticBattleHero::Describe(fields);
  fields(FIELDS(_middlePointTransform, _heroLevelLabel, _skillAvatarImage, _mightSetter,
                _isHigherQualitySwitch, _hintButton, _skillLevelTxt, _showSkillLevelSwitch, _button,
                _skillController, _tutorialTag));
  fields.Press("OnClick", &VanticBattlePlayerHero::OnClick, _button);
  fields.Press("OnHintClick", &VanticBattlePlayerHero::OnHintClick, _hintButton);
  fields.Call("OnHoldBegin", &VanticBattlePlayerHero::OnHoldBegin, _button, "_holdBeginEvent");
  fields.Call("OnHoldEnd", &VanticBattlePlayerHero::OnHoldEnd, _button, "_holdEndEvent");
}

void VanticBattlePlayerHero::CustomAwake() {
  VanticBattleHero::CustomAwake();
  // A card may lack this behaviour, so the other methods check the handle before they use it.
  _changeHealthPlayerHeroBehaviour = Object().GetInChildren<ChangeHealthPlayerHeroBehaviour>(true);
}

PlayerHeroSkillController& VanticBattlePlayerHero::SkillController() const {
  return *_skillController;
}

Platform::Transform& VanticBattlePlayerHero::MiddlePointTransform() const {
  return *_middlePointTransform;
}

bool VanticBattlePlayerHero::IsPlayingDeathAnimation() const {
  return _changeHealthPlayerHeroBehaviour &&
         _changeHealthPlayerHeroBehaviour->IsPlayingDeathAnimation();
}

void VanticBattlePlayerHero::Init(Battle::IBattleHero& hero,
                                  BattleScene::VanticGameController& controller, Pool pool) {
  SetupBattleHero(hero, controller, std::move(pool));
  SetActions({});
  UpdateElementColor();
  ShowBars();
  const auto* const data = Data();
  ShowLooks(
      {.AvatarFile =
           Services().DataRoot()->HeroesTemplates().GetOrDefault(Id(), true)->Data().AvatarFile(),
       .Level = data ? data->HeroLevel : 0,
       .Stars = Stars(),
       .SkillLevel = data ? data->SkillLevel : 1});
  if (data) Ui::ShowSkillIcon(*_skillAvatarImage, data->SkillIconId);
  _skillController->Init(*this);
  InitBehaviours();
  // The suffix is the name of the hero's colour, so two heroes of the same colour get the same
  // tag.
  _tutorialTag->SetupTag("_" + std::string(Base::EnumName(hero.HeroColor())));
  // The hero may begin the fight with less than full health, or with some mana.
  Health().SetCurrent(hero.Health().CurrentValue());
  Mana().SetCurrent(hero.Mana().CurrentValue());
  // Both states are shown only after the current health and mana are set, so that they reflect
  // these values.
  if (_changeHealthPlayerHeroBehaviour) _changeHealthPlayerHeroBehaviour->ShowState();
  _skillController->ShowState();
}

void VanticBattlePlayerHero::SetupFromHeroInstance(const Model::IHeroInstance& hero, Pool pool) {
  if (pool) SetPool(std::move(pool));
  // Resets the card, because it may still show a hero's state at the end of the last battle.
  _skillController->ShowIdle();
  if (_changeHealthPlayerHeroBehaviour) _changeHealthPlayerHeroBehaviour->ShowHealthy();
  const auto color = Setup::ColorConverter::ConvertToElementColor(hero.Template()->Data().Color());
  // A colour without a matching element colour leaves the switch in its last state.
  if (color) ColorSwitch().SetState(*color);
  ShowLooks({.AvatarFile = hero.Template()->Data().AvatarFile(),
             .Level = hero.Level(),
             .Stars = hero.Stars(),
             .SkillLevel = hero.SkillLevel(),
             .IsInPreBattle = true});
  _mightSetter->SetText({hero.Power()});
}

void VanticBattlePlayerHero::ShowLooks(const Looks& looks) {
  Avatar().LoadAssetAsync(*Services().AssetsLoader(), looks.AvatarFile);
  _heroLevelLabel->SetText({looks.Level});
  if (StarsView()) StarsView()->Setup(looks.Stars);
  // A hero with exactly this number of stars already counts as higher quality.
  _isHigherQualitySwitch->SetState(looks.Stars >= Model::HeroInstance::HIGHER_QUALITY_STARS);
  _skillLevelTxt->SetText(std::to_string(looks.SkillLevel));
  _showSkillLevelSwitch->SetState(looks.IsInPreBattle);
}

void VanticBattlePlayerHero::ReturnToPool() {
  Avatar().SetSprite(nullptr);
  _skillAvatarImage->SetSprite(nullptr);
  _skillController->ShowIdle();
  // The hint callback of the preview shares ownership of its hero, so a pooled card would keep him
  // alive without this reset.
  SetActions({});
  VanticBattleHero::ReturnToPool();
}

// Before the fight, the tap goes to the slot. In team edit mode this takes the hero out of the
// team, and the slot then returns this card to the pool. That resets `_actions` while the callback
// is still running, hence the copy.
void VanticBattlePlayerHero::OnClick() {
  if (!HasBattleHero()) {
    const auto action = _actions.Click;  // the action may remove this card
    return action();
  }
  // The tutorial only counts a tap for which `OnUseSkill` returns true.
  if (VanticGameController().OnUseSkill(*this)) _tutorialTag->OnClick();
}

void VanticBattlePlayerHero::OnHintClick() {
  const auto action = _actions.Hint;
  action();
}

void VanticBattlePlayerHero::TutorialTagChangeActive(bool isActive) const {
  if (isActive) {
    _tutorialTag->Activate(true);
  } else {
    _tutorialTag->Deactivate();
  }
}

void VanticBattlePlayerHero::OnHoldBegin() {
  if (!HasBattleHero()) return _actions.HoldBegin();
  VanticGameController().OnOpenBattleTooltip(*this, true);
}

void VanticBattlePlayerHero::OnHoldEnd() {
  // Nothing is needed before the fight, because the slot watches the input itself and ends the
  // drag in its `OnUpdate`.
  if (HasBattleHero()) VanticGameController().OnCloseBattleTooltip();
}

}  // namespace Brannick::BattleScene
