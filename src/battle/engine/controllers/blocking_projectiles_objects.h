#pragma once

#include <cstdint>
#include <optional>

#include "battle/engine/core/forward.h"
#include "battle/engine/core/point2int.h"

namespace Brannick::Core::Battle {

// Tracks which items still stop projectiles, while the events of an action are processed one after
// another. The grid can't tell, because it already shows the state after the whole action.
class BlockingProjectilesObjects final {
 public:
  explicit BlockingProjectilesObjects(const BattleGrid& grid);

  // Goes back to the start of the action, when the items that were destroyed in it still existed.
  // `commands` contains the events of the action.
  void Rewind(const CommandList& commands);
  void DestroyBlockingProjectileItem(const ItemBase& item, Point2Int position);
  // Returns the position of the first blocker between a slot and the top of its column.
  std::optional<Point2Int> FindBlockingProjectileItem(Point2Int start) const;

 private:
  struct Blocker {
    Point2Int position;
    const ItemBase* item;
    std::int32_t count;  // hits still to come in this action, plus 1 if the item survives them
  };

  void AddItemAtPosition(const ItemBase& item, Point2Int position);
  void ProcessCommands(const CommandList& commands);
  List<Blocker>& Column(Point2Int position);

  const BattleGrid& _grid;
  List<List<Blocker>> _columns;
};

}  // namespace Brannick::Core::Battle
