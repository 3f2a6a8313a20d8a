#pragma once

#include "app/contract/panel_behaviour.h"
#include "platform/scene/handle.h"
#include "ui/cards/offers/offer_sections.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/screen/condition_provider.h"

namespace Brannick::Ui {

class CollectBadge;

// A small sign of an offer. A tap opens its popup, and a badge tells that it is new.
class OfferMiniatureBehaviour : public OfferBehaviour {
 public:
  void Setup(const OfferPointer& offer) override;
  void OnClick() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<CollectBadge> _badge;
  Platform::Handle<ConditionProvider> _shouldShowDoneBadge;
  Platform::Handle<ConditionProvider> _shouldShowExclamationBadge;
};

// Whether the gift for the first purchase can be taken.
class FirstTimeGiftToClaimConditionProvider : public ConditionProvider {
 public:
  bool Condition() const override;
};

// Whether the player has yet to open the offer.
class HomeOfferSeenConditionProvider : public ConditionProvider {
 public:
  bool Condition() const override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<OfferBehaviour> _offerBehaviour;
};

// One offer on its card, which sells it.
class OfferInstancePopup : public PanelOf<OfferInstancePopupConfig> {
 public:
  OfferInstancePopup() : PanelOf({.IsFullScreen = false}) {}
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void Setup(OfferInstancePopupConfig& config) override;

 private:
  void Refresh();

  Platform::Handle<OfferInstanceBundleLoader> _bundleLoader;
};

// For buttons of downloaded layouts.
class OfferInstancePopupCloser : public SceneObject {
 public:
  void Close();
  void Describe(Platform::Fields& fields) override;
};

// The offers that are shown on the home tab.
class HomeOffersSectionBehaviour : public TypeBasedOffersSectionBehaviour {};

}  // namespace Brannick::Ui
