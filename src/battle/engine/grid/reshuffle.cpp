/*
 * Shuffles the matchable colour tiles among their own slots, and sees to it that two of them share
 * a colour. ReshuffleColorItems first secures such a pair, recolouring one tile if needed, then
 * shuffles; if chance leaves no match, JoinPair moves the pair next to each other. Every change is
 * recorded in the caller's command list.
 */
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/core/list_extensions.h"
#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

namespace {

// Stricter than Slot::MatchedTile: any IBlockClick item rules the tile out, even one that is also
// IUnblockOnMatch.
bool CanBeMatched(const Slot& slot) {
  return slot.Has<ColorItem>() && !slot.Has<IBlockClick>();
}

// Returns the first neighbour with a tile that can be matched, or null.
Slot* FindNeighbour(const BattleGrid& grid, const Slot& slot) {
  for (const Direction side : DirectionExtensions::StraightSides) {
    Slot* const nearest = grid.GetNearestSlot(slot, side);
    if (nearest && CanBeMatched(*nearest)) return nearest;
  }
  return nullptr;
}

struct Pair {
  Ref<ColorItem> first;
  Ref<ColorItem> second;
};

// Returns the first two tiles of the same colour, if there are any.
Pair FindPair(const List<Ref<ColorItem>>& items) {
  // Holds the first tile met of each colour, indexed by the colour's value. For colours A, B, C,
  // B, the fourth tile finds the second here, and these two are returned.
  std::array<ColorItem*, ElementColorExtensions::AllColors.size()> seen = {};
  for (const Ref<ColorItem>& item : items) {
    ColorItem*& earlier = seen[static_cast<std::size_t>(item->Color())];
    if (earlier) return {earlier, item};
    earlier = item.get();
  }
  return {};
}

}  // namespace

// The two lists run in parallel: items[i] lies in slots[i]. ReshuffleColorItems relies on this.
BattleGrid::ColorTiles BattleGrid::GetColorTiles() const {
  ColorTiles tiles;
  tiles.slots.reserve(_slots.size());
  tiles.items.reserve(_slots.size());
  for (Slot* const slot : _slots) {
    if (!CanBeMatched(*slot)) continue;
    tiles.slots.push_back(slot);
    tiles.items.push_back(slot->GetItem<ColorItem>());
  }
  return tiles;
}

void BattleGrid::ReshuffleColorItems(CommandList& commands) {
  auto [slots, items] = GetColorTiles();
  if (items.size() < 2) return;

  Pair pair = FindPair(items);
  if (!pair.first) {
    // No two tiles share a colour here, so the second one is replaced by a tile of the first one's
    // colour. It joins the list and is shuffled like the rest.
    const Ref<ColorItem> replaced = std::exchange(items[1], New<ColorItem>(items[0]->Color()));
    const Point2Int position = slots[1]->Position();
    slots[1]->RemoveItem(*replaced);
    slots[1]->AddItem(*items[1]);
    _commandsGatherer.RecordInto<CommandRemoveItem>(commands, replaced, position);
    _commandsGatherer.RecordInto<CommandCreateItem>(commands, items[1], position, false, true);
    pair = {items[0], items[1]};
  }

  // All slots are emptied before any is refilled, because AddItem refuses an occupied layer.
  for (std::size_t i = 0; i < slots.size(); ++i)
    slots[i]->RemoveItem(*items[i]);
  ListExtensions::ShuffleList(items, _random);
  for (std::size_t i = 0; i < slots.size(); ++i) {
    slots[i]->AddItem(*items[i]);
    _commandsGatherer.RecordInto<CommandReshuffleItem>(commands, items[i], slots[i]->Position());
  }
  if (!IsColorMatchPossible()) JoinPair(commands, *pair.first, *pair.second, slots);
}

// Brings the second tile next to the first. If the first has no matchable neighbour, it moves to
// the first slot that has one, and the second takes that neighbour's place. If no slot has such a
// neighbour, nothing changes.
void BattleGrid::JoinPair(CommandList& commands, const ColorItem& first, const ColorItem& second,
                          std::span<Slot* const> slots) {
  // The second tile may just have changed places with the first, so its slot is looked up here.
  const auto moveSecond = [&](Slot& to) { SwapColorItems(commands, *second.Slots().front(), to); };
  Slot& start = *first.Slots().front();
  if (Slot* const neighbour = FindNeighbour(*this, start)) return moveSecond(*neighbour);
  for (Slot* const slot : slots) {
    Slot* const neighbour = FindNeighbour(*this, *slot);
    if (!neighbour) continue;
    SwapColorItems(commands, start, *slot);
    return moveSecond(*neighbour);
  }
}

// Both slots must hold a colour tile. They may be the same slot, when the second tile already lies
// where JoinPair wants it: the second RemoveItem and AddItem then return false, and the tile stays
// there.
void BattleGrid::SwapColorItems(CommandList& commands, Slot& firstSlot, Slot& secondSlot) {
  const Ref<ColorItem> first = firstSlot.GetItem<ColorItem>();
  const Ref<ColorItem> second = secondSlot.GetItem<ColorItem>();
  firstSlot.RemoveItem(*first);
  secondSlot.RemoveItem(*second);
  secondSlot.AddItem(*first);
  firstSlot.AddItem(*second);
  _commandsGatherer.RecordInto<CommandReshuffleItem>(commands, first, secondSlot.Position());
  _commandsGatherer.RecordInto<CommandReshuffleItem>(commands, second, firstSlot.Position());
}

}  // namespace Brannick::Core::Battle
