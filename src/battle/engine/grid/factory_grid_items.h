#pragma once

#include <string_view>

#include "battle/engine/grid/item_class.h"

namespace Brannick::Core::Battle {

// Creates items from the codes in level data and skills, such as "CI;Red": the code of an item
// class and its parameters, separated by semicolons.
class FactoryGridItems {
 public:
  // Returns null and logs an error if the code is unknown or its parameters don't fit.
  Ref<ItemBase> GetInstance(std::string_view networkCode) const;
};

}  // namespace Brannick::Core::Battle
