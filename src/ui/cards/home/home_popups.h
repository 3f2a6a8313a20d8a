#pragma once

#include <cstdint>
#include <vector>

#include "app/contract/main_screen.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

// Popups that open automatically when the player arrives on the home tab, one after the other.
namespace Brannick::Ui {

class HomeScreenPopupManager;

// The order in which the popups open, the highest number first. The two lowest aren't popups but
// animations on the home tab itself. They come last, because a popup would cover them.
enum class HomePopupPriority : int32_t {
  NewIdleIncome = 10,
  LevelLineup = 20,
  NewOffer = 30,
  EventWelcome = 40,
  IdleChest = 50,
  EventRewards = 60,
  DailyRewards = 70,
  CyclicRewards = 80,  // only shows rewards, which the player has already received
  Dialogue = 90
};

// The base class of components that show something on the home tab. Any folder can add one to the
// tab:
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
  // Called with true when the player arrives on the home tab. Openers that have something to show
  // then request a turn. Called with false when another tab opens.
  virtual void OnHomeTabOpened(const State& isOpened) = 0;
  // Called once for each request, when the opener's turn has come. Returns true if a popup has
  // opened, or will open after the server's answer. The next turn then begins when the player is
  // back. Returns false if there is nothing to wait for, and the next turn begins at once.
  virtual bool OpenPopup() = 0;

  void Describe(Platform::Fields& fields) override;

 protected:
  explicit HomePopupOpener(HomePopupPriority priority)
      : _priority(static_cast<int32_t>(priority)) {}

  void CustomStart() override;
  // Requests a turn. It comes at once if the player is on the tab and nothing covers it.
  void RequestPopupOpening();
  // Opens a popup during the opener's turn. If the player has gone elsewhere while the server was
  // asked, this requests another turn instead. Returns whether a popup has opened.
  bool OpenNow(PanelOpening opening);

 private:
  int32_t _priority;

  // Set at run time, not by layouts.
  Platform::Handle<HomeScreenPopupManager> _manager;  // the manager of the opener's tab
};

// Gives the openers their turns. A turn only begins when nothing covers the home tab, no rewards
// fly there and no new hero is waiting to be shown.
class HomeScreenPopupManager : public SceneObject {
 public:
  // Several requests by one opener count as one until its turn comes.
  void RequestPopupOpening(HomePopupOpener* opener);
  // Whether a screen other than the main screen is on top.
  bool IsDisplayingPopup() const;
  // Whether the player sees the tab, with no other screen on top.
  bool IsOnTargetTab() const;

  void Describe(Platform::Fields& fields) override;

  // Raised with true before the openers get their turns, and with false when another tab is open.
  Ostrel::Core::BevitorWeakEvent<HomePopupOpener::State> HomeTabOpened;

 protected:
  void CustomAwake() override;
  void CustomOnDisable() override;

 private:
  void OnMainScreenOpened();
  void OnMainScreenHidden();
  void OnPanelTabChanged();
  // Starts to open the requested popups in the next frame, because the main screen may report the
  // player's return too early. It also reports each return several times, so calls are ignored
  // while a round is running.
  void StartNextRound();
  Platform::Routine NotifyAndOpen();
  bool IsBusy() const;
  bool OpenPopupWithHighestPriority();
  Platform::Handle<HomePopupOpener> FindPopupWithHighestPriority() const;

  MainScreenType _targetTab = MainScreenType::Home;

  // Set at run time, not by layouts.
  Platform::Handle<IMainScreen> _panel;
  std::optional<PanelTab> _lastTab;
  std::vector<Platform::Handle<HomePopupOpener>> _registeredPopupOpeners;
  Platform::RoutineHandle _routine;
  bool _openingPopups = false;  // whether an opener currently has its turn
  bool _hasArrived = false;     // the player has arrived, but the openers haven't been told
  bool _wasHidden = true;       // whether the main screen was covered, or not shown yet
};

}  // namespace Brannick::Ui
