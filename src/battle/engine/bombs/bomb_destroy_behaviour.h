#pragma once

#include <cstddef>
#include <span>

#include "battle/engine/bombs/bombs_controller.h"

namespace Brannick::Core::Battle {

class ColorCrossBomb;

// The steps that every blast is made of.
struct BombDestroyBehaviourHelper {
  // Whether a line bomb turns when the blast of another bomb reaches it: it does along its own
  // line.
  static bool NeedToRotate(const BombBase& originalBomb, const DiodeBomb& bombToDestroy);
  // The same for a skill that clears a line.
  static bool NeedToRotate(const ISkillBehaviour* removeItemsSkill, const DiodeBomb& bombToDestroy);
  // Puts the turned bomb in its place, with the records for it.
  static Ref<DiodeBomb> RotateBomb(DiodeBomb& bomb, CommandList& commands);

  // The first slot of each item that is on the grid.
  static SlotsList GetSlots(std::span<const Ref<ItemBase>> items);
  static void RecordImpulse(const BombBase& bomb, CommandList& commands);
  // Destroys the items from the last to the first; the bombs among them stay in the list.
  static void DestroyItems(ItemList& items, CommandList& commands);
  // What stands next to the tiles of a colour bomb reacts as to a match of its colour.
  static void ReactToColorBomb(const BombBase& bomb, std::span<Slot* const> slots,
                               CommandList& commands);
  // The new bombs in the slots that are free for them.
  static List<Ref<BombBase>> ReplaceItemsWithBombs(const ColorCrossBomb& colorCrossBomb,
                                                   std::span<Slot* const> slots,
                                                   CommandList& commands);
};

// The whole chain happens on the standing board. What a bomb sets off is chained to its record.
class BombDestroyBehaviourWithoutGravityController final : public IBombDestroyBehaviourController {
 public:
  explicit BombDestroyBehaviourWithoutGravityController(const IBombsControllerConfig& config)
      : _rotateDiodeBomb(config.RotateDiodeBomb()) {}

  void ParseDestroy(GridController& gridController, BombBase* bomb, CommandList& commands) override;

 private:
  // From the last to the first.
  void DestroyBombs(GridController& gridController, const BombBase& initialBomb,
                    const ItemList& bombs, CommandList& chainedCommands);

  bool _rotateDiodeBomb;
};

// The board falls and fills up after every bomb, before those that it hit go off from where they
// stand then. The records follow one another. It is no variant of the chain above: what stands next
// to the tiles of a colour bomb reacts before they are gone, line bombs wait for their turn, and
// one that turned pushes nothing.
class BombDestroyBehaviourWithGravityController final : public IBombDestroyBehaviourController {
 public:
  explicit BombDestroyBehaviourWithGravityController(const IBombsControllerConfig& config)
      : _rotateDiodeBomb(config.RotateDiodeBomb()) {}

  void ParseDestroy(GridController& gridController, BombBase* bomb, CommandList& commands) override;

 private:
  struct Chain {
    GridController& gridController;
    CommandList& commands;
    std::size_t bombsLeft;  // that may still go off
  };

  void Destroy(Chain& chain, BombBase& bomb);
  void RotateDestroy(Chain& chain, DiodeBomb& bomb);
  // Lets the board settle, then sets off the bombs that were hit, from the last to the first.
  void DestroyBombs(Chain& chain, const BombBase& initialBomb, const ItemList& bombs);

  bool _rotateDiodeBomb;
};

}  // namespace Brannick::Core::Battle
