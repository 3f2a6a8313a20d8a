#pragma once

#include <cstdint>

#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// Carries out the player's taps on the grid of a battle.
class GridController final {
 public:
  // Also replaces the RandomItem placeholders of the start grid.
  GridController(BattleGrid& grid, SimpleBaseGravityController& gravity,
                 IBombsController& bombsController,
                 BaseProjectilesController& projectilesController,
                 PoisonController& poisonController, IGridRandomReplace& gridRandomReplace);

  BattleGrid& Grid() const { return _grid; }
  IBombsController& BombsController() const { return _bombsController; }
  // Counts taps on colour tiles and bombs, even on a tile that has no group.
  std::uint64_t MovesCount() const { return _movesCount; }
  std::uint64_t BombsUsedCount() const { return _bombsUsedCount; }
  SimpleBaseGravityController& Gravity() const { return _gravity; }

  // Carries out a tap. Returns the records of what happened, which the CommandsGatherer has, too.
  Ref<CommandList> ApplyPlayerMove(Point2Int point);
  // Lets items fall and generators create new ones until nothing changes any more. Then reshuffles
  // the colour tiles if none of them can be matched.
  void ApplyGravityAndGenerateItems(CommandList& commands);
  // Carries out the actions of items that have reached the end of the grid. Returns true if there
  // were any.
  bool DoActionsWhenReachGridBorder(CommandList& commands);
  // Whether the item has reached the end of the grid. The result is only correct after gravity was
  // applied, and if the item isn't pinned.
  bool CanInvokeItemActionWhenReachGridBorder(const ItemBase& item) const;

 private:
  // Returns true if the tap was a valid move.
  bool ParseClickOnSlot(Slot& slot);
  void ParseClickOnBomb(Slot& slot, BombBase& bomb);
  void CountMove();
  void FinishMove();

  BattleGrid& _grid;
  SimpleBaseGravityController& _gravity;
  IBombsController& _bombsController;
  BaseProjectilesController& _projectilesController;
  PoisonController& _poisonController;
  CommandsGatherer& _commandsGatherer;
  std::uint64_t _movesCount = 0;
  std::uint64_t _bombsUsedCount = 0;
};

}  // namespace Brannick::Core::Battle
