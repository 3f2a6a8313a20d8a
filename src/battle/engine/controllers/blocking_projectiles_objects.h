#pragma once

#include <cstdint>
#include <optional>

#include "battle/engine/core/forward.h"
#include "battle/engine/core/point2int.h"

namespace Brannick::Core::Battle {

// The items that stop projectiles, as they stand while the records of an action are walked. The
// grid already shows the end of the action.
class BlockingProjectilesObjects final {
 public:
  explicit BlockingProjectilesObjects(const BattleGrid& grid);

  // Goes back to the start of the action: what its records destroyed stands again.
  void Rewind(const CommandList& commands);
  void DestroyBlockingProjectileItem(const ItemBase& item, Point2Int position);
  // The first blocker on the way from a slot to the top of its column.
  std::optional<Point2Int> FindBlockingProjectileItem(Point2Int start) const;

 private:
  struct Blocker {
    Point2Int position;
    const ItemBase* item;
    std::int32_t count;  // the hits that it takes in this action, and one more if it stays
  };

  void AddItemAtPosition(const ItemBase& item, Point2Int position);
  void ProcessCommands(const CommandList& commands);
  List<Blocker>& Column(Point2Int position);

  const BattleGrid& _grid;
  List<List<Blocker>> _columns;
};

}  // namespace Brannick::Core::Battle
