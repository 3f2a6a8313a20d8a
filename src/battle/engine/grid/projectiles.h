#pragma once

#include "battle/engine/core/element_color.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// Plays a tap on a colour tile.
class BaseProjectilesController {
 public:
  // True when the tap was a move.
  bool ParseClickOnColorItem(ISlot& clickedSlot, ColorItem& colorItem);

 protected:
  using MatchedItems = List<Ref<ColorItem>>;

  BaseProjectilesController(IGrid& grid, ICommandsGatherer& commandsGatherer,
                            IBombsController& bombsController)
      : _grid(grid), _commandsGatherer(commandsGatherer), _bombsController(bombsController) {}
  ~BaseProjectilesController() = default;

  // Takes the matched tiles off the grid, with the records that make heroes attack.
  virtual void DestroyMatch(const ISlot& clickedSlot, ElementColor color,
                            const MatchedItems& matched) = 0;

  IGrid& _grid;
  ICommandsGatherer& _commandsGatherer;
  IBombsController& _bombsController;
};

// The whole group attacks once, from the tapped slot.
class OneProjectileController final : public BaseProjectilesController {
 public:
  OneProjectileController(IGrid& grid, ICommandsGatherer& commandsGatherer,
                          IBombsController& bombsController)
      : BaseProjectilesController(grid, commandsGatherer, bombsController) {}

 private:
  void DestroyMatch(const ISlot& clickedSlot, ElementColor color,
                    const MatchedItems& matched) override;
  // Pushes the rest of the board away from where a bomb comes about.
  void RecordMergePush(const ISlot& clickedSlot, const MatchedItems& matched);
};

// Every tile of the group attacks from its own slot.
class MultipleProjectilesController final : public BaseProjectilesController {
 public:
  MultipleProjectilesController(IGrid& grid, ICommandsGatherer& commandsGatherer,
                                IBombsController& bombsController)
      : BaseProjectilesController(grid, commandsGatherer, bombsController) {}

 private:
  void DestroyMatch(const ISlot& clickedSlot, ElementColor color,
                    const MatchedItems& matched) override;
};

}  // namespace Brannick::Core::Battle
