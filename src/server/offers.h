#pragma once

#include <optional>

#include "server/rewards.h"
#include "server/world.h"

namespace Brannick::Server {

// Starts the offers that are open to the player now, and ends those that no longer are.
void UpdateOffers(const World& world, Account& account, std::int64_t now);

// Corrects offers that started while the clock was ahead. Afterwards, no offer ends later than if
// it had started now, except for passes that were paid for.
void LimitOfferTimes(const World& world, Account& account, std::int64_t now);

// Gives the player what the offer's card promises. The amounts depend on the player's level when
// the offer started, and the first purchase may bring more.
void GiveOffer(PlayerCall& call, Records::PlayerOfferRefT& record,
               const Tables::StaticOfferEntity& offer, Rewards& rewards);

// Whether the player can buy the offer now. If a chain is sold in order, earlier offers must be
// sold out first. The gift for the first purchase can only be taken after a purchase.
bool CanBuyOffer(const World& world, const Account& account, const Records::PlayerOfferRefT& record,
                 const Tables::StaticOfferEntity& offer, std::int64_t now);

}  // namespace Brannick::Server
