#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/cards/offers/offer_sections.h"

namespace Brannick::Ui {
namespace {

// Shows an offer as a small icon, where there is no room for its card.
class OfferInstanceMiniatureBundleLoader : public OfferInstanceBundleLoader {
 public:
  void Describe(Platform::Fields& fields) override {
    OfferInstanceBundleLoader::Describe(fields);
    fields(FIELDS(_tryGetChainMiniature));
  }

 protected:
  uint64_t GetFileId(const OfferPointer& offer) override {
    const auto offerTemplate = offer->Template();
    if (!_tryGetChainMiniature || !offer->IsChainOffer()) return offerTemplate->Data().Icon();
    return Services()
        .DataRoot()
        ->OfferSectionsCache()
        .GetOrDefault(offerTemplate->Data().ChainId(), true)
        ->Data()
        .Icon();
  }

 private:
  bool _tryGetChainMiniature = false;  // whether to show the icon of the offer's chain
};

const Platform::Registered<OfferInstanceMiniatureBundleLoader> registered;

}  // namespace
}  // namespace Brannick::Ui
