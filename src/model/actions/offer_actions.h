#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "data/root/data_root.h"
#include "data/tables/static/quests.h"
#include "model/actions/player_actions.h"

namespace Brannick::Model {

class OfferInstance;

class PlayerOffersActions final : public PlayerActions {
 public:
  explicit PlayerOffersActions(ServiceLocator& services) : PlayerActions(services) {}

  void UpdateOffers(Base::Callback<void()> onUpdated) const;
  // The first callback is told what has changed, the second that the server has refused.
  void ClaimFreeOffer(const OfferInstance& offer,
                      Base::Callback<void(const Data::DataUpdatedEventArgs&)> onClaimed,
                      Base::Callback<void()> onRefused = {}) const;
};

// The passes that the player can buy for a time: each opens the better half of a track of rewards.
class PlayerGamePasses final : public Base::Living {
 public:
  explicit PlayerGamePasses(ServiceLocator& services);

  // Whether the player can claim the track's rewards. A track without a pass is open to everybody,
  // and so is one whose pass the player no longer sees, because he has bought it.
  bool GetGamePassStatus(Tables::MilestoneType type) const;
  // Nothing without an end.
  std::optional<int64_t> GetGamePassEndTs(Tables::MilestoneType type) const;

 private:
  void OnOffersChanged(const Ostrel::Core::EventArgs&) { _offersLoaded = true; }
  // Null when there is none.
  std::shared_ptr<OfferInstance> PassOf(Tables::MilestoneType type) const;

  ServiceLocator& _services;
  bool _offersLoaded = false;
};

// The rewards that gather while the player is away.
class PlayerIdle final : public PlayerActions {
 public:
  explicit PlayerIdle(ServiceLocator& services) : PlayerActions(services) {}

  Sent PreviewIdleRewards() const;
  Sent ClaimIdleRewards() const;
};

}  // namespace Brannick::Model
