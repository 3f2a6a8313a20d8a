#pragma once

#include <cstdint>

#include "battle/engine/core/forward.h"
#include "battle/engine/grid/constructor_data.h"

// Counters of a battle for the report at its end.
namespace Brannick::Core::Battle {

// How many items with the same class and parameters were destroyed or hit.
struct DestroyItemData {
  const ItemClass* Type;
  Battle::ConstructorData ConstructorData;
  std::uint64_t Count = 1;

  void IncreaseCount() { ++Count; }
};

class DestroyItemsTracker final {
 public:
  // In the order in which the first item of each kind was destroyed.
  const List<DestroyItemData>& DestroyedItemsList() const { return _destroyedItemsList; }
  void DestroyedItem(const ItemBase& item);
  void Reset() { _destroyedItemsList.clear(); }

 private:
  List<DestroyItemData> _destroyedItemsList;
};

class RevivesTracker final {
 public:
  std::int32_t Count() const { return _count; }
  void Increment() { ++_count; }

 private:
  std::int32_t _count = 0;
};

}  // namespace Brannick::Core::Battle
