#include <algorithm>
#include <optional>
#include <vector>

#include "app/contract/main_screen.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/game_settings.h"
#include "framework/services/assets/assets_loader.h"
#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "model/player/seen_badges.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "ui/cards/home/home_popups.h"
#include "ui/cards/offers/offer_sections.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/screen/follow_tables.h"

namespace Brannick::Ui {
namespace {

// Opens the popup of a new offer when the player comes to the home tab, or while he is there. Looks
// for new offers in the OffersSectionBehaviour on the same object.
class HighlightNewOfferBehaviour : public HomePopupOpener {
 public:
  HighlightNewOfferBehaviour() : HomePopupOpener(HomePopupPriority::NewOffer) {}

  void OnHomeTabOpened(const State& isOpened) override;
  bool OpenPopup() override;
  // Chooses this offer even if it isn't new. Its popup only opens once all its files are loaded.
  void HighlightOffer(const OfferPointer& offer);
  void Describe(Platform::Fields& fields) override;

 private:
  using Offers = OffersSectionBehaviour::Offers;

  void Highlight();
  bool IsAllowed() const;
  Offers FindNewOffers();
  static OfferPointer FindBest(const Offers& offers);
  static std::vector<uint64_t> FilesOf(const Model::OfferInstance& offer);

  Platform::Handle<OffersSectionBehaviour> _offersSection;
  bool _haltDuringTutorial = true;
  bool _haltOnFirstPanelVisit = true;

  // Set at run time, not by layouts.
  bool _isAtHome = false;  // false during tutorials
  std::optional<Offers> _lastOffers;
  OfferPointer _offerToDisplay;
  int _choice = 0;  // counts chosen offers, to ignore downloads of earlier ones
};

const Platform::Registered<HighlightNewOfferBehaviour> registered;

OffersSectionBehaviour::Offers ChainOf(const Model::OfferInstance& offer,
                                       Model::ITimestampProvider* clock) {
  return SceneObject::Services().DataRoot()->PlayerOffersCache().GetOffersChain(
      offer.Template()->Data().ChainId(), clock);
}

// A chain is for sale if any of its offers can be bought.
bool IsForSale(const Model::OfferInstance& offer) {
  if (offer.IsExpired(SceneObject::Services().ProjectedServerTime())) return false;
  if (!offer.IsChainOffer()) return offer.CanBeBought();
  return std::ranges::any_of(ChainOf(offer, nullptr),
                             [](const auto& each) { return each->CanBeBought(); });
}

}  // namespace

void HighlightNewOfferBehaviour::OnHomeTabOpened(const State& isOpened) {
  _isAtHome = isOpened.Data() && !IsTutorialActive(Services());
  FollowTables<Tables::PlayerOfferRef>(*this, &HighlightNewOfferBehaviour::Highlight, true);
  Highlight();
}

void HighlightNewOfferBehaviour::Highlight() {
  if (_isAtHome && IsAllowed()) HighlightOffer(FindBest(FindNewOffers()));
}

bool HighlightNewOfferBehaviour::IsAllowed() const {
  if (_haltDuringTutorial && IsTutorialActive(Services())) return false;
  const auto* const screen = Object().GetInParents<IMainScreen>();
  const bool isFirstVisit =
      screen && screen->SetupConfig() && screen->SetupConfig()->Find<MainScreenFirstVisitConfig>();
  if (_haltOnFirstPanelVisit && isFirstVisit) return false;
  return Services().DataRoot()->GameSettings().OffersPopupState() != 0;
}

HighlightNewOfferBehaviour::Offers HighlightNewOfferBehaviour::FindNewOffers() {
  if (!_offersSection) return {};
  Offers offers = _offersSection->CurrentOffers();
  switch (Services().DataRoot()->GameSettings().OffersPopupState()) {
    case 1: {  // offers that weren't there at the last check
      const Offers last = std::exchange(_lastOffers, offers).value_or(Offers());
      std::erase_if(offers,
                    [&](const auto& offer) { return std::ranges::count(last, offer) != 0; });
      return offers;
    }
    case 2: {  // offers that the player has never opened
      const auto seen = Services().SeenBadges()->SeenHomeOffers();
      std::erase_if(offers, [&](const auto& offer) {
        return std::ranges::count(seen, offer->Data().Id()) != 0;
      });
      return offers;
    }
    default:
      return {};
  }
}

OfferPointer HighlightNewOfferBehaviour::FindBest(const Offers& offers) {
  OfferPointer best;
  for (const auto& offer : offers) {
    if (!IsForSale(*offer)) continue;
    const auto priority = offer->Template()->Data().DisplayPrio();
    if (!best || priority > best->Template()->Data().DisplayPrio()) best = offer;
  }
  return best;
}

// Returns the files that the offer's popup needs, or none if the offer belongs to an unknown chain
// of offers.
std::vector<uint64_t> HighlightNewOfferBehaviour::FilesOf(const Model::OfferInstance& offer) {
  if (!offer.IsChainOffer()) return {offer.Template()->Data().Image()};
  const auto section = Services().DataRoot()->OfferSectionsCache().GetOrDefault(
      offer.Template()->Data().ChainId(), true);
  if (section->Data().ChainId() == 0) return {};
  std::vector<uint64_t> files = {section->Data().Layout(), section->Data().FinalImageFile(),
                                 section->Data().HeaderFile()};
  for (const auto& each : ChainOf(offer, Services().ProjectedServerTime()))
    files.push_back(each->Template()->Data().Image());
  return files;
}

void HighlightNewOfferBehaviour::HighlightOffer(const OfferPointer& offer) {
  if (!offer) return;
  _offerToDisplay = offer;
  std::vector<uint64_t> files = FilesOf(*offer);
  std::erase(files, 0);
  const auto left = std::make_shared<size_t>(files.size());
  const int choice = ++_choice;
  for (const uint64_t file : files) {
    Services().AssetsLoader()->PreDownload(file,
                                           {this, [this, left, choice] {
                                              if (--*left == 0 && choice == _choice && IsAllowed())
                                                RequestPopupOpening();
                                            }});
  }
}

bool HighlightNewOfferBehaviour::OpenPopup() {
  if (IsTutorialActive(Services())) return false;
  if (!_offerToDisplay || !IsForSale(*_offerToDisplay)) return false;
  if (_offerToDisplay->IsChainOffer()) {
    return OpenNow(
        OffersChainPopupConfig{.ChainId = _offerToDisplay->Template()->Data().ChainId()});
  }
  return OpenNow(OfferInstancePopupConfig{.OfferInstance = _offerToDisplay});
}

void HighlightNewOfferBehaviour::Describe(Platform::Fields& fields) {
  HomePopupOpener::Describe(fields);
  fields.SameObject(FIELDS(_offersSection));
  fields(FIELDS(_haltDuringTutorial, _haltOnFirstPanelVisit));
}

}  // namespace Brannick::Ui
