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

// The tabs of the main screen, in their places.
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

// Opens the main screen on a tab, or where it was.
struct MainScreenTabToOpenSetupConfig {
  static constexpr auto Screen = PanelType::MainScreen;
  MainScreenType MainScreenTabToOpen = MainScreenType::Unknown;
};

// The same for a player who comes there for the first time: other popups stay away meanwhile.
struct MainScreenFirstVisitConfig {
  static constexpr auto Screen = PanelType::MainScreen;
  MainScreenType TabToOpen = MainScreenType::Unknown;
};

// To the shop, and there to the section with gems, or to the first one that takes real money.
struct NavigateToGemsShopSectionConfig {
  static constexpr auto Screen = PanelType::MainScreen;
};
struct NavigateToFirstRealMoneyShopSectionConfig {
  static constexpr auto Screen = PanelType::MainScreen;
};

// To where a quest is done, in one of the tabs.
struct NavigateToQuestPlaceConfig {
  static constexpr auto Screen = PanelType::MainScreen;
  MainScreenType MainScreenTabToOpen = MainScreenType::Unknown;
  Tables::QuestPlace QuestPlaceToNavigateTo{};
};

// Stands on a tab that has such places.
class QuestPlaceNavigator : public ExtendedBehaviour {
 public:
  virtual void NavigateTo(Tables::QuestPlace place) = 0;

 protected:
  void LogNotSupportedQuestPlace(Tables::QuestPlace place) const;
};

enum class MainScreenSection : uint8_t { Gems, FirstRealMoneyOffers };

// What a tab shows. Its class registers itself for the place of the tab's name:
//
//   const Platform::Registered<SummonScreenPanel> registered;
//   const PlacedOn<SummonScreenPanel> placed("SummonTab");
//
// As long as nobody does, there is a page with the tab's name.
class MainScreenTab : public SceneObject {
 public:
  // The main screen is shown, whichever tab is open.
  virtual void OnMainScreenShown() {}
  // The main screen moves to another layer. Canvases of the tab's own have to follow.
  virtual void SetSortingLayerID(int /*sortingLayerId*/) {}
  // While the tab is open. True when there was something to leave on the tab itself.
  virtual bool OnSystemBackButtonPressed() { return false; }
  virtual void GoToSection(MainScreenSection /*section*/) {}
};

// Fades what stands on the main screen.
class IMainScreenAnimation {
 public:
  using Finished = Base::Callback<void()>;

  virtual ~IMainScreenAnimation() = default;
  virtual void Show(bool isAnimated, Finished onFinished = {}) = 0;
  virtual void Hide(bool isAnimated, Finished onFinished = {}) = 0;
};

// The hub of the game, as the screens in its tabs see it.
class IMainScreen : public PanelBehaviour {
 public:
  virtual void OpenTab(MainScreenType tab, bool isInstant) = 0;
  // Null as long as nobody has written it.
  virtual MainScreenTab* FindTab(MainScreenType tab) const = 0;
  // Tutorials pin the screen, where it is or at a place of their choice.
  virtual void SetScrollEnabled(bool isEnabled,
                                std::optional<Platform::Vector2> position = std::nullopt) = 0;
  virtual IMainScreenAnimation* ScreenAnimation() const = 0;
  // On the way to the tab that is open, or held by a finger.
  virtual bool IsBetweenTabs() const = 0;

  // Whether the reveal after loading has ended, or there was none.
  virtual bool AnimationEnd() const = 0;
  virtual void SetAnimationEnd(bool hasEnded) = 0;
  virtual void SetDestroyHomeRevealAfterAnimation(bool destroys) = 0;

 protected:
  using PanelBehaviour::OpenTab;
  using PanelBehaviour::PanelBehaviour;
};

}  // namespace Brannick
