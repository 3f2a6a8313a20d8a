#include "battle/scene/players/player_heroes_inventory.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "base/format.h"
#include "battle/scene/consumables/consumable_items.h"
#include "battle/scene/players/player_heroes.h"
#include "battle/scene/screen/level_name.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "data/root/data_root.h"
#include "model/events/events.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/levels/levels.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "scripting/host_type.h"
#include "services/log/glog.h"
#include "ui/cards/heroes/deck.h"
#include "ui/cards/heroes/filter_tooltips.h"
#include "ui/cards/screens.h"
#include "ui/cards/teams/team_level.h"
#include "ui/cards/teams/team_might.h"
#include "ui/toolkit/banners/quest_progress_notification_manager.h"
#include "ui/toolkit/currencies/price.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/loop_grid.h"
#include "ui/toolkit/lists/virtual_grid_layout_group.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/switches/multi_switch_text.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<VanticPlayerHeroesInventory> registered;
const Scripting::HostType<VanticPlayerHeroesInventory> scripted =
    Scripting::HostType<VanticPlayerHeroesInventory>(
        "Brannick.Vantic", "Brannick.Vantic.Battle.VanticPlayerHeroesInventory")
        .Method("SetScrollVerticalEnabled", &VanticPlayerHeroesInventory::SetScrollVerticalEnabled)
        .Property(
            "TutorialTeamEditLeaveCallback",
            [](VanticPlayerHeroesInventory& picker) {
              return bool{picker.TutorialTeamEditLeaveCallback};
            },
            [](VanticPlayerHeroesInventory& picker, Base::Callback<void()> action) {
              picker.TutorialTeamEditLeaveCallback = std::move(action);
            });

constexpr float kPowerSeconds = 1;

}  // namespace

void VanticPlayerHeroesInventory::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_row, _rowPlace, _rowPlaceInFight, _foot, _list, _itemsPlace, _allHeroesGrid,
                _filterTooltip, _capacity, _teamPower, _teamLevelBehaviour, _enemiesPower,
                _levelName, _arenaCurrency, _startBattleButtonTransparencySwitch,
                _fightButtonSwitch, _reRollButtonActivationSwitch, _reRollButtonTransparencySwitch,
                _noHeroesSwitch));
  fields.Press("OnBattleButtonClick", &VanticPlayerHeroesInventory::OnBattleButtonClick);
  fields.Press("OnBackClick", &VanticPlayerHeroesInventory::OnBackClick);
  fields.Press("OnUpgradeTeamButtonPressed",
               &VanticPlayerHeroesInventory::OnUpgradeTeamButtonPressed);
  fields.Press("OnSortButtonPressed", &VanticPlayerHeroesInventory::OnSortButtonPressed);
  fields.Press("OnReRollButtonPressed", &VanticPlayerHeroesInventory::OnReRollButtonPressed);
}

void VanticPlayerHeroesInventory::CustomAwake() {
  SceneObject::CustomAwake();
  const auto refresh = [this](const Ostrel::Core::EventArgs&) { InventoryUpdated(); };
  auto& data = *Services().DataRoot();
  data.HeroesInventory().DataUpdatedEvent.SubscribeOnceAsWeak({this, refresh}, true);
  Services().CurrentPlayer()->DataUpdatedEvent.SubscribeOnceAsWeak({this, refresh}, true);
  data.HeroesTeams().HeroIsInUseStateChangedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { HandleHeroIsInUseStateChangedEvent(); }},
      true);
  _filterTooltip->Object().SetActive(false);
  _allHeroesGrid->Get<Ui::HeroSlotFilterGridCollectionExtension>().SetTooltip(*_filterTooltip);
  _filterTooltip->Initialize();
  _allHeroesGrid->AfterApplyItemsFilterEvent.Add(
      {this, &VanticPlayerHeroesInventory::AllHeroesGridOnApplyItemsFilterEvent});
  Selection().SetMultipleSelection(true);
  Selection().SelectedSlotChangedEvent.Add(
      {this, &VanticPlayerHeroesInventory::HeroesSelectionChanged});
  _allHeroesGrid->Setup(Ui::HeroSlotGridCollection::Items());
  // Every setup of the list clears the selection, even one by a filter, so it is restored here.
  _allHeroesGrid->BeforeSetupEvent.Add({this, [this](const Ui::HeroSlotGridCollection::Items&) {
                                          MarkSelectedHeroesWithinAllHeroes();
                                        }});
}

Ui::HeroSlotSelectableGridCollectionExtension& VanticPlayerHeroesInventory::Selection() const {
  return _allHeroesGrid->Get<Ui::HeroSlotSelectableGridCollectionExtension>();
}

void VanticPlayerHeroesInventory::PreBattleInit(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  _sentStartBattleRequest = false;
  for (Platform::GameObject* const object : {&Object(), _foot.Get()})
    object->SetActive(true);
  ShowOpponents();
  Setup();
  // Scrolls to the top, because the position from the last battle may only show empty slots.
  _allHeroesGrid->Grid()->Scroll().SetNormalizedPosition(1, Platform::Axis::Vertical);
  OnTeamEditClick();
}

void VanticPlayerHeroesInventory::ShowOpponents() const {
  const int64_t power = _controller->Config()->RecommendedTeamPower;
  _arenaCurrency->SetActive(IsArena());
  _enemiesPower->Object().SetActive(!IsArena() && power > 0);
  _enemiesPower->UpdatePower(power, true, 0);
  const auto& battle = _controller->VanticBattleGameConfig();
  const auto level = Services().DataRoot()->Levels().TryGetLevel(battle.LevelType, battle.LevelNo);
  _levelName->Object().SetActive(level && !IsArena());
  if (level) _levelName->SetText(NameOf(*level));
}

void VanticPlayerHeroesInventory::Init(BattleScene::VanticGameController& /*controller*/) {
  _row->Object().SetParent(&_rowPlaceInFight->Object(), false);
  for (Platform::GameObject* const object : {&Object(), _foot.Get(), &_enemiesPower->Object(),
                                             &_levelName->Object(), _arenaCurrency.Get()})
    object->SetActive(false);
  _reRollButtonActivationSwitch->SetState(false);
}

void VanticPlayerHeroesInventory::Setup() {
  const auto* const items = _controller->FindPart<VanticBattleConsumableItems>();
  const bool hasItems = items && items->IsBarShown();
  _itemsPlace->Object().SetActive(hasItems);
  _list->SetOffsetMin({_list->OffsetMin().X, hasItems ? _itemsPlace->Height() : 0});
  SetupHeroesGrid();
  RefreshPower(true);
  _teamLevelBehaviour->Setup();
  _fightButtonSwitch->SetState(!IsArena());
  if (IsArena()) {
    const auto [amount, currency] = Ui::ArenaPrice();
    _fightButtonSwitch->SetText({Services().StringFormatter()->FormatPrice(currency, amount)});
  }
  UpdateFlags();
  RefreshReRollButton();
}

bool VanticPlayerHeroesInventory::CanAffordReRoll() {
  return Ui::CanPay({1, Model::CurrencyType::PvpReRollCurrency});
}

void VanticPlayerHeroesInventory::RefreshReRollButton() const {
  _reRollButtonActivationSwitch->SetState(IsReRollButtonVisible());
  _reRollButtonTransparencySwitch->SetState(CanAffordReRoll());
}

void VanticPlayerHeroesInventory::OnReRollButtonPressed() {
  if (_sentStartBattleRequest) return;
  if (!CanAffordReRoll()) return Toast("T_NOT_ENOUGH_CURRENCY");
  _controller->ReRoll();
}

void VanticPlayerHeroesInventory::SetupHeroesGrid() {
  _capacity->SetText({Services().DataRoot()->HeroesInventory().Data().size(),
                      Services().CurrentPlayer()->WholeHeroesCapacity()});
  const auto& event = _controller->VanticBattleGameConfig().CurrentBattleEvent;
  _heroSlots =
      Ui::DeckSlots({.TeamNumber = _row->TeamNumber(),
                     .EventId = event ? std::optional(event->Id()) : std::nullopt,
                     .CanBeChosen = {this, [this](const auto& hero) { return IsAllowed(*hero); }}});

  const auto config =
      std::make_shared<Ui::HeroSlotSelectableGridCollectionSlot::SelectableConfig>();
  config->CanSelectionStateChange = {this, [this](const auto& slot, Ui::SelectedState state) {
                                       return CanSelectionStateChange(*slot, state);
                                     }};
  config->ClickedNotSelectableAction = {
      this, [this](const auto& /*slot*/) { ClickedNotSelectableAction(); }};
  config->HintClickedAction = {this, [this](const auto& slot) {
                                 if (!slot->IsEmpty()) OpenHeroDetailsScreen(slot->HeroInstance);
                               }};
  _allHeroesGrid->Setup({config}, _heroSlots);
}

void VanticPlayerHeroesInventory::AllHeroesGridOnApplyItemsFilterEvent(
    const Ui::HeroSlotGridCollection::Items& slots) {
  _noHeroesSwitch->SetState(Ui::WhyNoHeroes(slots));
}

void VanticPlayerHeroesInventory::MarkSelectedHeroesWithinAllHeroes() {
  Ui::HeroSlotGridCollection::Items selected;
  for (const auto& place : _row->Team().Slots()) {
    if (!place.HasHero()) continue;
    const auto slot = std::ranges::find_if(
        _heroSlots, [&](const auto& each) { return each->HeroInstance == place.Hero(); });
    if (slot == _heroSlots.end()) {
      GLog::Error("Could not find HeroSlot", this,
                  {Base::Format("Hero ID: {0}", place.Hero()->InstanceId().value_or(0))});
      continue;
    }
    selected.push_back(*slot);
  }
  Selection().SetSelectedItems(std::move(selected));
}

void VanticPlayerHeroesInventory::RefreshPower(bool isInstant) const {
  _teamPower->UpdatePower(_row->Team().GetTeamPower(), isInstant, kPowerSeconds);
}

void VanticPlayerHeroesInventory::UpdateFlags() {
  _anyHeroesSelected = _row->Team().GetHeroesCountInTeam() > 0;
  _startBattleButtonTransparencySwitch->SetState(_anyHeroesSelected &&
                                                 (!IsArena() || Ui::CanPay(Ui::ArenaPrice())));
}

// Does nothing once the fight has been requested.
void VanticPlayerHeroesInventory::InventoryUpdated() {
  if (_sentStartBattleRequest) return;
  if (!_controller || !_controller->Config()) return _heroSlots.clear();
  SetupHeroesGrid();
  RefreshPower(true);
  UpdateFlags();
}

// Marks the heroes of the team in the list after the team has changed. Does nothing if the list
// hasn't been created yet.
void VanticPlayerHeroesInventory::HandleHeroIsInUseStateChangedEvent() {
  if (!_controller || !_controller->Config() || _sentStartBattleRequest || _heroSlots.empty()) {
    return;
  }
  MarkSelectedHeroesWithinAllHeroes();
  RefreshPower(false);
  UpdateFlags();
}

bool VanticPlayerHeroesInventory::CanSelectionStateChange(const Ui::HeroSlot& slot,
                                                          Ui::SelectedState state) const {
  if (slot.IsEmpty()) return false;
  return state == Ui::SelectedState::Selected ||
         (_row->CanInsertHeroInstance(slot.HeroInstance) && IsAllowed(*slot.HeroInstance));
}

bool VanticPlayerHeroesInventory::IsAllowed(const Model::IHeroInstance& hero) const {
  return _controller && _controller->IsHeroInstanceAllowedInCurrentBattle(hero);
}

void VanticPlayerHeroesInventory::ClickedNotSelectableAction() const {
  const bool isFull = _row->Team().GetFirstEmptySlot() < 0;
  Toast(isFull ? "T_ALERT_HEROES_TEAM_IS_FULL" : "T_ALERT_CANT_SELECT_HERO");
}

void VanticPlayerHeroesInventory::HeroesSelectionChanged(const Ui::HeroSlotPointer& slot,
                                                         bool isAdded) {
  if (isAdded) {
    _row->InsertHeroInstance(slot->HeroInstance);
  } else {
    _row->RemoveHeroInstance(slot->HeroInstance);
  }
}

void VanticPlayerHeroesInventory::DisablePowerTracking() const {
  _teamPower->SetEnabled(false);
}
void VanticPlayerHeroesInventory::EnablePowerTracking() const {
  _teamPower->SetEnabled(true);
}

// Moves the row of heroes to its place above the list. OnTeamEditLeave moves it back.
void VanticPlayerHeroesInventory::OnTeamEditClick() {
  _row->Object().SetParent(&_rowPlace->Object());
  _controller->TransitionIntoTeamEdit({this, [this] { _row->SetFirstEmptySlotAsSelected(); }});
}

void VanticPlayerHeroesInventory::OnTeamEditLeave() {
  _row->ChangeSelectedSlot(nullptr);
  if (const auto* const items = _controller->FindPart<VanticBattleConsumableItems>()) {
    items->HideBar();
  }
  _row->Object().SetParent(&_rowPlaceInFight->Object());
  _controller->TransitionOutOfTeamEdit();
  if (TutorialTeamEditLeaveCallback) TutorialTeamEditLeaveCallback();
}

void VanticPlayerHeroesInventory::SetScrollVerticalEnabled(bool isEnabled) const {
  _allHeroesGrid->Grid()->Scroll().SetScrollsVertically(isEnabled);
}

// Lets the list scroll again after a tutorial, which may end at any time, even by an error.
void VanticPlayerHeroesInventory::OnUpdate() {
  if (!IsTutorialActive(Services())) SetScrollVerticalEnabled(true);
}

void VanticPlayerHeroesInventory::OnBackClick() {
  if (!_sentStartBattleRequest) _controller->CancelPreBattle();
}

void VanticPlayerHeroesInventory::OnSortButtonPressed() {
  _filterTooltip->ToggleActive();
}

void VanticPlayerHeroesInventory::OnUpgradeTeamButtonPressed() {
  if (_sentStartBattleRequest) return;
  _row->SendSelectedTeamToServer(true, {this, [this] { Open(PanelType::UpgradeCardsPanel); }});
}

void VanticPlayerHeroesInventory::OpenHeroDetailsScreen(const Ui::HeroPointer& hero) {
  if (_sentStartBattleRequest) return;
  _row->SendSelectedTeamToServer(true, {this, [this, hero] {
                                          Ui::HeroInstanceDetailsConfig config;
                                          config.SelectedHero = hero;
                                          config.FilteringStrategy = _filterTooltip->Strategy();
                                          config.ShowLevelUpButton = true;
                                          Open(std::move(config));
                                        }});
}

bool VanticPlayerHeroesInventory::IsArena() const {
  return _controller->Config()->LevelType == Tables::LevelType::PvP;
}

void VanticPlayerHeroesInventory::StartBattle(const Action& onBattleStart) {
  if (_sentStartBattleRequest || !_controller->IsInPreBattle()) return;
  const auto& config = *_controller->Config();
  if (config.BattleStartRequirementsProvider &&
      !config.BattleStartRequirementsProvider->CanBattleBeStarted(Services(), config.LevelNo)) {
    return;
  }
  if (IsArena() && !Ui::CanPay(Ui::ArenaPrice(), "T_ALERT_PVP_NOT_ENOUGH_ENERGY")) return;
  if (!_anyHeroesSelected) return Toast("T_ALERT_HEROES_TEAM_IS_EMPTY");
  if (Services().CurrentPlayer()->IsHeroesDeckFull() && IsAnyHeroRewards()) {
    return WarnOfFullDeck(onBattleStart);
  }
  TransitionIntoBattle(onBattleStart);
}

// Whether the battle may reward the player with a hero, for whom his deck needs space. Always false
// if the battle turns off the warning about a full deck.
bool VanticPlayerHeroesInventory::IsAnyHeroRewards() const {
  const auto& config = *_controller->Config();
  if (config.DisableFullDeckPopup) return false;
  const auto level = Services().DataRoot()->Levels().TryGetLevel(config.LevelType, config.LevelNo);
  return !level || level->MayBringHero();
}

void VanticPlayerHeroesInventory::WarnOfFullDeck(const Action& onBattleStart) {
  Open(Ui::FullDeckPopupSetupConfig{
      .OnFightAnywayAction = {this, [this, onBattleStart] { TransitionIntoBattle(onBattleStart); }},
      .OnUpgradeAction = {this, [this] { OnUpgradeTeamButtonPressed(); }},
      .BeforeRedirectionAction = {this, [this](const Base::Callback<void()>& leave) {
                                    _row->SendSelectedTeamToServer(true, leave);
                                  }}});
}

void VanticPlayerHeroesInventory::TransitionIntoBattle(const Action& onBattleStart) {
  if (!_controller->Config()->BattleStartRequest) return;
  if (std::exchange(_sentStartBattleRequest, true)) return;
  _row->SendFightersToServer(true, {this, [this, onBattleStart] { RequestBattle(onBattleStart); }},
                             {this, &VanticPlayerHeroesInventory::OnRefused});
}

void VanticPlayerHeroesInventory::RequestBattle(const Action& onBattleStart) {
  Ui::SetQuestBannersActive(false);
  Send(_controller->Config()->BattleStartRequest->GetRequest())
      .Then([this, onBattleStart](const auto& answer) {
        auto fight = _controller->CreateFight(answer);
        if (!fight) return OnRefused();
        const bool wasTaught = IsTutorialActive(Services());
        OnTeamEditLeave();
        // There is no auto battle during a tutorial. If OnTeamEditLeave has ended the tutorial,
        // creates the fight again, now with auto battle.
        if (wasTaught && !IsTutorialActive(Services())) fight = _controller->CreateFight(answer);
        _controller->TransitionIntoBattle(fight, onBattleStart);
      })
      .Else([this] { OnRefused(); });
}

// Called if the fight can't begin. The player has been told why, and may try again. Updates the
// list, because the server's answer may have changed his heroes.
void VanticPlayerHeroesInventory::OnRefused() {
  _sentStartBattleRequest = false;
  InventoryUpdated();
  Ui::SetQuestBannersActive(true);
}

}  // namespace Brannick::BattleScene
