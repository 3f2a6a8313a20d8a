#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <memory>

#include "app/contract/send.h"
#include "base/liveness.h"
#include "data/root/data_root.h"
#include "framework/core/events/weak_event.h"
#include "model/items/items_inventory.h"

namespace Brannick::Model {

// One slot of a battle set.
class BattleSetSlotModel final {
 public:
  using ItemPointer = std::shared_ptr<ItemInstance>;

  const ItemPointer& Item() const { return _item; }
  bool IsEmpty() const { return !_item; }
  // Null empties the slot. Returns false if nothing changes.
  bool SetItem(ItemPointer item);
  void RemoveItem() { SetItem(nullptr); }
  void NotifyOnItemInstanceChanged() { ItemInstanceChangedEvent.Invoke({}); }

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> ItemInstanceChangedEvent;

 private:
  ItemPointer _item;
};

// A set of items that the player takes into a battle.
class BattleSetModel final {
 public:
  static constexpr int32_t BATTLE_SET_CAPACITY = 4;
  using Item = std::shared_ptr<ItemInstance>;
  using Places = std::array<Item, BATTLE_SET_CAPACITY>;

  explicit BattleSetModel(int32_t index) : _index(index) {}

  std::array<BattleSetSlotModel, BATTLE_SET_CAPACITY>& Slots() { return _slots; }
  bool CanInsertItem(const Item& item, int32_t slotIndex) const;
  void RemoveItem(const Item& item);
  // -1 if the set is full.
  int32_t GetFirstEmptySlot() const;
  bool IsPartOfSet(const Item& item) const;
  void SetNewData(Places items);
  void UpdateAllDisplayedCards();

  // Until the server has answered this request, responses to other requests don't change the set.
  Sent SendStateToServer(ServiceLocator& services, bool waitForResponse);
  bool IsBeingSaved() const { return _saves > 0; }

 private:
  const int32_t _index;
  int32_t _saves = 0;  // number of saves without an answer
  std::array<BattleSetSlotModel, BATTLE_SET_CAPACITY> _slots;
};

// The battle sets, according to the records of the player's items.
class BattleSetsModel final : public Base::Living {
 public:
  static constexpr int32_t BATTLE_SETS_COUNT = 3;

  explicit BattleSetsModel(Data::DataRoot& dataRoot);

  std::deque<BattleSetModel>& Sets() { return _sets; }
  bool IsPartOfAnySet(const BattleSetModel::Item& item) const;
  void UpdateAllDisplayedItemCards();
  // Resets the sets to what the records say.
  void RefreshSets();

 private:
  Data::DataRoot& _dataRoot;
  std::deque<BattleSetModel> _sets;
};

}  // namespace Brannick::Model
