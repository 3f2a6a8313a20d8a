#pragma once

#include <vector>

#include "app/contract/panel_behaviour.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"
#include "ui/cards/heroes/dividable_heroes_grid.h"
#include "ui/cards/screens.h"
#include "ui/cards/teams/team_level_up.h"

namespace Brannick::Ui {

class MultiSwitch;
class ScrollRectEx;
class ShowLocalizedAlertBehaviour;
class TeamLevelUpBehaviour;

// The heroes whom the player can give up for the next level of his team: those who are in no team,
// the weakest first. Heroes who are recommended for this are in a separate list.
class UpgradeCardsPanel : public SceneObject {
 public:
  UpgradeCardsPanel();
  void Setup();
  Ui::TeamLevelUpBehaviour* TeamLevelUpBehaviour() const { return _teamLevelUpBehaviour.Get(); }
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomStart() override;

 private:
  using Sorting = std::shared_ptr<SortingStrategy<Model::IHeroInstance>>;

  void OnTeamLevelUpgradeModeStateChanged(const Ostrel::Core::GenericEventArgs<bool>& isOn);
  void InventoryUpdated(const Ostrel::Core::EventArgs&);
  void SelectableGridExtensionOnSelectedSlotChangedEvent(const HeroSlotPointer& slot,
                                                         bool isSelected);
  bool CanSelectionStateChange(const HeroSlotPointer& slot, SelectedState state) const;
  void HintClickedAction(const HeroSlotPointer& slot) const;

  Platform::Handle<DividableHeroesGrid> _grid;
  Platform::Handle<ScrollRectEx> _heroesScroll;  // contains both lists
  Platform::Handle<Ui::TeamLevelUpBehaviour> _teamLevelUpBehaviour;
  Platform::Handle<ShowLocalizedAlertBehaviour> _cardLockedAlert;
  Platform::Handle<MultiSwitch> _noHeroesSwitch;

  // Set at run time, not by layouts.
  const Sorting _gridSortingStrategy;
  const Sorting _detailsPanelSortingStrategy;
  std::vector<HeroPointer> _selectableHeroes;
  bool _isStale = false;
};

// Shows an UpgradeCardsPanel as a separate screen, for players who are about to start a battle.
class UpgradeCardsBattlePanel : public PanelBehaviour {
 public:
  UpgradeCardsBattlePanel() : PanelBehaviour(Brannick::PanelType::UpgradeCardsPanel) {}
  void GoToMainScreenGems();
  void PanelLoaded() override;
  void OnSystemBackButtonPressed() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<UpgradeCardsPanel> _upgradeCards;
};

}  // namespace Brannick::Ui
