#pragma once

#include <string_view>

#include "battle/engine/grid/item_class.h"

namespace Brannick::Core::Battle {

// Builds items from the codes of level data and skills: the code of a class and its parameters,
// separated by semicolons.
class FactoryGridItems {
 public:
  // None, and an error in the log, for a code that is not known or whose parameters do not fit.
  Ref<ItemBase> GetInstance(std::string_view networkCode) const;
};

}  // namespace Brannick::Core::Battle
