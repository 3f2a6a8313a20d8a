/*
 * Collects the player's views and taps of offers and sends them in batches. Mark drops an offer
 * whose id is already in the local data, and otherwise remembers the id, queues an entry and
 * starts a delayed send if none is running. SendEvents then empties both queues. When the player's
 * offers change, ids that he no longer has are forgotten, so the lists of known ids don't grow
 * forever.
 */
#include "model/offers/offers_data_collector.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "data/root/follow_tables.h"
#include "data/root/local_data_manager.h"
#include "data/root/player_login_manager.h"
#include "data/root/projected_server_time.h"
#include "framework/core/threading/coroutine_runner.h"
#include "model/offers/offers.h"
#include "net/contract/network_communicator.h"
#include "net/contract/network_response.h"

namespace Brannick::Model {
namespace {

// The chain id is checked first, so a revive offer is reported as such whatever its type.
std::string PlaceOf(const Tables::StaticOfferEntity& offer) {
  static constexpr uint32_t reviveChainId = 999;
  if (offer.ChainId() == reviveChainId) return "revive";
  if (offer.Type() == Tables::OfferType::Special) return "event";
  return offer.Type() == Tables::OfferType::Flash ? "home" : "shop";
}

}  // namespace

OffersDataCollector::OffersDataCollector(
    ServiceLocator& services, std::shared_ptr<Ostrel::Core::IUnixTimeProvider> deviceTime)
    : _services(services), _deviceTime(std::move(deviceTime)) {
  Data::FollowTables<Tables::PlayerOfferRef>(*services.DataRoot(), *this,
                                             &OffersDataCollector::OnDataUpdated);
}

void OffersDataCollector::MarkOfferAsSeen(const OfferInstance& offer) {
  Mark(offer, _services.LocalData()->SeenOfferIds(), _seenOffers);
}

void OffersDataCollector::MarkOfferAsClicked(const OfferInstance& offer) {
  Mark(offer, _services.LocalData()->ClickedOfferIds(), _clickedOffers);
}

// GetOffersChain returns visible offers only. A later offer of the chain that is still hidden
// isn't marked until a call after it has appeared.
void OffersDataCollector::MarkMultiOfferAsSeen(uint32_t chainId) {
  for (const auto& offer : _services.DataRoot()->PlayerOffersCache().GetOffersChain(
           chainId, _services.ProjectedServerTime()))
    MarkOfferAsSeen(*offer);
}

void OffersDataCollector::MarkMultiOfferAsClicked(uint32_t chainId) {
  for (const auto& offer : _services.DataRoot()->PlayerOffersCache().GetOffersChain(
           chainId, _services.ProjectedServerTime()))
    MarkOfferAsClicked(*offer);
}

// `known` and `waiting` must belong to the same kind of event, since the first decides whether the
// second gets an entry.
void OffersDataCollector::Mark(const OfferInstance& offer, KnownIds& known, Marks& waiting) {
  // This is the id of the player's row, not of the template. ForgetGoneOffers looks up the same
  // id.
  const uint64_t id = offer.Data().Id();
  auto ids = known.Get();
  if (std::ranges::find(ids, id) != ids.end()) return;
  ids.push_back(id);
  known.Set(ids);
  waiting.push_back(
      {.ID = std::to_string(id),
       .Place = PlaceOf(offer.Template()->Data()),
       .ServerTimestamp = std::to_string(_services.ProjectedServerTime()->GetTimeSeconds()),
       .ClientTimestamp = std::to_string(_deviceTime->GetUnixTimeSeconds())});
  // A running send picks up this entry too. With the delay of 5 seconds, marks at 0 and 3 seconds
  // both leave at 5.
  if (_sending.IsRunning()) return;
  _sending = _services.CoroutineRunner()->Schedule(
      Base::Callback<void()>(this, &OffersDataCollector::SendEvents),
      TIME_TO_WAIT_BEFORE_SENDING_EVENT);
}

void OffersDataCollector::SendEvents() {
  // The unused first argument only tells the compiler which request type to create.
  const auto send = [this]<class Request>(std::type_identity<Request>, Marks& waiting) {
    // Empties the queue before sending, so no entry goes out twice. An empty queue sends no
    // request.
    const Marks marks = std::exchange(waiting, {});
    if (marks.empty()) return;
    _services.NetworkCommunicatorBI()->SendRequest(
        std::make_shared<Request>(*_services.LoginManager(), marks));
  };
  send(std::type_identity<Net::OfferClickedRequest>(), _clickedOffers);
  send(std::type_identity<Net::OfferSeenRequest>(), _seenOffers);
}

void OffersDataCollector::OnDataUpdated() {
  ForgetGoneOffers(_services.LocalData()->SeenOfferIds());
  ForgetGoneOffers(_services.LocalData()->ClickedOfferIds());
}

// An id that is forgotten here would be reported again if the player got an offer with that id
// later.
void OffersDataCollector::ForgetGoneOffers(KnownIds& known) const {
  const auto& offers = _services.DataRoot()->PlayerOfferRefDict();
  auto ids = known.Get();
  // Writes the setting only if an id was removed.
  if (std::erase_if(ids, [&](uint64_t id) { return !offers.Contains(id); }) != 0) known.Set(ids);
}

}  // namespace Brannick::Model
