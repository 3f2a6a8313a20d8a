#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "model/records/reward_entry_slot.h"
#include "platform/scene/handle.h"
#include "platform/scene/scene_event.h"
#include "platform/ui/pointer_event.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/tooltips/hold_gesture.h"
#include "ui/cards/tooltips/tooltip_popups.h"
#include "ui/toolkit/items/item_extension.h"

// Components that open tooltips. After a tap, the tooltip stays open until the next touch. After a
// long press, it closes when the finger is lifted.
namespace Brannick::Ui {

class TooltipOpenerBase : public ItemExtension,
                          public Platform::IPointerDownHandler,
                          public Platform::IPointerUpHandler {
 public:
  void SetItem(const std::shared_ptr<Model::ItemTemplate>& /*item*/) override {}
  void OnPointerDown(Platform::PointerEvent& event) override;
  void OnPointerUp(Platform::PointerEvent& event) override;
  void HidePopup();
  virtual PanelType TooltipType() const = 0;
  Platform::RectTransform* TargetPosition() const;
  void Describe(Platform::Fields& fields) override;

 protected:
  // Returns the tooltip with its contents, or nullopt if there is nothing to show.
  virtual std::optional<PanelOpening> MakeOpening(const BasicTooltipConfig& basics) const = 0;
  void ShowPopupInternal(bool closeOnTapOutside);
  void CustomOnDisable() override;

 private:
  bool IsOwnTooltipVisible() const;

  float _dragToCancelShowPopup = 10;
  float _openDelaySeconds = 0.5F;
  Platform::Handle<Platform::RectTransform> _targetPosition;  // if null, this object's rectangle
  Platform::Handle<Platform::RectTransform> _containmentRect;
  // A tap calls `_onShortHoldReplacementAction` instead of opening the tooltip, if this requirement
  // is met.
  Platform::Handle<RequirementBehaviourBase> _shortHoldActionRequirementBehaviour;
  Platform::SceneEvent<> _onShortHoldReplacementAction;

  // Set at run time, not by layouts.
  HoldGesture _hold{*this};
  std::weak_ptr<PanelSetupConfig> _opened;
  bool _wasOpenBefore = false;  // whether the tooltip was open when this press began
};

class ItemTooltipOpener : public TooltipOpenerBase {
 public:
  void SetItem(const std::shared_ptr<Model::ItemTemplate>& item) override { _itemTemplate = item; }
  PanelType TooltipType() const override { return PanelType::ItemTooltip; }

 protected:
  std::optional<PanelOpening> MakeOpening(const BasicTooltipConfig& basics) const override;

 private:
  std::shared_ptr<Model::ItemTemplate> _itemTemplate;
};
using ItemTooltipButtonOpener = ItemTooltipOpener;

class RewardsTooltipOpener : public TooltipOpenerBase {
 public:
  using Rewards = std::vector<Model::RewardEntrySlot>;
  void SetRewards(Rewards rewards) { _rewards = std::move(rewards); }
  PanelType TooltipType() const override { return PanelType::RewardsTooltip; }

 protected:
  std::optional<PanelOpening> MakeOpening(const BasicTooltipConfig& basics) const override;

 private:
  Rewards _rewards;
};
class RewardsEntriesTooltipOpener : public RewardsTooltipOpener {
 public:
  PanelType TooltipType() const override { return PanelType::RewardsEntriesTooltipPopup; }
};

// Opens a tooltip with a text, for example from a help button.
class TooltipWithMessageOpener : public TooltipOpenerBase {
 public:
  // `text` is in the player's language. Without it, the layout's translation tag is used.
  void SetCustomText(std::string text) { _customText = std::move(text); }
  PanelType TooltipType() const override { return PanelType::TooltipWithMessage; }
  void Describe(Platform::Fields& fields) override;

 protected:
  std::optional<PanelOpening> MakeOpening(const BasicTooltipConfig& basics) const override;

 private:
  std::string _messageTranslationTag;
  std::string _customText;
};

// Shows a hero on a large card.
struct HeroCardTooltipConfig {
  static constexpr auto Screen = PanelType::HeroCardTooltipPopup;
  HeroPointer HeroInstance;  // if null, the template is shown
  HeroTemplatePointer HeroTemplate;
  LevelDisplayModeForHeroTemplate LevelDisplayMode = LevelDisplayModeForHeroTemplate::First;
  StarsDisplayModeForHeroTemplate StarsDisplayMode = StarsDisplayModeForHeroTemplate::MinStars;
  bool ShowBackButton = true;
  bool ShowUpgradeSkillButton = false;
  bool ShowAscendButton = false;
  bool ShowLevelUpButton = false;
};
class HeroCardTooltipPopup : public PanelOf<HeroCardTooltipConfig> {
 public:
  HeroCardTooltipPopup() : PanelOf({.IsFullScreen = false}) {}
  void PanelLoaded() override;
  void ClosePopup() { Close(); }
  void OnClickAscend();
  void OnClickLevelUp();
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(HeroCardTooltipConfig& /*config*/) override { ShowHero(); }

 private:
  void ShowHero();

  Platform::Handle<LargeHeroCard> _card;
  Platform::Handle<MultiSwitch> _backButtonSwitch;
  Platform::Handle<MultiSwitch> _ascendButtonSwitch;
  Platform::Handle<MultiSwitch> _levelUpButtonSwitch;
};

// A component on a hero's card. By default only a long press opens the tooltip, and a tap does what
// the card is for.
class HeroCardTooltipOpener : public HeroCardExtension,
                              public Platform::IPointerDownHandler,
                              public Platform::IPointerUpHandler {
 public:
  void SetHero(const HeroPointer& hero) override;
  void SetHero(const HeroTemplatePointer& hero, LevelDisplayModeForHeroTemplate level,
               StarsDisplayModeForHeroTemplate stars) override;
  void Clear();
  void OnPointerDown(Platform::PointerEvent& event) override;
  void OnPointerUp(Platform::PointerEvent& event) override;
  void ShowPopup();
  void HidePopup();
  void SetShowAscendButton(bool isShown) { _showAscendButton = isShown; }
  void SetShowLevelUpButton(bool isShown) { _showLevelUpButton = isShown; }
  void Describe(Platform::Fields& fields) override;

 private:
  float _openDelaySeconds = 0.5F;
  float _dragToCancelShowPopup = 10;
  bool _shortTapDoesNotOpenTooltip = true;
  Platform::SceneEvent<> _onShortTap;
  bool _forceLevelDisplayModeOverride = false;
  LevelDisplayModeForHeroTemplate _forcedLevelDisplayMode = LevelDisplayModeForHeroTemplate::First;
  bool _forceStarsDisplayModeOverride = false;
  StarsDisplayModeForHeroTemplate _forcedStarsDisplayMode =
      StarsDisplayModeForHeroTemplate::MinStars;
  bool _showBackButton = true;
  bool _showUpgradeSkillButton = false;
  bool _showAscendButton = false;
  bool _showLevelUpButton = false;

  // Set at run time, not by layouts.
  HoldGesture _hold{*this};
  HeroPointer _heroInstance;
  HeroTemplatePointer _heroTemplate;
  LevelDisplayModeForHeroTemplate _levelDisplayMode = LevelDisplayModeForHeroTemplate::First;
  StarsDisplayModeForHeroTemplate _starsDisplayMode = StarsDisplayModeForHeroTemplate::MinStars;
};

}  // namespace Brannick::Ui
