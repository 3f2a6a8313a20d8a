/*
 * Draws loot by chance, credits items and heroes to the account at once, and collects matching
 * entries for the answer. AddLoot passes what it draws to AddItem or AddHero, and an item that
 * opens by itself leads back to AddLoot through OpenChests. While a chest is opening, item entries
 * go to `_fromChests`, otherwise to `_rewards`. The answer gets both only in AddToAnswer, so that
 * call comes last.
 */
#include "server/rewards.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "server/progress.h"

namespace Brannick::Server {

Tables::StaticLootRow DrawRow(const Tables::StaticLootEntity& loot, std::mt19937& random) {
  float all = 0;
  for (const auto& row : loot.Collection())
    all += row.Chance();
  // With chances 50, 30 and 20, and a start of 60, the first row leaves 10 and the second -20, so
  // the second is drawn. The chances needn't add up to 100.
  float left = all * static_cast<float>(random()) / static_cast<float>(std::mt19937::max());
  Tables::StaticLootRow drawn;
  for (const auto& row : loot.Collection()) {
    // Set before the check, so that the last row is drawn if rounding leaves a small rest above
    // zero.
    drawn = row;
    left -= row.Chance();
    if (left <= 0) break;
  }
  return drawn;
}

std::optional<Tables::StaticLootRow> DrawLoot(const World& world, std::uint32_t lootId,
                                              std::mt19937& random) {
  const auto loot = FindById(world.Data.Get<Tables::StaticLoots>(), lootId);
  return loot ? std::optional(DrawRow(*loot, random)) : std::nullopt;
}

std::size_t DrawSlot(const Tables::StaticSpinEntity& spin, std::mt19937& random) {
  std::vector<double> chances;
  for (const auto& slot : spin.SpinSlots())
    chances.push_back(slot.Chance());
  return std::discrete_distribution<std::size_t>(chances.begin(), chances.end())(random);
}

// Deleted heroes stay in the list but take no room. With a capacity of 50 and 10 extra, a player
// with 59 others has room for one more, but not for two.
bool HasRoomForHeroes(const Account& account, std::size_t count) {
  const auto owned = static_cast<std::size_t>(
      std::ranges::count(account.Heroes, false, [](const auto& hero) { return hero->IsDeleted; }));
  const auto& player = *account.Player;
  return owned + count <= std::size_t{player.HeroesCapacity} + player.ExtraHeroesCapacity;
}

void Rewards::AddItem(std::uint32_t itemId, std::uint32_t amount) {
  if (itemId == 0 || amount == 0) return;
  const auto kind = FindById(_call.World.Data.Get<Tables::StaticItems>(), itemId);
  // An item with a loot list isn't credited itself. Its list is drawn `amount` times instead.
  if (kind && kind->AutoOpenLoot() != 0) return OpenChests(kind->AutoOpenLoot(), amount);
  auto& item = ItemOf(_call.Account, static_cast<std::uint16_t>(itemId));
  item.Amount += amount;
  AddTo(_isOpeningChests ? _fromChests : _rewards.Collection, item.Id, amount);
}

void Rewards::AddTo(Entries& entries, std::uint64_t itemRefId, std::uint32_t amount) {
  const auto isSame = [&](const auto& each) { return each->ItemRefId == itemRefId; };
  const auto told = std::ranges::find_if(entries, isSame);
  if (told != entries.end()) {
    (*told)->Amount += amount;
    return;
  }
  auto entry = std::make_unique<Records::RewardEntryT>();
  entry->ItemRefId = itemRefId;
  entry->Amount = amount;
  entries.push_back(std::move(entry));
}

// Chests open as soon as the player gets them.
void Rewards::OpenChests(std::uint32_t lootId, std::uint32_t amount) {
  // Chests may contain chests. The inner call restores `true`, so the rest of the outer chest
  // still goes to `_fromChests`.
  const bool wasOpening = std::exchange(_isOpeningChests, true);
  for (std::uint32_t i = 0; i < amount; ++i)
    AddLoot(lootId);
  _isOpeningChests = wasOpening;
}

void Rewards::AddItemSilently(std::uint32_t itemId, std::uint32_t amount) {
  if (itemId == 0 || amount == 0) return;
  ItemOf(_call.Account, static_cast<std::uint16_t>(itemId)).Amount += amount;
}

void Rewards::AddItems(const Tables::Vector<Tables::ItemPair>& items) {
  for (const auto& item : items)
    AddItem(item.ItemId(), item.Amount());
}

void Rewards::AddHero(std::uint32_t heroId) {
  if (_ignoresHeroLimit || HasRoomForHeroes(_call.Account, 1)) return AddHeroes(heroId, 1);
  // A hero who is lost is still listed, by his id in the tables instead of a reference to an owned
  // hero. An unknown id adds nothing.
  if (!FindById(_call.World.Data.Get<Tables::StaticHeroes>(), heroId)) return;
  auto entry = std::make_unique<Records::RewardEntryT>();
  entry->Amount = 1;
  entry->HeroTruncated = static_cast<std::uint16_t>(heroId);
  _rewards.Collection.push_back(std::move(entry));
}

// Each hero gets an entry of his own, because each has his own id in the account. An unknown id
// adds none.
void Rewards::AddHeroes(std::uint32_t heroId, std::uint32_t count) {
  const auto hero = FindById(_call.World.Data.Get<Tables::StaticHeroes>(), heroId);
  for (std::uint32_t i = 0; hero && i < count; ++i) {
    auto entry = std::make_unique<Records::RewardEntryT>();
    entry->Amount = 1;
    entry->HeroRefId = Server::AddHero(_call.Account, *hero).Id;
    _rewards.Collection.push_back(std::move(entry));
  }
}

void Rewards::AddLoot(std::uint32_t lootId) {
  auto& random = _call.World.Random;
  const auto row = DrawLoot(_call.World, lootId, random);
  if (!row) return;
  if (row->HeroId() != 0) return AddHero(row->HeroId());
  // The inner minimum keeps the difference from wrapping around if MinCount is above MaxCount.
  // With 2 and 5, `more` is 3, so the remainder is 0 to 3 and the amount 2 to 5.
  const std::uint32_t more = row->MaxCount() - std::min(row->MinCount(), row->MaxCount());
  AddItem(row->ItemId(), row->MinCount() + static_cast<std::uint32_t>(random() % (more + 1ull)));
}

// Sums up amounts of the same item, unlike AddToAnswer, which appends the chest entries as they
// are.
void Rewards::MergeChestContents() {
  for (const auto& entry : std::exchange(_fromChests, {}))
    AddTo(_rewards.Collection, entry->ItemRefId, entry->Amount);
}

void Rewards::AddToAnswer() {
  std::ranges::move(_fromChests, std::back_inserter(_rewards.Collection));
  _fromChests.clear();
  UpdateLevel(_call.World, _call.Account);
  _call.Answer.Add(_rewards);
}

}  // namespace Brannick::Server
