#include <algorithm>
#include <iterator>
#include <optional>

#include "app/contract/main_screen.h"
#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/static/game_settings.h"
#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "model/player/seen_badges.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_view.h"
#include "screens/shop/offers_chain_popup.h"
#include "screens/shop/shop_tabs.h"
#include "ui/cards/offers/offer_sections.h"
#include "ui/cards/offers/offers_seen_tracker.h"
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
  void OnTabChanged();
  void GoTo(int index);
  void NoteSection();
  float HeightOf(const TabInstance& section) const;

  Platform::Handle<TabsViewConstantScrollable> _tabsView;
  Platform::Handle<TabsViewShopTabSet> _tabsSet;
  Platform::Handle<ScrollRectSnap> _sections;

  // At run time.
  std::optional<int> _destination;      // until the player moves on by himself
  int _section = 0;                     // where he is
  std::optional<float> _sectionHeight;  // its upper edge, in the view
  float _height = 0;                    // of all sections
};

// The chains that have a look of their own, each by its first offer.
class ChainsOffersSectionBehaviour : public OffersSectionBehaviour {
 protected:
  Offers GetOffers() override;
  bool UpdateSectionActiveStatus(const Offers& offers) override;
};

// A whole chain among others, by one of its offers.
class ShopChainGridCollectionSlot : public BasicGridCollectionSlot<Model::OfferInstance> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<OfferSectionDataBundleLoader> _section;
};

const Platform::Registered<ShopScreenPanel, ChainsOffersSectionBehaviour,
                           ShopChainGridCollectionSlot>
    registered;
const PlacedOn<ShopScreenPanel> placed("ShopTab");

}  // namespace

void ShopScreenPanel::CustomStart() {
  MainScreenTab::CustomStart();
  // Also those that aren't there yet when the view looks for its buttons.
  if (const auto* const buttons = Object().GetBelow<TabViewShopButtonSet>(true)) {
    for (const auto& button : buttons->AllButtons()) {
      button->ButtonClickedEvent.SubscribeOnceAsWeak(
          {this, [this](const auto& click) { GoTo(click.Data()->Index()); }});
    }
  }
  for (auto* const moved : {&_sections->OnDragStartEvent, &_sections->OnWheelTurnedEvent})
    moved->Add({this, [this] { _destination.reset(); }});
  auto* const screen = Object().GetAbove<IMainScreen>();
  if (!screen) return;
  screen->CurrentTabChanged.SubscribeOnceAsWeak({this, [this](const auto&) { OnTabChanged(); }});
  OnTabChanged();
}

// The badge on the menu's button has done its work for today. Whoever comes back finds the section
// that he left, also when other offers have come above it.
void ShopScreenPanel::OnTabChanged() {
  const auto* const screen = Object().GetAbove<IMainScreen>();
  if (screen->CurrentTab() != PanelTab(MainScreenType::Shop)) {
    if (!_destination) _destination = _section;
    return;
  }
  Services().SeenBadges()->SetBadgeAsSeen(&Model::SeenBadges::SeenBadgesData::SeenMarketPlaceBadge,
                                          true);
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

void ShopScreenPanel::NoteSection() {
  const auto& tabs = _tabsSet->Tabs();
  const int place = _sections->CurrentTarget();
  if (place < 0 || place >= std::ssize(tabs)) return;
  _section = tabs[place]->Index();
  _sectionHeight = HeightOf(*tabs[place]);
}

float ShopScreenPanel::HeightOf(const TabInstance& section) const {
  const auto* const view = _sections->Transform().AsRectangle();
  return section.TabRoot().Transform().AsRectangle()->BoundsIn(*view).Top();
}

// Sections grow when their cards arrive, and come and go with their offers. When the one that the
// player looks at is sold out, he sees the next one. Otherwise it stays where it is in the view,
// whatever comes above it.
void ShopScreenPanel::OnLateUpdate() {
  const float height = _tabsSet->Transform().AsRectangle()->Size().Y;
  if (height == std::exchange(_height, height)) return NoteSection();
  const auto isDestination = [this](const auto& tab) { return tab->Index() == _destination; };
  const auto& tabs = _tabsSet->Tabs();
  const auto next =
      std::ranges::find_if(tabs, [this](const auto& tab) { return tab->Index() >= _section; });
  if (std::ranges::any_of(tabs, isDestination)) {
    _tabsView->SwitchToTab(*_destination, true);
  } else if (next != tabs.end() && (*next)->Index() != _section) {
    _tabsView->SwitchToTab((*next)->Index(), true);
  } else {
    if (next != tabs.end() && _sectionHeight) {
      auto& scroll = *_sections->Object().Get<Platform::ScrollView>();
      const float moved = HeightOf(**next) - *_sectionHeight;
      scroll.SetContentAnchoredPosition(scroll.Content()->AnchoredPosition() -
                                        Platform::Vector2{0, moved});
    }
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

// That for a lost battle is sold there.
OffersSectionBehaviour::Offers ChainsOffersSectionBehaviour::GetOffers() {
  Data::DataRoot& data = *Services().DataRoot();
  Offers chained;
  for (const auto& entry : Base::kEnumEntries<Tables::OfferType>) {
    for (const auto& offer : data.PlayerOffersCache().GetOffers(
             static_cast<Tables::OfferType>(entry.number), Services().ProjectedServerTime())) {
      const uint32_t chainId = offer->Template()->Data().ChainId();
      if (chainId == data.GameSettings().ReviveOffersChainId()) continue;
      if (offer->IsMultiOffer()) chained.push_back(offer);
    }
  }
  return Model::OfferSectionsCache::FilterNonInitialChainOffers(chained);
}

// The first offer of a chain may be sold out, and the next one for sale.
bool ChainsOffersSectionBehaviour::UpdateSectionActiveStatus(const Offers& offers) {
  return std::ranges::any_of(offers, [this](const auto& first) {
    return OffersSectionBehaviour::UpdateSectionActiveStatus(
        Services().DataRoot()->PlayerOffersCache().GetOffersChain(
            first->Template()->Data().ChainId(), Services().ProjectedServerTime()));
  });
}

void ShopChainGridCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& item) {
  const auto track = [this](ChainedOffersSectionBehaviour& section) {
    auto* const tracker = Object().GetAbove<OffersSeenTracker>();
    if (tracker) tracker->Track(section.Grid().Get<OffersSectionInitializationGuard>());
  };
  _section->LoadBundleAsync(Services().DataRoot()->OfferSectionsCache().GetOrDefault(
                                item->Template()->Data().ChainId(), true),
                            {this, track});
}

void ShopChainGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_section));
}

}  // namespace Brannick::Ui
