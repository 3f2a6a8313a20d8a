#include <algorithm>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "data/tables/player/social_and_shop.h"
#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "model/offers/offers_data_collector.h"
#include "model/player/current_player.h"
#include "model/player/seen_badges.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "ui/cards/offers/offer_sections.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/screen/condition_provider.h"
#include "ui/toolkit/screen/follow_tables.h"

namespace Brannick::Ui {
namespace {

// A small picture of an offer, which may have a badge. A tap opens the offer's popup.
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

// Whether the player has ever bought an offer, so that he gets the gift for the first purchase.
class FirstTimeGiftToClaimConditionProvider : public ConditionProvider {
 public:
  bool Condition() const override;
};

// Despite its name, this condition is true if the player hasn't opened the offer yet.
class HomeOfferSeenConditionProvider : public ConditionProvider {
 public:
  bool Condition() const override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<OfferBehaviour> _offerBehaviour;
};

// Shows the card of a single offer, where the player can buy it.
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

// Closes OfferInstancePopup. Downloaded layouts use it for their buttons.
class OfferInstancePopupCloser : public SceneObject {
 public:
  void Close();
  void Describe(Platform::Fields& fields) override;
};

// The offers that are shown on the home tab.
class HomeOffersSectionBehaviour : public TypeBasedOffersSectionBehaviour {};

const Platform::Registered<OfferMiniatureBehaviour, FirstTimeGiftToClaimConditionProvider,
                           HomeOfferSeenConditionProvider, OfferInstancePopup,
                           OfferInstancePopupCloser, HomeOffersSectionBehaviour>
    registered;
const PlacedOn<HomeOffersSectionBehaviour> placed("HomeRight", 10);

}  // namespace

void OfferMiniatureBehaviour::Setup(const OfferPointer& offer) {
  OfferBehaviour::Setup(offer);
  if (!_badge || !offer) return;
  const bool hasCondition = _shouldShowDoneBadge || _shouldShowExclamationBadge;
  _badge->Object().SetActive(hasCondition);
  if (!hasCondition) return;
  const auto holds = [this](const Platform::Handle<ConditionProvider>& condition) {
    return CollectBadge::Config::Done(this,
                                      [condition] { return condition && condition->Condition(); });
  };
  _badge->Setup(CollectBadge::Config{.Events = Services().BadgeActions()->HomeBadgeOfferEvents(),
                                     .DoneDelegate = holds(_shouldShowDoneBadge),
                                     .ExclamationDelegate = holds(_shouldShowExclamationBadge)});
  auto* const collector = Services().OffersDataCollector();
  if (!collector) return;
  offer->IsChainOffer() ? collector->MarkMultiOfferAsSeen(offer->Template()->Data().ChainId())
                        : collector->MarkOfferAsSeen(*offer);
}

void OfferMiniatureBehaviour::OnClick() {
  const OfferPointer& offer = OfferInstance();
  if (!offer) return;
  auto* const collector = Services().OffersDataCollector();
  if (offer->IsChainOffer()) {
    const uint32_t chainId = offer->Template()->Data().ChainId();
    if (collector) collector->MarkMultiOfferAsClicked(chainId);
    return Open(OffersChainPopupConfig{.ChainId = chainId});
  }
  if (collector) collector->MarkOfferAsClicked(*offer);
  Open(OfferInstancePopupConfig{.OfferInstance = offer});
}

void OfferMiniatureBehaviour::Describe(Platform::Fields& fields) {
  OfferBehaviour::Describe(fields);
  fields.Optional(FIELDS(_badge, _shouldShowDoneBadge, _shouldShowExclamationBadge));
}

bool FirstTimeGiftToClaimConditionProvider::Condition() const {
  return Services().DataRoot()->CurrentPlayer().Get().OfferEverBought();
}

bool HomeOfferSeenConditionProvider::Condition() const {
  if (!_offerBehaviour || !_offerBehaviour->OfferInstance()) return false;
  return std::ranges::count(Services().SeenBadges()->SeenHomeOffers(),
                            _offerBehaviour->OfferInstance()->Data().Id()) == 0;
}

void HomeOfferSeenConditionProvider::Describe(Platform::Fields& fields) {
  ConditionProvider::Describe(fields);
  fields.Above(FIELDS(_offerBehaviour));
}

void OfferInstancePopup::CustomAwake() {
  PanelOf::CustomAwake();
  FollowTables<Tables::PlayerOfferRef>(*this, &OfferInstancePopup::Refresh, true);
}

// Updates how often the offer can still be bought. The card stays even if the offer is sold out.
void OfferInstancePopup::Refresh() {
  const auto& offer = OpenedWith().OfferInstance;
  if (offer) _bundleLoader->LoadBundleAsync(offer);
}

void OfferInstancePopup::Setup(OfferInstancePopupConfig& config) {
  if (!config.OfferInstance) return;
  Services().SeenBadges()->SetHomeOfferAsSeen(config.OfferInstance->Data().Id());
  _bundleLoader->LoadBundleAsync(config.OfferInstance);
}

void OfferInstancePopup::Describe(Platform::Fields& fields) {
  PanelOf::Describe(fields);
  fields(FIELDS(_bundleLoader));
}

void OfferInstancePopupCloser::Close() {
  const auto popup =
      Services().PanelsManager()->GetVisiblePanelByType(PanelType::OfferInstancePopup);
  if (popup && popup->PanelBehaviour()) popup->PanelBehaviour()->Close();
}

void OfferInstancePopupCloser::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Press("Close", &OfferInstancePopupCloser::Close);
}

}  // namespace Brannick::Ui
