#pragma once

#include <cstddef>
#include <cstdint>
#include <variant>

#include "battle/engine/core/element_color.h"
#include "battle/engine/core/inline_list.h"
#include "battle/engine/core/pool.h"

namespace Brannick::Core::Battle {

struct ItemProbability;

// A parameter of an item. Values of different types are never equal, so the number 3 isn't the
// colour Blue.
using ConstructorValue =
    std::variant<std::int32_t, bool, ElementColor, const List<ItemProbability>*>;
using ConstructorData = InlineList<ConstructorValue, 2>;

class ItemBase;

// Lists of parameters are equal if all their values are equal. Null isn't equal to anything.
struct ItemConstructorEqualityComparer {
  static bool Equals(const ConstructorData* a, const ConstructorData* b) {
    return a && b && *a == *b;
  }
  static std::size_t GetHashCode(const ConstructorData& data);
};

// Items are equal if they have exactly the same class and their current parameters are equal.
struct ItemEqualityComparer {
  static bool Equals(const ItemBase* item1, const ItemBase* item2);
  static std::size_t GetHashCode(const ItemBase& item);
};

}  // namespace Brannick::Core::Battle
