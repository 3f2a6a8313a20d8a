#include "ui/cards/tooltips/tooltip_openers.h"

#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorials.h"
#include "data/root/data_root.h"
#include "model/heroes/hero_interface.h"
#include "model/heroes/heroes_inventory.h"
#include "model/items/item_template.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<TooltipOpenerBase, ItemTooltipOpener, RewardsTooltipOpener,
                           RewardsEntriesTooltipOpener, TooltipWithMessageOpener,
                           HeroCardTooltipPopup, HeroCardTooltipOpener>
    registered;

IPanelsManager* Panels() {
  return SceneObject::Services().PanelsManager();
}

}  // namespace

Platform::RectTransform* TooltipOpenerBase::TargetPosition() const {
  return _targetPosition ? _targetPosition.Get() : Transform().AsRectangle();
}

bool TooltipOpenerBase::IsOwnTooltipVisible() const {
  const auto panel = Panels() ? Panels()->GetVisiblePanelByType(TooltipType()) : nullptr;
  const auto opened = _opened.lock();
  return opened && panel && panel->PanelBehaviour() &&
         panel->PanelBehaviour()->SetupConfig() == opened;
}

// The touch that closes the tooltip doesn't open it again.
void TooltipOpenerBase::OnPointerDown(Platform::PointerEvent&) {
  _wasOpenBefore = IsOwnTooltipVisible();
  if (_wasOpenBefore) return HidePopup();
  _hold.Begin({_openDelaySeconds, _dragToCancelShowPopup}, [this] { ShowPopupInternal(false); });
}

void TooltipOpenerBase::OnPointerUp(Platform::PointerEvent& event) {
  const bool isTap = _hold.End(event);
  if (_wasOpenBefore) return;
  if (!isTap) return HidePopup();
  if (event.Clicked && event.Clicked.Get() != &Object()) return;  // another object handles the tap
  const bool mayReplace =
      !_shortHoldActionRequirementBehaviour || _shortHoldActionRequirementBehaviour->IsMet();
  if (!_onShortHoldReplacementAction.Bindings.empty() && mayReplace) {
    return _onShortHoldReplacementAction();
  }
  ShowPopupInternal(true);
}

void TooltipOpenerBase::HidePopup() {
  _hold.Stop();
  if (IsOwnTooltipVisible()) Panels()->HidePanel(TooltipType());
}

void TooltipOpenerBase::ShowPopupInternal(bool closeOnTapOutside) {
  if (!Panels() || Panels()->IsVisible(TooltipType())) return;
  auto opening = MakeOpening({.CloseOnTapOutside = closeOnTapOutside,
                              .RectToFollow = TargetPosition(),
                              .ContainmentRect = _containmentRect});
  if (!opening) return;
  _opened = opening->Setup;
  Open(std::move(*opening));
}

void TooltipOpenerBase::CustomOnDisable() {
  HidePopup();
  ItemExtension::CustomOnDisable();
}

void TooltipOpenerBase::Describe(Platform::Fields& fields) {
  ItemExtension::Describe(fields);
  fields(FIELDS(_dragToCancelShowPopup, _openDelaySeconds, _onShortHoldReplacementAction));
  fields.Optional(FIELDS(_targetPosition, _containmentRect, _shortHoldActionRequirementBehaviour));
}

std::optional<PanelOpening> ItemTooltipOpener::MakeOpening(const BasicTooltipConfig& basics) const {
  if (!_itemTemplate) return std::nullopt;
  return ItemTooltipConfig{basics, _itemTemplate, nullptr};
}

std::optional<PanelOpening> RewardsTooltipOpener::MakeOpening(
    const BasicTooltipConfig& basics) const {
  if (_rewards.empty()) return std::nullopt;
  return PanelOpening(TooltipType(), RewardsTooltipConfig{basics, _rewards});
}

std::optional<PanelOpening> TooltipWithMessageOpener::MakeOpening(
    const BasicTooltipConfig& basics) const {
  return TooltipWithMessageConfig{basics, _messageTranslationTag, _customText};
}

void TooltipWithMessageOpener::Describe(Platform::Fields& fields) {
  TooltipOpenerBase::Describe(fields);
  fields(FIELDS(_messageTranslationTag));
}

void HeroCardTooltipPopup::PanelLoaded() {
  PanelBehaviour::PanelLoaded();
  ShowHero();
}

void HeroCardTooltipPopup::ShowHero() {
  const HeroCardTooltipConfig& config = OpenedWith();
  if (config.HeroInstance) {
    _card->Setup(config.HeroInstance);
  } else if (config.HeroTemplate) {
    _card->Setup(config.HeroTemplate, config.LevelDisplayMode, config.StarsDisplayMode);
  }
  // The player may have used up the hero on a screen that he opened from this card.
  const bool isOwned = config.HeroInstance && Services().DataRoot()->HeroesInventory().Contains(
                                                  config.HeroInstance->InstanceId().value_or(0));
  _card->ShowButtons(false, config.ShowUpgradeSkillButton && isOwned);
  _backButtonSwitch->SetState(config.ShowBackButton);
  _ascendButtonSwitch->SetState(config.ShowAscendButton && isOwned &&
                                config.HeroInstance->IsPossibleAscendCandidate(false));
  _levelUpButtonSwitch->SetState(config.ShowLevelUpButton && isOwned &&
                                 !config.HeroInstance->IsMaxLevel());
}

void HeroCardTooltipPopup::OnClickAscend() {
  _card->ShowAscendScreen();
}

void HeroCardTooltipPopup::OnClickLevelUp() {
  Close();
  _card->ShowLevelUpScreen();
}

void HeroCardTooltipPopup::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_card, _backButtonSwitch, _ascendButtonSwitch, _levelUpButtonSwitch));
  fields.Call("ClosePopup", &HeroCardTooltipPopup::ClosePopup);
  fields.Press("OnClickAscend", &HeroCardTooltipPopup::OnClickAscend);
  fields.Press("OnClickLevelUp", &HeroCardTooltipPopup::OnClickLevelUp);
}

void HeroCardTooltipOpener::SetHero(const HeroPointer& hero) {
  _heroInstance = hero;
  _heroTemplate = nullptr;
}

void HeroCardTooltipOpener::SetHero(const HeroTemplatePointer& hero,
                                    LevelDisplayModeForHeroTemplate level,
                                    StarsDisplayModeForHeroTemplate stars) {
  _heroInstance = nullptr;
  _heroTemplate = hero;
  _levelDisplayMode = _forceLevelDisplayModeOverride ? _forcedLevelDisplayMode : level;
  _starsDisplayMode = _forceStarsDisplayModeOverride ? _forcedStarsDisplayMode : stars;
}

void HeroCardTooltipOpener::Clear() {
  _heroInstance = nullptr;
  _heroTemplate = nullptr;
}

void HeroCardTooltipOpener::OnPointerDown(Platform::PointerEvent&) {
  _hold.Begin({_openDelaySeconds, _dragToCancelShowPopup}, [this] { ShowPopup(); });
}

void HeroCardTooltipOpener::OnPointerUp(Platform::PointerEvent& event) {
  if (!_hold.End(event)) return;
  const bool isForOthers = event.Clicked || !_onShortTap.Bindings.empty();
  _shortTapDoesNotOpenTooltip&& isForOthers ? _onShortTap() : ShowPopup();
}

void HeroCardTooltipOpener::ShowPopup() {
  _hold.Stop();
  auto* const panels = Panels();
  if (!panels || panels->IsVisible(PanelType::HeroCardTooltipPopup)) return;
  const auto* const tutorials = Services().TutorialManager();
  if (tutorials && tutorials->IsAnyTutorialActive() && !tutorials->ShowHeroCardTooltip()) return;
  if (!_heroInstance && !_heroTemplate) {
    return GLog::Warning("Hero Card Tooltip does not have hero instance nor hero template assigned",
                         this);
  }
  Open(HeroCardTooltipConfig{.HeroInstance = _heroInstance,
                             .HeroTemplate = _heroTemplate,
                             .LevelDisplayMode = _levelDisplayMode,
                             .StarsDisplayMode = _starsDisplayMode,
                             .ShowBackButton = _showBackButton,
                             .ShowUpgradeSkillButton = _showUpgradeSkillButton,
                             .ShowAscendButton = _showAscendButton,
                             .ShowLevelUpButton = _showLevelUpButton && _heroInstance});
}

void HeroCardTooltipOpener::HidePopup() {
  _hold.Stop();
  auto* const panels = Panels();
  if (panels && panels->IsVisible(PanelType::HeroCardTooltipPopup)) {
    panels->HidePanel(PanelType::HeroCardTooltipPopup);
  }
}

void HeroCardTooltipOpener::Describe(Platform::Fields& fields) {
  HeroCardExtension::Describe(fields);
  fields(FIELDS(_openDelaySeconds, _dragToCancelShowPopup, _shortTapDoesNotOpenTooltip, _onShortTap,
                _forceLevelDisplayModeOverride, _forcedLevelDisplayMode,
                _forceStarsDisplayModeOverride, _forcedStarsDisplayMode, _showBackButton,
                _showUpgradeSkillButton, _showAscendButton, _showLevelUpButton));
  fields.Call("ShowPopup", &HeroCardTooltipOpener::ShowPopup);
  fields.Call("HidePopup", &HeroCardTooltipOpener::HidePopup);
  fields.Call("SetShowAscendButton", &HeroCardTooltipOpener::SetShowAscendButton);
  fields.Call("SetShowLevelUpButton", &HeroCardTooltipOpener::SetShowLevelUpButton);
}

}  // namespace Brannick::Ui
