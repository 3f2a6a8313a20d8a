#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "base/callback.h"
#include "base/enum_names.h"
#include "data/tables/static/quests.h"
#include "platform/math/vector.h"

namespace Brannick {

// The tabs of the main screen, from left to right.
enum class MainScreenType : int32_t { Unknown, Shop, Heroes, Home, Explore, Summon, Guild };
constexpr auto EnumNames(MainScreenType) {
  using enum MainScreenType;
  return std::to_array<Base::EnumEntry>({{Unknown, "Unknown"},
                                         {Shop, "Shop"},
                                         {Heroes, "Heroes"},
                                         {Home, "Home"},
                                         {Explore, "Explore"},
                                         {Summon, "Summon"},
                                         {Guild, "Guild"}});
}

// Opens the main screen on a tab. Unknown means the tab that was open last.
struct MainScreenTabToOpenSetupConfig {
  static constexpr auto Screen = PanelType::MainScreen;
  MainScreenType MainScreenTabToOpen = MainScreenType::Unknown;
};

// Opens the main screen on a player's first visit, when new offers and event rewards open no
// popups.
struct MainScreenFirstVisitConfig {
  static constexpr auto Screen = PanelType::MainScreen;
  MainScreenType TabToOpen = MainScreenType::Unknown;
};

// The next two configs open the shop, at the section with gems or at the first section that takes
// real money.
struct NavigateToGemsShopSectionConfig {
  static constexpr auto Screen = PanelType::MainScreen;
};
struct NavigateToFirstRealMoneyShopSectionConfig {
  static constexpr auto Screen = PanelType::MainScreen;
};

// Opens the place in a tab where the player can work on a quest.
struct NavigateToQuestPlaceConfig {
  static constexpr auto Screen = PanelType::MainScreen;
  MainScreenType MainScreenTabToOpen = MainScreenType::Unknown;
  Tables::QuestPlace QuestPlaceToNavigateTo{};
};

// Opens the places in a tab where the player can work on quests. Subclasses are components of their
// tab.
class QuestPlaceNavigator : public ExtendedBehaviour {
 public:
  virtual void NavigateTo(Tables::QuestPlace place) = 0;

 protected:
  void LogNotSupportedQuestPlace(Tables::QuestPlace place) const;
};

enum class MainScreenSection : uint8_t { Gems, FirstRealMoneyOffers };

// The content of a tab of the main screen. Each subclass registers itself with the name of its tab:
//
//   const Platform::Registered<SummonScreenPanel> registered;
//   const PlacedOn<SummonScreenPanel> placed("SummonTab");
//
// A tab without such a class shows the stand-in from the layout.
class MainScreenTab : public SceneObject {
 public:
  // Called when the main screen is shown, whichever tab is open.
  virtual void OnMainScreenShown() {}
  // Called when the main screen changes its layer. The tab's own canvases must follow.
  virtual void SetSortingLayerID(int /*sortingLayerId*/) {}
  // Only called while the tab is open. Returns true if the tab itself handled the button.
  virtual bool OnSystemBackButtonPressed() { return false; }
  virtual void GoToSection(MainScreenSection /*section*/) {}
};

// Fades the content of the main screen in and out.
class IMainScreenAnimation {
 public:
  using Finished = Base::Callback<void()>;

  virtual ~IMainScreenAnimation() = default;
  virtual void Show(bool isAnimated, Finished onFinished = {}) = 0;
  virtual void Hide(bool isAnimated, Finished onFinished = {}) = 0;
};

// The main screen, as the rest of the game sees it.
class IMainScreen : public PanelBehaviour {
 public:
  virtual void OpenTab(MainScreenType tab, bool isInstant) = 0;
  // Null if the tab has no content.
  virtual MainScreenTab* FindTab(MainScreenType tab) const = 0;
  // Tutorials disable scrolling. The screen then stays at `position`, or where it is now if no
  // position is given.
  virtual void SetScrollEnabled(bool isEnabled,
                                std::optional<Platform::Vector2> position = std::nullopt) = 0;
  virtual IMainScreenAnimation* ScreenAnimation() const = 0;
  // Whether the screen is still moving to the open tab, or held by a finger.
  virtual bool IsBetweenTabs() const = 0;

  // Returns true once the main screen's reveal animation after loading has ended, or if there was
  // none.
  virtual bool AnimationEnd() const = 0;
  virtual void SetAnimationEnd(bool hasEnded) = 0;
  virtual void SetDestroyHomeRevealAfterAnimation(bool destroys) = 0;

 protected:
  using PanelBehaviour::OpenTab;
  using PanelBehaviour::PanelBehaviour;
};

}  // namespace Brannick
