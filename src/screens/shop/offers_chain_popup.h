#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "data/tables/player/social_and_shop.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"
#include "ui/cards/offers/offer_sections.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/assets/bundle_loader.h"

namespace Brannick::Ui {

using OfferSectionPointer = std::shared_ptr<Model::OfferSectionData>;

// Shows a chain of offers in its own layout.
class OfferSectionDataBundleLoader
    : public BundleLoader<OfferSectionPointer, ChainedOffersSectionBehaviour> {
 protected:
  uint64_t GetFileId(const OfferSectionPointer& section) override;
  // Only fills sections that update automatically. Others are filled by the code that loads them.
  void SetupBundle(const OfferSectionPointer& section,
                   ChainedOffersSectionBehaviour& behaviour) override;
};

// Opens the popup again after a purchase, to show what the purchase has changed.
struct OffersChainAfterBuyConfig : OffersChainPopupConfig {
  std::vector<Tables::PlayerOfferRef> SavedOffers;  // the offers before the purchase
  Platform::Vector2 ListPosition;
};

// The popup of a chain of offers. After a purchase, it closes to show the rewards, and opens again
// in its old state. Then the bought card flips, the next one is unlocked, and after the last
// purchase all cards join into one picture.
class OffersChainPopup : public PanelOf<OffersChainPopupConfig, OffersChainAfterBuyConfig> {
 public:
  OffersChainPopup() : PanelOf({.IsFullScreen = false}) {}

  void Close() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(OffersChainPopupConfig& config) override;
  void Setup(OffersChainAfterBuyConfig& config) override;

 private:
  using Records = std::vector<Tables::PlayerOfferRef>;

  void SetupChain(const OffersChainPopupConfig& config, Records savedOffers);
  void OnBundleLoaded(ChainedOffersSectionBehaviour* section);
  void ShowSavedOffers();
  void OnAllOffersSpawned(const OfferSlots& slots);
  void Follow(OfferBehaviour& card);
  void OnPopupLoaded();
  void GoLive();
  void OnBeforeBuy();
  void OnOfferBought();
  void CloseAnimated(PanelLoadedDelegate onPanelLoaded);

  Platform::Handle<OfferSectionDataBundleLoader> _offerSectionDataBundleLoader;

  // Set at run time, not by layouts.
  OffersChainPopupConfig _config;
  Platform::Handle<ChainedOffersSectionBehaviour> _section;
  Records _savedOffers;  // the offers before a purchase that is still to be shown
  Platform::Vector2 _savedListPosition;
  Records _offersSnapshot;  // taken when a purchase begins
  bool _popupFullyLoaded = false;
  bool _popupOpened = false;
  bool _isLeaving = false;
};

// Closes OffersChainPopup. Downloaded layouts use it for their buttons.
class OffersChainPopupCloser : public SceneObject {
 public:
  void Close();
  void Describe(Platform::Fields& fields) override;
};

}  // namespace Brannick::Ui
