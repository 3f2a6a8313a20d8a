#pragma once

#include <optional>
#include <vector>

#include "platform/scene/handle.h"
#include "ui/cards/home/home_popups.h"
#include "ui/cards/offers/offer_sections.h"

namespace Brannick::Ui {

// Opens a new offer of its section by itself when the player arrives at home, or while he is there.
class HighlightNewOfferBehaviour : public HomePopupOpener {
 public:
  HighlightNewOfferBehaviour() : HomePopupOpener(HomePopupPriority::NewOffer) {}

  void OnHomeTabOpened(const State& isOpened) override;
  bool OpenPopup() override;
  // That one, whether it is new or not. Its popup waits until all of it is there.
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

  // At run time.
  bool _isAtHome = false;  // and no tutorial leads him
  std::optional<Offers> _lastOffers;
  OfferPointer _offerToDisplay;
  int _choice = 0;  // each has downloads of its own
};

}  // namespace Brannick::Ui
