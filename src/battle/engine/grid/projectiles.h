#pragma once

#include "battle/engine/core/element_color.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// Carries out a tap on a colour tile.
class BaseProjectilesController {
 public:
  // Returns true if the tap was a valid move.
  bool ParseClickOnColorItem(Slot& clickedSlot, ColorItem& colorItem);

 protected:
  using MatchedItems = List<Ref<ColorItem>>;

  BaseProjectilesController(BattleGrid& grid, CommandsGatherer& commandsGatherer,
                            IBombsController& bombsController)
      : _grid(grid), _commandsGatherer(commandsGatherer), _bombsController(bombsController) {}
  ~BaseProjectilesController() = default;

  // Removes the matched tiles from the grid, and records this. The heroes then attack according to
  // these records.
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
  // Records that all other items are pushed away from the slot in which a bomb is created.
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
