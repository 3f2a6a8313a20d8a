#include <vector>

#include "app/contract/audio.h"
#include "app/contract/main_screen.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "app/screens/main_screen_tabs.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "framework/services/analytics/analytics_container.h"
#include "framework/services/analytics/analytics_event.h"
#include "model/texts/localization.h"
#include "platform/animation/animator.h"
#include "platform/animation/tweens.h"
#include "platform/device/application.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "platform/ui/canvas_group.h"
#include "services/log/glog.h"
#include "services/log/logs_composer.h"
#include "ui/toolkit/lists/template_spawner.h"
#include "ui/toolkit/popups/confirmation_popup.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/tabs/tabs_view.h"

namespace Brannick::App {
namespace {

// Fades the content of the main screen in and out, for dialogues.
class MainScreenPanelAnimation : public SceneObject, public IMainScreenAnimation {
 public:
  void Show(bool isAnimated, Finished onFinished) override;
  void Hide(bool isAnimated, Finished onFinished) override;
  void OnMainScreenShown() const;
  // Remembers the heroes that the screen shows now, so that they fade as well.
  void OnAllHeroesSpawned(Ui::TemplateSpawnerHelper* spawner);

  void Describe(Platform::Fields& fields) override;

 private:
  void Fade(bool isShown, bool isAnimated, Finished onFinished);

  std::vector<Platform::Handle<Platform::CanvasGroup>> _canvasGroups;
  float _duration = 1;
  std::vector<Platform::Handle<Platform::SkeletonGraphic>> _heroes;
};

// The hub of the game: its tabs lie side by side, and the player swipes from one to the next.
class MainScreenPanel
    : public PanelOn<IMainScreen, MainScreenTabToOpenSetupConfig, MainScreenFirstVisitConfig,
                     NavigateToQuestPlaceConfig, NavigateToGemsShopSectionConfig,
                     NavigateToFirstRealMoneyShopSectionConfig> {
 public:
  void OpenTab(MainScreenType tab, bool isInstant) override;
  MainScreenTab* FindTab(MainScreenType tab) const override;
  void OnPanelShow() override;
  bool SetSortingLayerID(int sortingLayerId) override;
  void OnSystemBackButtonPressed() override;

  void SetScrollEnabled(bool isEnabled, std::optional<Platform::Vector2> position) override;
  IMainScreenAnimation* ScreenAnimation() const override { return _screenAnimation.Get(); }
  bool IsBetweenTabs() const override { return _tabsView->IsMoving(); }
  bool AnimationEnd() const override { return _animationEnd; }
  void SetAnimationEnd(bool hasEnded) override { _animationEnd = hasEnded; }
  void SetDestroyHomeRevealAfterAnimation(bool destroys) override {
    _destroyHomeRevealAfterAnimation = destroys;
  }
  // Called by the reveal animation at its end.
  void DestroyAnimation();

  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup() override;
  void Setup(MainScreenTabToOpenSetupConfig& config) override;
  void Setup(MainScreenFirstVisitConfig& config) override;
  void Setup(NavigateToQuestPlaceConfig& config) override;
  void Setup(NavigateToGemsShopSectionConfig& config) override;
  void Setup(NavigateToFirstRealMoneyShopSectionConfig& config) override;
  void OpenTab(int32_t tabIndex) override;

 private:
  void GoToShop(MainScreenSection section);
  std::vector<MainScreenTab*> TabContents() const;
  void Arrive();
  Ui::TabInstanceWithEnum<MainScreenType>* SwitchTo(MainScreenType tab, bool isInstant);
  void RevealHome();
  void LeaveGame() const;
  void SendTabAnalyticsEvent() const;
  void OnTabChanged(const Ui::TabsViewTabChangedEventArgs& args);
  void OnScrollValueChanged(Platform::Vector2 position);

  Platform::Handle<Ui::TabsViewConstantScrollable> _tabsView;
  Platform::Handle<Ui::ScrollRectEx> _mainScrollView;
  Platform::Handle<MainScreenPanelAnimation> _screenAnimation;
  Platform::Handle<Platform::GameObject> _homeReveal;
  Platform::Handle<Platform::Animator> _homeBackgroundAnimator;
  Platform::Handle<Platform::Animator> _bottomMenuAnimator;

  // Set at run time, not by layouts.
  std::optional<PanelTab> _shownTab;
  bool _isScrollEnabled = true;
  Platform::Vector2 _scrollPosition;  // set by tutorials
  bool _animationEnd = false;
  bool _destroyHomeRevealAfterAnimation = true;
};

const Platform::Registered<MainScreenPanelAnimation, MainScreenPanel> registered;

}  // namespace

void MainScreenPanelAnimation::Show(bool isAnimated, Finished onFinished) {
  Fade(true, isAnimated, std::move(onFinished));
}

void MainScreenPanelAnimation::Hide(bool isAnimated, Finished onFinished) {
  Fade(false, isAnimated, std::move(onFinished));
}

// All fades take equally long, so only the first one calls `onFinished`. Groups that fade in can
// only be pressed after the fade. The group that calls `onFinished` is an exception: it can be
// pressed at once.
void MainScreenPanelAnimation::Fade(bool isShown, bool isAnimated, Finished onFinished) {
  const float end = isShown ? 1 : 0;
  for (const auto& group : _canvasGroups) {
    if (!group) continue;
    group->SetAlpha(isAnimated ? 1 - end : end);
    group->SetInteractable(isShown && (!isAnimated || onFinished));
    if (!isAnimated) continue;
    Platform::Tweens::Alpha(*group, end, _duration)
        .SetUnscaled()
        .OnComplete({this, [group, isShown, finished = std::exchange(onFinished, {})] {
                       if (group) group->SetInteractable(isShown);
                       if (finished) finished();
                     }});
  }
  for (const auto& hero : _heroes) {
    if (!hero) continue;
    Platform::Color color = hero->Color();
    color.A = isAnimated ? 1 - end : end;
    hero->SetColor(color);
    if (!isAnimated) continue;
    Platform::Tweens::Alpha(*hero, end, _duration)
        .SetUnscaled()
        .OnComplete({this, [finished = std::exchange(onFinished, {})] {
                       if (finished) finished();
                     }});
  }
  if (onFinished) onFinished();
}

// Lets the player press the visible groups, and only these. The state that was saved when the
// screen was hidden may be outdated, because a fade may have ended since then.
void MainScreenPanelAnimation::OnMainScreenShown() const {
  for (const auto& group : _canvasGroups) {
    if (group) group->SetInteractable(group->Alpha() > 0);
  }
}

void MainScreenPanelAnimation::OnAllHeroesSpawned(Ui::TemplateSpawnerHelper* spawner) {
  if (!spawner || spawner->Spawner().SpawnedObjects().empty()) return;
  _heroes.clear();
  for (const auto& spawned : spawner->Spawner().GetAllSpawnedObjects()) {
    const auto heroes = spawned->GetAllInChildren<Platform::SkeletonGraphic>(true);
    if (!heroes.empty()) _heroes.emplace_back(heroes.front());
  }
}

void MainScreenPanelAnimation::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Optional(FIELDS(_canvasGroups, _heroes));
  fields(FIELDS(_duration));
  fields.Call("OnAllHeroesSpawned", &MainScreenPanelAnimation::OnAllHeroesSpawned);
}

void MainScreenPanel::Setup() {
  _animationEnd = false;
  PanelOn::Setup();
}

void MainScreenPanel::Setup(MainScreenTabToOpenSetupConfig& config) {
  if (config.MainScreenTabToOpen != MainScreenType::Unknown) {
    SwitchTo(config.MainScreenTabToOpen, true);
  } else {
    if (!_shownTab) SwitchTo(MainScreenType::Home, true);  // the first visit
    SendTabAnalyticsEvent();
  }
  Arrive();
}

void MainScreenPanel::Setup(MainScreenFirstVisitConfig& config) {
  if (config.TabToOpen != MainScreenType::Unknown) SwitchTo(config.TabToOpen, true);
  Arrive();
}

void MainScreenPanel::Setup(NavigateToQuestPlaceConfig& config) {
  const auto* const tab = SwitchTo(config.MainScreenTabToOpen, true);
  if (!tab) {
    GLog::Warning("This TabInstanceWithEnum doesn't exist",
                  {std::string(Base::EnumText(config.MainScreenTabToOpen))});
    return;
  }
  // Goes to the quest's place only once. Otherwise the player would end up there each time he
  // returns to the main screen.
  const auto place = std::exchange(config.QuestPlaceToNavigateTo, Tables::QuestPlace::None);
  auto* const navigator = tab->Object().GetInChildren<QuestPlaceNavigator>();
  if (navigator && place != Tables::QuestPlace::None) navigator->NavigateTo(place);
  Arrive();
}

void MainScreenPanel::Setup(NavigateToGemsShopSectionConfig&) {
  GoToShop(MainScreenSection::Gems);
}

void MainScreenPanel::Setup(NavigateToFirstRealMoneyShopSectionConfig&) {
  GoToShop(MainScreenSection::FirstRealMoneyOffers);
}

void MainScreenPanel::GoToShop(MainScreenSection section) {
  if (!SwitchTo(MainScreenType::Shop, false)) {
    return GLog::Warning("This TabInstanceWithEnum doesn't exist");
  }
  if (auto* const shop = FindTab(MainScreenType::Shop)) shop->GoToSection(section);
  Arrive();
}

MainScreenTab* MainScreenPanel::FindTab(MainScreenType tab) const {
  const auto* const instance = _tabsView->FindTab<MainScreenType>(static_cast<int>(tab));
  return instance ? instance->Object().GetInChildren<MainScreenTab>(true) : nullptr;
}

std::vector<MainScreenTab*> MainScreenPanel::TabContents() const {
  return _tabsView->Object().GetAllInChildren<MainScreenTab>(true);
}

void MainScreenPanel::OnPanelShow() {
  IMainScreen::OnPanelShow();
  _screenAnimation->OnMainScreenShown();
  for (MainScreenTab* const tab : TabContents())
    tab->OnMainScreenShown();
}

bool MainScreenPanel::SetSortingLayerID(int sortingLayerId) {
  for (MainScreenTab* const tab : TabContents())
    tab->SetSortingLayerID(sortingLayerId);
  return IMainScreen::SetSortingLayerID(sortingLayerId);
}

void MainScreenPanel::Arrive() {
  // TabChangedEvent, which sets the current tab, isn't raised if the tab stays the same.
  if (!CurrentTab()) SetCurrentTab(_shownTab);
  RevealHome();
  _tabsView->TabChangedEvent.SubscribeOnceAsWeak({this, &MainScreenPanel::OnTabChanged}, true);
}

void MainScreenPanel::RevealHome() {
  Data::LocalDataManager& localData = *Services().LocalData();
  const bool isRevealed = std::exchange(localData.HomeReveal, false);
  localData.PlayIntroMusic = isRevealed;
  if (_homeReveal) _homeReveal->SetActive(isRevealed);
  if (!isRevealed) return DestroyAnimation();
  if (_homeBackgroundAnimator) _homeBackgroundAnimator->SetTrigger("IsFirst");
  if (_bottomMenuAnimator) _bottomMenuAnimator->SetTrigger("show");
  if (!_homeReveal) _animationEnd = true;  // there is no animation to wait for
}

void MainScreenPanel::DestroyAnimation() {
  if (_destroyHomeRevealAfterAnimation && _homeReveal) Platform::Destroy(_homeReveal.Get());
  _animationEnd = true;
}

Ui::TabInstanceWithEnum<MainScreenType>* MainScreenPanel::SwitchTo(MainScreenType tab,
                                                                   bool isInstant) {
  return _tabsView->TrySwitchingToTabWithEnum(tab, isInstant);
}

void MainScreenPanel::OpenTab(MainScreenType tab, bool isInstant) {
  SwitchTo(tab, isInstant);
}

void MainScreenPanel::OpenTab(int32_t tabIndex) {
  _tabsView->SwitchToTab(tabIndex, true);
}

void MainScreenPanel::OnTabChanged(const Ui::TabsViewTabChangedEventArgs& args) {
  const auto* const instance = _tabsView->FindTab<MainScreenType>(args.NewTabIndex);
  _shownTab = instance ? std::optional<PanelTab>(instance->Type()) : std::nullopt;
  SetCurrentTab(_shownTab);
  if (!instance) return;
  const bool isHome = instance->Type() == MainScreenType::Home;
  // A battle may cover the main screen by now.
  const bool isSeen = Services().PanelsManager()->IsVisible(Brannick::PanelType::MainScreen);
  if (auto* const audio = Services().AudioManager(); audio && isSeen) {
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
  if (!CurrentTab()) return;
  Ostrel::Analytics::AnalyticsEvent event("visited_panels");
  event.SetValue(std::string(Base::EnumText(CurrentTab()->As<MainScreenType>())));
  Services().Analytics()->SendEvent(event);
}

void MainScreenPanel::OnSystemBackButtonPressed() {
  if (!AcceptsSystemBackButton() || !CurrentTab()) return;
  auto* const tab = FindTab(CurrentTab()->As<MainScreenType>());
  if (tab && tab->OnSystemBackButtonPressed()) return;
  if (*CurrentTab() == MainScreenType::Home) return LeaveGame();
  OpenTab(MainScreenType::Home, false);
}

void MainScreenPanel::LeaveGame() const {
  using Ui::ConfirmationPopup;
  Model::Localization& texts = *Services().Localization();
  ConfirmationPopup::Config question;
  question.Text = texts.Translate("T_LEAVE_GAME_CONFIRMATION_POPUP_TEXT");
  question.LeftButtonText = texts.Translate("T_LEAVE_GAME_CONFIRMATION_POPUP_YES");
  question.LeftButtonColor = ConfirmationPopup::ButtonColor::Red;
  question.RightButtonText = texts.Translate("T_LEAVE_GAME_CONFIRMATION_POPUP_NO");
  question.RightButtonColor = ConfirmationPopup::ButtonColor::Blue;
  question.ResultCallback =
      ConfirmationPopup::IfLeft([] { Platform::Application::Current().Quit(); });
  Open(std::move(question));
}

void MainScreenPanel::SetScrollEnabled(bool isEnabled, std::optional<Platform::Vector2> position) {
  if (!_mainScrollView) return;
  _scrollPosition = position.value_or(_mainScrollView->NormalizedPosition());
  _isScrollEnabled = isEnabled;
}

// Keeps the screen at its position while a tutorial disables scrolling.
void MainScreenPanel::OnScrollValueChanged(Platform::Vector2) {
  if (_isScrollEnabled || !IsTutorialActive(Services())) return;
  _mainScrollView->SetNormalizedPosition(_scrollPosition);
}

void MainScreenPanel::Describe(Platform::Fields& fields) {
  IMainScreen::Describe(fields);
  fields(FIELDS(_mainScrollView));
  using enum MainScreenType;
  fields(FIELDS(_tabsView));
  fields.SameObject(FIELDS(_screenAnimation));
  fields.Optional(FIELDS(_homeReveal, _homeBackgroundAnimator, _bottomMenuAnimator));
  fields.Call("DestroyAnimation", &MainScreenPanel::DestroyAnimation);
  fields.Call("OnScrollValueChanged", &MainScreenPanel::OnScrollValueChanged, _mainScrollView,
              "_onPositionChanged");
}

}  // namespace Brannick::App
