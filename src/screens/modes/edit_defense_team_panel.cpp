#include <algorithm>

#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/player/current_player_services.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/cards/heroes/deck.h"
#include "ui/cards/heroes/filter_tooltips.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/heroes/hero_slots.h"
#include "ui/cards/screens.h"
#include "ui/cards/teams/heroes_team_editor.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/lists/virtual_grid_layout_group.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// The screen for the team that defends the player in the arena.
class EditDefenseTeamPanel : public PanelBehaviour {
 public:
  EditDefenseTeamPanel() : PanelBehaviour(Brannick::PanelType::EditDefenseTeamPanel) {}

  void OnSortButtonPressed() { _filterTooltip->ToggleActive(); }
  // Leaves edit mode first, which sends the team to the server.
  void Close() override {
    if (_heroesTeamEditor->IsInEditMode()) _heroesTeamEditor->OnClickEditTeam();
    RememberTeam();
    PanelBehaviour::Close();
  }
  void OnLateUpdate() override {
    if (std::exchange(_isStale, false)) ShowHeroes();
  }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_heroesTeamEditor, _filterTooltip, _grid, _noHeroesSwitch));
    fields.Press("OnSortButtonPressed", &EditDefenseTeamPanel::OnSortButtonPressed);
  }

 protected:
  void CustomAwake() override {
    PanelBehaviour::CustomAwake();
    _heroesTeamEditor->SetTeamToEdit(Tables::LevelType::PvpDefence);
    const auto refresh = [this](const Ostrel::Core::EventArgs&) { _isStale = true; };
    Services().DataRoot()->HeroesInventory().DataUpdatedEvent.SubscribeOnceAsWeak({this, refresh});
    Services().CurrentPlayer()->DataUpdatedEvent.SubscribeOnceAsWeak({this, refresh});
    _heroesTeamEditor->IsInEditModeChangedEvent.SubscribeOnceAsWeak({this, refresh});
    _heroesTeamEditor->HeroesTeamStateChangedEvent.SubscribeOnceAsWeak(
        {this, [](const HeroesTeamStateChangedEventArgs&) { MakeDefenceTeam(); }});
    _grid->AfterApplyItemsFilterEvent.Add({this, &EditDefenseTeamPanel::OnFiltered});
    _filterTooltip->Object().SetActive(false);
    _grid->Get<HeroSlotFilterGridCollectionExtension>().SetTooltip(*_filterTooltip);
    _filterTooltip->Initialize();
  }
  void Setup() override {
    ShowHeroes();
    StartRoutine(EditTeam());
  }

 private:
  Platform::Routine EditTeam() {
    co_await Platform::NextFrame();  // the editor has its team by then
    if (!_heroesTeamEditor->IsInEditMode()) _heroesTeamEditor->OnClickEditTeam();
  }

  void ShowHeroes() {
    const auto config = std::make_shared<HeroSlotSelectableGridCollectionSlot::SelectableConfig>();
    config->CanSelectionStateChange = [](const auto&, SelectedState) { return false; };
    config->ClickedNotSelectableAction = {this, [this](const auto& slot) { OnHeroTapped(*slot); }};
    config->HintClickedAction = {this, [this](const auto& slot) { ShowDetails(*slot); }};
    _grid->Setup({config}, DeckSlots({.TeamEditor = _heroesTeamEditor}));
  }

  void OnFiltered(const HeroSlotGridCollection::Items& slots) {
    _noHeroesSwitch->SetState(WhyNoHeroes(slots));
  }

  void OnHeroTapped(const HeroSlot& slot) {
    if (slot.IsEmpty()) return;
    if (!_heroesTeamEditor->IsInEditMode()) return ShowDetails(slot);
    _heroesTeamEditor->ToggleCard(slot.HeroInstance);
  }

  void ShowDetails(const HeroSlot& slot) const {
    if (slot.IsEmpty()) return;
    HeroInstanceDetailsConfig config;
    config.SelectedHero = slot.HeroInstance;
    config.FilteringStrategy = _filterTooltip->Strategy();
    config.ShowLevelUpButton = !_heroesTeamEditor->IsInEditMode();
    Open(std::move(config));
  }

  // Makes the edited team the defence team. Until the player first changes it, the campaign team
  // defends him.
  static void MakeDefenceTeam() {
    Model::HeroesTeams& teams = Services().DataRoot()->HeroesTeams();
    const auto& team =
        teams.GetTeam(teams.GetTeamNumberForLevelType(Tables::LevelType::PvpDefence));
    const int32_t number = team.GetTeamServerIndex();
    if (team.IsDefenceTeam() || !teams.HasTeamChanged(team.HeroIds(), number)) return;
    teams.SetTeamAsDefenceTeamAndUpdateOnServer(Services(), number - 1);
  }

  // Remembers the team that the player has seen. The badge stays off until the team changes.
  static void RememberTeam() {
    Model::HeroesTeams& teams = Services().DataRoot()->HeroesTeams();
    const int32_t number = teams.GetTeamNumberForLevelType(Tables::LevelType::PvpDefence);
    if (number < 0) return;
    Services().LocalData()->LastSeenDefenseTeam().Set(teams.GetTeam(number).HeroIds());
  }

  Platform::Handle<HeroesTeamEditor> _heroesTeamEditor;
  Platform::Handle<HeroSlotGridCollection> _grid;
  Platform::Handle<HeroInstanceFilterTooltip> _filterTooltip;
  Platform::Handle<MultiSwitch> _noHeroesSwitch;

  // Set at run time, not by layouts.
  bool _isStale = false;
};

// The button that opens EditDefenseTeamPanel, with a badge until the player has looked at the team.
class EditDefenseTeamButton : public SceneObject {
 public:
  void OnClick() { Open(PanelType::EditDefenseTeamPanel); }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_badge));
    fields.Press("OnClick", &EditDefenseTeamButton::OnClick);
  }

 protected:
  void CustomStart() override {
    SceneObject::CustomStart();
    const BadgeActions& actions = *Services().BadgeActions();
    _badge->Setup(CollectBadge::Config{
        .Events = actions.DefenseTeamButtonEvents(),
        .ExclamationDelegate = {&actions, &BadgeActions::ShouldHighlightDefenseTeamButton}});
    // Updates the badge whenever its screen is shown again, because the screen may be kept while
    // the player looks at the team.
    Object().GetInParents<PanelBehaviour>()->PanelShowEvent.SubscribeOnceAsWeak(
        {this, [this](const Ostrel::Core::EventArgs&) { _badge->Refresh(); }});
  }

 private:
  Platform::Handle<CollectBadge> _badge;
};

const Platform::Registered<EditDefenseTeamPanel, EditDefenseTeamButton> registered;

}  // namespace
}  // namespace Brannick::Ui
