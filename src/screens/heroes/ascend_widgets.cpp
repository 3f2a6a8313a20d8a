#include "screens/heroes/ascend_widgets.h"

#include "app/contract/service_locator.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/ascend_auto_fill.h"
#include "model/heroes/hero_ascend_rules.h"
#include "model/heroes/hero_class_names.h"
#include "model/heroes/hero_interface.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_exps.h"
#include "model/texts/localization.h"
#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/button.h"
#include "platform/ui/label.h"
#include "screens/heroes/ascend_screen.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/toolkit/animations/bump_behaviour.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/heroes/hero_skeleton_graphic_loader.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<AscendMainHero, EmptySlotBehaviour, AscendRequirementSlot,
                           MainCardSelectedBehaviour, LockedCardBehaviour, AscendBumpHeroBehaviour>
    registered;

Model::HeroAscendRulesCache& Rules() {
  return SceneObject::Services().DataRoot()->HeroAscendRulesCache();
}

}  // namespace

AscendScreen* AscendWidget::Ascend() const {
  return Object().GetInParents<AscendScreen>();
}

HeroPointer AscendWidget::MainHero() const {
  const auto* const screen = Ascend();
  return screen ? screen->HeroAt(0) : nullptr;
}

void AscendWidget::CustomAwake() {
  SceneObject::CustomAwake();
  if (auto* const screen = Ascend()) {
    screen->SlotsUpdatedEvent.SubscribeOnceAsWeak(
        {this, [this](const Ostrel::Core::EventArgs&) { Refresh(); }});
  }
}

void AscendWidget::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Refresh();
}

void AscendMainHero::Refresh() {
  const HeroPointer hero = MainHero();
  _switch->SetState(hero != nullptr);
  if (!hero) return;
  const auto& row = hero->Template()->Data();
  const auto heroClass = Services().DataRoot()->HeroesClassesNamesCache().Find(row.Class());
  _classImage->Object().SetActive(heroClass != nullptr);
  if (auto* const assets = Services().AssetsLoader()) {
    _skeletonLoader->LoadHero(row.Id(), _fullBodyAvatar.Get());
    if (heroClass) _classImage->LoadAssetAsync(*assets, heroClass->Data().IconFile());
  }
  _name->SetText(hero->Template()->Name());
  _title->SetText(hero->Template()->Title());
  _color->SetState(row.Color());
  _beforeStars->Setup(hero->Stars());
  _afterStars->Setup(hero->Stars() + 1);
}

void AscendMainHero::OnClickHero() {
  const HeroPointer hero = MainHero();
  if (!hero) return;
  const auto stars = static_cast<uint8_t>(hero->Stars() + 1);
  const Model::HeroStats next =
      hero->Template()->TryGetHeroStats({stars, hero->Level()}, hero->SkillLevel());
  Model::HeroesExpsCache& levels = Services().DataRoot()->HeroesExpsCache();
  const auto gain = [](uint32_t then, uint32_t now) { return int64_t{then} - int64_t{now}; };
  PreviewHeroInstanceConfig config;
  config.Hero = hero;
  config.Stars = stars;
  config.Description = Services().Localization()->Translate("T_ASCEND_HERO_PREVIEW_DESC");
  config.DifferenceStats =
      DifferenceStats{.Attack = gain(next.Attack, hero->Atk()),
                      .Defence = gain(next.Defence, hero->Def()),
                      .Health = gain(next.Health, hero->Hp()),
                      .Might = gain(next.Power, hero->Power()),
                      .MaxLevel = gain(levels.GetMaxLevelForStars(stars),
                                       levels.GetMaxLevelForStars(hero->Stars())),
                      .Stars = 1};
  Open(std::move(config));
}

void AscendMainHero::Describe(Platform::Fields& fields) {
  AscendWidget::Describe(fields);
  fields(FIELDS(_switch, _skeletonLoader, _fullBodyAvatar, _name, _title, _classImage, _beforeStars,
                _afterStars, _color));
  fields.Press("OnClickHero", &AscendMainHero::OnClickHero);
}

void EmptySlotBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  Services().DataRoot()->AscendAutoFill().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { Refresh(); }});
}

void EmptySlotBehaviour::SetState(Place place) {
  _place = std::move(place);
  _canvas->SetState(_place.IsEmpty);
  const bool isByColor =
      _place.IsEmpty && _place.Rule && _place.Rule->IsColorRequired(_place.SlotNo);
  _colorLabel->Object().SetActive(isByColor);
  if (isByColor) {
    const auto color = _place.MainHero->Template()->Data().Color();
    _colorLabel->SetText(Services().Localization()->Translate(
        "T_PROMOTE_COLOR_" + Base::ToUpper(Base::EnumText(color)),
        {_place.Rule->GetRequiredQuality(_place.SlotNo)}));
  }
  Refresh();
}

void EmptySlotBehaviour::Refresh() {
  if (!_place.MainHero) return;
  const bool canBeFilled =
      _place.IsEmpty &&
      Services().DataRoot()->AscendAutoFill().CanSlotBeFilled(*_place.MainHero, _place.SlotNo);
  _colorSwitch->SetState(canBeFilled);
  if (canBeFilled && _plusAnimation) _plusAnimation->Rebind();
}

void EmptySlotBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_canvas, _colorSwitch, _colorLabel));
  fields.Optional(FIELDS(_plusAnimation));
}

void AscendRequirementSlot::Refresh() {
  const auto* const screen = Ascend();
  const HeroPointer mainHero = MainHero();
  const bool isNeeded = mainHero && _slotNo < screen->SlotsCount();
  Object().SetActive(isNeeded);
  if (!isNeeded) return;
  const HeroPointer own = screen->HeroAt(_slotNo);
  _button->SetInteractable(own == nullptr);
  const auto rule = Rules().GetPromoRuleByQuality(static_cast<uint16_t>(mainHero->Stars() + 1));
  _card->Setup(own ? own : mainHero);
  if (rule) _card->SetupStars(rule->GetRequiredQuality(_slotNo));
  _emptySlot->SetState({mainHero, rule, _slotNo, own == nullptr});
}

void AscendRequirementSlot::Describe(Platform::Fields& fields) {
  AscendWidget::Describe(fields);
  fields(FIELDS(_slotNo, _card, _emptySlot));
  fields.SameObject(FIELDS(_button));
}

void AscendCardWidget::OnHeroChanged(const HeroSlotPointer& slot) {
  _hero = slot ? slot->HeroInstance : nullptr;
  Refresh();
}

void MainCardSelectedBehaviour::Refresh() {
  _switch->SetState(Hero() && Hero() == MainHero());
}

void MainCardSelectedBehaviour::Describe(Platform::Fields& fields) {
  AscendCardWidget::Describe(fields);
  fields(FIELDS(_switch));
}

// Marks heroes who don't fit into a free slot. If no slot is free, only marks heroes who are locked
// or wouldn't fit into any slot.
void LockedCardBehaviour::Refresh() {
  const HeroPointer mainHero = MainHero();
  const auto* const screen = Ascend();
  const bool isAsked = mainHero && Hero() && !screen->IsChosen(Hero());
  const auto isUsable = [&] {
    return screen->ValidateSlots()
               ? !Hero()->IsLocked() && Rules().CanBeUsed(mainHero.get(), Hero().get())
               : screen->Fits(Hero());
  };
  _switch->SetState(isAsked && !isUsable());
}

void LockedCardBehaviour::Describe(Platform::Fields& fields) {
  AscendCardWidget::Describe(fields);
  fields(FIELDS(_switch));
}

void AscendBumpHeroBehaviour::CustomAwake() {
  AscendCardWidget::CustomAwake();
  if (auto* const screen = Ascend()) {
    screen->BumpEvent.SubscribeOnceAsWeak({this, &AscendBumpHeroBehaviour::TryBump});
  }
}

// The whole card jumps, with everything on it.
void AscendBumpHeroBehaviour::TryBump(const AscendBumpEventArgs& args) {
  const auto* const card = Object().GetInParents<HeroSlotSelectableGridCollectionSlot>();
  auto* const bump = card ? card->Object().Get<BumpBehaviour>() : nullptr;
  if (bump && Hero() && Hero()->InstanceId() == args.HeroId) bump->Bump();
}

}  // namespace Brannick::Ui
