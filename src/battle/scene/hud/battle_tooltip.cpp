/*
 * Fills a tooltip with the stats, skill and statuses of one combatant, and raises his view and the
 * tooltip in the draw order while it is open. Setup first closes what was open, then sets the
 * contents, activates the tooltip and finally measures it to make it fit. Close takes back the
 * draw order and returns the status rows, so hiding, pausing, losing focus and going back to the
 * pool all lead through it. The controller must be set by Init or PreBattleInit before Setup,
 * because the status rows come from a pool found through it.
 */
#include "battle/scene/hud/battle_tooltip.h"

#include <algorithm>
#include <cstdlib>

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "base/text.h"
#include "battle/scene/heroes/statuses.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/hero_class_names.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "platform/ui/layout.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/labels/debug_tools.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<BattleTooltipStatus, BattleTooltip> registered;

void LoadImage(Ostrel::Vantic::OstrelImage& image, uint64_t fileId) {
  image.LoadAssetAsync(*SceneObject::Services().AssetsLoader(), fileId);
}

}  // namespace

void BattleTooltipStatus::Init(const VanticStatusData& status) {
  status.ShowIcon(*_icon);
  _description->SetText(status.Text());
}

void BattleTooltipStatus::Clear() {
  _icon->SetSprite(nullptr);
  _description->SetText("");
}

void BattleTooltipStatus::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_icon, _description));
}

void BattleTooltip::StatView::Describe(Platform::Fields& fields) {
  fields(FIELDS(Value, Modifier, ModifierColorSwitch, ModifierActiveSwitch));
}

void BattleTooltip::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_tooltip, _nameLabel, _attack, _defence, _health, _heroStars, _heroColorSwitch,
                _skillGameObject, _skillNameText, _skillDescriptionText, _skillLevelText,
                _skillSpeed, _skillImage, _classImage, _statusesRootObject, _statusesContainer,
                _highlightedHeroSortingOrderInLayer));
}

void BattleTooltip::Setup(VanticBattleHero& hero, Position position) {
  // Takes back the draw order and the rows of the previous hero, so that a second Setup without a
  // Close in between doesn't pile up on the first.
  Close();
  _currentHero = &hero;
  const int layer = LayerOf(Object());
  const int order = _highlightedHeroSortingOrderInLayer;
  // With the default order, the hero is drawn at 13000 and the tooltip at 13001, so the tooltip
  // covers him where they overlap.
  _drawOrderChanger.ChangeDrawOrderForCanvas(&hero.Object(), {layer, order, true});
  _drawOrderChanger.ChangeDrawOrderForCanvas(&_tooltip->Object(), {layer, order + 1, true});

  // Anchors and pivot share one edge: 1 is the upper, 0 the lower. That edge therefore stays in
  // place when StayInPicture scales the tooltip.
  const float edge = position == Position::Up ? 1 : 0;
  _tooltip->SetAnchors({_tooltip->AnchorMin().X, edge}, {_tooltip->AnchorMax().X, edge});
  _tooltip->SetPivot({0.5F, edge});
  _tooltip->SetAnchoredPosition({0, 0});

  Battle::IBattleHero& fighter = hero.BattleHero();
  const std::string name = Base::ToUpper(hero.Name());
  // Only the prefix with the id goes through ProcessDebugLabelString; the name is added
  // afterwards.
  _nameLabel->SetText(Ui::DebugTools::ProcessDebugLabelString(Base::Format("[{0}] ", hero.Id())) +
                      name);
  SetupStat(_attack, fighter.AttackPower().GetOriginalRawAttackPower(),
            fighter.AttackPower().GetCurrentRawAttackPower());
  SetupStat(_defence, fighter.DefensePower().GetOriginalRawDefense(),
            fighter.DefensePower().GetCurrentRawDefense());
  _health->SetText({fighter.Health().CurrentValue(), fighter.Health().OriginalValue()});
  _heroStars->Setup(hero.Stars());
  _heroColorSwitch->SetState(fighter.HeroColor());
  // A hero without data counts as class None. If no row is found for None, the image is just
  // emptied, while another class without a row is also logged.
  const auto heroClass = hero.Data() ? hero.Data()->HeroClass : Tables::HeroClass::None;
  const auto row = Services().DataRoot()->HeroesClassesNamesCache().Find(heroClass);
  if (row) {
    LoadImage(*_classImage, row->Data().IconFile());
  } else {
    _classImage->SetSprite(nullptr);
    if (heroClass != Tables::HeroClass::None) {
      GLog::Error(Base::Format("Unknown class: {0} set in battle hero id: {1} in battle tooltip",
                               heroClass, hero.Id()));
    }
  }
  ShowSkill(hero);
  ShowStatuses(hero);
  _tooltip->Object().SetActive(true);
  // Comes last because the height depends on the texts, the skill and the status rows set above.
  StayInPicture(position);
}

// Shrinks the tooltip if its texts make it too high for the screen.
void BattleTooltip::StayInPicture(Position position) const {
  const auto& room = *Transform().AsRectangle();
  const Platform::Rect screen = room.Parent()->AsRectangle()->Rect();
  const Platform::Rect place = room.BoundsIn(*room.Parent());
  // The room reaches from the fixed edge to the opposite edge of the screen: downwards for Up,
  // upwards for Down.
  const float height = position == Position::Up ? place.Top() - screen.Y : screen.Top() - place.Y;
  // Without this the height below could still be that of the previous contents.
  Platform::Layout::Current().Rebuild(*_tooltip);
  // With 600 of room, a tooltip 800 high gets the scale 0.75. One 400 high would get 1.5, which is
  // cut to 1, so it never grows.
  const float scale = std::min(1.0F, height / _tooltip->Height());
  _tooltip->SetLocalScale({scale, scale, 1});
}

// Shows the base value and, beside it, the difference to the current value.
void BattleTooltip::SetupStat(const StatView& view, int64_t base, int64_t current) {
  view.Value->SetText(std::to_string(base));
  // For a base of 100 and a current value of 80 this is -20: the sign is chosen below and the
  // number is shown as 20. At 0 the modifier still gets a text, but its active switch is off.
  const int64_t difference = current - base;
  view.ModifierActiveSwitch->SetState(difference != 0);
  view.ModifierColorSwitch->SetState(difference > 0);
  view.Modifier->SetText({difference > 0 ? "+" : "-", std::abs(difference)});
}

void BattleTooltip::ShowSkill(VanticBattleHero& hero) {
  const auto* const data = hero.Data();
  // The check of `data` also protects the uses below. Without a skill the old texts stay in the
  // deactivated object.
  const bool hasSkill = hero.Mana().Max() > 0 && data;
  _skillGameObject->SetActive(hasSkill);
  if (!hasSkill) return;
  _skillNameText->SetText(data->SkillName);
  _skillDescriptionText->SetText(data->SkillDescription);
  _skillLevelText->SetText({data->SkillLevel});
  _skillSpeed->SetState(data->SkillSpeed);
  Ui::ShowSkillIcon(*_skillImage, data->SkillIconId);
}

void BattleTooltip::ShowStatuses(VanticBattleHero& hero) {
  // Uses the controller, which ReturnToPool sets to null, so it has to be set again before the
  // next Setup.
  _statuses.SetPool(PoolOf(*_controller, "BattleTooltipStatus"));
  for (const auto& status : hero.StatusesManager().GetStatuses()) {
    if (auto* const row = _statuses.Add(*_statusesContainer)) row->Init(status);
  }
  // Goes by the rows that were really added, so the section stays hidden if Add gave none.
  _statusesRootObject->SetActive(!_statuses.All().empty());
}

void BattleTooltip::Close() {
  _drawOrderChanger.RestoreDrawOrder();
  _currentHero = nullptr;
  _skillImage->SetSprite(nullptr);
  _statuses.ReturnAll();
  _tooltip->Object().SetActive(false);
}

void BattleTooltip::ReturnToPool() {
  // Must come before the pool is taken away, so that the rows are returned while `_statuses` still
  // has it.
  Close();
  _statuses.SetPool(nullptr);
  _controller = nullptr;
}

void BattleTooltip::OnApplicationPause(bool isPaused) {
  if (isPaused) Close();
}

void BattleTooltip::OnApplicationFocus(bool hasFocus) {
  if (!hasFocus) Close();
}

}  // namespace Brannick::BattleScene
