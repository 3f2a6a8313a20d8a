/*
 * Hashes and compares items by their class and current parameters, so that equal items also get
 * equal hashes.
 */
#include "battle/engine/grid/constructor_data.h"

#include <functional>

#include "battle/engine/grid/item.h"

namespace Brannick::Core::Battle {

std::size_t ItemConstructorEqualityComparer::GetHashCode(const ConstructorData& data) {
  // Starting from the length and multiplying by 31 makes the number and the order of the values
  // count.
  std::size_t hash = data.size();
  for (const ConstructorValue& value : data)
    hash = hash * 31 + std::hash<ConstructorValue>()(value);
  return hash;
}

bool ItemEqualityComparer::Equals(const ItemBase* item1, const ItemBase* item2) {
  return item1 && item2 && &item1->Class() == &item2->Class() &&
         item1->GetConstructorData() == item2->GetConstructorData();
}

std::size_t ItemEqualityComparer::GetHashCode(const ItemBase& item) {
  // The class counts by its address, so a hash may differ between runs.
  return std::hash<const ItemClass*>()(&item.Class()) ^
         ItemConstructorEqualityComparer::GetHashCode(item.GetConstructorData());
}

}  // namespace Brannick::Core::Battle
