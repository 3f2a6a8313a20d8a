#include <algorithm>
#include <optional>

#include "app/contract/main_screen.h"
#include "app/contract/screen_place.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "platform/ui/rect_transform.h"
#include "screens/shop/shop_tabs.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"
#include "ui/toolkit/tabs/tabs_view.h"

namespace Brannick::Ui {
namespace {

// The shop's tab: sections below each other, with a button for each.
class ShopScreenPanel : public MainScreenTab {
 public:
  void NavigateToFirstRealMoneyOffersSection();
  void NavigateToGemsOffersSection();
  void GoToSection(MainScreenSection section) override;
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomStart() override;

 private:
  void GoTo(int index);

  Platform::Handle<TabsViewConstantScrollable> _tabsView;
  Platform::Handle<TabsViewShopTabSet> _tabsSet;
  Platform::Handle<ScrollRectSnap> _sections;

  // Set at run time, not by layouts.
  std::optional<int> _destination;  // the chosen section, until the player scrolls
  float _height = 0;                // total height of all sections
};

const Platform::Registered<ShopScreenPanel> registered;
const PlacedOn<ShopScreenPanel> placed("ShopTab");

}  // namespace

void ShopScreenPanel::CustomStart() {
  MainScreenTab::CustomStart();
  // Follows all buttons here, even hidden ones, because the tabs view only finds the visible
  // buttons.
  if (const auto* const buttons = Object().GetInChildren<TabViewShopButtonSet>(true)) {
    for (const auto& button : buttons->AllButtons()) {
      button->ButtonClickedEvent.SubscribeOnceAsWeak(
          {this, [this](const auto& click) { GoTo(click.Data()->Index()); }});
    }
  }
  const Base::Callback<void()> leave{this, [this] { _destination.reset(); }};
  _sections->OnDragStartEvent.Add(leave);
  if (auto* const scroll = _sections->Object().Get<ScrollRectEx>()) {
    scroll->OnWheelTurnedEvent.Add(leave);
  }
}

void ShopScreenPanel::NavigateToFirstRealMoneyOffersSection() {
  GoTo(_tabsSet->LowestPaidOffersSectionIndex());
}

void ShopScreenPanel::NavigateToGemsOffersSection() {
  GoTo(_tabsSet->HighestPaidOffersSectionIndex());
}

void ShopScreenPanel::GoTo(int index) {
  _destination = index;
  _tabsView->SwitchToTab(index);
}

// Sections change their height when cards arrive, and are shown or hidden with their offers. The
// chosen section stays in view.
void ShopScreenPanel::OnLateUpdate() {
  const float height = _tabsSet->Transform().AsRectangle()->Size().Y;
  if (height == std::exchange(_height, height)) return;
  const auto isDestination = [this](const auto& tab) { return tab->Index() == _destination; };
  if (std::ranges::any_of(_tabsSet->Tabs(), isDestination)) {
    _tabsView->SwitchToTab(*_destination, true);
  } else {
    _sections->OnScrollValueChanged({});
    _tabsView->NotifyButtons(_sections->CurrentTarget());
  }
}

void ShopScreenPanel::GoToSection(MainScreenSection section) {
  section == MainScreenSection::Gems ? NavigateToGemsOffersSection()
                                     : NavigateToFirstRealMoneyOffersSection();
}

void ShopScreenPanel::Describe(Platform::Fields& fields) {
  MainScreenTab::Describe(fields);
  fields(FIELDS(_tabsView, _tabsSet, _sections));
}

}  // namespace Brannick::Ui
