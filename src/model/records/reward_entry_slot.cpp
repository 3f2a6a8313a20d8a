/*
 * Converts server rows into reward slots, tells items from heroes and merges slots into lists.
 * References to the player's items and heroes are resolved to template ids during the conversion,
 * so the slots don't need the inventories afterwards.
 */
#include "model/records/reward_entry_slot.h"

#include <algorithm>

#include "data/tables/player/rewards.h"
#include "model/heroes/hero_template.h"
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
  // An item reference takes precedence over a hero reference. If the inventory doesn't have the
  // object, the template id stays 0, and without a truncated hero id the slot then counts as no
  // reward.
  if (rewardEntry.ItemRefId() != 0) {
    const auto item = dataRoot.CurrentPlayerItemsInventory().Find(rewardEntry.ItemRefId());
    if (item) slot.ItemTemplateId = item->Data().ItemTpl();
  } else if (rewardEntry.HeroRefId() != 0) {
    const auto hero = dataRoot.HeroesInventory().Find(rewardEntry.HeroRefId());
    if (hero) slot.HeroTemplateId = hero->Data().HeroTpl();
  }
  return slot;
}

RewardKind RewardEntrySlot::Kind() const {
  // This line and the same one in operator== name all fields, so a new field causes a compiler
  // error.
  const auto& [item, hero, instance, amount, markup, truncatedHero] = *this;
  if (item != 0) return RewardKind::Item;
  return hero != 0 || instance || truncatedHero != 0 ? RewardKind::Hero : RewardKind::None;
}

// Tries the sources in turn: the template id, the owned hero's template, then the truncated id,
// which is 0 by default.
uint16_t RewardEntrySlot::HeroId() const {
  if (HeroTemplateId != 0) return HeroTemplateId;
  return HeroInstance ? HeroInstance->Template()->Data().Id() : TruncatedHeroId;
}

RewardEntrySlot RewardEntrySlot::Clone() const {
  RewardEntrySlot clone = *this;
  clone.AmountAdditionalFormatTags.clear();
  return clone;
}

void RewardEntrySlot::AddTo(std::vector<RewardEntrySlot>& rewards) const {
  if (!HasReward()) return;
  RewardEntrySlot added = Clone();
  const auto same = std::ranges::find(rewards, ItemTemplateId, &RewardEntrySlot::ItemTemplateId);
  // Heroes have item id 0, so the search above would match one hero with another. Only plain items
  // may be merged.
  const bool isPlainItem = Kind() == RewardKind::Item && HeroId() == 0;
  if (!isPlainItem || same == rewards.end()) {
    return rewards.push_back(std::move(added));
  }
  // Adding 3 of an item to a list that has 5 of it leaves one slot with 8, at the old position and
  // without markup.
  added.Amount += same->Amount;
  *same = std::move(added);
}

// Owned heroes are compared by pointer, so two slots are only equal if they share the same hero
// object.
bool RewardEntrySlot::operator==(const RewardEntrySlot& other) const {
  const auto& [item, hero, instance, amount, markup, truncatedHero] = *this;
  return item == other.ItemTemplateId && hero == other.HeroTemplateId &&
         instance == other.HeroInstance && amount == other.Amount &&
         truncatedHero == other.TruncatedHeroId;
}

}  // namespace Brannick::Model
