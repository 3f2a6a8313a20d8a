#include "model/offers/offer_name.h"

#include "data/tables/static/offers.h"
#include "model/texts/localization.h"

namespace Brannick::Model {

std::string OfferName(const Data::DataRoot& dataRoot, const Tables::StaticOfferEntity& offer) {
  return TranslatedText(dataRoot, offer.TranslatedText(),
                        offer.Text() ? offer.Text() : offer.Label());
}

}  // namespace Brannick::Model
