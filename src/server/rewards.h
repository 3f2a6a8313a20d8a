#pragma once

#include <cstdint>
#include <optional>
#include <random>

#include "data/tables/player/rewards_generated.h"
#include "server/world.h"

namespace Brannick::Server {

// Draws one row of a loot list, by the rows' chances.
Tables::StaticLootRow DrawRow(const Tables::StaticLootEntity& loot, std::mt19937& random);
// Returns nothing if there is no such list.
std::optional<Tables::StaticLootRow> DrawLoot(const World& world, std::uint32_t lootId,
                                              std::mt19937& random);

// Draws the slot on which a wheel stops, by the slots' chances, and returns its index.
std::size_t DrawSlot(const Tables::StaticSpinEntity& spin, std::mt19937& random);

// Whether the player has room for this many more heroes.
bool HasRoomForHeroes(const Account& account, std::size_t count);

// Gives the player items and heroes, and lists them in the answer.
class Rewards {
 public:
  explicit Rewards(PlayerCall& call) : _call(call) {}

  void AddItem(std::uint32_t itemId, std::uint32_t amount);
  // Doesn't list the item in the answer. Use this if clients show it by themselves.
  void AddItemSilently(std::uint32_t itemId, std::uint32_t amount);
  void AddItems(const Tables::Vector<Tables::ItemPair>& items);
  // If the player has no room for the hero, the hero is lost, unless `IgnoreHeroLimit` was called.
  void AddHero(std::uint32_t heroId);
  void IgnoreHeroLimit() { _ignoresHeroLimit = true; }
  // Adds heroes even if there is no room, because the player has earned or paid for them.
  void AddHeroes(std::uint32_t heroId, std::uint32_t count);
  // Draws one item or hero from a loot list.
  void AddLoot(std::uint32_t lootId);
  // Adds what was in chests to the other rewards, instead of listing it separately.
  void MergeChestContents();
  bool IsEmpty() const { return _rewards.Collection.empty() && _fromChests.empty(); }
  // Must be called when all rewards have been added.
  void AddToAnswer();
  const Records::RewardsT& AsTable() const { return _rewards; }

 private:
  using Entries = decltype(Records::RewardsT::Collection);

  void OpenChests(std::uint32_t lootId, std::uint32_t amount);
  static void AddTo(Entries& entries, std::uint64_t itemRefId, std::uint32_t amount);

  PlayerCall& _call;
  Records::RewardsT _rewards;
  Entries _fromChests;  // listed last, separate from the other rewards
  bool _isOpeningChests = false;
  bool _ignoresHeroLimit = false;
};

}  // namespace Brannick::Server
