#pragma once

#include "battle/engine/core/direction.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// Lets items fall as far as they can. Items that are nearer to the end of the grid fall first, to
// make room for the others.
class SimpleBaseGravityController {
 public:
  Direction GravityDirection() const { return _direction; }
  // Returns true if an item has moved.
  bool ApplyGravity(CommandList& commands);

 protected:
  SimpleBaseGravityController(BattleGrid& grid, Direction direction)
      : _grid(grid), _direction(direction) {}
  ~SimpleBaseGravityController() = default;

 private:
  bool ApplyGravity(Slot& slot, CommandList& commands);
  // Returns the slot to which the item in `slot` falls, or null if it stays.
  Slot* FindTarget(const Slot& slot, const ItemBase& item) const;
  Slot* FindTargetOfWideItem(const Slot& slot, const ItemBase& item) const;
  void Move(ItemBase& item, const Slot& from, const Slot& to, CommandList& commands);

  BattleGrid& _grid;
  Direction _direction;
};

class GravityDownController final : public SimpleBaseGravityController {
 public:
  explicit GravityDownController(BattleGrid& grid)
      : SimpleBaseGravityController(grid, Direction::Down) {}
};

class GravityUpController final : public SimpleBaseGravityController {
 public:
  explicit GravityUpController(BattleGrid& grid)
      : SimpleBaseGravityController(grid, Direction::Up) {}
};

}  // namespace Brannick::Core::Battle
