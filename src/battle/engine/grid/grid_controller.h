#pragma once

#include <cstdint>

#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// Plays the taps of a battle on its grid.
class GridController final {
 public:
  // Fills the random places of the start grid.
  GridController(BattleGrid& grid, SimpleBaseGravityController& gravity,
                 IBombsController& bombsController,
                 BaseProjectilesController& projectilesController,
                 PoisonController& poisonController, IGridRandomReplace& gridRandomReplace);

  BattleGrid& Grid() const { return _grid; }
  IBombsController& BombsController() const { return _bombsController; }
  // Taps on colour tiles and bombs.
  std::uint64_t MovesCount() const { return _movesCount; }
  std::uint64_t BombsUsedCount() const { return _bombsUsedCount; }
  SimpleBaseGravityController& Gravity() const { return _gravity; }

  // A tap; its records are in the gatherer.
  Ref<CommandList> ApplyPlayerMove(Point2Int point);
  // Lets items fall and new ones come until the grid rests.
  void ApplyGravityAndGenerateItems(CommandList& commands);
  // Lets everything act that fell to the end; true when something did.
  bool DoActionsWhenReachGridBorder(CommandList& commands);
  // Whether the item can fall no further.
  bool CanInvokeItemActionWhenReachGridBorder(const ItemBase& item) const;

 private:
  // True when the tap was a move.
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
