/*
 * Works out how many hits each blocker takes during an action, then counts them down as the hits
 * are reported. Rewind has to run first, since it fills the columns from the grid and from the
 * commands. After that, DestroyBlockingProjectileItem takes away one hit at a time, and
 * FindBlockingProjectileItem skips blockers whose count has reached 0.
 */
#include "battle/engine/controllers/blocking_projectiles_objects.h"

#include <algorithm>
#include <cstddef>

#include "base/format.h"
#include "battle/combat/skills/grid_behaviours.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/debug.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

BlockingProjectilesObjects::BlockingProjectilesObjects(const BattleGrid& grid)
    : _grid(grid), _columns(static_cast<std::size_t>(grid.Size().X)) {}

// An item that is hit twice and is still on the grid gets 1 + 2 = 3, so it still blocks with 1
// after both hits. An item that is gone after two hits gets 2 and stops blocking at 0.
void BlockingProjectilesObjects::Rewind(const CommandList& commands) {
  for (List<Blocker>& column : _columns)
    column.clear();
  for (const Slot* const slot : _grid.GetAllSlots()) {
    if (!slot->Has<IBlockProjectile>()) continue;
    for (const ItemBase* const item : slot->GetItems<IBlockProjectile>())
      AddItemAtPosition(*item, slot->Position());
  }
  ProcessCommands(commands);
}

void BlockingProjectilesObjects::ProcessCommands(const CommandList& commands) {
  for (const Ref<ICommand>& command : commands) {
    if (const auto* const destroy = command->As<CommandDestroyItem>()) {
      const ItemBase& item = *destroy->ItemToDestroy();
      if (item.Is<IBlockProjectile>()) AddItemAtPosition(item, destroy->Position);
      // Destroying an item can destroy others, whose commands are nested in this one. Without the
      // recursion their hits would be missing from the counts.
      ProcessCommands(*destroy->ChainedCommands);
    } else if (const auto* const useSkill = command->As<CommandUseSkill>()) {
      for (const CommandUseSkill::SkillData& data : useSkill->SkillsData) {
        // Commands chained to skills with any other behaviour are not counted.
        if (data.SkillBehaviour->Class().Is(RemoveOneGridItem::kClass)) {
          ProcessCommands(*data.ChainedCommands);
        }
      }
    }
  }
}

// An entry is identified by item and position together, so one item seen at two positions has two
// separate counts.
void BlockingProjectilesObjects::AddItemAtPosition(const ItemBase& item, Point2Int position) {
  List<Blocker>& column = Column(position);
  const auto found = std::ranges::find_if(column, [&](const Blocker& blocker) {
    return blocker.position == position && blocker.item == &item;
  });
  if (found == column.end()) {
    column.push_back({position, &item, 1});
  } else {
    ++found->count;
  }
}

void BlockingProjectilesObjects::DestroyBlockingProjectileItem(const ItemBase& item,
                                                               Point2Int position) {
  // Only used for the error message, to tell an unknown position from a known position that lacks
  // this item.
  bool isPositionKnown = false;
  for (Blocker& blocker : Column(position)) {
    if (blocker.position != position) continue;
    isPositionKnown = true;
    if (blocker.item != &item) continue;
    --blocker.count;
    return;
  }
  Debug::LogError(
      Base::Format("BlockingProjectiles, can't remove item {0}, at pos: {1}, no such {2} in dict",
                   item.ToString(), position.ToString(), isPositionKnown ? "item" : "position"));
}

std::optional<Point2Int> BlockingProjectilesObjects::FindBlockingProjectileItem(
    Point2Int start) const {
  std::optional<Point2Int> nearest;
  for (const Blocker& blocker : _columns[static_cast<std::size_t>(start.X)]) {
    // Y gets smaller towards the top, and the start slot itself counts. From Y = 5 with blockers
    // at 1 and 4, the result is 4, and then 1 once the count at 4 is used up.
    const bool isOnTheWay = blocker.count > 0 && blocker.position.Y <= start.Y;
    if (isOnTheWay && (!nearest || blocker.position.Y > nearest->Y)) nearest = blocker.position;
  }
  return nearest;
}

List<BlockingProjectilesObjects::Blocker>& BlockingProjectilesObjects::Column(Point2Int position) {
  return _columns[static_cast<std::size_t>(position.X)];
}

}  // namespace Brannick::Core::Battle
