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

// What screens are opened with that cards lead to, or that several groups of screens open. Each
// names its screen.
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

// A hero in full, with the others to page through.
struct HeroInstanceDetailsConfig {
  static constexpr auto Screen = PanelType::HeroInstanceDetails;
  bool UsePlayerHeroes = true;  // all of them, as they are at any time
  bool ShowLevelUpButton = false;
  std::vector<HeroPointer> Heroes;  // if not the player's
  HeroPointer SelectedHero;
  StrategyPointer<Model::IHeroInstance> FilteringStrategy;  // may be null
};

struct AscendScreenPanelSetupConfig {
  static constexpr auto Screen = PanelType::Ascend;
  HeroPointer MainHero;  // chosen at first; may be null
};

struct UpgradeSkillPanelConfig {
  static constexpr auto Screen = PanelType::UpgradeSkill;
  HeroPointer Hero;
};

// A kind of hero on a large card.
struct ShowHeroTemplatePopupConfig {
  static constexpr auto Screen = PanelType::HeroTemplatePopup;
  HeroTemplatePointer HeroTemplate;
  LevelDisplayModeForHeroTemplate LevelDisplayMode = LevelDisplayModeForHeroTemplate::First;
  StarsDisplayModeForHeroTemplate StarsDisplayMode = StarsDisplayModeForHeroTemplate::MinStars;
  bool PlayVo = false;
};

// Kinds of heroes to page through.
struct ShowCollectionTabHeroesDetailsPopupConfig {
  static constexpr auto Screen = PanelType::CollectionTabHeroesDetailsPopup;
  std::vector<HeroTemplatePointer> Heroes;
  HeroTemplatePointer SelectedHero;
};

// What a hero has gained. What is missing or 0 isn't shown.
struct DifferenceStats {
  std::optional<int64_t> Attack;
  std::optional<int64_t> Defence;
  std::optional<int64_t> Health;
  std::optional<int64_t> Might;
  std::optional<int64_t> MaxLevel;
  std::optional<int64_t> Stars;
};

// One hero on the whole screen: the player's own, or a kind of hero.
struct PreviewSingleHeroConfig {
  static constexpr auto Screen = PanelType::PreviewSingleHero;
  Base::Callback<void()> OnHeroClaimedAction;
  Base::Callback<void()> OnBackButtonClickedAction;
  std::string TitleText;
  std::optional<Ui::DifferenceStats> DifferenceStats;
};
struct PreviewHeroInstanceConfig : PreviewSingleHeroConfig {
  HeroPointer Hero;
  bool ClaimButtonState = false;  // off shows an arrow back
  bool PlayHeroVoiceOver = false;
  uint8_t Stars = 0;
  std::string Description;
};
struct PreviewHeroTemplateConfig : PreviewSingleHeroConfig {
  HeroTemplatePointer Hero;
};

// The player has more heroes than places. What he chooses may have to wait for something.
struct FullDeckPopupSetupConfig {
  static constexpr auto Screen = PanelType::FullDeckPopup;
  Base::Callback<void()> OnFightAnywayAction;
  Base::Callback<void()> OnUpgradeAction;  // else the main screen's heroes open for it
  // Gets the way that the player has chosen, and goes it once it has saved what must not be lost.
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

// The question before something is paid.
struct PurchaseConfirmationConfig : ConfirmationPopup::Config {
  static constexpr auto Screen = PanelType::PurchaseConfirmation;
  std::shared_ptr<Model::OfferInstance> OfferInstance;
  std::shared_ptr<Model::ShopItemSlot> MarketplaceItem;
  std::string PriceTag;
};

// A chain of offers. Whoever says what follows a purchase keeps the popup from coming back.
struct OffersChainPopupConfig {
  static constexpr auto Screen = PanelType::OffersChainPopup;
  uint32_t ChainId = 0;
  Base::Callback<void()> OnOfferBoughtOverride;
};
// Any other offer.
struct OfferInstancePopupConfig {
  static constexpr auto Screen = PanelType::OfferInstancePopup;
  std::shared_ptr<Model::OfferInstance> OfferInstance;
};

// A hero whom the player didn't have before.
struct NewHeroRewardPopupConfig {
  static constexpr auto Screen = PanelType::NewHeroRewardPopup;
  uint16_t Hero = 0;
  Base::Callback<void()> OnClose;
  Platform::Vector2 Pivot;  // from where it grows: 0 to 1 across the screen
};

// One kind of summons, with the heroes whom it may bring.
struct SummonPreviewScreenSetupConfig {
  static constexpr auto Screen = PanelType::SummonPreview;
  std::shared_ptr<Model::SummonSlotData> Data;
};

// The screen of an event; its data says which one that is:
//
//   Open({event->Data()->PanelType(), EventConfig{event}});
//
// Before the screen of an event with battles opens, it becomes the player's current one.
struct EventConfig {
  std::shared_ptr<Model::PlayerEvent> PlayerEvent;
};
// The screen of a summon event, which presents its milestones one after the other the first time.
struct SummonEventPanelConfig {
  static constexpr auto Screen = PanelType::SummonEventPanel;
  std::shared_ptr<Model::PlayerEvent> PlayerEvent;
  bool AnimateMilestones = true;
};
// The milestones of a summon event begin anew.
struct SummonEventResetMilestonesPopupConfig {
  static constexpr auto Screen = PanelType::SummonEventResetMilestonesPopup;
  std::shared_ptr<Model::PlayerEvent> Event;
  bool ShowEventPanel = true;  // when the player leaves the popup
};

// Presents an event. Its button leads on to whatever the action does.
struct EventWelcomePopupConfig {
  static constexpr auto Screen = PanelType::EventWelcomePopup;
  std::shared_ptr<Model::PlayerEvent> Event;
  Base::Callback<void()> ShowEventPanelAction;  // may be empty
};

// What the player has won in an event or in the arena, which have a popup each:
//
//   Open({PanelType::ArenaAwaitingRewardsPopup, AwaitingRewardsPopupConfig{reward, [] { ... }}});
struct AwaitingRewardsPopupConfig {
  std::shared_ptr<Model::PlayerAwaitingReward> Reward;
  // The server has paid, and the popup is closed.
  Base::Callback<void(const FlatBuffersNetworkResponse&)> OnClaimedAction;
};

}  // namespace Brannick::Ui
