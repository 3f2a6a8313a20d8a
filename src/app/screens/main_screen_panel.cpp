#include "app/screens/main_screen_panel.h"

#include "app/contract/audio.h"
#include "app/contract/input_blocker.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorials.h"
#include "app/screens/main_screen_tabs.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "framework/services/analytics/analytics_container.h"
#include "framework/services/analytics/analytics_event.h"
#include "platform/animation/animator.h"
#include "platform/animation/tweens.h"
#include "platform/device/application.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "services/log/logs_composer.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/tabs/tabs_view.h"

namespace Brannick::App {
namespace {

const Platform::Registered<MainScreenPanelAnimation, MainScreenPanel> registered;

}  // namespace

void MainScreenPanelAnimation::Show(bool isAnimated, Finished onFinished) {
  Fade(true, isAnimated, std::move(onFinished));
}

void MainScreenPanelAnimation::Hide(bool isAnimated, Finished onFinished) {
  Fade(false, isAnimated, std::move(onFinished));
}

// Nothing can be pressed on its way.
void MainScreenPanelAnimation::Fade(bool isShown, bool isAnimated, Finished onFinished) {
  const float end = isShown ? 1 : 0;
  const bool isWaitedFor = isAnimated && std::ranges::any_of(_canvasGroups, [](const auto& group) {
                             return static_cast<bool>(group);
                           });
  for (const auto& group : _canvasGroups) {
    if (!group) continue;
    group->SetAlpha(isAnimated ? 1 - end : end);
    group->SetInteractable(isShown && !isAnimated);
    if (!isAnimated) continue;
    Platform::Tweens::Alpha(*group, end, _duration)
        .OnComplete({this, [group, isShown, onFinished = std::exchange(onFinished, {})] {
                       if (group) group->SetInteractable(isShown);
                       if (onFinished) onFinished();
                     }});
  }
  if (!isWaitedFor && onFinished) onFinished();
}

void MainScreenPanelAnimation::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Optional(FIELDS(_canvasGroups));
  fields(FIELDS(_duration));
}

void MainScreenPanel::Setup(const PanelSetupConfigPointer& config) {
  IMainScreen::Setup(config);
  _animationEnd = false;
  Navigate();
  RevealHome();
  _tabsView->TabChangedEvent.SubscribeOnceAsWeak({this, &MainScreenPanel::OnTabChanged}, true);
}

void MainScreenPanel::Navigate() {
  if (const auto tab = ConfigAs<MainScreenTabToOpenSetupConfig>()) {
    if (tab->MainScreenTabToOpen != MainScreenType::Unknown)
      OpenTab(tab->MainScreenTabToOpen, true);
  } else {
    SendTabAnalyticsEvent();
  }
}

void MainScreenPanel::RevealHome() {
  Data::LocalDataManager& localData = *ServiceLocator()->LocalData();
  const bool isRevealed = std::exchange(localData.HomeReveal, false);
  localData.PlayIntroMusic = isRevealed;
  if (_homeReveal) _homeReveal->SetActive(isRevealed);
  if (!isRevealed) return DestroyAnimation();
  if (_homeBackgroundAnimator) _homeBackgroundAnimator->SetTrigger("IsFirst");
  if (_bottomMenuAnimator) _bottomMenuAnimator->SetTrigger("show");
  if (!_homeReveal) _animationEnd = true;  // there is nothing to wait for
}

void MainScreenPanel::DestroyAnimation() {
  if (_destroyHomeRevealAfterAnimation && _homeReveal) Platform::Destroy(_homeReveal.Get());
  _animationEnd = true;
}

void MainScreenPanel::OpenTab(MainScreenType tab, bool isInstant) {
  _tabsView->TrySwitchingToTabWithEnum(tab, isInstant);
}

void MainScreenPanel::OpenTab(int32_t tabIndex) {
  _tabsView->SwitchToTab(tabIndex, true);
}

void MainScreenPanel::OnTabChanged(const Ui::TabsViewTabChangedEventArgs& args) {
  const auto* const instance = _tabsView->FindTab<MainScreenType>(args.NewTabIndex);
  SetCurrentTab(instance ? std::optional<PanelTab>(instance->Type()) : std::nullopt);
  if (!instance) return;
  const bool isHome = instance->Type() == MainScreenType::Home;
  if (auto* const audio = ServiceLocator()->AudioManager()) {
    audio->NotifyPanelSwitch(isHome ? Brannick::PanelType::MainScreen
                                    : Brannick::PanelType::Unknown);
  }
  LogsComposer::AddToBatch(
      LogsComposer::LogsBatchName::NeverLoadingOffers,
      "switching to main screen tab: " + std::string(Base::EnumText(instance->Type())),
      "PLAYER_ACTIONS");
  SendTabAnalyticsEvent();
  CurrentTabChanged.Invoke(Ostrel::Core::GenericEventArgs<PanelTab>(instance->Type()));
}

void MainScreenPanel::SendTabAnalyticsEvent() const {
  auto* const analytics = ServiceLocator()->Analytics();
  if (!CurrentTab() || !analytics) return;
  Ostrel::Analytics::AnalyticsEvent event("visited_panels");
  event.SetValue(std::string(Base::EnumText(CurrentTab()->As<MainScreenType>())));
  analytics->SendEvent(event);
}

void MainScreenPanel::OnSystemBackButtonPressed() {
  const auto* const services = ServiceLocator();
  if (!services || !services->PanelsManager()) return;
  const IInputBlocker* const blocker = services->PanelsManager()->InputBlocker();
  if (blocker && blocker->IsBlocking()) return;
  if (services->TutorialManager() && services->TutorialManager()->IsAnyTutorialActive()) return;
  if (!CurrentTab()) return;
  if (*CurrentTab() == MainScreenType::Home) return LeaveGame();
  OpenTab(MainScreenType::Home, false);
}

void MainScreenPanel::LeaveGame() const {
  Platform::Application::Current().Quit();
}

void MainScreenPanel::SetScrollEnabled(bool isEnabled, std::optional<Platform::Vector2> position) {
  if (!_mainScrollView) return;
  _scrollPosition = position.value_or(_mainScrollView->NormalizedPosition());
  _isScrollEnabled = isEnabled;
}

// Tutorials pin the screen.
void MainScreenPanel::OnScrollValueChanged(Platform::Vector2) {
  const auto* const tutorials = ServiceLocator() ? ServiceLocator()->TutorialManager() : nullptr;
  if (_isScrollEnabled || !tutorials || !tutorials->IsAnyTutorialActive()) return;
  _mainScrollView->SetNormalizedPosition(_scrollPosition);
}

void MainScreenPanel::Describe(Platform::Fields& fields) {
  IMainScreen::Describe(fields);
  fields(FIELDS(_mainScrollView));
  using enum MainScreenType;
  fields.TabsOf<MainScreenTabInstance, MainScreenTabButton>(
      {Shop, Heroes, Home, Explore, Summon, Guild}, FIELDS(_tabsView));
  fields.SameObject(FIELDS(_screenAnimation));
  fields.Optional(FIELDS(_homeReveal, _homeBackgroundAnimator, _bottomMenuAnimator));
  fields.Call("DestroyAnimation", &MainScreenPanel::DestroyAnimation);
  fields.Call("OnScrollValueChanged", &MainScreenPanel::OnScrollValueChanged);
}

}  // namespace Brannick::App
