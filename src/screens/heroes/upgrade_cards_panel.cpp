#include "screens/heroes/upgrade_cards_panel.h"

#include <algorithm>

#include "app/contract/main_screen.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/player/current_player_services.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/cards/teams/team_level_up.h"
#include "ui/toolkit/popups/alert_manager.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<UpgradeCardsPanel, UpgradeCardsBattlePanel> registered;

using Sorting = SortingStrategy<Model::IHeroInstance>;
constexpr int kFewStars = 2;

// Sorts the weakest heroes first.
std::shared_ptr<Sorting> ByWorth() {
  const auto power = [](const HeroPointer& hero) {
    return hero ? std::optional(hero->Power()) : std::nullopt;
  };
  const auto stars = [](const HeroPointer& hero) {
    return hero ? std::optional(hero->Stars()) : std::nullopt;
  };
  const auto name = [](const HeroPointer& hero) {
    return hero ? std::optional(hero->Template()->Name()) : std::nullopt;
  };
  using Direction = Sorting::Direction;
  return std::make_shared<Sorting>(
      power, Direction::Ascending,
      std::make_shared<Sorting>(stars, Direction::Descending,
                                std::make_shared<Sorting>(name, Direction::Ascending)));
}

// Sorts the heroes for the details screen. Heroes with at most kFewStars stars come first.
std::shared_ptr<Sorting> ByStarsAndWorth() {
  const auto hasMoreStars = [](const HeroPointer& hero) {
    return hero ? std::optional(hero->Stars() > kFewStars) : std::nullopt;
  };
  return std::make_shared<Sorting>(hasMoreStars, Sorting::Direction::Ascending, ByWorth());
}

}  // namespace

UpgradeCardsPanel::UpgradeCardsPanel()
    : _gridSortingStrategy(ByWorth()), _detailsPanelSortingStrategy(ByStarsAndWorth()) {}

void UpgradeCardsPanel::CustomAwake() {
  SceneObject::CustomAwake();
  _teamLevelUpBehaviour->UpgradeModeStateChangedEvent.SubscribeOnceAsWeak(
      {this, &UpgradeCardsPanel::OnTeamLevelUpgradeModeStateChanged}, true);
  _grid->SelectedSlotChangedEvent.Add(
      {this, &UpgradeCardsPanel::SelectableGridExtensionOnSelectedSlotChangedEvent});
}

void UpgradeCardsPanel::CustomStart() {
  SceneObject::CustomStart();
  const auto& services = Services();
  services.DataRoot()->HeroesInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, &UpgradeCardsPanel::InventoryUpdated});
  services.CurrentPlayer()->DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, &UpgradeCardsPanel::InventoryUpdated});
}

void UpgradeCardsPanel::OnTeamLevelUpgradeModeStateChanged(
    const Ostrel::Core::GenericEventArgs<bool>& isOn) {
  if (!isOn.Data()) return _grid->Clear();
  Setup();
  if (_heroesScroll) _heroesScroll->SetNormalizedPosition(1, Platform::Axis::Vertical);
}

void UpgradeCardsPanel::InventoryUpdated(const Ostrel::Core::EventArgs&) {
  _isStale = true;
}

// Updates only once per frame, because one answer of the server changes many heroes.
void UpgradeCardsPanel::OnLateUpdate() {
  if (std::exchange(_isStale, false) && _teamLevelUpBehaviour->IsInUpgradeMode()) Setup();
}

void UpgradeCardsPanel::Setup() {
  _isStale = false;
  const auto& services = Services();
  Data::DataRoot& data = *services.DataRoot();
  _selectableHeroes.clear();
  for (const auto& [id, hero] : data.HeroesInventory().Data())
    if (!data.HeroesTeams().IsPartOfAnyTeam(hero)) _selectableHeroes.push_back(hero);

  auto heroes = _selectableHeroes;
  _gridSortingStrategy->Filter(heroes);
  DividableHeroesGrid::Slots main;
  DividableHeroesGrid::Slots recommended;
  for (const HeroPointer& hero : heroes) {
    auto& slots = hero->IsRecommendedToSacrifice() ? recommended : main;
    slots.push_back(std::make_shared<HeroSlot>());
    slots.back()->HeroInstance = hero;
    slots.back()->CanBeChosen = [](const HeroPointer& each) { return !each->IsLocked(); };
  }
  const bool hasHeroes = !main.empty();
  const int32_t capacity = services.CurrentPlayer()->WholeHeroesCapacity();
  while (std::ssize(main) + std::ssize(recommended) < capacity)
    main.push_back(std::make_shared<HeroSlot>());

  using SlotConfig = HeroSlotSelectableGridCollectionSlot::SelectableConfig;
  const auto config = std::make_shared<SlotConfig>();
  config->CanSelectionStateChange = {this, [this](const auto& slot, SelectedState state) {
                                       return CanSelectionStateChange(slot, state);
                                     }};
  config->ClickedNotSelectableAction = {this, [this](const auto& slot) {
                                          if (!slot->IsEmpty()) _cardLockedAlert->ShowAlert();
                                        }};
  config->HintClickedAction = {this, &UpgradeCardsPanel::HintClickedAction};
  // The new cards begin without a selection.
  _teamLevelUpBehaviour->ClearSelection();
  _grid->Setup({config}, std::move(main), std::move(recommended));
  _grid->ClearSelection();
  _teamLevelUpBehaviour->Setup();
  if (_noHeroesSwitch) _noHeroesSwitch->SetState(!hasHeroes);
}

bool UpgradeCardsPanel::CanSelectionStateChange(const HeroSlotPointer& slot,
                                                SelectedState state) const {
  if (slot->IsEmpty()) return false;
  return state == SelectedState::Selected ||
         _teamLevelUpBehaviour->CanSelectHeroCard(slot->HeroInstance);
}

void UpgradeCardsPanel::SelectableGridExtensionOnSelectedSlotChangedEvent(
    const HeroSlotPointer& slot, bool isSelected) {
  if (!slot || slot->IsEmpty()) return;
  isSelected ? _teamLevelUpBehaviour->SelectCard(slot->HeroInstance)
             : _teamLevelUpBehaviour->DeselectCard(slot->HeroInstance);
}

void UpgradeCardsPanel::HintClickedAction(const HeroSlotPointer& slot) const {
  if (slot->IsEmpty()) return;
  Open(HeroInstanceDetailsConfig{.UsePlayerHeroes = false,
                                 .Heroes = _selectableHeroes,
                                 .SelectedHero = slot->HeroInstance,
                                 .FilteringStrategy = _detailsPanelSortingStrategy});
}

void UpgradeCardsPanel::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_teamLevelUpBehaviour, _grid, _cardLockedAlert));
  fields.Optional(FIELDS(_noHeroesSwitch, _heroesScroll));
}

void UpgradeCardsBattlePanel::PanelLoaded() {
  PanelBehaviour::PanelLoaded();
  _upgradeCards->TeamLevelUpBehaviour()->EnterUpgradeMode(true, true, {this, [this] { Close(); }});
}

void UpgradeCardsBattlePanel::OnSystemBackButtonPressed() {
  if (AcceptsSystemBackButton()) _upgradeCards->TeamLevelUpBehaviour()->OnBackButtonPressed();
}

void UpgradeCardsBattlePanel::GoToMainScreenGems() {
  Open(NavigateToGemsShopSectionConfig{});
}

void UpgradeCardsBattlePanel::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields(FIELDS(_upgradeCards));
  fields.Call("GoToMainScreenGems", &UpgradeCardsBattlePanel::GoToMainScreenGems);
}

}  // namespace Brannick::Ui
