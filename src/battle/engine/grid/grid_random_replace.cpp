/*
 * Fills the RandomItem placeholders of a start grid with generated items. The default way does
 * this once. The smart way saves the grid, repeats the same replacement from that state, rates
 * each result by its number of isolated colour tiles and puts the best one back. Only the records
 * of the result that stays reach the CommandsGatherer.
 */
#include "battle/engine/grid/grid_random_replace.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items.h"

namespace Brannick::Core::Battle {

namespace {

// Replaces the RandomItem placeholders, and makes sure that a move is possible.
Ref<CommandList> Replace(BattleGrid& grid) {
  for (Slot* const slot : grid.GetSlotsWithItem<RandomItem>()) {
    // The placeholder has to go first, since a slot holds at most one item on each layer. If the
    // generator returns null, the slot stays without a new item.
    slot->RemoveItem(*slot->GetItem<RandomItem>());
    const Ref<ItemBase> item = grid.DefaultItemsGenerator().GenerateItem(grid.Random());
    if (item) grid.AddItem(slot->Position(), *item);
  }
  Ref<CommandList> commands = CommandList::New();
  if (!grid.IsColorMatchPossible()) grid.ReshuffleColorItems(*commands);
  return commands;
}

}  // namespace

void GridRandomReplaceDefault::ReplaceRandomItems(BattleGrid& grid) {
  grid.CommandsGatherer().AddCommands(*Replace(grid));
}

GridRandomReplaceSmart::GridRandomReplaceSmart(std::uint32_t attempts,
                                               std::uint32_t targetOneBlocks)
    : _attempts(std::min(attempts, kMaxAttempts)), _targetOneBlocks(targetOneBlocks) {}

void GridRandomReplaceSmart::ReplaceRandomItems(BattleGrid& grid) {
  if (UseDefaultAlgorithm()) return GridRandomReplaceDefault().ReplaceRandomItems(grid);
  const auto distance = [&](std::int64_t oneBlocks) {
    return std::abs(oneBlocks - _targetOneBlocks);
  };
  const GridState start = Save(grid);
  GridState best;
  // The first attempt always runs, so best is filled before it is read. With a target of 4 and
  // counts of 9, 5 and 0, the second result stays best, because 0 is 4 away and 5 only 1. A count
  // of 3 would replace it and end the loop, being below the target.
  for (std::uint32_t i = 0; i == 0 || (i < _attempts && best.OneBlocks > _targetOneBlocks); ++i) {
    if (i > 0) Restore(grid, start);
    Ref<CommandList> commands = Replace(grid);
    const std::int64_t oneBlocks = CountOneBlocks(grid);
    // On a tie the later result wins.
    if (i > 0 && distance(oneBlocks) > distance(best.OneBlocks)) continue;
    best = Save(grid);
    best.Commands = std::move(commands);
    best.OneBlocks = oneBlocks;
  }
  // The grid still shows the last attempt, which may have been a worse one.
  Restore(grid, best);
  grid.CommandsGatherer().AddCommands(*best.Commands);
}

std::int64_t GridRandomReplaceSmart::CountOneBlocks(const BattleGrid& grid) {
  return std::ranges::count_if(grid.GetAllSlots(), [&](const Slot* slot) {
    return slot->Has<ColorItem>() && !grid.IsInColorGroup(*slot);
  });
}

// Keeps references to the items and doesn't copy them. This also keeps the placeholders alive
// after Replace has taken them off the grid.
GridRandomReplaceSmart::GridState GridRandomReplaceSmart::Save(const BattleGrid& grid) {
  GridState state;
  state.GridData.reserve(grid.GetAllSlots().size());
  for (const Slot* const slot : grid.GetAllSlots()) {
    InlineList<Ref<ItemBase>, 3>& items = state.GridData.emplace_back();
    for (ItemBase* const item : slot->GetItems())
      items.push_back(item);
  }
  return state;
}

void GridRandomReplaceSmart::Restore(const BattleGrid& grid, const GridState& state) {
  for (Slot* const slot : grid.GetAllSlots()) {
    for (ItemBase* const item : slot->GetItems())
      slot->RemoveItem(*item);
  }
  // GridData has one entry for each slot in the order of GetAllSlots, so the index links the two.
  for (std::size_t i = 0; i < state.GridData.size(); ++i) {
    for (const Ref<ItemBase>& item : state.GridData[i])
      grid.GetAllSlots()[i]->AddItem(*item);
  }
}

}  // namespace Brannick::Core::Battle
