#include "server/rewards.h"

#include <algorithm>

#include "server/progress.h"

namespace Brannick::Server {

void Rewards::AddItem(std::uint32_t itemId, std::uint32_t amount) {
  if (itemId == 0 || amount == 0) return;
  auto& item = ItemOf(_call.Account, static_cast<std::uint16_t>(itemId));
  item.Amount += amount;
  auto entry = std::make_unique<Records::RewardEntryT>();
  entry->ItemRefId = item.Id;
  entry->Amount = amount;
  _rewards.Collection.push_back(std::move(entry));
}

void Rewards::AddItemSilently(std::uint32_t itemId, std::uint32_t amount) {
  if (itemId == 0 || amount == 0) return;
  ItemOf(_call.Account, static_cast<std::uint16_t>(itemId)).Amount += amount;
}

void Rewards::AddItems(const Tables::Vector<Tables::ItemPair>& items) {
  for (const auto& item : items)
    AddItem(item.ItemId(), item.Amount());
}

bool Rewards::HasPlaceForHero() const {
  const auto& player = *_call.Account.Player;
  const auto owned = std::ranges::count(_call.Account.Heroes, false,
                                        [](const auto& hero) { return hero->IsDeleted; });
  return owned < player.HeroesCapacity + player.ExtraHeroesCapacity;
}

void Rewards::AddHero(std::uint32_t heroId) {
  const auto hero = FindById(_call.World.Data.Get<Tables::StaticHeroes>(), heroId);
  if (!hero) return;
  auto entry = std::make_unique<Records::RewardEntryT>();
  entry->Amount = 1;
  if (HasPlaceForHero()) {
    entry->HeroRefId = Server::AddHero(_call.Account, *hero).Id;
  } else {
    entry->HeroTruncated = hero->Id();
  }
  _rewards.Collection.push_back(std::move(entry));
}

void Rewards::AddLoot(std::uint32_t lootId) {
  const auto loot = FindById(_call.World.Data.Get<Tables::StaticLoots>(), lootId);
  if (!loot) return;
  float all = 0;
  for (const auto& row : loot->Collection())
    all += row.Chance();
  auto& random = _call.World.Random;
  float left = all * static_cast<float>(random()) / static_cast<float>(std::mt19937::max());
  for (const auto& row : loot->Collection()) {
    left -= row.Chance();
    if (left > 0) continue;
    if (row.HeroId() != 0) return AddHero(row.HeroId());
    const std::uint32_t more = row.MaxCount() - std::min(row.MinCount(), row.MaxCount());
    return AddItem(row.ItemId(),
                   row.MinCount() + static_cast<std::uint32_t>(random() % (more + 1ull)));
  }
}

void Rewards::Tell() {
  UpdateLevel(_call.World, _call.Account);
  _call.Answer.Add(_rewards);
}

}  // namespace Brannick::Server
