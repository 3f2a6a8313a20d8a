/*
 * Turns a tap on a slot into a move and returns the records of what happened. The top item of the
 * slot decides whether the projectiles controller or the bombs controller plays the tap. After a
 * valid move, poison spreads, items fall and generators refill the grid until it rests. Records
 * reach the shared CommandsGatherer either directly or through a CommandList that is added when
 * its step is done.
 */
#include "battle/engine/grid/grid_controller.h"

#include <algorithm>

#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/debug.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/gravity.h"
#include "battle/engine/grid/grid_random_replace.h"
#include "battle/engine/grid/poison_controller.h"
#include "battle/engine/grid/projectiles.h"

namespace Brannick::Core::Battle {

namespace {

// This is far more than a board needs to fill up. The limit stops generators that never fill their
// slot.
constexpr std::size_t kRefillRoundsPerSlot = 20;

}  // namespace

GridController::GridController(BattleGrid& grid, SimpleBaseGravityController& gravity,
                               IBombsController& bombsController,
                               BaseProjectilesController& projectilesController,
                               PoisonController& poisonController,
                               IGridRandomReplace& gridRandomReplace)
    : _grid(grid),
      _gravity(gravity),
      _bombsController(bombsController),
      _projectilesController(projectilesController),
      _poisonController(poisonController),
      _commandsGatherer(grid.CommandsGatherer()) {
  // The replacer is used here alone and isn't stored, so it may end with the constructor call. The
  // other references must outlive the controller.
  gridRandomReplace.ReplaceRandomItems(grid);
}

Ref<CommandList> GridController::ApplyPlayerMove(Point2Int point) {
  _commandsGatherer.Clear();
  _commandsGatherer.Record<CommandStartGridActions>();
  if (Slot* const slot = _grid.GetSlot(point)) {
    // After a false result nothing falls and nothing is refilled, yet a tap on a lone colour tile
    // has already been counted as a move.
    if (ParseClickOnSlot(*slot)) FinishMove();
  } else {
    _commandsGatherer.Record<CommandWrongClickOnGrid>(nullptr, point);
  }
  _commandsGatherer.Record<CommandEndGridActions>();
  return _commandsGatherer.GetCommands();
}

bool GridController::ParseClickOnSlot(Slot& slot) {
  // A colour tile under an overlay such as Ice isn't the top item, so tapping it is recorded as a
  // wrong click. The Ref keeps the item alive if the tap destroys it.
  const Ref<ItemBase> top = slot.GetTopItem();
  if (ColorItem* const tile = top ? top->As<ColorItem>() : nullptr) {
    CountMove();
    return _projectilesController.ParseClickOnColorItem(slot, *tile);
  }
  if (BombBase* const bomb = top ? top->As<BombBase>() : nullptr) {
    CountMove();
    ParseClickOnBomb(slot, *bomb);
    return true;
  }
  _commandsGatherer.Record<CommandWrongClickOnGrid>(top, slot.Position());
  return false;
}

void GridController::CountMove() {
  ++_movesCount;
  _commandsGatherer.Record<CommandChangeMovesCounter>(_movesCount);
}

void GridController::ParseClickOnBomb(Slot& slot, BombBase& bomb) {
  ++_bombsUsedCount;
  SlotsList touching;
  // Collected before the bombs controller runs, while the tapped bomb is still in its slot.
  _grid.GetMatchedItems<BombBase>(touching, slot, bomb, true);
  const Ref<CommandList> commands = CommandList::New();
  _bombsController.ParseClickOnBomb(*this, slot, touching, *commands);
  _commandsGatherer.AddCommands(*commands);
}

void GridController::FinishMove() {
  _commandsGatherer.Record<CommandGridGravity>();
  const Ref<CommandList> commands = CommandList::New();
  _poisonController.SpreadPoison(*commands);
  ApplyGravityAndGenerateItems(*commands);
  // Has to follow the refill and a possible reshuffle, because both change which tiles lie where.
  _bombsController.Config().RebuildBombIconsCache(_grid.GetItems<ColorItem>(), *commands,
                                                  _commandsGatherer);
  _commandsGatherer.AddCommands(*commands);
  _commandsGatherer.Record<CommandRefreshHint>(_grid.GetItems<ItemBase>());
}

void GridController::ApplyGravityAndGenerateItems(CommandList& commands) {
  // A grid of 64 slots gets 20 * 64 = 1280 refill rounds; the next gravity pass finds 0 and stops
  // the loop.
  std::size_t rounds = kRefillRoundsPerSlot * _grid.GetAllSlots().size();
  // Border actions run only in a round in which the generators created nothing, as || skips them
  // otherwise. An action leads to another round, so that items can fall into the slots it freed.
  do {
    _gravity.ApplyGravity(commands);
    if (rounds-- == 0) {
      Debug::LogError("The generators never fill the grid; refilling was stopped.");
      break;
    }
  } while (_grid.GenerateItems(commands) || DoActionsWhenReachGridBorder(commands));
  if (!_grid.IsColorMatchPossible()) _grid.ReshuffleColorItems(commands);
}

bool GridController::DoActionsWhenReachGridBorder(CommandList& commands) {
  // Actions can destroy items, so the loop works on its own list of references.
  ItemList items;
  for (ItemBase* const item : _grid.GetItems<IDoActionWhenReachGridBorder>())
    items.push_back(item);
  bool acted = false;
  for (const Ref<ItemBase>& item : items) {
    if (item->IsDestroyed() || item->ExecutedActionWhenReachGridBorder()) continue;
    if (!CanInvokeItemActionWhenReachGridBorder(*item)) continue;
    item->DoActionWhenReachGridBorder(commands);
    acted = true;
  }
  return acted;
}

bool GridController::CanInvokeItemActionWhenReachGridBorder(const ItemBase& item) const {
  return std::ranges::all_of(item.Slots(), [&](const Slot* slot) {
    const Slot* const next = _grid.GetNearestSlot(*slot, _gravity.GravityDirection());
    // An item of 2x2 has slots whose neighbour is covered by the item itself. These don't count as
    // an obstacle.
    if (!next || std::ranges::find(item.Slots(), next) != item.Slots().end()) return true;
    return next->SlotState() != SlotState::Hole &&
           next->GetItems({&ItemsGenerator::kClass}).empty();
  });
}

}  // namespace Brannick::Core::Battle
