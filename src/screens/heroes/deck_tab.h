#pragma once

#include <memory>
#include <vector>

#include "platform/scene/handle.h"
#include "screens/heroes/heroes_screen_tab.h"
#include "ui/cards/heroes/dividable_heroes_grid.h"
#include "ui/toolkit/popups/confirmation_popup.h"

namespace Brannick::Ui {

class HeroesTeamEditor;
class HeroInstanceFilterTooltip;
class MultiSwitch;
class TeamLevelBehaviour;
class TeamLevelUpBehaviour;
class TextSetter;
class UpgradeCardsPanel;

// All heroes of the player, and the slots that are still free. He can sort them, look at one, edit
// his team, or give some up for the team's next level.
class DeckTab : public HeroesScreenTab {
 public:
  void Setup();
  void OnSortButtonPressed() override;
  void OnClickIncreaseCapacity();
  void OnUpgradeButtonPressed();
  Ui::TeamLevelUpBehaviour* TeamLevelUpBehaviour() const;
  Ui::HeroesTeamEditor* HeroesTeamEditor() const;
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomStart() override;
  void CustomOnEnable() override;

 private:
  using Slots = DividableHeroesGrid::Slots;

  void SetupLater() { _isStale = true; }
  void OnSlotTapped(const HeroSlotPointer& slot);
  void ShowDetails(const HeroSlotPointer& slot);
  void OnFiltered(const Slots& slots);
  void OnUpgradeModeChanged(const Ostrel::Core::GenericEventArgs<bool>& isOn);
  void IncreaseCapacity();
  static uint32_t CapacityCost();

  Platform::Handle<DividableHeroesGrid> _grid;
  Platform::Handle<UpgradeCardsPanel> _upgradeCards;  // contains the TeamLevelUpBehaviour
  Platform::Handle<TeamLevelBehaviour> _teamLevel;
  Platform::Handle<Ui::HeroesTeamEditor> _heroesTeamEditor;
  Platform::Handle<TextSetter> _capacity;
  Platform::Handle<MultiSwitch> _capacityAlertSwitch;
  Platform::Handle<HeroInstanceFilterTooltip> _filterTooltip;
  Platform::Handle<Platform::GameObject> _inputBlocker;
  Platform::Handle<MultiSwitch> _noHeroesSwitch;

  // Set at run time, not by layouts.
  bool _isStale = false;
};

}  // namespace Brannick::Ui
