/*
 * Gathers touching items by a depth-first walk from slot to slot, in which a predicate decides
 * what belongs together. GetMatchedItems runs the walk for an item type with an optional
 * condition, and GetColorGroup runs it for tiles of one colour. IsInColorGroup doesn't gather
 * anything and only looks at direct neighbours. MatchReaction takes the slots of a match and works
 * on the items around them, so the grid may change while it runs.
 */
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items.h"

// Finds groups of touching tiles, and hits the items next to a match.
namespace Brannick::Core::Battle {

namespace {

bool Contains(const SlotsList& slots, const Slot& slot) {
  return std::ranges::find(slots, &slot) != slots.end();
}

// The initial slot isn't added up front. It gets in when a neighbour finds it again, so a lone
// tile adds nothing. With two red tiles A and B, starting at A adds B, and the search from B then
// adds A. The Contains check is also what ends the recursion.
void Collect(SlotsList& slots, Slot& initialSlot, std::span<const Direction> sides,
             const auto& isMatched) {
  if (initialSlot.Has<IBlockClick>()) return;
  for (const Direction side : sides) {
    Slot* const nearest = initialSlot.Grid().GetNearestSlot(initialSlot, side);
    if (!nearest || !isMatched(*nearest) || Contains(slots, *nearest)) continue;
    slots.push_back(nearest);
    if (!nearest->Has<IUnblockOnMatch>()) {
      Collect(slots, *nearest, sides, isMatched);
    } else if (!Contains(slots, initialSlot)) {
      // Normally, the search continues from the neighbour and finds the initial slot from there. It
      // doesn't continue from a pinned tile, so the initial slot is added here.
      slots.push_back(&initialSlot);
    }
  }
}

}  // namespace

template <typename T>
void BattleGrid::GetMatchedItems(SlotsList& slots, Slot& initialSlot, const ItemBase& initialItem,
                                 bool onlyStraightSides, MatchCondition isFulfillCondition) const {
  const auto isMatched = [&](const Slot& slot) {
    const T* const item = slot.GetItem<T>();
    // A slot with an IBlockClick item counts only if it also has an IUnblockOnMatch item.
    return item && (!isFulfillCondition || isFulfillCondition(initialItem, *item)) &&
           (!slot.Has<IBlockClick>() || slot.Has<IUnblockOnMatch>());
  };
  Collect(slots, initialSlot, DirectionExtensions::Sides(onlyStraightSides), isMatched);
}

// The template is defined in this source file, so other source files can only link against the
// item types instantiated here.
template void BattleGrid::GetMatchedItems<ColorItem>(SlotsList&, Slot&, const ItemBase&, bool,
                                                     MatchCondition) const;
template void BattleGrid::GetMatchedItems<BombBase>(SlotsList&, Slot&, const ItemBase&, bool,
                                                    MatchCondition) const;

bool BattleGrid::IsColorItemMatched(const ItemBase& first, const ItemBase& found) {
  const ColorItem* const a = first.As<ColorItem>();
  const ColorItem* const b = found.As<ColorItem>();
  return a && b && a->Color() == b->Color();
}

SlotsList BattleGrid::GetColorGroup(const ColorItem& tile) {
  SlotsList group;
  if (tile.Slots().empty()) return group;
  group.reserve(8);  // most groups are smaller
  const auto isMatched = [color = tile.Color()](const Slot& slot) {
    return slot.MatchedTile() && slot.MatchedTile()->Color() == color;
  };
  Collect(group, *tile.Slots().front(), DirectionExtensions::Sides(true), isMatched);
  return group;
}

bool BattleGrid::IsInColorGroup(const Slot& slot) const {
  const ColorItem* const tile = slot.MatchedTile();
  return tile && std::ranges::any_of(GetNearestSlots(slot, true), [&](const Slot* nearest) {
           const ColorItem* const other = nearest->MatchedTile();
           // Two pinned tiles next to each other don't make a group.
           return other && other->Color() == tile->Color() &&
                  !(slot.Has<IUnblockOnMatch>() && nearest->Has<IUnblockOnMatch>());
         });
}

bool BattleGrid::IsColorMatchPossible() const {
  return std::ranges::any_of(_slots, [&](const Slot* slot) { return IsInColorGroup(*slot); });
}

List<SlotsList> BattleGrid::GetColorMatches() const {
  List<SlotsList> matches;
  const ColorTiles tiles = GetColorTiles();
  for (const Ref<ColorItem>& tile : tiles.items) {
    SlotsList group = GetColorGroup(*tile);
    if (!group.empty()) matches.push_back(std::move(group));
  }
  return matches;
}

void BattleGrid::MatchReaction(ElementColor color, std::span<Slot* const> slots,
                               CommandList* chainedCommands) {
  // An item that covers a slot is hit in place of the items under it.
  const auto react = [&](const Slot& slot, ItemBase& item) {
    // The cover is destroyed whatever the colour of the match. The item's own colours only matter
    // if nothing covers the slot.
    if (ItemBase* const cover = slot.GetItem<IBlockClick>()) {
      cover->Destroy(true, chainedCommands);
    } else if (std::ranges::find(item.GetMatchReactionColors(), color) !=
               item.GetMatchReactionColors().end()) {
      item.Destroy(true, chainedCommands);
    }
  };

  // These items are hit once, however many matched slots they touch. The list is completed first
  // and holds references, because a hit may take items off the grid.
  ItemList once;
  for (ItemBase* const item :
       FindUniqueItemTypeNearSlots<IMatchReactionOneTimePerItem>(slots, true))
    once.push_back(item);
  for (const Ref<ItemBase>& item : once) {
    // An earlier hit may already have removed this item from its slots.
    if (!item->Slots().empty()) react(*item->Slots().front(), *item);
  }
  // Here each touching pair of slots gives a hit, so an item beside two matched slots can be hit
  // twice. It is looked up again each time, so an item that has left the slot isn't hit.
  for (const Slot* const slot : slots) {
    for (const Slot* const nearest : GetNearestSlots(*slot, true)) {
      const Ref<ItemBase> item = nearest->GetItem<IMatchReactionMultipleTimesPerItem>();
      if (item) react(*nearest, *item);
    }
  }
}

}  // namespace Brannick::Core::Battle
