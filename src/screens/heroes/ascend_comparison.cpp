#include "screens/heroes/ascend_comparison.h"

#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "battle/setup/skills/skill_levels.h"
#include "data/root/data_root.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_exps.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<AscendComparison, AscendPopup, AscendEffectBehaviour> registered;

}  // namespace

void AscendComparison::Setup(const HeroPointer& hero) const {
  const auto& services = Services();
  if (!hero) return;
  const uint8_t stars = hero->Stars();
  const auto nextStars = static_cast<uint8_t>(stars + 1);
  const Model::HeroStats next =
      hero->Template()->TryGetHeroStats({nextStars, hero->Level()}, hero->SkillLevel());
  _cardBase->Setup(hero);
  _cardBase->SetupStars(stars);  // this card keeps the old stars after the hero has ascended
  _cardNext->Setup(hero);
  _cardNext->SetStats(hero->Level(), next);
  _cardNext->SetupStars(nextStars);
  Model::HeroesExpsCache& levels = services.DataRoot()->HeroesExpsCache();
  Setup::SkillLevelsCache& skills = services.DataRoot()->SkillLevelsCache();
  _maxLevel->SetText({levels.GetMaxLevelForStars(stars), levels.GetMaxLevelForStars(nextStars)});
  _might->SetText({hero->Power(), next.Power});
  _attack->SetText({hero->Atk(), next.Attack});
  _defense->SetText({hero->Def(), next.Defence});
  _health->SetText({hero->Hp(), next.Health});
  _skill->SetText(
      {skills.GetMaxSkillLevel(int32_t{stars}), skills.GetMaxSkillLevel(int32_t{nextStars})});
}

void AscendComparison::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_cardBase, _cardNext, _maxLevel, _might, _attack, _defense, _health, _skill));
}

void AscendPopup::Show(const HeroPointer& hero, const std::vector<HeroPointer>& required,
                       Base::Callback<void()> onAscend) {
  _onAscend = std::move(onAscend);
  _multiSwitch->SetState(true);
  _comparison->Setup(hero);
  _grid->Setup(HeroSlots(required));
}

void AscendPopup::Hide() {
  _multiSwitch->SetState(false);
}

bool AscendPopup::IsActive() const {
  return _multiSwitch->State() > 0;
}

void AscendPopup::OnClickAscend() {
  Hide();
  if (const auto ascend = std::exchange(_onAscend, {})) ascend();
}

void AscendPopup::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_multiSwitch, _comparison, _grid));
  fields.Press("OnClickAscend", &AscendPopup::OnClickAscend);
  fields.Press("Hide", &AscendPopup::Hide);
}

void AscendEffectBehaviour::Setup(const HeroPointer& hero, Base::Callback<void()> onFinish) {
  _onFinish = std::move(onFinish);
  _isPlaying = true;
  _animationEnded = false;
  _waitingForResponse = true;
  _shownSwitch->SetState(true);
  _continueSwitch->SetState(false);
  _comparison->Setup(hero);
  PlaySound(Sounds::Star);
  if (!_animator || !_animator->IsActiveAndEnabled()) return SetAnimationEnded(true);
  _animator->SetTrigger("Start", {this, [this] { SetAnimationEnded(true); }});
}

void AscendEffectBehaviour::SetWaitingForResponse(bool isWaiting) {
  _waitingForResponse = isWaiting;
  OnComplete();
}

void AscendEffectBehaviour::SetAnimationEnded(bool hasEnded) {
  _animationEnded = hasEnded;
  OnComplete();
}

void AscendEffectBehaviour::OnComplete() const {
  if (!CanContinue()) return;
  _continueSwitch->SetState(true);
  PlaySound(Sounds::HeroAscended);
}

void AscendEffectBehaviour::OnClickContinue() {
  if (!CanContinue()) return;
  const auto finished = std::exchange(_onFinish, {});
  Cancel();
  if (finished) finished();
}

void AscendEffectBehaviour::Cancel() {
  _isPlaying = false;
  if (_animator) _animator->SetTrigger("Idle");
  _shownSwitch->SetState(false);
  _continueSwitch->SetState(false);
}

void AscendEffectBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_shownSwitch, _continueSwitch, _comparison));
  fields.Optional(FIELDS(_animator));
  fields.Press("OnClickContinue", &AscendEffectBehaviour::OnClickContinue);
}

}  // namespace Brannick::Ui
