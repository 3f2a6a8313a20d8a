#pragma once

#include <vector>

#include "platform/scene/handle.h"
#include "ui/toolkit/analytics_screens_sender.h"
#include "ui/toolkit/tabs/tabs.h"

namespace Brannick::Ui {

class OffersSectionBehaviour;

// A section of the shop. It is hidden if it has no offers.
class ShopTabInstance : public TabInstance {
 public:
  int Index() const override { return _index; }
  bool IsRealMoneyOffersSection() const { return static_cast<bool>(_offersSection); }
  bool SkipSection() const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<OffersSectionBehaviour> _offersSection;
  int _index = 0;
};

class TabViewShopButtonSet : public TabsViewButtonSet {
 public:
  const List& Buttons() override { return _isUpdated ? _latestButtons : _buttons; }
  const List& AllButtons() const { return _buttons; }
  void UpdateButtons(const TabsViewTabSet::List& tabs);
  void Describe(Platform::Fields& fields) override;

 private:
  List _buttons;

  // Set at run time, not by layouts.
  List _latestButtons;
  bool _isUpdated = false;
};

// Shows the sections that have something to sell, and their buttons.
class TabsViewShopTabSet : public TabsViewTabSet {
 public:
  const List& Tabs() override;
  // This function and the next one only look at sections that sell for real money. If there are
  // none, they return INT_MAX and -1.
  int LowestPaidOffersSectionIndex();
  int HighestPaidOffersSectionIndex();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void UpdateTabs();

  std::vector<Platform::Handle<ShopTabInstance>> _tabs;
  Platform::Handle<TabViewShopButtonSet> _buttons;

  // Set at run time, not by layouts.
  List _latestTabs;
  bool _isUpdated = false;
  int _lowestPaidOffersSectionIndex = 0;
  int _highestPaidOffersSectionIndex = 0;
};

// Only reports visits while the shop tab is open.
class ShopAnalyticsSender : public AnalyticsScreensSender {
 public:
  void Send() override;
};

}  // namespace Brannick::Ui
