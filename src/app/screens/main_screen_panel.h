/*
 * Declares the main screen's panel, whose tabs lie side by side, and a component that fades canvas
 * groups and heroes. The panel can be opened with several kinds of config, each with its own Setup
 * overload. It keeps a handle to the fading component and hands it out through ScreenAnimation as
 * an interface, so callers need not know the class behind it. Run-time state, such as the tab on
 * show and the scroll position, stays in the panel's own fields.
 */
#pragma once

#include <vector>

#include "app/contract/main_screen.h"
#include "platform/scene/handle.h"

namespace Platform {
// Forward declarations are enough, because this header names these types only in handles, pointers
// and references.
class Animator;
class CanvasGroup;
class GameObject;
class SkeletonGraphic;
}  // namespace Platform
namespace Brannick::Ui {
class ScrollRectEx;
template <class Enum>
class TabInstanceWithEnum;
class TabsViewConstantScrollable;
class TemplateSpawnerHelper;
struct TabsViewTabChangedEventArgs;
}  // namespace Brannick::Ui

namespace Brannick::App {

// Fades what stands on the main screen, for dialogues.
class MainScreenPanelAnimation : public SceneObject, public IMainScreenAnimation {
 public:
  void Show(bool isAnimated, Finished onFinished) override;
  void Hide(bool isAnimated, Finished onFinished) override;
  // The heroes on the screen fade with it.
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
  // The conversion to the interface needs the complete class, so MainScreenPanelAnimation must
  // stay defined above the panel.
  IMainScreenAnimation* ScreenAnimation() const override { return _screenAnimation.Get(); }
  bool AnimationEnd() const override { return _animationEnd; }
  void SetAnimationEnd(bool hasEnded) override { _animationEnd = hasEnded; }
  void SetDestroyHomeRevealAfterAnimation(bool destroys) override {
    _destroyHomeRevealAfterAnimation = destroys;
  }
  // The reveal's own animation calls it at its end.
  void DestroyAnimation();

  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup() override;
  // There is one overload for each config type in the PanelOn list above. A new config needs an
  // entry in that list as well as an overload here, or `override` will not compile.
  void Setup(MainScreenTabToOpenSetupConfig& config) override;
  void Setup(MainScreenFirstVisitConfig& config) override;
  void Setup(NavigateToQuestPlaceConfig& config) override;
  void Setup(NavigateToGemsShopSectionConfig& config) override;
  void Setup(NavigateToFirstRealMoneyShopSectionConfig& config) override;
  // The type of the argument chooses between this and the public OpenTab: an int32_t is taken as
  // an index, a MainScreenType as the tab itself.
  void OpenTab(int32_t tabIndex) override;

 private:
  void GoToShop(MainScreenSection section);
  std::vector<MainScreenTab*> WrittenTabs() const;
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

  // At run time: neither scenes nor copies know of it.
  std::optional<PanelTab> _shownTab;
  bool _isScrollEnabled = true;
  Platform::Vector2 _scrollPosition;  // where a tutorial holds it
  bool _animationEnd = false;
  // Starts as true, so a caller needs the setter only to turn it off.
  bool _destroyHomeRevealAfterAnimation = true;
};

}  // namespace Brannick::App
