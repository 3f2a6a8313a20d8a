#pragma once

#include <cstdint>

#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// After each move that didn't change the number of poisoned slots, poison spreads to one more slot.
class PoisonController final {
 public:
  PoisonController(BattleGrid& grid, IRandom& random);

  void SpreadPoison(CommandList& commands);

 private:
  std::int32_t CountPoisonedSlots() const;
  // Returns the groups of poison items that touch each other.
  List<ItemList> FindGroups() const;
  bool SpreadFromGroup(ItemList& poisons, CommandList& commands);
  Slot* FindSlotToInfect(const Slot& poisoned) const;
  void CreatePoison(Slot& slot, CommandList& commands);

  BattleGrid& _grid;
  IRandom& _random;
  std::int32_t _poisonedSlots;
};

}  // namespace Brannick::Core::Battle
