#include "battle/scene/players/player_skill.h"

#include "app/contract/sounds.h"
#include "battle/scene/heroes/hero_widgets.h"
#include "battle/scene/players/player_hero.h"
#include "model/heroes/hero_sounds.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/animations/bump_behaviour.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<PlayerHeroSkillController, PlayerHeroChangeManaListener,
                           PlayerHeroSkillActivateListener, PlayerHeroSkillStatusListener>
    registered;

}  // namespace

void PlayerHeroSkillController::Init(VanticBattlePlayerHero& card) {
  _vanticBattlePlayerHero = &card;
  _newest.Reset();
  _usedSpecialAnimation = false;
  ShowIdle();
}

void PlayerHeroSkillController::ShowIdle() {
  _skillIdleAnimation = true;
  _readySwitch->SetState(false);
  ShowRays(false);
  Platform::Tween::KillAllOf(*_raised);
  _raised->SetAnchoredPosition({});
}

void PlayerHeroSkillController::ShowRays(bool areShown) const {
  if (!_rays) return;
  _rays->Object().SetActive(areShown);
  if (areShown) {
    _rays->Object().SetParent(
        &_vanticBattlePlayerHero->VanticGameController().BattlePanel()->Object());
    _rays->Object().MakeFirst();
  } else {
    _rays->Object().SetParent(&Object());
  }
  _rays->SetPosition(Transform().Position());
}

bool PlayerHeroSkillController::IsManaFull() const {
  auto& card = *_vanticBattlePlayerHero;
  return card.BattleHero().Mana().IsManaFull() &&
         HeroBarAnimator::IsFull(card.Mana().Max(), card.Mana().Current());
}

void PlayerHeroSkillController::ChangeMana(const Battle::CommandChangeMana& command) {
  auto& card = *_vanticBattlePlayerHero;
  if (!_newest.Take(command)) return;
  if (CanAddMana(command)) card.Mana().SetCurrent(command.CurrentValue);
  ShowState();
}

bool PlayerHeroSkillController::CanAddMana(const Battle::CommandChangeMana& command) const {
  return !_vanticBattlePlayerHero->BattleHero().IsDied() || command.ChangeValue <= 0;
}

void PlayerHeroSkillController::ShowState() {
  auto& card = *_vanticBattlePlayerHero;
  const bool isIdle = !IsManaFull() || card.IsDead() || card.Mana().Max() <= 0;
  if (isIdle == _skillIdleAnimation) return;
  _skillIdleAnimation = isIdle;
  _readySwitch->SetState(!isIdle);
  ShowRays(!isIdle);
  Platform::Tween::KillAllOf(*_raised);
  Platform::Tweens::AnchoredY(*_raised, isIdle ? 0 : _height, 0.2F)
      .SetEase(Platform::Ease::OutBack);
  if (isIdle) return;
  PlaySound(Sounds::SkillReady);
  card.Speak(&Model::HeroSounds::PlaySkillReadyVoiceOver);
}

void PlayerHeroSkillController::OnSkillActivate() {
  PlaySound(Sounds::SkillUse);
  auto& card = *_vanticBattlePlayerHero;
  card.Speak(&Model::HeroSounds::PlaySkillUseVoiceOver);
  if (_usedBump) _usedBump->Bump();
  card.VanticGameController().OnSkillUsed(card);
}

void PlayerHeroSkillController::OnSkillStatus(const CommandSkillStatus& command) {
  const bool starts = command.Status == SkillStatus::SpecialAnimation;
  const bool ends =
      command.Status == SkillStatus::End && std::exchange(_usedSpecialAnimation, false);
  if (starts) _usedSpecialAnimation = true;
  if ((starts || ends) && _usedBump) _usedBump->Bump();
}

void PlayerHeroSkillController::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_readySwitch, _raised, _height));
  fields.Optional(FIELDS(_rays, _usedBump));
}

void PlayerHeroChangeManaListener::Show(const Battle::CommandChangeMana& command) {
  View().SkillController().ChangeMana(command);
}

void PlayerHeroSkillActivateListener::Init(VanticBattleHero& view) {
  _vanticBattlePlayerHero = &dynamic_cast<VanticBattlePlayerHero&>(view);
  VanticCommandReceiverBase::Init(view.VanticGameController().VanticCommandsManager());
}

bool PlayerHeroSkillActivateListener::IsInterestedInCommand(
    const Battle::CommandUseSkill& command) const {
  return !command.IsSilent && command.Caster == &_vanticBattlePlayerHero->BattleHero();
}

Platform::Routine PlayerHeroSkillActivateListener::DoCommand(
    Battle::Ref<const Battle::CommandUseSkill> /*command*/) {
  _vanticBattlePlayerHero->SkillController().OnSkillActivate();
  co_return;
}

void PlayerHeroSkillStatusListener::Init(VanticBattleHero& view) {
  _vanticBattlePlayerHero = &dynamic_cast<VanticBattlePlayerHero&>(view);
  VanticCommandReceiverBase::Init(view.VanticGameController().VanticCommandsManager());
}

bool PlayerHeroSkillStatusListener::IsInterestedInCommand(const CommandSkillStatus& command) const {
  return command.Caster == &_vanticBattlePlayerHero->BattleHero();
}

Platform::Routine PlayerHeroSkillStatusListener::DoCommand(
    Battle::Ref<const CommandSkillStatus> command) {
  _vanticBattlePlayerHero->SkillController().OnSkillStatus(*command);
  if (IsBlockingAction() && command->Status == SkillStatus::SpecialAnimation) {
    co_await Platform::WaitSeconds(_specialAnimationSeconds);
  }
}

void PlayerHeroSkillStatusListener::Describe(Platform::Fields& fields) {
  VanticCommandReceiverBase::Describe(fields);
  fields(FIELDS(_specialAnimationSeconds));
}

}  // namespace Brannick::BattleScene
