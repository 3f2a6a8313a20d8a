#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "base/liveness.h"
#include "framework/core/events/weak_event.h"

namespace Brannick::Data {
class DataUpdatedEventArgs;
}
namespace Brannick::Model {
class OfferInstance;
}

namespace Brannick::Ui {

// Where offers are bought, as their cards see it. Whoever sells makes itself known; while there is
// nobody, offers for money have no price.
class IOfferStore : public Base::Living {
 public:
  using Bought = std::function<void(const Data::DataUpdatedEventArgs&)>;

  // Null while there is none.
  static IOfferStore* Current();
  static void SetCurrent(IOfferStore* store);

  // As the player sees it; nothing while the platform hasn't told it.
  virtual std::optional<std::string> PriceOf(std::string_view productId) = 0;
  // The action is told of a purchase that the server has confirmed. Without one the store itself
  // shows what the player got.
  virtual void Buy(const Model::OfferInstance& offer, Bought onBought) = 0;

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> InitializedEvent;  // there are prices
};

}  // namespace Brannick::Ui
