#pragma once

#include <optional>

#include "server/rewards.h"
#include "server/world.h"

namespace Brannick::Server {

// Gives the player what is open to them now, and ends what no longer is.
void UpdateOffers(const World& world, Account& account, std::int64_t now);

// No offer ends later than one that begins now, but for passes that were paid for.
void BringBackOffers(const World& world, Account& account, std::int64_t now);

// What the card of the offer promises: the amounts by the player's level when it came, and more for
// the first purchase.
void GiveOffer(PlayerCall& call, Records::PlayerOfferRefT& record,
               const Tables::StaticOfferEntity& offer, Rewards& rewards);

// Offers that have to be bought in their order wait for those before, and a gift for the first
// purchase.
bool CanBuyOffer(const World& world, const Account& account, const Records::PlayerOfferRefT& record,
                 const Tables::StaticOfferEntity& offer, std::int64_t now);

}  // namespace Brannick::Server
