#pragma once

#include <cstdint>

#include "data/tables/player/rewards_generated.h"
#include "server/world.h"

namespace Brannick::Server {

// Gives the player things, and then tells of them in the answer.
class Rewards {
 public:
  explicit Rewards(PlayerCall& call) : _call(call) {}

  void AddItem(std::uint32_t itemId, std::uint32_t amount);
  // For what clients tell of by themselves.
  void AddItemSilently(std::uint32_t itemId, std::uint32_t amount);
  void AddItems(const Tables::Vector<Tables::ItemPair>& items);
  // What finds no place among the player's heroes is lost.
  void AddHero(std::uint32_t heroId);
  // One thing out of many.
  void AddLoot(std::uint32_t lootId);
  // At the end.
  void Tell();

 private:
  bool HasPlaceForHero() const;

  PlayerCall& _call;
  Records::RewardsT _rewards;
};

}  // namespace Brannick::Server
