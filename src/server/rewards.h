#pragma once

#include <cstdint>
#include <optional>
#include <random>

#include "data/tables/player/rewards_generated.h"
#include "server/world.h"

namespace Brannick::Server {

// One of many things, by their chances.
Tables::StaticLootRow DrawRow(const Tables::StaticLootEntity& loot, std::mt19937& random);
// Nothing when there is no such list.
std::optional<Tables::StaticLootRow> DrawLoot(const World& world, std::uint32_t lootId,
                                              std::mt19937& random);

// What a wheel stops on, by the chances of its slots: the place of a slot, from 0 on. A hero comes
// also without room, for the player has paid for his chance.
std::size_t DrawSlot(const Tables::StaticSpinEntity& spin, std::mt19937& random);

// The player still has room for so many heroes.
bool HasPlaceForHeroes(const Account& account, std::size_t count);

// Gives the player things, and then tells of them in the answer.
class Rewards {
 public:
  explicit Rewards(PlayerCall& call) : _call(call) {}

  void AddItem(std::uint32_t itemId, std::uint32_t amount);
  // For what clients tell of by themselves.
  void AddItemSilently(std::uint32_t itemId, std::uint32_t amount);
  void AddItems(const Tables::Vector<Tables::ItemPair>& items);
  // What finds no place among the player's heroes is lost, unless all may come.
  void AddHero(std::uint32_t heroId);
  void IgnoreHeroLimit() { _ignoresHeroLimit = true; }
  // For what the player has earned or paid for: there is always a place.
  void AddHeroes(std::uint32_t heroId, std::uint32_t count);
  // One thing out of many.
  void AddLoot(std::uint32_t lootId);
  // What was in chests is no longer told apart from what was promised.
  void AddUpChests();
  bool IsEmpty() const { return _rewards.Collection.empty() && _fromChests.empty(); }
  // At the end.
  void AddToAnswer();
  const Records::RewardsT& AsTable() const { return _rewards; }

 private:
  using Entries = decltype(Records::RewardsT::Collection);

  void OpenChests(std::uint32_t lootId, std::uint32_t amount);
  static void AddTo(Entries& entries, std::uint64_t itemRefId, std::uint32_t amount);

  PlayerCall& _call;
  Records::RewardsT _rewards;
  Entries _fromChests;  // told last, apart from what was promised
  bool _isOpeningChests = false;
  bool _ignoresHeroLimit = false;
};

}  // namespace Brannick::Server
