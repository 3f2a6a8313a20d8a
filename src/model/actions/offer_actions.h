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
  // `onClaimed` receives the tables that have changed. `onRefused` is called if the server refuses.
  void ClaimFreeOffer(const OfferInstance& offer,
                      Base::Callback<void(const Data::DataUpdatedEventArgs&)> onClaimed,
                      Base::Callback<void()> onRefused = {}) const;
};

// The game passes, which the player can buy for a limited time. Each unlocks the premium milestones
// of one type.
class PlayerGamePasses final : public Base::Living {
 public:
  explicit PlayerGamePasses(ServiceLocator& services);

  // Whether the player can claim the premium milestones of this type. While the pass for them is
  // offered, he must buy it first. If no pass is offered, for example because it has expired, he
  // can always claim them. Returns false until the offers are loaded.
  bool GetGamePassStatus(Tables::MilestoneType type) const;
  // Returns nullopt if the pass doesn't end.
  std::optional<int64_t> GetGamePassEndTs(Tables::MilestoneType type) const;

 private:
  void OnOffersChanged(const Ostrel::Core::EventArgs&) { _offersLoaded = true; }
  // Null if there is no pass.
  std::shared_ptr<OfferInstance> PassOf(Tables::MilestoneType type) const;

  ServiceLocator& _services;
  bool _offersLoaded = false;
};

// The idle rewards, which accumulate while the player is away.
class PlayerIdle final : public PlayerActions {
 public:
  explicit PlayerIdle(ServiceLocator& services) : PlayerActions(services) {}

  Sent PreviewIdleRewards() const;
  Sent ClaimIdleRewards() const;
};

}  // namespace Brannick::Model
