/*
 * Turns matches into bombs, and taps on bombs into explosions. A match that is large enough gets
 * its bomb from the config, and the bomb is put on the grid. A tap with merging first replaces the
 * bombs in the given slots with one combination in the tapped slot, if there is one. With or
 * without merging, the tap ends in the same destroy step, which works on whatever bomb the tapped
 * slot holds by then.
 */
#include "battle/engine/bombs/bombs_controllers.h"

#include "base/sort.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

namespace {

// Returns the combination of the two bombs with the highest priority, or null.
Ref<BombBase> FindBestCombo(List<Ref<BombBase>> bombs) {
  if (bombs.size() < 2) return nullptr;
  // Bombs of equal priority keep the order of the slots, which can decide the colour: if two line
  // bombs lead the list, the first one gives its colour to the cross bomb. The list is a copy, so
  // the caller's order stays as it was.
  Base::StableSort(bombs, [](const Ref<BombBase>& a, const Ref<BombBase>& b) -> bool {
    return a->GetPriorityWhenMerge() > b->GetPriorityWhenMerge();
  });
  return BombsControllerWithCombinations::GetBombType(*bombs[0], *bombs[1]);
}

}  // namespace

void BombsControllerBase::TrySpawnBomb(Slot& slot, ColorItem& item, std::int64_t matches) {
  if (matches < GetMatchesCountToSpawnBomb()) return;
  const Ref<ItemBase> bomb = _config.GetBomb(item, matches);
  // Without a bomb for this size, or if the grid doesn't take it, no creation is recorded.
  if (!bomb || !_grid.AddItem(slot.Position(), *bomb)) return;
  _grid.CommandsGatherer().Record<CommandCreateItem>(bomb, slot.Position(), false, false);
}

void BombsControllerBase::DestroyBomb(GridController& gridController, const Slot& slot,
                                      CommandList& commands) {
  _bombDestroyBehaviour.ParseDestroy(gridController, slot.GetItem<BombBase>(), commands);
}

void BombsControllerWithCombinations::ParseClickOnBomb(GridController& gridController,
                                                       Slot& clickedSlot,
                                                       std::span<Slot* const> slots,
                                                       CommandList& commands) {
  List<Ref<BombBase>> bombs;
  for (const Slot* const slot : slots) {
    if (BombBase* const bomb = slot->GetItem<BombBase>()) bombs.push_back(bomb);
  }
  if (const Ref<BombBase> combination = FindBestCombo(bombs)) {
    SpawnBombsCombination(clickedSlot, bombs, *combination, commands);
  }
  // After a merge the clicked slot holds the combination, so that is what goes off here.
  DestroyBomb(gridController, clickedSlot, commands);
}

void BombsControllerWithCombinations::SpawnBombsCombination(const Slot& clickedSlot,
                                                            const List<Ref<BombBase>>& bombs,
                                                            BombBase& combination,
                                                            CommandList& commands) {
  CommandsGatherer& gatherer = _grid.CommandsGatherer();
  gatherer.RecordInto<CommandMergeBombs>(commands, bombs, clickedSlot.Position());
  // All the bombs are removed, not just the two that chose the combination: of three, the third
  // goes too.
  for (const Ref<BombBase>& bomb : bombs) {
    // Read before the removal, because an item that has left the grid has no slots.
    const Point2Int position = bomb->Slots().front()->Position();
    _grid.RemoveItem(position, *bomb);
    gatherer.RecordInto<CommandRemoveItem>(commands, bomb, position);
  }
  _grid.AddItem(clickedSlot.Position(), combination);
  gatherer.RecordInto<CommandCreateItem>(commands, &combination, clickedSlot.Position(), false,
                                         false);
}

// The result depends on the order: a line bomb in first place gives a cross bomb whatever the
// second is, but a radial bomb followed by a colour bomb gives null.
Ref<BombBase> BombsControllerWithCombinations::GetBombType(const BombBase& first,
                                                           const BombBase& second) {
  const DiodeBomb* const secondLine = second.As<DiodeBomb>();
  const bool isSecondRadial = second.Is<RadialBomb>();
  if (const DiodeBomb* const line = first.As<DiodeBomb>()) return New<CrossBomb>(line->Color());
  if (first.Is<RadialBomb>()) {
    if (secondLine) return New<BigCrossBomb>(secondLine->Color());
    if (isSecondRadial) return New<GiantBomb>();
  }
  if (const ColorBomb* const color = first.As<ColorBomb>()) {
    if (secondLine) return New<ColorCrossBomb>(color->Color());
    if (isSecondRadial) return New<ColorRadialBomb>(color->Color());
    if (second.Is<ColorBomb>()) return New<GiantColorBomb>();
  }
  return nullptr;
}

void BombsControllerWithoutCombinations::ParseClickOnBomb(GridController& gridController,
                                                          Slot& clickedSlot, std::span<Slot* const>,
                                                          CommandList& commands) {
  DestroyBomb(gridController, clickedSlot, commands);
}

}  // namespace Brannick::Core::Battle
