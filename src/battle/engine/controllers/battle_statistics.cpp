/*
 * Counts destroyed items in a list that is searched from the start, where an item matches an entry
 * only if both its class and its constructor data are equal.
 */
#include "battle/engine/controllers/battle_statistics.h"

#include <algorithm>

#include "battle/engine/grid/item.h"

namespace Brannick::Core::Battle {

void DestroyItemsTracker::DestroyedItem(const ItemBase& item) {
  const ConstructorData constructorData = item.GetConstructorData();
  const auto found = std::ranges::find_if(_destroyedItemsList, [&](const DestroyItemData& data) {
    return data.Type == &item.Class() && data.ConstructorData == constructorData;
  });
  if (found == _destroyedItemsList.end()) {
    // Count starts at 1, which already covers this item.
    _destroyedItemsList.push_back({&item.Class(), constructorData});
  } else {
    found->IncreaseCount();
  }
}

}  // namespace Brannick::Core::Battle
