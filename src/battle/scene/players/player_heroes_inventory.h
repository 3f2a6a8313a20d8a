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

// The team editor of the preview, from which the player starts the fight. It is shown in place of
// the board, and contains the team's power and level, all heroes and the battle items. Its buttons
// are at the bottom.
class VanticPlayerHeroesInventory : public SceneObject, public IBattlePart {
 public:
  using Action = Base::Callback<void()>;

  void PreBattleInit(BattleScene::VanticGameController& controller) override;
  void Init(BattleScene::VanticGameController& controller) override;
  void ResumePreBattle() override { Setup(); }
  // Shows the heroes, the team and its power as they are now.
  void Setup();

  // Starts the fight, or tells the player why it can't start.
  void StartBattle(const Action& onBattleStart);
  void OnBattleButtonClick() { StartBattle({}); }
  // Shows the list of all heroes to choose from, and hides it again.
  void OnTeamEditClick();
  void OnTeamEditLeave();
  // Called after each OnTeamEditLeave, for tutorials.
  Base::Callback<void()> TutorialTeamEditLeaveCallback;
  // Tutorials keep the list from scrolling while they point at a hero in it. It can scroll again
  // when they have ended.
  void SetScrollVerticalEnabled(bool isEnabled) const;
  void OnBackClick();
  void OnUpgradeTeamButtonPressed();
  void OnSortButtonPressed();
  // Replaces the opponents with others. The player pays for this in a special currency.
  void OnReRollButtonPressed();
  void OpenHeroDetailsScreen(const Ui::HeroPointer& hero);
  // Keeps the displayed power unchanged while heroes change their slots.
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
  // Shows the level's name and the power of the enemies. In the arena, shows the currency that a
  // fight costs instead, because the opponent is described elsewhere.
  void ShowOpponents() const;
  void UpdateFlags();
  void InventoryUpdated();
  void HandleHeroIsInUseStateChangedEvent();

  bool CanSelectionStateChange(const Ui::HeroSlot& slot, Ui::SelectedState state) const;
  // Some events and tower floors don't allow all heroes.
  bool IsAllowed(const Model::IHeroInstance& hero) const;
  void ClickedNotSelectableAction() const;
  void HeroesSelectionChanged(const Ui::HeroSlotPointer& slot, bool isAdded);
  void AllHeroesGridOnApplyItemsFilterEvent(const Ui::HeroSlotGridCollection::Items& slots);

  // No kind of battle lets the player exchange his opponents.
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
  Platform::Handle<Platform::RectTransform> _itemsPlace;  // background of the battle items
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

  // Set at run time, not by layouts.
  BattleScene::VanticGameController* _controller = nullptr;
  Ui::HeroSlotGridCollection::Items _heroSlots;
  bool _anyHeroesSelected = false;
  bool _sentStartBattleRequest = false;
};

}  // namespace Brannick::BattleScene
