#include "ui/cards/home/home_popups.h"

#include <algorithm>

#include "app/contract/input_blocker.h"
#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"
#include "ui/cards/flights/idle_rewards_animation_manager.h"
#include "ui/cards/rewards/new_hero_rewards.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<HomePopupOpener, HomeScreenPopupManager> registered;

}  // namespace

void HomePopupOpener::CustomStart() {
  SceneObject::CustomStart();
  _manager = Object().GetInParents<HomeScreenPopupManager>();
  if (!_manager) return;
  _manager->HomeTabOpened.SubscribeOnceAsWeak({this, &HomePopupOpener::OnHomeTabOpened});
}

void HomePopupOpener::RequestPopupOpening() {
  if (_manager) _manager->RequestPopupOpening(this);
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

void HomePopupOpener::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_priority));
}

void HomeScreenPopupManager::CustomAwake() {
  SceneObject::CustomAwake();
  _panel = Object().GetInParents<IMainScreen>();
  if (!_panel) return;
  _panel->PanelLoadedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { OnMainScreenOpened(); }}, true);
  _panel->PanelHideEvent.SubscribeOnceAsWeak({this, [this](const auto&) { OnMainScreenHidden(); }});
  _panel->CurrentTabChanged.SubscribeOnceAsWeak(
      {this, [this](const auto&) { OnPanelTabChanged(); }}, true);
}

// With some server settings, the main screen is disabled without a `PanelHideEvent`, so this does
// the same as the handler of that event.
void HomeScreenPopupManager::CustomOnDisable() {
  OnMainScreenHidden();
  SceneObject::CustomOnDisable();
}

void HomeScreenPopupManager::RequestPopupOpening(HomePopupOpener* opener) {
  if (std::ranges::count(_registeredPopupOpeners, Platform::Handle(opener)) != 0) return;
  _registeredPopupOpeners.emplace_back(opener);
  if (!_openingPopups) StartNextRound();
}

bool HomeScreenPopupManager::IsDisplayingPopup() const {
  const auto top = Services().PanelsManager()->GetTopMostPanel();
  return !top || top->Type() != PanelType::MainScreen;
}

bool HomeScreenPopupManager::IsOnTargetTab() const {
  return _panel && _panel->CurrentTab() == PanelTab(_targetTab) && !IsDisplayingPopup();
}

// Closing a popup that opened automatically doesn't count as an arrival. Otherwise the same popup
// would open again.
void HomeScreenPopupManager::OnMainScreenOpened() {
  const bool wasHidden = std::exchange(_wasHidden, false);
  if (IsDisplayingPopup()) return;  // another screen covers the main screen
  _hasArrived |= wasHidden || !_openingPopups;
  StartNextRound();
}

void HomeScreenPopupManager::OnMainScreenHidden() {
  _wasHidden = true;
  _routine.Stop();
}

void HomeScreenPopupManager::OnPanelTabChanged() {
  // The main screen also raises this event when the player returns to the same tab.
  if (_panel->CurrentTab() == std::exchange(_lastTab, _panel->CurrentTab())) return;
  _hasArrived = true;
  StartNextRound();
}

void HomeScreenPopupManager::StartNextRound() {
  if (!_routine.IsRunning() && IsActiveAndEnabled()) _routine = StartRoutine(NotifyAndOpen());
}

Platform::Routine HomeScreenPopupManager::NotifyAndOpen() {
  Platform::WaitWhile isBusy([this] { return IsBusy(); });
  do {
    co_await Platform::NextFrame();
    co_await isBusy;
    co_await Platform::EndOfFrame();  // until then, the main screen may still change to another tab
    if (!IsDisplayingPopup() && std::exchange(_hasArrived, false)) {
      HomeTabOpened.Invoke(HomePopupOpener::State(IsOnTargetTab()));
    }
    _openingPopups = false;
  } while (IsOnTargetTab() && OpenPopupWithHighestPriority());
}

bool HomeScreenPopupManager::IsBusy() const {
  if (!_panel || IsDisplayingPopup()) return false;
  const auto* const input = Services().PanelsManager()->InputBlocker();
  if (!_panel->AnimationEnd() || _panel->IsBetweenTabs() || (input && input->IsBlocking())) {
    return true;
  }
  const auto* const rewards = _panel->Object().GetInChildren<IdleRewardsAnimationManager>(true);
  const auto* const heroes = _panel->Object().GetInChildren<NewHeroRewardsPopupOpener>(true);
  return (rewards && rewards->PlayingAnimation()) || (heroes && heroes->Opened());
}

// Returns true if the next popup can have its turn at once.
bool HomeScreenPopupManager::OpenPopupWithHighestPriority() {
  const auto opener = FindPopupWithHighestPriority();
  if (!opener) return false;
  std::erase(_registeredPopupOpeners, opener);
  _openingPopups = true;
  try {
    return !opener->OpenPopup();
  } catch (const std::exception& error) {
    GLog::Error(Base::Format("A popup of the home tab can't open: {0}", error.what()));
    return true;
  }
}

// Among openers with the same priority, the one that asked first comes first.
Platform::Handle<HomePopupOpener> HomeScreenPopupManager::FindPopupWithHighestPriority() const {
  Platform::Handle<HomePopupOpener> best;
  for (const auto& opener : _registeredPopupOpeners) {
    if (opener && (!best || opener->Priority() > best->Priority())) best = opener;
  }
  return best;
}

void HomeScreenPopupManager::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_targetTab));
}

}  // namespace Brannick::Ui
