#include <algorithm>
#include <array>

#include "app/contract/main_screen.h"
#include "app/contract/panels_manager.h"
#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "app/contract/tutorials.h"
#include "platform/fields/class_info.h"
#include "ui/cards/home/home_popups.h"

namespace Brannick::Ui {
namespace {

// The tab from which the player sets out to tower, portal, arena and missions. Two of its cards
// have a place for what others show on them: "ExploreTower" and "ExplorePortal".
class ExploreScreenPanel : public MainScreenTab {};

// Tells once, after the victory that opens the last of them, where tower, portal and arena are. Who
// has been in the arena knows.
class NewWaysOpener : public HomePopupOpener {
 public:
  NewWaysOpener() : HomePopupOpener(HomePopupPriority::NewWays) {}

  void OnHomeTabOpened(const State& isOpened) override {
    if (isOpened.Data() && IsDue()) RequestPopupOpening();
  }
  bool OpenPopup() override {
    if (!IsDue()) return false;
    Services().TutorialManager()->StartTutorial("Explore");
    return IsTutorialActive(Services());
  }

 private:
  static bool IsDue() {
    const auto& services = Services();
    const auto* const tutorials = services.TutorialManager();
    const auto isLocked = [&](PanelType type) {
      return services.PanelsManager()->PanelsOpenGuard().IsPanelLocked(type, false);
    };
    using enum PanelType;
    return tutorials && !tutorials->IsAnyTutorialActive() &&
           !tutorials->IsTutorialCompleted("Explore") && !tutorials->IsTutorialCompleted("Arena") &&
           std::ranges::none_of(std::array{TowerPanel, Portal, Arena}, isLocked);
  }
};

const Platform::Registered<ExploreScreenPanel, NewWaysOpener> registered;
const PlacedOn<ExploreScreenPanel> placed("ExploreTab");
const PlacedOn<NewWaysOpener> placedNewWays("HomePopups");

}  // namespace
}  // namespace Brannick::Ui
