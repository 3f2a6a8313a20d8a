#pragma once

#include <optional>

#include "app/contract/main_screen.h"
#include "platform/scene/handle.h"
#include "ui/cards/offers/offer_sections.h"

namespace Brannick::Ui {

class OfferSectionDataBundleLoader;
class ScrollRectSnap;
class TabsViewConstantScrollable;
class TabsViewShopTabSet;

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

  Platform::Handle<TabsViewConstantScrollable> _tabsView;
  Platform::Handle<TabsViewShopTabSet> _tabsSet;
  Platform::Handle<ScrollRectSnap> _sections;

  // At run time.
  std::optional<int> _destination;  // until the player moves on by himself
  float _height = 0;                // of all sections
};

// The chains that have a look of their own, each by its first offer.
class ChainsOffersSectionBehaviour : public OffersSectionBehaviour {
 protected:
  Offers GetOffers() override;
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

}  // namespace Brannick::Ui
