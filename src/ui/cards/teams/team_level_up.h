#pragma once

#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "framework/core/events/weak_event.h"
#include "platform/animation/curve.h"
#include "platform/animation/tween.h"
#include "platform/scene/handle.h"
#include "ui/cards/teams/team_level_up_calculator.h"
#include "ui/toolkit/popups/confirmation_popup.h"

namespace Platform {
class CanvasGroup;
class RectTransform;
}  // namespace Platform

namespace Brannick::Ui {

class BottomMenuHide;
class DividableHeroesGrid;
class MultiSwitch;
class MultiSwitchBroadcast;
class ShowLocalizedAlertBehaviour;
class TeamLevelBehaviour;
class TextSetter;
struct AdjustSelectedEventArgs;

using HeroPointer = std::shared_ptr<Model::IHeroInstance>;

// Lets the player give up heroes to raise the level of his team. Shows the gain and the costs, and
// sends the request.
class TeamLevelUpBehaviour : public SceneObject {
 public:
  enum class State : int32_t { NoHeroesSelected, HeroesSelectedNoLevelUp, HeroesSelectedLevelUp };
  enum class ResourceState : int32_t { NoNeeded, HasEnough, DoesntHaveEnough };

  // `onExit` is called once, when the mode ends.
  void EnterUpgradeMode(bool instantEnter, bool instantLeave, Base::Callback<void()> onExit = {});
  void ExitUpgradeMode();
  // Ends the mode without an animation, and without calling `onExit`.
  void ExitUpgradeModeNoAction();
  void OpenUpgradeScreen(bool isInstant);
  void CloseUpgradeScreen(bool isInstant);
  void CloseUpgradeScreen();
  void Setup() { UpdateDisplayedLevelUpData(); }

  void SelectCard(const HeroPointer& hero);
  void DeselectCard(const HeroPointer& hero);
  void ClearSelection() { _selectedHeroes.clear(); }
  // Locked heroes and those in a team can't be selected.
  bool CanSelectHeroCard(const HeroPointer& hero) const;

  void OnUpgradeButtonPressed() { EnterUpgradeMode(false, false); }
  void OnSacrificeButtonPressed();
  void OnBackButtonPressed();
  bool IsInUpgradeMode() const { return _isInUpgradeMode; }
  void Describe(Platform::Fields& fields) override;

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::GenericEventArgs<bool>> UpgradeModeStateChangedEvent;

 protected:
  void CustomAwake() override;
  void CustomStart() override;
  void CustomOnEnable() override;
  void CustomOnDisable() override;

 private:
  using LevelUpData = TeamLevelUpCalculator::LevelUpData;

  void UpdateDisplayedLevelUpData();
  void OnAdjustSelectedItems(const AdjustSelectedEventArgs& args);
  std::vector<uint64_t> SelectedIds() const;
  void SacrificeSelected(const LevelUpData& preview);
  void NotifyModeChanged();
  // Returns false while another animation is running.
  bool MoveTo(bool isOpen, bool isInstant, Base::Callback<void()> onEnded);
  void BlockInput(bool isBlocked) const;
  void SetBottomMenuHidden(bool isHidden, bool isInstant);
  bool IsMaxLevel() const;

  Platform::Handle<MultiSwitchBroadcast> _upgradeModeBroadcast;
  Platform::Handle<TextSetter> _elixirNeeded;
  Platform::Handle<TextSetter> _goldNeeded;
  Platform::Handle<MultiSwitch> _hasEnoughElixirSwitch;
  Platform::Handle<MultiSwitch> _hasEnoughGoldSwitch;
  Platform::Handle<MultiSwitch> _hasEnoughResourcesSwitch;
  Platform::Handle<MultiSwitch> _levelUpStateSwitch;
  Platform::Handle<TeamLevelBehaviour> _levelBehaviour;
  Platform::Handle<ShowLocalizedAlertBehaviour> _alertNoResources;
  Platform::Handle<ShowLocalizedAlertBehaviour> _alertNoHeroes;
  Platform::Handle<ShowLocalizedAlertBehaviour> _alertMaxLevel;
  Platform::Handle<DividableHeroesGrid> _heroesGrid;
  Platform::Handle<Platform::GameObject> _inputBlocker;
  Platform::Handle<Platform::RectTransform> _upgradeScreenRect;
  Platform::Handle<Platform::RectTransform> _upgradeScreenOpenPosition;
  Platform::Handle<Platform::RectTransform> _upgradeScreenClosedPosition;
  Platform::Handle<Platform::RectTransform> _topRect;
  Platform::Handle<Platform::RectTransform> _topRectOpenPosition;
  Platform::Handle<Platform::RectTransform> _topRectClosedPosition;
  Platform::Handle<Platform::CanvasGroup> _teamEditorCanvas;
  Platform::Handle<Platform::RectTransform> _progressBarRect;
  Platform::Handle<Platform::RectTransform> _progressBarOpenSize;
  Platform::Handle<Platform::RectTransform> _progressBarClosedSize;
  float _animationDuration = 0.5F;
  Platform::Curve _animationCurve = Platform::Curve::Linear();
  Platform::Handle<BottomMenuHide> _bottomMenuHide;  // if null, looked up in the screen

  // Set at run time, not by layouts.
  Platform::Tween _upgradeScreenAnimation;
  bool _instantClose = false;
  bool _fullyOpened = false;
  bool _isInUpgradeMode = false;
  Base::Callback<void()> _onExitUpgradeModeAction;
  std::vector<HeroPointer> _selectedHeroes;
};

}  // namespace Brannick::Ui
