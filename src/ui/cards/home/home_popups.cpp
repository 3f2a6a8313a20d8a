#include "ui/cards/home/home_popups.h"

#include <algorithm>

#include "app/contract/alerts.h"
#include "app/contract/input_blocker.h"
#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "model/player/current_player.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"
#include "ui/cards/flights/idle_rewards_animation_manager.h"
#include "ui/cards/rewards/new_hero_rewards.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<HomePopupOpener, HomeScreenPopupManager> registered;

constexpr int kMostPopupsInARow = 3;
constexpr int64_t kSecondsBetweenInvitations = 180;
constexpr float kSecondsBetween = 0.25F;  // or else the screen would flash up between two

bool PlaysOnTab(const HomePopupOpener& opener) {
  const auto priority = static_cast<HomePopupPriority>(opener.Priority());
  return priority == HomePopupPriority::LevelLineup || priority == HomePopupPriority::NewIdleIncome;
}

// To what stands there anyway, as a card.
bool IsInvitation(const HomePopupOpener& opener) {
  const auto priority = static_cast<HomePopupPriority>(opener.Priority());
  return priority == HomePopupPriority::NewOffer || priority == HomePopupPriority::EventWelcome;
}

int64_t Now() {
  return SceneObject::Services().ProjectedServerTime()->GetTimeSeconds();
}

// What the player has won is his, however much he has been told already.
bool IsPrize(const HomePopupOpener& opener) {
  return static_cast<HomePopupPriority>(opener.Priority()) == HomePopupPriority::EventRewards;
}

}  // namespace

void HomePopupOpener::CustomStart() {
  SceneObject::CustomStart();
  _manager = Object().GetAbove<HomeScreenPopupManager>();
  if (!_manager) return;
  _manager->HomeTabOpened.SubscribeOnceAsWeak({this, &HomePopupOpener::OnHomeTabOpened});
}

void HomePopupOpener::RequestPopupOpening() {
  if (_manager) _manager->RequestPopupOpening(this);
}

void HomePopupOpener::BeginNewRow() {
  if (_manager) _manager->BeginNewRow();
}

void HomePopupOpener::CountPopup() {
  if (_manager) _manager->CountPopup();
}

bool HomePopupOpener::OpenNow(PanelOpening opening) {
  if (!_manager) return false;
  if (!_manager->IsOnTargetTab()) {
    RequestPopupOpening();
    return false;
  }
  Open(std::move(opening));
  return _manager->IsDisplayingPopup();
}

bool HomePopupOpener::OpenAfter(const Sent& sent) {
  _isAwaitingAnswer = true;
  sent.For(this).Finally([this] {
    _isAwaitingAnswer = false;
    if (_manager) _manager->OnAnswered();
  });
  return true;
}

void HomePopupOpener::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_priority));
}

void HomeScreenPopupManager::CustomAwake() {
  SceneObject::CustomAwake();
  _panel = Object().GetAbove<IMainScreen>();
  if (!_panel) return;
  Services().PanelsManager()->PanelLoaded.SubscribeOnceAsWeak(
      {this, [this](const auto& args) { OnPanelLoaded(*args.LoadedPanel); }});
  _panel->PanelLoadedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { OnMainScreenOpened(); }}, true);
  _panel->PanelHideEvent.SubscribeOnceAsWeak({this, [this](const auto&) { OnMainScreenHidden(); }});
  _panel->CurrentTabChanged.SubscribeOnceAsWeak(
      {this, [this](const auto&) { OnPanelTabChanged(); }}, true);
}

void HomeScreenPopupManager::RequestPopupOpening(HomePopupOpener* opener) {
  if (std::ranges::count(_registeredPopupOpeners, Platform::Handle(opener)) != 0) return;
  _registeredPopupOpeners.emplace_back(opener);
  GoOn();
}

void HomeScreenPopupManager::BeginNewRow() {
  _popupsInARow = 0;
  GoOn();
}

bool HomeScreenPopupManager::IsDisplayingPopup() const {
  const auto top = Services().PanelsManager()->GetTopMostPanel();
  return !top || top->Type() != PanelType::MainScreen;
}

bool HomeScreenPopupManager::IsOnTargetTab() const {
  return _panel && _panel->CurrentTab() == PanelTab(_targetTab) && !IsDisplayingPopup();
}

// The rewards and new heroes that a popup brings are popups that the player has to close, too.
void HomeScreenPopupManager::OnPanelLoaded(const PanelInstance& panel) {
  if (panel.Config().IsFullScreen) return _openPopups.clear();
  if (!_lastOpener || PlaysOnTab(*_lastOpener) || std::ranges::count(_openPopups, &panel) != 0)
    return;
  _openPopups.push_back(&panel);
  CountPopup();
}

// Coming back from a popup is no arrival: who has just closed one of these would see it again.
void HomeScreenPopupManager::OnMainScreenOpened() {
  const bool wasHidden = std::exchange(_wasHidden, false);
  if (IsDisplayingPopup()) return;  // the player has come back to that
  _hasArrived |= wasHidden;
  _hasPopupClosed = true;
  GoOn();
}

void HomeScreenPopupManager::OnMainScreenHidden() {
  _wasHidden = true;
  _routine.Stop();
}

void HomeScreenPopupManager::OnPanelTabChanged() {
  // The main screen tells of its tab also when the player comes back to it.
  if (_panel->CurrentTab() == std::exchange(_lastTab, _panel->CurrentTab())) return;
  _hasArrived = true;
  GoOn();
}

void HomeScreenPopupManager::OnAnswered() {
  GoOn();
}

void HomeScreenPopupManager::GoOn() {
  if (!_routine.IsRunning() && IsActiveAndEnabled()) _routine = StartRoutine(NotifyAndOpen());
}

Platform::Routine HomeScreenPopupManager::NotifyAndOpen() {
  Platform::WaitWhile isBusy([this] { return IsBusy(); });
  do {
    co_await Platform::NextFrame();
    co_await isBusy;
    const bool hasPopupClosed = std::exchange(_hasPopupClosed, false) && !_hasArrived;
    if (hasPopupClosed) co_await Platform::WaitSeconds(kSecondsBetween);
    co_await Platform::EndOfFrame();  // a screen that opens on another tab goes there late
    if (IsDisplayingPopup() || !_panel) co_return;
    if (std::exchange(_hasArrived, false)) {
      _popupsInARow = std::min(_popupsInARow, kMostPopupsInARow - 1);
      HomeTabOpened.Invoke(HomePopupOpener::State(IsOnTargetTab()));
    }
  } while (IsOnTargetTab() && OpenPopupWithHighestPriority());
}

bool HomeScreenPopupManager::IsBusy() const {
  if (!_panel || IsDisplayingPopup()) return false;
  // A new day's gift and what an event has left come before whatever else there is.
  const auto& player = Services().DataRoot()->CurrentPlayer();
  if (player.IsNewsDue(Now())) return true;
  const auto* const alerts = Services().PanelsManager()->AlertManager();
  if (alerts && alerts->IsShowing()) return true;
  const auto* const input = Services().PanelsManager()->InputBlocker();
  if (!_panel->AnimationEnd() || _panel->IsBetweenTabs() || (input && input->IsBlocking()) ||
      (_lastOpener && _lastOpener->IsPlaying())) {
    return true;
  }
  const auto* const rewards = _panel->Object().GetBelow<IdleRewardsAnimationManager>(true);
  const auto* const heroes = _panel->Object().GetBelow<NewHeroRewardsPopupOpener>(true);
  return (rewards && rewards->PlayingAnimation()) || (heroes && heroes->Opened());
}

// True when the next one can follow.
bool HomeScreenPopupManager::OpenPopupWithHighestPriority() {
  if (_lastOpener && _lastOpener->IsAwaitingAnswer()) return false;
  _lastOpener = FindPopupWithHighestPriority();
  if (!_lastOpener) return false;
  std::erase(_registeredPopupOpeners, _lastOpener);
  bool hasOpened = false;
  try {
    hasOpened = _lastOpener->OpenPopup();
  } catch (const std::exception& error) {
    GLog::Error(Base::Format("A popup of the home tab can't open: {0}", error.what()));
  }
  if (IsInvitation(*_lastOpener) && IsDisplayingPopup()) {
    _nextInvitation = Now() + kSecondsBetweenInvitations;
  }
  // Whoever says so without a popup or a question to the server would keep all others waiting.
  return !hasOpened || !(IsDisplayingPopup() || _lastOpener->IsAwaitingAnswer());
}

// Of several the one that asked first. What plays on the tab itself stands in nobody's way.
Platform::Handle<HomePopupOpener> HomeScreenPopupManager::FindPopupWithHighestPriority() const {
  const bool mayPopupOpen = _popupsInARow < kMostPopupsInARow;
  Platform::Handle<HomePopupOpener> best;
  for (const auto& opener : _registeredPopupOpeners) {
    if (!opener || !(mayPopupOpen || PlaysOnTab(*opener) || IsPrize(*opener))) continue;
    if (IsInvitation(*opener) && Now() < _nextInvitation) continue;
    if (!best || opener->Priority() > best->Priority()) best = opener;
  }
  return best;
}

void HomeScreenPopupManager::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_targetTab));
}

}  // namespace Brannick::Ui
