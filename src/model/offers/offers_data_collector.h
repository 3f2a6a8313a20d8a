#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "app/contract/forward.h"
#include "base/liveness.h"
#include "framework/core/kernel/clocks.h"
#include "framework/services/storage/local_data.h"
#include "net/requests/behaviour_requests.h"
#include "platform/frame/routine.h"

namespace Brannick::Data {
class DataUpdatedEventArgs;
}

namespace Brannick::Model {

class OfferInstance;

// Reports to the server which offers the player sees and taps. Each offer is only reported once
// while the player has it. Reports are collected for a few seconds and sent together.
class OffersDataCollector final : public Base::Living {
 public:
  static constexpr float TIME_TO_WAIT_BEFORE_SENDING_EVENT = 5;

  OffersDataCollector(ServiceLocator& services,
                      std::shared_ptr<Ostrel::Core::IUnixTimeProvider> deviceTime);

  void MarkOfferAsSeen(const OfferInstance& offer);
  void MarkOfferAsClicked(const OfferInstance& offer);
  // This function and the next mark all offers of a chain.
  void MarkMultiOfferAsSeen(uint32_t chainId);
  void MarkMultiOfferAsClicked(uint32_t chainId);
  void SendEvents();

 private:
  using Marks = std::vector<Net::OfferInteractionData>;
  using KnownIds = Ostrel::Vantic::LocalDataSetting<std::vector<uint64_t>>;

  void Mark(const OfferInstance& offer, KnownIds& known, Marks& waiting);
  void OnDataUpdated();
  void ForgetGoneOffers(KnownIds& known) const;

  ServiceLocator& _services;
  const std::shared_ptr<Ostrel::Core::IUnixTimeProvider> _deviceTime;
  Marks _seenOffers;
  Marks _clickedOffers;
  Platform::RoutineHandle _sending;
};

}  // namespace Brannick::Model
