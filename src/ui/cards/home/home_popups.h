#pragma once

#include <cstdint>
#include <vector>

#include "app/contract/main_screen.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

// What opens by itself when the player arrives on the home tab, one after the other.
namespace Brannick::Ui {

class HomeScreenPopupManager;

// The order in which they open. The new income and the line of levels play on the tab itself. From
// the line fly the rewards of a victory, before a popup covers their counters.
enum class HomePopupPriority : int32_t {
  NewIdleIncome = 10,
  NewOffer = 30,
  SignIn = 33,
  RateUs = 35,
  EventWelcome = 40,
  IdleChest = 50,
  EventRewards = 60,
  DailyRewards = 70,
  CyclicRewards = 80,  // the player has them already
  NewWays = 85,
  Dialogue = 90,
  LevelLineup = 95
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
  // The turn has come, once for each request. False when there is nothing to wait for: the next one
  // follows at once.
  virtual bool OpenPopup() = 0;
  // The server is asked before the popup can open.
  bool IsAwaitingAnswer() const { return _isAwaitingAnswer; }
  // Something plays on the tab itself, and popups wait for its end.
  virtual bool IsPlaying() const { return false; }

  void Describe(Platform::Fields& fields) override;

 protected:
  explicit HomePopupOpener(HomePopupPriority priority)
      : _priority(static_cast<int32_t>(priority)) {}

  void CustomStart() override;
  // Asks for a turn. It comes at once if the player is on the tab with nothing above it.
  void RequestPopupOpening();
  // Three popups may open again, as when the game begins.
  void BeginNewRow();
  // Something has opened that is no screen, such as a question of the device.
  void CountPopup();
  // Opens a popup during the own turn. Has the player gone elsewhere while the server was asked,
  // another turn is asked for instead. False when nothing has opened.
  bool OpenNow(PanelOpening opening);
  // Keeps the turn until the server has answered:
  //
  //   return OpenAfter(Send<Net::GetRewardsRequest>().Then([this] { OpenNow(PanelType::Rewards);
  //   }));
  bool OpenAfter(const Sent& sent);

 private:
  int32_t _priority;

  // At run time.
  Platform::Handle<HomeScreenPopupManager> _manager;  // that of the tab on which it stands
  bool _isAwaitingAnswer = false;
};

// Gives the openers their turns. One begins only when the main screen is on top on its home tab, no
// reward flies there and no new hero waits to be shown. After three popups, with those that they
// bring, all but prizes wait: one comes whenever the player arrives anew, three when a day begins.
// To an event or an offer he is invited once in some minutes.
class HomeScreenPopupManager : public SceneObject {
 public:
  // What was asked for before its turn has come counts once.
  void RequestPopupOpening(HomePopupOpener* opener);
  void BeginNewRow();
  void CountPopup() { ++_popupsInARow; }
  // Something other than the main screen is on top.
  bool IsDisplayingPopup() const;
  // The player sees the tab, with nothing above it.
  bool IsOnTargetTab() const;
  // The server has answered an opener, with or without a popup.
  void OnAnswered();

  void Describe(Platform::Fields& fields) override;

  // With true before the openers get their turns, with false when another tab is open.
  Ostrel::Core::BevitorWeakEvent<HomePopupOpener::State> HomeTabOpened;

 protected:
  void CustomAwake() override;

 private:
  void OnPanelLoaded(const PanelInstance& panel);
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
  Platform::Handle<HomePopupOpener> _lastOpener;  // null once nobody follows
  std::vector<const PanelInstance*> _openPopups;
  Platform::RoutineHandle _routine;
  int _popupsInARow = 0;
  int64_t _nextInvitation = 0;
  bool _hasArrived = false;  // openers have yet to hear it
  bool _wasHidden = true;    // by another screen, or not shown yet
  bool _hasPopupClosed = false;
};

}  // namespace Brannick::Ui
