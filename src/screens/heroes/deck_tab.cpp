#include "screens/heroes/deck_tab.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/static/game_settings.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/items/items_inventory.h"
#include "model/player/current_player_services.h"
#include "model/player/player_exps.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "net/requests/hero_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "screens/heroes/upgrade_cards_panel.h"
#include "ui/cards/heroes/deck.h"
#include "ui/cards/heroes/filter_tooltips.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/screens.h"
#include "ui/cards/teams/heroes_team_editor.h"
#include "ui/cards/teams/team_level.h"
#include "ui/cards/teams/team_level_up.h"
#include "ui/toolkit/currencies/price.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<HeroesScreenTab, DeckTab> registered;

}  // namespace

TeamLevelUpBehaviour* DeckTab::TeamLevelUpBehaviour() const {
  return _upgradeCards ? _upgradeCards->TeamLevelUpBehaviour() : nullptr;
}

HeroesTeamEditor* DeckTab::HeroesTeamEditor() const {
  return _heroesTeamEditor.Get();
}

void DeckTab::CustomAwake() {
  HeroesScreenTab::CustomAwake();
  if (auto* const levelUp = TeamLevelUpBehaviour()) {
    levelUp->UpgradeModeStateChangedEvent.SubscribeOnceAsWeak(
        {this, &DeckTab::OnUpgradeModeChanged});
  }
  _heroesTeamEditor->IsInEditModeChangedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { SetupLater(); }});
  _grid->MainGridFilteredEvent.Add({this, &DeckTab::OnFiltered});
  _filterTooltip->Object().SetActive(false);
  _grid->MainGrid().Get<HeroSlotFilterGridCollectionExtension>().SetTooltip(*_filterTooltip);
  _filterTooltip->Initialize();
}

void DeckTab::CustomStart() {
  HeroesScreenTab::CustomStart();
  const auto& services = Services();
  const auto refresh = [this](const Ostrel::Core::EventArgs&) { SetupLater(); };
  services.DataRoot()->HeroesInventory().DataUpdatedEvent.SubscribeOnceAsWeak({this, refresh});
  services.CurrentPlayer()->DataUpdatedEvent.SubscribeOnceAsWeak({this, refresh});
  Setup();
}

void DeckTab::CustomOnEnable() {
  HeroesScreenTab::CustomOnEnable();
  SetupLater();
}

// Updates only once per frame, because one answer of the server changes many things.
void DeckTab::OnLateUpdate() {
  if (_isStale) Setup();
}

void DeckTab::Setup() {
  _isStale = false;
  const auto& services = Services();
  using SlotConfig = HeroSlotSelectableGridCollectionSlot::SelectableConfig;
  const auto config = std::make_shared<SlotConfig>();
  config->CanSelectionStateChange = [](const auto&, SelectedState) { return false; };
  config->ClickedNotSelectableAction = {this, [this](const auto& slot) { OnSlotTapped(slot); }};
  config->HintClickedAction = {this, [this](const auto& slot) { ShowDetails(slot); }};
  _grid->Setup({config}, DeckSlots({.TeamEditor = _heroesTeamEditor}));
  const auto heroes = std::ssize(services.DataRoot()->HeroesInventory().Data());
  const int32_t capacity = services.CurrentPlayer()->WholeHeroesCapacity();
  _capacity->SetText({heroes, capacity});
  _capacityAlertSwitch->SetState(capacity < heroes);
  _teamLevel->Setup();
}

void DeckTab::OnFiltered(const Slots& slots) {
  if (_noHeroesSwitch) _noHeroesSwitch->SetState(WhyNoHeroes(slots));
}

// In edit mode, a tap adds the hero to the team or removes him.
void DeckTab::OnSlotTapped(const HeroSlotPointer& slot) {
  if (slot->IsEmpty()) return;
  if (!_heroesTeamEditor->IsInEditMode()) return ShowDetails(slot);
  _heroesTeamEditor->ToggleCard(slot->HeroInstance);
}

void DeckTab::ShowDetails(const HeroSlotPointer& slot) {
  if (slot->IsEmpty()) return;
  HeroInstanceDetailsConfig config;
  config.SelectedHero = slot->HeroInstance;
  config.FilteringStrategy = _filterTooltip->Strategy();
  config.ShowLevelUpButton = !_heroesTeamEditor->IsInEditMode();
  SceneObject::Open(std::move(config));
}

void DeckTab::OnUpgradeButtonPressed() {
  if (auto* const levelUp = TeamLevelUpBehaviour()) levelUp->OnUpgradeButtonPressed();
}

void DeckTab::OnSortButtonPressed() {
  _filterTooltip->ToggleActive();
}

void DeckTab::OnUpgradeModeChanged(const Ostrel::Core::GenericEventArgs<bool>& isOn) {
  if (!isOn.Data()) SetupLater();
  if (_inputBlocker) _inputBlocker->SetActive(isOn.Data());
}

uint32_t DeckTab::CapacityCost() {
  Data::DataRoot& data = *Services().DataRoot();
  return data.PlayerExps().GetIncreaseHeroSlotsCapacityCost(
      data.CurrentPlayerItemsInventory().GetTotalItemsAmount(data.GameSettings().ItemExpId()));
}

void DeckTab::OnClickIncreaseCapacity() {
  const auto& services = Services();
  ConfirmationPopup::Config question;
  question.Text = services.Localization()->Translate(
      "T_HEROES_SCREEN_INCREASE_CAPACITY_CONTENT",
      {services.StringFormatter()->FormatPrice(Model::CurrencyType::Gems, CapacityCost())});
  question.LeftButtonText = services.Localization()->Translate("B_CANCEL");
  question.LeftButtonColor = ConfirmationPopup::ButtonColor::Red;
  question.RightButtonColor = ConfirmationPopup::ButtonColor::Green;
  question.ResultCallback = ConfirmationPopup::IfRight({this, &DeckTab::IncreaseCapacity});
  SceneObject::Open(std::move(question));
}

void DeckTab::IncreaseCapacity() {
  if (!CanPay({CapacityCost(), Model::CurrencyType::Gems}, "T_NOT_ENOUGH_GEMS")) return;
  Send<Net::IncreaseHeroesCapacityRequest>();
}

void DeckTab::Describe(Platform::Fields& fields) {
  HeroesScreenTab::Describe(fields);
  fields(FIELDS(_heroesTeamEditor, _capacity));
  fields.Press("OnSortButtonPressed", &DeckTab::OnSortButtonPressed);
  fields.Press("OnClickIncreaseCapacity", &DeckTab::OnClickIncreaseCapacity);
  fields(FIELDS(_capacityAlertSwitch, _filterTooltip, _grid, _upgradeCards, _teamLevel));
  fields.Press("OnUpgradeButtonPressed", &DeckTab::OnUpgradeButtonPressed);
  fields.Optional(FIELDS(_inputBlocker));
  fields(FIELDS(_noHeroesSwitch));
}

}  // namespace Brannick::Ui
