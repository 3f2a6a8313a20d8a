/*
 * Keeps the player's battle sets in step with the set positions in his item records.
 * BattleSetsModel rebuilds the sets when the item inventory reports an update, but skips a set
 * that is being saved, so that the player's edits aren't overwritten. Once a save has finished,
 * RefreshSets runs again and applies the records to the sets that have no other save pending.
 */
#include "model/items/battle_sets.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "app/contract/service_locator.h"
#include "model/actions/player_actions.h"
#include "net/requests/hero_requests.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<BattleSetsModel> registered;

}  // namespace

bool BattleSetSlotModel::SetItem(ItemPointer item) {
  // RefreshSets passes in all items again each time. This check keeps unchanged slots from raising
  // events.
  if (item == _item) return false;
  _item = std::move(item);
  NotifyOnItemInstanceChanged();
  return true;
}

// An item can be in a set only once, though it may be in several sets. An index outside the set
// makes at() throw.
bool BattleSetModel::CanInsertItem(const Item& item, int32_t slotIndex) const {
  return _slots.at(static_cast<size_t>(slotIndex)).IsEmpty() && !IsPartOfSet(item);
}

void BattleSetModel::RemoveItem(const Item& item) {
  const Item removed = item;  // a copy, since `item` may refer to the pointer in a slot
  for (BattleSetSlotModel& slot : _slots) {
    if (slot.Item() == removed) slot.RemoveItem();
  }
}

int32_t BattleSetModel::GetFirstEmptySlot() const {
  const auto* const empty = std::ranges::find_if(_slots, &BattleSetSlotModel::IsEmpty);
  return empty == _slots.end() ? -1 : static_cast<int32_t>(empty - _slots.begin());
}

bool BattleSetModel::IsPartOfSet(const Item& item) const {
  return item && std::ranges::any_of(_slots, [&](const auto& slot) { return slot.Item() == item; });
}

void BattleSetModel::SetNewData(Places items) {
  for (size_t i = 0; i < items.size(); ++i)
    _slots[i].SetItem(std::move(items[i]));
}

void BattleSetModel::UpdateAllDisplayedCards() {
  for (BattleSetSlotModel& slot : _slots)
    slot.NotifyOnItemInstanceChanged();
}

Sent BattleSetModel::SendStateToServer(ServiceLocator& services, bool waitForResponse) {
  std::vector<uint64_t> ids;
  for (const BattleSetSlotModel& slot : _slots)
    ids.push_back(slot.IsEmpty() ? 0 : slot.Item()->Data().Id());
  // A counter and not a flag, since a second save may start before the first is answered. The
  // first answer then lowers it from 2 to 1, and the set stays protected.
  ++_saves;
  return Send<Net::EditBattleSetRequest>(services, &services, _index + 1, ids, waitForResponse)
      .Finally([this, &services] {
        // Must come before RefreshSets, which would otherwise still skip this set.
        --_saves;
        services.DataRoot()->BattleSets().RefreshSets();
      });
}

BattleSetsModel::BattleSetsModel(Data::DataRoot& dataRoot) : _dataRoot(dataRoot) {
  for (int32_t i = 0; i < BATTLE_SETS_COUNT; ++i)
    _sets.emplace_back(i);
  dataRoot.CurrentPlayerItemsInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const auto&) { RefreshSets(); }});
}

bool BattleSetsModel::IsPartOfAnySet(const BattleSetModel::Item& item) const {
  return std::ranges::any_of(_sets, [&](const auto& set) { return set.IsPartOfSet(item); });
}

void BattleSetsModel::UpdateAllDisplayedItemCards() {
  for (BattleSetModel& set : _sets)
    set.UpdateAllDisplayedCards();
}

// If two items have the same position, the later one gets it.
void BattleSetsModel::RefreshSets() {
  std::array<BattleSetModel::Places, BATTLE_SETS_COUNT> places;
  for (const auto& [id, item] : _dataRoot.CurrentPlayerItemsInventory().Data()) {
    if (!item->IsInBattleSets()) continue;
    const Tables::PlayerItemRef& row = item->Data();
    // The order matters: the index in this array is the index of the set. If Set2Pos is 3, the
    // item goes to the third slot of the second set.
    const std::array positions = {row.Set1Pos(), row.Set2Pos(), row.Set3Pos()};
    for (size_t set = 0; set < positions.size(); ++set) {
      const uint8_t position = positions[set];
      // Position 0 or one above the capacity leaves the item out of this set.
      if (position >= 1 && position <= BattleSetModel::BATTLE_SET_CAPACITY) {
        places[set][position - 1] = item;
      }
    }
  }
  for (size_t set = 0; set < places.size(); ++set) {
    if (!_sets[set].IsBeingSaved()) _sets[set].SetNewData(std::move(places[set]));
  }
}

}  // namespace Brannick::Model
