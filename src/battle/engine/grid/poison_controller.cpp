/*
 * Spreads poison by at most one slot per call, and only if the number of poisoned slots is the
 * same as after the previous call. SpreadPoison collects the connected groups, shuffles them, and
 * lets each try in turn until one infects a neighbouring slot. The stored count links one call to
 * the next, so it has to include the poison created here.
 */
#include "battle/engine/grid/poison_controller.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/core/list_extensions.h"
#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

PoisonController::PoisonController(BattleGrid& grid, IRandom& random)
    : _grid(grid), _random(random), _poisonedSlots(CountPoisonedSlots()) {}

std::int32_t PoisonController::CountPoisonedSlots() const {
  return static_cast<std::int32_t>(std::ranges::count_if(
      _grid.GetAllSlots(), [](const Slot* slot) { return slot->Has<Poison>(); }));
}

void PoisonController::SpreadPoison(CommandList& commands) {
  // Stores the new count even when nothing spreads. If 3 slots become 2, this call returns, and
  // the next one spreads if there are still 2.
  const std::int32_t before = std::exchange(_poisonedSlots, CountPoisonedSlots());
  if (_poisonedSlots == 0 || _poisonedSlots != before) return;
  List<ItemList> groups = FindGroups();
  ListExtensions::ShuffleList(groups, _random);
  const bool spread = std::ranges::any_of(
      groups, [&](ItemList& poisons) { return SpreadFromGroup(poisons, commands); });
  // Without this, the next call would take the poison just created for a change from outside and
  // skip its turn.
  if (spread) ++_poisonedSlots;
}

// Flood fill with an explicit stack. Each poisoned slot not yet examined starts a group, so no
// group is empty and no item is in two groups.
List<ItemList> PoisonController::FindGroups() const {
  const std::int32_t width = _grid.Size().X;
  List<char> isExamined(_grid.GetAllSlots().size());
  const auto examined = [&](const Slot& slot) -> char& {
    return isExamined[static_cast<std::size_t>(slot.Position().Y * width + slot.Position().X)];
  };

  List<ItemList> groups;
  SlotsList toExamine;
  for (Slot* const start : _grid.GetAllSlots() | std::views::reverse) {
    if (!start->Has<Poison>() || examined(*start)) continue;
    ItemList& group = groups.emplace_back();
    toExamine.push_back(start);
    while (!toExamine.empty()) {
      const Slot& slot = *toExamine.back();
      toExamine.pop_back();
      // A slot can be pushed by several neighbours before it is popped, so the mark is tested and
      // set here. Slots without poison are marked too, which ends the fill at them.
      if (std::exchange(examined(slot), true) || !slot.Has<Poison>()) continue;
      group.push_back(slot.GetItem<Poison>());
      for (Slot* const nearest : _grid.GetNearestSlots(slot, true)) {
        if (!examined(*nearest)) toExamine.push_back(nearest);
      }
    }
  }
  return groups;
}

bool PoisonController::SpreadFromGroup(ItemList& poisons, CommandList& commands) {
  ListExtensions::ShuffleList(poisons, _random);
  for (const Ref<ItemBase>& poison : poisons) {
    if (Slot* const slot = FindSlotToInfect(*poison->Slots().front())) {
      CreatePoison(*slot, commands);
      return true;
    }
  }
  return false;
}

// Takes the first enabled neighbour that isn't click-blocked and is either empty or holds a colour
// tile. Other items are not overgrown.
Slot* PoisonController::FindSlotToInfect(const Slot& poisoned) const {
  for (Slot* const slot : _grid.GetNearestSlots(poisoned, true)) {
    if (slot->Has<IBlockClick>() || slot->SlotState() != SlotState::Enabled) continue;
    if (!slot->GetTopItem() || slot->Has<ColorItem>()) return slot;
  }
  return nullptr;
}

void PoisonController::CreatePoison(Slot& slot, CommandList& commands) {
  CommandsGatherer& gatherer = _grid.CommandsGatherer();
  const Ref<Poison> poison = New<Poison>();
  const Point2Int position = slot.Position();
  // A layer holds one item, so the old one has to go first. The Ref keeps it alive for the command
  // recorded after its removal.
  if (const Ref<ItemBase> replaced = slot.GetItem(poison->GetLayer())) {
    _grid.RemoveItem(position, *replaced);
    gatherer.RecordInto<CommandRemoveItem>(commands, replaced, position);
  }
  _grid.AddItem(position, *poison);
  gatherer.RecordInto<CommandCreateItem>(commands, poison, position, false, false);
}

}  // namespace Brannick::Core::Battle
