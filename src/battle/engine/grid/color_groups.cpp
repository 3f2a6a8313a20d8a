#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items.h"

// The groups of touching tiles, and what stands next to them.
namespace Brannick::Core::Battle {

namespace {

// Whether the slot takes no part in matches at all.
bool IsCovered(const ISlot& slot) {
  return slot.Has<IBlockClick>() && !slot.Has<IUnblockOnMatch>();
}

}  // namespace

void BattleGrid::FindGroup(ItemTag tag, SlotsList& slots, ISlot& initialSlot,
                           const IItem& initialItem, bool onlyStraightSides,
                           MatchCondition isFulfillCondition) const {
  using namespace DirectionExtensions;
  if (initialSlot.Has<IBlockClick>()) return;

  struct Step {
    ISlot* slot;
    std::size_t side;
  };
  const std::span<const Direction> sides =
      onlyStraightSides ? std::span<const Direction>(StraightSides) : AllSides;
  const std::uint64_t search = ++_searchNumber;
  for (const ISlot* const slot : slots)
    SearchMark(*slot) = search;
  const auto add = [&](ISlot& slot) {
    SearchMark(slot) = search;
    slots.push_back(&slot);
  };

  // Depth first: each found slot is searched before the next neighbour of the one before it.
  List<Step> path;
  path.reserve(16);
  path.push_back({&initialSlot, 0});
  while (!path.empty()) {
    Step& step = path.back();
    if (step.side == sides.size()) {
      path.pop_back();
      continue;
    }
    ISlot& from = *step.slot;
    ISlot* const next = GetNearestSlot(from, sides[step.side++]);
    if (!next || SearchMark(*next) == search || IsCovered(*next)) continue;
    const IItem* const item = next->GetItem(tag);
    if (!item || (isFulfillCondition && !isFulfillCondition(initialItem, *item))) continue;
    add(*next);
    if (!next->Has<IUnblockOnMatch>()) {
      path.push_back({next, 0});
    } else if (SearchMark(from) != search) {
      // A pinned tile ends the search, so nothing else would lead back to where it was found.
      add(from);
    }
  }
}

bool BattleGrid::IsColorItemMatched(const IItem& first, const IItem& found) {
  const ColorItem* const a = first.As<ColorItem>();
  const ColorItem* const b = found.As<ColorItem>();
  return a && b && a->Color() == b->Color();
}

bool BattleGrid::IsInColorGroup(const ISlot& slot) const {
  const ColorItem* const item = slot.GetItem<ColorItem>();
  if (!item || IsCovered(slot) || slot.SlotState() == SlotState::Disabled) return false;
  return std::ranges::any_of(DirectionExtensions::StraightSides, [&](Direction side) {
    const ISlot* const nearest = GetNearestSlot(slot, side);
    if (!nearest || IsCovered(*nearest)) return false;
    // A group never goes from one pinned tile to another.
    if (slot.Has<IUnblockOnMatch>() && nearest->Has<IUnblockOnMatch>()) return false;
    const ColorItem* const other = nearest->GetItem<ColorItem>();
    return other && other->Color() == item->Color();
  });
}

bool BattleGrid::IsColorMatchPossible() const {
  return std::ranges::any_of(_slots, [&](const ISlot* slot) { return IsInColorGroup(*slot); });
}

List<SlotsList> BattleGrid::GetColorMatches() const {
  List<SlotsList> matches;
  const ColorTiles tiles = GetColorTiles();
  for (std::size_t i = 0; i < tiles.slots.size(); ++i) {
    SlotsList group;
    GetMatchedItems<ColorItem>(group, *tiles.slots[i], *tiles.items[i], true, IsColorItemMatched);
    if (group.size() > 1) matches.push_back(std::move(group));
  }
  return matches;
}

void BattleGrid::MatchReaction(ElementColor color, std::span<ISlot* const> slots,
                               CommandList* chainedCommands) {
  // What covers a slot takes the hit for everything under it.
  const auto react = [&](const ISlot& slot, IItem& item) {
    if (IItem* const cover = slot.GetItem<IBlockClick>()) {
      cover->Destroy(true, chainedCommands);
    } else if (std::ranges::find(item.GetMatchReactionColors(), color) !=
               item.GetMatchReactionColors().end()) {
      item.Destroy(true, chainedCommands);
    }
  };

  ItemList once;
  for (IItem* const item : FindUniqueItemTypeNearSlots<IMatchReactionOneTimePerItem>(slots, true))
    once.push_back(item);
  for (const Ref<IItem>& item : once) {
    if (!item->Slots().empty()) react(*item->Slots().front(), *item);
  }
  for (const ISlot* const slot : slots) {
    for (const ISlot* const nearest : GetNearestSlots(*slot, true)) {
      const Ref<IItem> item = nearest->GetItem<IMatchReactionMultipleTimesPerItem>();
      if (item) react(*nearest, *item);
    }
  }
}

}  // namespace Brannick::Core::Battle
