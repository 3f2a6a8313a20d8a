#include "model/records/reward_entry_slot.h"

#include <algorithm>

#include "data/tables/player/rewards.h"
#include "model/heroes/heroes_inventory.h"
#include "model/items/items_inventory.h"

namespace Brannick::Model {

RewardEntrySlot RewardEntrySlot::From(const Tables::ItemPair& itemPair) {
  return {.ItemTemplateId = itemPair.ItemId(), .Amount = itemPair.Amount()};
}

RewardEntrySlot RewardEntrySlot::From(const Tables::RewardEntry& rewardEntry,
                                      const Data::DataRoot& dataRoot) {
  RewardEntrySlot slot{.Amount = rewardEntry.Amount(),
                       .TruncatedHeroId = rewardEntry.HeroTruncated()};
  if (rewardEntry.ItemRefId() != 0) {
    const auto item = dataRoot.CurrentPlayerItemsInventory().Find(rewardEntry.ItemRefId());
    if (item) slot.ItemTemplateId = item->Data().ItemTpl();
  } else if (rewardEntry.HeroRefId() != 0) {
    const auto hero = dataRoot.HeroesInventory().Find(rewardEntry.HeroRefId());
    if (hero) slot.HeroTemplateId = hero->Data().HeroTpl();
  }
  return slot;
}

bool RewardEntrySlot::HasReward() const {
  return HeroInstance || HeroTemplateId != 0 || ItemTemplateId != 0 || TruncatedHeroId != 0;
}

RewardEntrySlot RewardEntrySlot::Clone() const {
  RewardEntrySlot clone = *this;
  clone.AmountAdditionalFormatTags.clear();
  return clone;
}

void RewardEntrySlot::AddTo(std::vector<RewardEntrySlot>& rewards) const {
  if (!HasReward()) return;
  RewardEntrySlot added = Clone();
  const bool isItem = !HeroInstance && HeroTemplateId == 0 && TruncatedHeroId == 0;
  const auto same = std::ranges::find(rewards, ItemTemplateId, &RewardEntrySlot::ItemTemplateId);
  if (!isItem || same == rewards.end()) return rewards.push_back(std::move(added));
  added.Amount += same->Amount;
  *same = std::move(added);
}

bool RewardEntrySlot::operator==(const RewardEntrySlot& other) const {
  return ItemTemplateId == other.ItemTemplateId && HeroTemplateId == other.HeroTemplateId &&
         HeroInstance == other.HeroInstance && Amount == other.Amount &&
         TruncatedHeroId == other.TruncatedHeroId;
}

}  // namespace Brannick::Model
