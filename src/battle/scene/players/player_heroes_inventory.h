#pragma once

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "battle/scene/screen/battle_part.h"
#include "ui/cards/heroes/hero_slots.h"

namespace Brannick::Ui {
class MultiSwitchText;
class TeamLevelBehaviour;
class TeamPowerAnimation;
class TextSetter;
}  // namespace Brannick::Ui

namespace Brannick::BattleScene {

class VanticPlayerHeroes;

// The choice of a team before the fight, and the way into it. In place of the board stand the team
// with its power and level, all heroes and the battle items, and at the foot the buttons.
class VanticPlayerHeroesInventory : public SceneObject, public IBattlePart {
 public:
  using Action = Base::Callback<void()>;

  void PreBattleInit(BattleScene::VanticGameController& controller) override;
  void Init(BattleScene::VanticGameController& controller) override;
  void ResumePreBattle() override { Setup(); }
  // Shows the heroes, the team and its power as they are now.
  void Setup();

  // Begins the fight, unless something is in its way: then the player is told.
  void StartBattle(const Action& onBattleStart);
  void OnBattleButtonClick() { StartBattle({}); }
  // All heroes come into view, to be chosen from, and go again.
  void OnTeamEditClick();
  void OnTeamEditLeave();
  // Runs after each leave, for tutorials.
  Base::Callback<void()> TutorialTeamEditLeaveCallback;
  // Tutorials hold the list while they point at somebody in it. It goes free with them.
  void SetScrollVerticalEnabled(bool isEnabled) const;
  void OnBackClick();
  void OnUpgradeTeamButtonPressed();
  void OnSortButtonPressed();
  // Other opponents, for one of what the player has for it.
  void OnReRollButtonPressed();
  void OpenHeroDetailsScreen(const Ui::HeroPointer& hero);
  // The power stands still while heroes change places.
  void DisablePowerTracking() const;
  void EnablePowerTracking() const;

  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  Ui::HeroSlotSelectableGridCollectionExtension& Selection() const;
  void SetupHeroesGrid();
  void MarkSelectedHeroesWithinAllHeroes();
  void RefreshPower(bool isInstant) const;
  // Of the enemies, and in the arena, which shows that elsewhere, what a fight there costs.
  void ShowOpponents() const;
  void UpdateFlags();
  void InventoryUpdated();
  void HandleHeroIsInUseStateChangedEvent();

  bool CanSelectionStateChange(const Ui::HeroSlot& slot, Ui::SelectedState state) const;
  // Events and floors of the tower leave some heroes out.
  bool IsAllowed(const Model::IHeroInstance& hero) const;
  void ClickedNotSelectableAction() const;
  void HeroesSelectionChanged(const Ui::HeroSlotPointer& slot, bool isAdded);
  void AllHeroesGridOnApplyItemsFilterEvent(const Ui::HeroSlotGridCollection::Items& slots);

  // No kind of battle lets the player draw his opponents again.
  static bool IsReRollButtonVisible() { return false; }
  static bool CanAffordReRoll();
  void RefreshReRollButton() const;

  bool IsArena() const;
  bool IsAnyHeroRewards() const;
  void WarnOfFullDeck(const Action& onBattleStart);
  void TransitionIntoBattle(const Action& onBattleStart);
  void RequestBattle(const Action& onBattleStart);
  void OnRefused();

  Platform::Handle<VanticPlayerHeroes> _row;
  Platform::Handle<Platform::RectTransform> _rowPlace;
  Platform::Handle<Platform::RectTransform> _rowPlaceInFight;
  Platform::Handle<Platform::GameObject> _foot;
  Platform::Handle<Platform::RectTransform> _list;        // ends above the battle items
  Platform::Handle<Platform::RectTransform> _itemsPlace;  // lies below them
  Platform::Handle<Ui::HeroSlotGridCollection> _allHeroesGrid;
  Platform::Handle<Ui::HeroInstanceFilterTooltip> _filterTooltip;
  Platform::Handle<Ui::MultiSwitch> _noHeroesSwitch;
  Platform::Handle<Ui::TextSetter> _capacity;
  Platform::Handle<Ui::TeamPowerAnimation> _teamPower;
  Platform::Handle<Ui::TeamPowerAnimation> _enemiesPower;
  Platform::Handle<Ui::TextSetter> _levelName;
  Platform::Handle<Platform::GameObject> _arenaCurrency;
  Platform::Handle<Ui::TeamLevelBehaviour> _teamLevelBehaviour;
  Platform::Handle<Ui::MultiSwitch> _startBattleButtonTransparencySwitch;
  Platform::Handle<Ui::MultiSwitchText> _fightButtonSwitch;
  Platform::Handle<Ui::MultiSwitch> _reRollButtonActivationSwitch;
  Platform::Handle<Ui::MultiSwitch> _reRollButtonTransparencySwitch;

  // At run time.
  BattleScene::VanticGameController* _controller = nullptr;
  Ui::HeroSlotGridCollection::Items _heroSlots;
  bool _anyHeroesSelected = false;
  bool _sentStartBattleRequest = false;
};

}  // namespace Brannick::BattleScene
