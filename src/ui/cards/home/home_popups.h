#pragma once

#include <cstdint>
#include <vector>

#include "app/contract/main_screen.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

// What opens by itself when the player arrives on the home tab, one after the other.
namespace Brannick::Ui {

class HomeScreenPopupManager;

// The order in which they open. The first two play on the tab itself, and whatever came after them
// would cover them.
enum class HomePopupPriority : int32_t {
  NewIdleIncome = 10,
  LevelLineup = 20,
  NewOffer = 30,
  EventWelcome = 40,
  IdleChest = 50,
  EventRewards = 60,
  DailyRewards = 70,
  CyclicRewards = 80,  // the player has them already
  Dialogue = 90
};

// Has something to show on the home tab. It stands there by its place, from any folder:
//
//   class DailyRewardPopupOpener : public HomePopupOpener {
//    public:
//     DailyRewardPopupOpener() : HomePopupOpener(HomePopupPriority::DailyRewards) {}
//     void OnHomeTabOpened(const State& isOpened) override {
//       if (isOpened.Data() && IsSomethingToClaim()) RequestPopupOpening();
//     }
//     bool OpenPopup() override { return OpenNow(PanelType::DailyRewards); }
//   };
//   const Platform::Registered<DailyRewardPopupOpener> registered;
//   const PlacedOn<DailyRewardPopupOpener> placed("HomePopups");
class HomePopupOpener : public SceneObject {
 public:
  using State = Ostrel::Core::GenericEventArgs<bool>;

  int32_t Priority() const { return _priority; }
  // With true the player has arrived, and whoever has something to show asks for a turn. With false
  // another tab is open.
  virtual void OnHomeTabOpened(const State& isOpened) = 0;
  // The turn has come, once for each request. True when a popup has opened, or will once the server
  // has answered: the next one follows when the player is back. False when there is nothing to wait
  // for: the next one follows at once.
  virtual bool OpenPopup() = 0;

  void Describe(Platform::Fields& fields) override;

 protected:
  explicit HomePopupOpener(HomePopupPriority priority)
      : _priority(static_cast<int32_t>(priority)) {}

  void CustomStart() override;
  // Asks for a turn. It comes at once if the player is on the tab with nothing above it.
  void RequestPopupOpening();
  // Opens a popup during the own turn. Has the player gone elsewhere while the server was asked,
  // another turn is asked for instead. False when nothing has opened.
  bool OpenNow(PanelOpening opening);

 private:
  int32_t _priority;

  // At run time.
  Platform::Handle<HomeScreenPopupManager> _manager;  // that of the tab on which it stands
};

// Gives the openers their turns. One begins only when the main screen is on top on its home tab, no
// reward flies there and no new hero waits to be shown.
class HomeScreenPopupManager : public SceneObject {
 public:
  // What was asked for before its turn has come counts once.
  void RequestPopupOpening(HomePopupOpener* opener);
  // Something other than the main screen is on top.
  bool IsDisplayingPopup() const;
  // The player sees the tab, with nothing above it.
  bool IsOnTargetTab() const;

  void Describe(Platform::Fields& fields) override;

  // With true before the openers get their turns, with false when another tab is open.
  Ostrel::Core::BevitorWeakEvent<HomePopupOpener::State> HomeTabOpened;

 protected:
  void CustomAwake() override;
  void CustomOnDisable() override;

 private:
  void OnMainScreenOpened();
  void OnMainScreenHidden();
  void OnPanelTabChanged();
  // The main screen tells of one return several times, also in the middle of it. So all that
  // happens in a frame counts once, in the next one.
  void GoOn();
  Platform::Routine NotifyAndOpen();
  bool IsBusy() const;
  bool OpenPopupWithHighestPriority();
  Platform::Handle<HomePopupOpener> FindPopupWithHighestPriority() const;

  MainScreenType _targetTab = MainScreenType::Home;

  // At run time.
  Platform::Handle<IMainScreen> _panel;
  std::optional<PanelTab> _lastTab;
  std::vector<Platform::Handle<HomePopupOpener>> _registeredPopupOpeners;
  Platform::RoutineHandle _routine;
  bool _openingPopups = false;  // until nobody follows
  bool _hasArrived = false;     // openers have yet to hear it
  bool _wasHidden = true;       // by another screen, or not shown yet
};

}  // namespace Brannick::Ui
