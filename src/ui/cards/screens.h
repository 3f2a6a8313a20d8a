#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/contract/panel_config.h"
#include "app/contract/panel_type.h"
#include "base/callback.h"
#include "platform/math/vector.h"
#include "ui/cards/heroes/hero_display_modes.h"
#include "ui/toolkit/lists/filtering_strategies.h"
#include "ui/toolkit/popups/confirmation_popup.h"

// Configs for opening screens. This file has those that are opened by cards, or from several
// folders of screens. A config's `Screen` is the screen that it opens.
namespace Brannick::Model {
class HeroTemplate;
class IHeroInstance;
class ItemInstance;
class ItemTemplate;
class OfferInstance;
class PlayerAwaitingReward;
class PlayerEvent;
class ShopItemSlot;
class SummonSlotData;
}  // namespace Brannick::Model

namespace Brannick::Ui {

using HeroPointer = std::shared_ptr<Model::IHeroInstance>;
using HeroTemplatePointer = std::shared_ptr<Model::HeroTemplate>;

// Shows all details of a hero. The player can page to other heroes.
struct HeroInstanceDetailsConfig {
  static constexpr auto Screen = PanelType::HeroInstanceDetails;
  bool UsePlayerHeroes = true;  // whether to page through all heroes of the player
  bool ShowLevelUpButton = false;
  std::vector<HeroPointer> Heroes;  // the heroes to page through if `UsePlayerHeroes` is false
  HeroPointer SelectedHero;
  StrategyPointer<Model::IHeroInstance> FilteringStrategy;  // may be null
};

struct AscendScreenPanelSetupConfig {
  static constexpr auto Screen = PanelType::Ascend;
  HeroPointer MainHero;  // selected at first; may be null
};

struct UpgradeSkillPanelConfig {
  static constexpr auto Screen = PanelType::UpgradeSkill;
  HeroPointer Hero;
};

// Shows a kind of hero on a large card.
struct ShowHeroTemplatePopupConfig {
  static constexpr auto Screen = PanelType::HeroTemplatePopup;
  HeroTemplatePointer HeroTemplate;
  LevelDisplayModeForHeroTemplate LevelDisplayMode = LevelDisplayModeForHeroTemplate::First;
  StarsDisplayModeForHeroTemplate StarsDisplayMode = StarsDisplayModeForHeroTemplate::MinStars;
  bool PlayVo = false;
};

// Lets the player page through kinds of heroes.
struct ShowCollectionTabHeroesDetailsPopupConfig {
  static constexpr auto Screen = PanelType::CollectionTabHeroesDetailsPopup;
  std::vector<HeroTemplatePointer> Heroes;
  HeroTemplatePointer SelectedHero;
};

// How much a hero's values have grown. Missing values and 0 aren't shown.
struct DifferenceStats {
  std::optional<int64_t> Attack;
  std::optional<int64_t> Defence;
  std::optional<int64_t> Health;
  std::optional<int64_t> Might;
  std::optional<int64_t> MaxLevel;
  std::optional<int64_t> Stars;
};

// Shows one hero on the whole screen: one of the player's own, or a kind of hero.
struct PreviewSingleHeroConfig {
  static constexpr auto Screen = PanelType::PreviewSingleHero;
  Base::Callback<void()> OnHeroClaimedAction;
  Base::Callback<void()> OnBackButtonClickedAction;
  std::string TitleText;
  std::optional<Ui::DifferenceStats> DifferenceStats;
};
struct PreviewHeroInstanceConfig : PreviewSingleHeroConfig {
  HeroPointer Hero;
  bool ClaimButtonState = false;  // true for a claim button, false for a back arrow
  bool PlayHeroVoiceOver = false;
  uint8_t Stars = 0;
  std::string Description;
};
struct PreviewHeroTemplateConfig : PreviewSingleHeroConfig {
  HeroTemplatePointer Hero;
};

// Tells the player that he has no free slot for another hero, and offers him ways to continue.
struct FullDeckPopupSetupConfig {
  static constexpr auto Screen = PanelType::FullDeckPopup;
  Base::Callback<void()> OnFightAnywayAction;
  Base::Callback<void()> OnUpgradeAction;  // if empty, the heroes tab opens in upgrade mode
  // Called before the player leaves for another screen. It must save whatever would be lost, and
  // then call the action that it receives.
  Base::Callback<void(Base::Callback<void()>)> BeforeRedirectionAction;
};

struct MergeHeroShardsPopupConfig {
  static constexpr auto Screen = PanelType::MergeHeroShards;
  std::shared_ptr<Model::ItemInstance> Item;
};
struct UseItemsPopupConfig {
  static constexpr auto Screen = PanelType::ExchangeIdleTokens;
  std::shared_ptr<Model::ItemInstance> Item;
};
struct EditBattleSetPanelConfig {
  static constexpr auto Screen = PanelType::EditBattleSetPanel;
};

// An item for battles, and how much of it there is.
struct BattleItem {
  std::shared_ptr<Model::ItemTemplate> ItemTemplate;
  std::string Name;
  std::string Description;
  int64_t CurrentStack = 0;
  int64_t MaxStack = 0;
};
// Explains items that the player takes into a battle for the first time.
struct NewBattleItemPopupConfig {
  static constexpr auto Screen = PanelType::NewBattleItemPopup;
  std::vector<BattleItem> NewItems;
};

// Asks for confirmation before a purchase.
struct PurchaseConfirmationConfig : ConfirmationPopup::Config {
  static constexpr auto Screen = PanelType::PurchaseConfirmation;
  std::shared_ptr<Model::OfferInstance> OfferInstance;
  std::shared_ptr<Model::ShopItemSlot> MarketplaceItem;
  std::string PriceTag;
};

// Shows a chain of offers. After a purchase, the popup closes, the rewards are shown, and the popup
// opens again. If `OnOfferBoughtOverride` is set, it is called after the popup has closed, and
// nothing else happens.
struct OffersChainPopupConfig {
  static constexpr auto Screen = PanelType::OffersChainPopup;
  uint32_t ChainId = 0;
  Base::Callback<void()> OnOfferBoughtOverride;
};
// Shows an offer that isn't part of a chain.
struct OfferInstancePopupConfig {
  static constexpr auto Screen = PanelType::OfferInstancePopup;
  std::shared_ptr<Model::OfferInstance> OfferInstance;
};

// Presents a hero whom the player didn't have before.
struct NewHeroRewardPopupConfig {
  static constexpr auto Screen = PanelType::NewHeroRewardPopup;
  uint16_t Hero = 0;
  Base::Callback<void()> OnClose;
  Platform::Vector2 Pivot;  // the point from which the popup grows; 0 to 1 across the screen
};

// Shows a kind of summon, with the heroes that it can bring.
struct SummonPreviewScreenSetupConfig {
  static constexpr auto Screen = PanelType::SummonPreview;
  std::shared_ptr<Model::SummonSlotData> Data;
};

// Opens the screen of an event. The event's data names the screen:
//
//   Open({event->Data()->PanelType(), EventConfig{event}});
//
// Before the screen of an event with battles is opened, the event must become the player's current
// one.
struct EventConfig {
  std::shared_ptr<Model::PlayerEvent> PlayerEvent;
};
// Opens the screen of a summon event. If `AnimateMilestones` is set, the milestones appear one
// after the other when the screen is first shown.
struct SummonEventPanelConfig {
  static constexpr auto Screen = PanelType::SummonEventPanel;
  std::shared_ptr<Model::PlayerEvent> PlayerEvent;
  bool AnimateMilestones = true;
};
// Tells the player that the milestones of a summon event start again.
struct SummonEventResetMilestonesPopupConfig {
  static constexpr auto Screen = PanelType::SummonEventResetMilestonesPopup;
  std::shared_ptr<Model::PlayerEvent> Event;
  // Whether to open the event's screen when the player leaves the popup.
  bool ShowEventPanel = true;
};

// Presents an event. The popup's button calls `ShowEventPanelAction`.
struct EventWelcomePopupConfig {
  static constexpr auto Screen = PanelType::EventWelcomePopup;
  std::shared_ptr<Model::PlayerEvent> Event;
  Base::Callback<void()> ShowEventPanelAction;  // may be empty
};

// Shows what the player has won in an event or in the arena. There is one popup for events and
// another one for the arena:
//
//   Open({PanelType::ArenaAwaitingRewardsPopup, AwaitingRewardsPopupConfig{reward, [] { ... }}});
struct AwaitingRewardsPopupConfig {
  std::shared_ptr<Model::PlayerAwaitingReward> Reward;
  // Called when the server has granted the rewards and the popup is closed.
  Base::Callback<void(const FlatBuffersNetworkResponse&)> OnClaimedAction;
};

}  // namespace Brannick::Ui
