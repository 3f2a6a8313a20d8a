#pragma once

#include "battle/engine/core/element_color.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// Plays a tap on a colour tile.
class BaseProjectilesController {
 public:
  // True when the tap was a move.
  bool ParseClickOnColorItem(Slot& clickedSlot, ColorItem& colorItem);

 protected:
  using MatchedItems = List<Ref<ColorItem>>;

  BaseProjectilesController(BattleGrid& grid, CommandsGatherer& commandsGatherer,
                            IBombsController& bombsController)
      : _grid(grid), _commandsGatherer(commandsGatherer), _bombsController(bombsController) {}
  ~BaseProjectilesController() = default;

  // Takes the matched tiles off the grid, with the records that make heroes attack.
  virtual void DestroyMatch(const Slot& clickedSlot, ElementColor color,
                            const MatchedItems& matched) = 0;

  BattleGrid& _grid;
  CommandsGatherer& _commandsGatherer;
  IBombsController& _bombsController;
};

// The whole group attacks once, from the tapped slot.
class OneProjectileController final : public BaseProjectilesController {
 public:
  OneProjectileController(BattleGrid& grid, CommandsGatherer& commandsGatherer,
                          IBombsController& bombsController)
      : BaseProjectilesController(grid, commandsGatherer, bombsController) {}

 private:
  void DestroyMatch(const Slot& clickedSlot, ElementColor color,
                    const MatchedItems& matched) override;
  // Pushes the rest of the board away from where a bomb comes about.
  void RecordMergePush(const Slot& clickedSlot, const MatchedItems& matched);
};

// Every tile of the group attacks from its own slot.
class MultipleProjectilesController final : public BaseProjectilesController {
 public:
  MultipleProjectilesController(BattleGrid& grid, CommandsGatherer& commandsGatherer,
                                IBombsController& bombsController)
      : BaseProjectilesController(grid, commandsGatherer, bombsController) {}

 private:
  void DestroyMatch(const Slot& clickedSlot, ElementColor color,
                    const MatchedItems& matched) override;
};

}  // namespace Brannick::Core::Battle
