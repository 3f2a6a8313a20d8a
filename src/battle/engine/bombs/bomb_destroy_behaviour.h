#pragma once

#include <cstddef>
#include <span>

#include "battle/engine/bombs/bombs_controller.h"

namespace Brannick::Core::Battle {

class ColorCrossBomb;

// The steps of a blast. Skills that clear a line use some of them, too.
struct BombDestroyBehaviourHelper {
  // Whether a line bomb turns when another bomb hits it. It does if the blast runs along the row or
  // column that the line bomb would clear.
  static bool NeedToRotate(const BombBase& originalBomb, const DiodeBomb& bombToDestroy);
  // Whether a line bomb turns when a skill hits it. It does if the skill clears the same row or
  // column as the bomb would.
  static bool NeedToRotate(const ISkillBehaviour* removeItemsSkill, const DiodeBomb& bombToDestroy);
  // Replaces the bomb with one for the other direction, and records this in `commands`.
  static Ref<DiodeBomb> RotateBomb(DiodeBomb& bomb, CommandList& commands);

  // Returns the first slot of each item that is on the grid.
  static SlotsList GetSlots(std::span<const Ref<ItemBase>> items);
  static void RecordImpulse(const BombBase& bomb, CommandList& commands);
  // Destroys all items except bombs, the last one first. Only the bombs stay in the list.
  static void DestroyItems(ItemList& items, CommandList& commands);
  // If `bomb` is a colour bomb, items next to `slots` react as if the tiles in these slots had been
  // matched.
  static void ReactToColorBomb(const BombBase& bomb, std::span<Slot* const> slots,
                               CommandList& commands);
  // Creates a bomb in each slot that has room for it, and returns the new bombs.
  static List<Ref<BombBase>> ReplaceItemsWithBombs(const ColorCrossBomb& colorCrossBomb,
                                                   std::span<Slot* const> slots,
                                                   CommandList& commands);
};

// Carries out a chain reaction during which no items fall. The record of a bomb contains the
// records of the bombs that it sets off. But if a ColorCrossBomb creates bombs, their records
// follow after its own.
class BombDestroyBehaviourWithoutGravityController final : public IBombDestroyBehaviourController {
 public:
  explicit BombDestroyBehaviourWithoutGravityController(const IBombsControllerConfig& config)
      : _rotateDiodeBomb(config.RotateDiodeBomb()) {}

  void ParseDestroy(GridController& gridController, BombBase* bomb, CommandList& commands) override;

 private:
  // Sets off the last bomb first.
  void DestroyBombs(GridController& gridController, const BombBase& initialBomb,
                    const ItemList& bombs, CommandList& chainedCommands);

  bool _rotateDiodeBomb;
};

// Carries out a chain reaction in which items fall and new ones fill the board after every bomb.
// The bombs that were hit go off after that, from their new places. Other differences from
// BombDestroyBehaviourWithoutGravityController:
// - All bombs are recorded one after another in a single list.
// - Items next to a colour bomb's tiles react before the tiles are destroyed.
// - Line bombs don't go off before other bombs.
// - If a hit has turned a line bomb, its explosion doesn't push other items.
class BombDestroyBehaviourWithGravityController final : public IBombDestroyBehaviourController {
 public:
  explicit BombDestroyBehaviourWithGravityController(const IBombsControllerConfig& config)
      : _rotateDiodeBomb(config.RotateDiodeBomb()) {}

  void ParseDestroy(GridController& gridController, BombBase* bomb, CommandList& commands) override;

 private:
  struct Chain {
    GridController& gridController;
    CommandList& commands;
    std::size_t bombsLeft;  // how many more may go off
  };

  void Destroy(Chain& chain, BombBase& bomb);
  void RotateDestroy(Chain& chain, DiodeBomb& bomb);
  // Lets the board settle, then sets off the bombs that were hit, from the last to the first.
  void DestroyBombs(Chain& chain, const BombBase& initialBomb, const ItemList& bombs);

  bool _rotateDiodeBomb;
};

}  // namespace Brannick::Core::Battle
