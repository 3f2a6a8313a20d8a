#pragma once

#include <cstdint>

#include "battle/engine/core/direction.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

class IGravity {
 public:
  virtual Direction GravityDirection() const = 0;
  // One pass; true when an item moved.
  virtual bool ApplyGravity(CommandList& commands) = 0;

 protected:
  ~IGravity() = default;
};

// Plays a tap on a colour tile.
class IProjectilesController {
 public:
  // True when the tap was a move.
  virtual bool ParseClickOnColorItem(ISlot& clickedSlot, ColorItem& colorItem) = 0;

 protected:
  ~IProjectilesController() = default;
};

class IPoisonController {
 public:
  virtual void SpreadPoison(CommandList& commands) = 0;

 protected:
  ~IPoisonController() = default;
};

// Fills the random places of a start grid.
class IGridRandomReplace {
 public:
  virtual void ReplaceRandomItems(IGrid& grid) = 0;

 protected:
  ~IGridRandomReplace() = default;
};

class IGridController {
 public:
  virtual IGrid& Grid() const = 0;
  virtual IBombsController& BombsController() const = 0;
  virtual std::uint64_t MovesCount() const = 0;
  virtual std::uint64_t BombsUsedCount() const = 0;
  virtual IGravity& Gravity() const = 0;
  // A tap; its records are in the gatherer.
  virtual Ref<CommandList> ApplyPlayerMove(Point2Int point) = 0;
  // Lets items fall and new ones come until the grid rests.
  virtual void ApplyGravityAndGenerateItems(CommandList& commands) = 0;

 protected:
  ~IGridController() = default;
};

}  // namespace Brannick::Core::Battle
