#include "battle/engine/bombs/bomb_destroy_behaviour.h"

#include <algorithm>
#include <ranges>

#include "battle/combat/skills/grid_behaviours.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/debug.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_controller.h"

namespace Brannick::Core::Battle {

namespace {

using Helper = BombDestroyBehaviourHelper;

// A chain reaction ends after this many bombs for each slot of the board. Otherwise, it could go on
// forever, because new bombs can fall onto the board.
constexpr std::size_t kBombsPerSlot = 5;

CommandsGatherer& GathererOf(const BombBase& bomb) {
  return bomb.CurrentSlot()->Grid().CommandsGatherer();
}

}  // namespace

bool BombDestroyBehaviourHelper::NeedToRotate(const BombBase& originalBomb,
                                              const DiodeBomb& bombToDestroy) {
  if (!originalBomb.Is<DiodeBomb>() && !originalBomb.Is<CrossBomb>()) return false;
  const Point2Int from = originalBomb.CurrentSlot()->Position();
  const Point2Int to = bombToDestroy.Slots().front()->Position();
  return bombToDestroy.Is<VerticalBomb>() ? to.Y != from.Y : to.X != from.X;
}

bool BombDestroyBehaviourHelper::NeedToRotate(const ISkillBehaviour* removeItemsSkill,
                                              const DiodeBomb& bombToDestroy) {
  if (!removeItemsSkill) return false;
  return bombToDestroy.Is<VerticalBomb>() ? removeItemsSkill->Is<RemoveOneGridColumn>()
                                          : removeItemsSkill->Is<RemoveOneGridRow>();
}

Ref<DiodeBomb> BombDestroyBehaviourHelper::RotateBomb(DiodeBomb& bomb, CommandList& commands) {
  const Slot& slot = *bomb.Slots().front();
  BattleGrid& grid = slot.Grid();
  Ref<DiodeBomb> rotated = bomb.GetRotatedBomb();
  grid.RemoveItem(slot.Position(), bomb);
  grid.AddItem(slot.Position(), *rotated);
  CommandsGatherer& gatherer = grid.CommandsGatherer();
  gatherer.RecordInto<CommandRemoveItem>(commands, &bomb, slot.Position());
  gatherer.RecordInto<CommandCreateItem>(commands, rotated, slot.Position(), false, true);
  return rotated;
}

SlotsList BombDestroyBehaviourHelper::GetSlots(std::span<const Ref<ItemBase>> items) {
  SlotsList slots;
  slots.reserve(items.size());
  for (const Ref<ItemBase>& item : items) {
    if (!item->Slots().empty()) slots.push_back(item->Slots().front());
  }
  return slots;
}

void BombDestroyBehaviourHelper::RecordImpulse(const BombBase& bomb, CommandList& commands) {
  const Slot& center = *bomb.CurrentSlot();
  const std::span<Slot* const> slots = center.Grid().GetAllSlots();
  RecordedItems<ItemBase> pushed;
  pushed.reserve(slots.size());
  for (const Slot* const slot : slots) {
    if (ItemBase* const top = slot->GetTopItem()) pushed.push_back(top);
  }
  GathererOf(bomb).RecordInto<CommandImpulseItem>(commands, std::move(pushed), center.Position(),
                                                  bomb.GetImpulseType());
}

void BombDestroyBehaviourHelper::DestroyItems(ItemList& items, CommandList& commands) {
  for (const Ref<ItemBase>& item : items | std::views::reverse) {
    if (!item->Is<BombBase>()) item->Destroy(true, &commands);
  }
  std::erase_if(items, [](const Ref<ItemBase>& item) { return !item->Is<BombBase>(); });
}

void BombDestroyBehaviourHelper::ReactToColorBomb(const BombBase& bomb,
                                                  std::span<Slot* const> slots,
                                                  CommandList& commands) {
  const ColorBomb* const colorBomb = bomb.As<ColorBomb>();
  if (!colorBomb) return;
  bomb.CurrentSlot()->Grid().MatchReaction(colorBomb->Color(), slots, &commands);
}

List<Ref<BombBase>> BombDestroyBehaviourHelper::ReplaceItemsWithBombs(
    const ColorCrossBomb& colorCrossBomb, std::span<Slot* const> slots, CommandList& commands) {
  List<Ref<BombBase>> bombs;
  for (const Slot* const slot : slots) {
    BattleGrid& grid = slot->Grid();
    Ref<BombBase> bomb = colorCrossBomb.GetBombInstance(grid.Random());
    // The slot may still be occupied, for example by an iron shield that has only lost its gem.
    if (!grid.AddItem(slot->Position(), *bomb)) continue;
    grid.CommandsGatherer().RecordInto<CommandCreateItem>(commands, bomb, slot->Position(), false,
                                                          false);
    bombs.push_back(std::move(bomb));
  }
  return bombs;
}

void BombDestroyBehaviourWithoutGravityController::ParseDestroy(GridController& gridController,
                                                                BombBase* bomb,
                                                                CommandList& commands) {
  if (!bomb || bomb->Slots().empty()) return;
  const Ref<BombBase> keepAlive(bomb);
  bomb->RemoveItem();
  ItemList items = bomb->GetItemsToDestroy();
  const SlotsList slots = Helper::GetSlots(items);

  const Ref<CommandList> chained = CommandList::New();
  Helper::RecordImpulse(*bomb, *chained);
  Helper::DestroyItems(items, *chained);
  if (_rotateDiodeBomb) {
    // The list is processed from its end, so line bombs are moved there to go off first.
    std::ranges::stable_partition(items,
                                  [](const Ref<ItemBase>& item) { return !item->Is<DiodeBomb>(); });
  }
  DestroyBombs(gridController, *bomb, items, *chained);
  Helper::ReactToColorBomb(*bomb, slots, *chained);
  GathererOf(*bomb).RecordInto<CommandDestroyItem>(commands, bomb, bomb->CurrentSlot()->Position(),
                                                   chained);

  if (const ColorCrossBomb* const colorCrossBomb = bomb->As<ColorCrossBomb>()) {
    for (const Ref<BombBase>& each :
         Helper::ReplaceItemsWithBombs(*colorCrossBomb, slots, commands)) {
      ParseDestroy(gridController, each.get(), commands);
    }
  }
}

void BombDestroyBehaviourWithoutGravityController::DestroyBombs(GridController& gridController,
                                                                const BombBase& initialBomb,
                                                                const ItemList& bombs,
                                                                CommandList& chainedCommands) {
  for (const Ref<ItemBase>& item : bombs | std::views::reverse) {
    if (item->Slots().empty()) continue;  // the bomb has already gone off
    DiodeBomb* const lineBomb = _rotateDiodeBomb ? item->As<DiodeBomb>() : nullptr;
    if (!lineBomb || !Helper::NeedToRotate(initialBomb, *lineBomb)) {
      ParseDestroy(gridController, item->As<BombBase>(), chainedCommands);
      continue;
    }
    const Slot& slot = *lineBomb->Slots().front();
    const Ref<CommandList> rotation = CommandList::New();
    const Ref<DiodeBomb> rotated = Helper::RotateBomb(*lineBomb, *rotation);
    ParseDestroy(gridController, rotated.get(), *rotation);
    slot.Grid().CommandsGatherer().RecordInto<CommandRotateDiodeBomb>(
        chainedCommands, lineBomb, slot.Position(), false, rotation);
  }
}

void BombDestroyBehaviourWithGravityController::ParseDestroy(GridController& gridController,
                                                             BombBase* bomb,
                                                             CommandList& commands) {
  if (!bomb) return;
  Chain chain{gridController, commands, kBombsPerSlot * gridController.Grid().GetAllSlots().size()};
  Destroy(chain, *bomb);
  if (chain.bombsLeft == 0)
    Debug::LogError("The generators keep a chain of bombs going; the rest of it is skipped.");
}

void BombDestroyBehaviourWithGravityController::Destroy(Chain& chain, BombBase& bomb) {
  if (bomb.Slots().empty() || chain.bombsLeft == 0) return;
  --chain.bombsLeft;
  const Ref<BombBase> keepAlive(&bomb);
  bomb.RemoveItem();
  ItemList items = bomb.GetItemsToDestroy();
  const SlotsList slots = Helper::GetSlots(items);

  const Ref<CommandList> chained = CommandList::New();
  Helper::RecordImpulse(bomb, *chained);
  Helper::ReactToColorBomb(bomb, slots, *chained);
  Helper::DestroyItems(items, *chained);
  GathererOf(bomb).RecordInto<CommandDestroyItem>(chain.commands, &bomb,
                                                  bomb.CurrentSlot()->Position(), chained);

  if (const ColorCrossBomb* const colorCrossBomb = bomb.As<ColorCrossBomb>()) {
    for (const Ref<BombBase>& each :
         Helper::ReplaceItemsWithBombs(*colorCrossBomb, slots, chain.commands)) {
      Destroy(chain, *each);
    }
  }
  DestroyBombs(chain, bomb, items);
}

void BombDestroyBehaviourWithGravityController::RotateDestroy(Chain& chain, DiodeBomb& bomb) {
  if (chain.bombsLeft == 0) return;
  --chain.bombsLeft;
  const Point2Int position = bomb.Slots().front()->Position();
  const Ref<CommandList> rotation = CommandList::New();
  const Ref<DiodeBomb> rotated = Helper::RotateBomb(bomb, *rotation);
  rotated->RemoveItem();
  ItemList items = rotated->GetItemsToDestroy();

  const Ref<CommandList> chained = CommandList::New();
  Helper::DestroyItems(items, *chained);
  CommandsGatherer& gatherer = GathererOf(*rotated);
  gatherer.RecordInto<CommandDestroyItem>(*rotation, rotated, position, chained);
  gatherer.RecordInto<CommandRotateDiodeBomb>(chain.commands, &bomb, position, true, rotation);
  DestroyBombs(chain, *rotated, items);
}

void BombDestroyBehaviourWithGravityController::DestroyBombs(Chain& chain,
                                                             const BombBase& initialBomb,
                                                             const ItemList& bombs) {
  const Ref<CommandList> moves = CommandList::New();
  chain.gridController.ApplyGravityAndGenerateItems(*moves);
  if (!moves->IsEmpty()) {
    GathererOf(initialBomb).RecordInto<CommandGroupCreateAndMove>(chain.commands, moves);
  }
  for (const Ref<ItemBase>& item : bombs | std::views::reverse) {
    if (item->Slots().empty()) continue;
    DiodeBomb* const lineBomb = _rotateDiodeBomb ? item->As<DiodeBomb>() : nullptr;
    if (lineBomb && Helper::NeedToRotate(initialBomb, *lineBomb)) {
      RotateDestroy(chain, *lineBomb);
    } else {
      Destroy(chain, *item->As<BombBase>());
    }
  }
}

}  // namespace Brannick::Core::Battle
