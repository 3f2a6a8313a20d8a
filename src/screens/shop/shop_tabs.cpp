#include "screens/shop/shop_tabs.h"

#include <algorithm>
#include <climits>

#include "app/contract/main_screen.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/player/social_and_shop.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/cards/offers/offer_sections.h"
#include "ui/toolkit/screen/follow_tables.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ShopTabInstance, TabViewShopButtonSet, TabsViewShopTabSet,
                           ShopAnalyticsSender>
    registered;

}  // namespace

bool ShopTabInstance::SkipSection() const {
  return _offersSection && !_offersSection->IsSectionActive();
}

void ShopTabInstance::Describe(Platform::Fields& fields) {
  TabInstance::Describe(fields);
  fields(FIELDS(_index));
  fields.Optional(FIELDS(_offersSection));
}

void TabViewShopButtonSet::UpdateButtons(const TabsViewTabSet::List& tabs) {
  _isUpdated = true;
  _latestButtons.clear();
  for (const auto& button : _buttons) {
    if (!button) continue;
    const bool hasTab = std::ranges::any_of(
        tabs, [&](const auto& tab) { return tab && tab->Index() == button->Index(); });
    button->Object().SetActive(hasTab);
    if (hasTab) _latestButtons.push_back(button);
  }
}

void TabViewShopButtonSet::Describe(Platform::Fields& fields) {
  TabsViewButtonSet::Describe(fields);
  fields(FIELDS(_buttons));
}

void TabsViewShopTabSet::CustomAwake() {
  TabsViewTabSet::CustomAwake();
  FollowTables<Tables::PlayerOfferRef>(*this, &TabsViewShopTabSet::UpdateTabs, true);
}

void TabsViewShopTabSet::CustomOnEnable() {
  TabsViewTabSet::CustomOnEnable();
  UpdateTabs();
}

void TabsViewShopTabSet::UpdateTabs() {
  _isUpdated = true;
  _latestTabs.clear();
  _lowestPaidOffersSectionIndex = INT_MAX;
  _highestPaidOffersSectionIndex = -1;
  for (const auto& tab : _tabs) {
    if (!tab) continue;
    const bool isShown = !tab->SkipSection();
    tab->Object().SetActive(isShown);
    if (!isShown) continue;
    _latestTabs.emplace_back(tab.Get());
    if (!tab->IsRealMoneyOffersSection()) continue;
    _lowestPaidOffersSectionIndex = std::min(_lowestPaidOffersSectionIndex, tab->Index());
    _highestPaidOffersSectionIndex = std::max(_highestPaidOffersSectionIndex, tab->Index());
  }
  if (_buttons) _buttons->UpdateButtons(_latestTabs);
}

const TabsViewTabSet::List& TabsViewShopTabSet::Tabs() {
  if (!_isUpdated) UpdateTabs();
  return _latestTabs;
}

int TabsViewShopTabSet::LowestPaidOffersSectionIndex() {
  if (!_isUpdated) UpdateTabs();
  return _lowestPaidOffersSectionIndex;
}

int TabsViewShopTabSet::HighestPaidOffersSectionIndex() {
  if (!_isUpdated) UpdateTabs();
  return _highestPaidOffersSectionIndex;
}

void TabsViewShopTabSet::Describe(Platform::Fields& fields) {
  TabsViewTabSet::Describe(fields);
  fields(FIELDS(_tabs, _buttons));
}

void ShopAnalyticsSender::Send() {
  const auto* const screen = Object().GetInParents<IMainScreen>();
  if (screen && screen->CurrentTab() == PanelTab(MainScreenType::Shop)) {
    AnalyticsScreensSender::Send();
  }
}

}  // namespace Brannick::Ui
