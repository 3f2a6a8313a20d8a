#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items.h"

// The groups of touching tiles, and what stands next to them.
namespace Brannick::Core::Battle {

template <typename Matches>
void BattleGrid::FindGroup(SlotsList& slots, Slot& initialSlot, bool onlyStraightSides,
                           Matches matches) const {
  using namespace DirectionExtensions;
  struct Step {
    Slot* slot;
    std::size_t side;
  };
  const std::span<const Direction> sides =
      onlyStraightSides ? std::span<const Direction>(StraightSides) : AllSides;
  const auto add = [&](Slot& slot) {
    slot._searchNumber = _searchNumber;
    slots.push_back(&slot);
  };

  // Depth first: each found slot is searched before the next neighbour of the one before it.
  List<Step> path;
  Step at = {&initialSlot, 0};
  while (true) {
    if (at.side == sides.size()) {
      if (path.empty()) return;
      at = path.back();
      path.pop_back();
      continue;
    }
    Slot* const next = at.slot->_nearest[static_cast<std::size_t>(sides[at.side++])];
    if (!next || !matches(*next) || next->_searchNumber == _searchNumber) continue;
    add(*next);
    if (!next->Has<IUnblockOnMatch>()) {
      path.reserve(32);  // a group that needs more is rare
      path.push_back(std::exchange(at, {next, 0}));
    } else if (at.slot->_searchNumber != _searchNumber) {
      // A pinned tile ends the search, so nothing else would lead back to where it was found.
      add(*at.slot);
    }
  }
}

void BattleGrid::FindColorGroup(SlotsList& slots, Slot& initialSlot, bool onlyStraightSides,
                                ElementColor color) const {
  FindGroup(slots, initialSlot, onlyStraightSides,
            [color = static_cast<std::int32_t>(color)](const Slot& slot) {
              return slot._groupColor == color;
            });
}

void BattleGrid::FindGroup(ItemTag tag, SlotsList& slots, Slot& initialSlot,
                           const ItemBase& initialItem, bool onlyStraightSides,
                           MatchCondition isFulfillCondition) const {
  if (initialSlot.Has<IBlockClick>()) return;
  ++_searchNumber;
  for (const Slot* const slot : slots)
    slot->_searchNumber = _searchNumber;
  const ColorItem* const tile = initialItem.As<ColorItem>();
  if (tile && tag == ItemTag::ColorItem && isFulfillCondition == IsColorItemMatched) {
    return FindColorGroup(slots, initialSlot, onlyStraightSides, tile->Color());
  }
  FindGroup(slots, initialSlot, onlyStraightSides, [&](const Slot& slot) {
    if (slot.Has<IBlockClick>() && !slot.Has<IUnblockOnMatch>()) return false;
    const ItemBase* const item = slot.GetItem(tag);
    return item && slot.SlotState() != SlotState::Disabled &&
           (!isFulfillCondition || isFulfillCondition(initialItem, *item));
  });
}

std::span<const BattleGrid::ColorGroup> BattleGrid::GetColorGroups() const {
  if (std::exchange(_areColorGroupsKnown, true)) return _colorGroups;
  _colorGroups.clear();
  _colorGroupsSlots.clear();
  _colorGroupsSlots.reserve(4 * _slots.size());  // it must not move; a tile has four neighbours
  const std::uint64_t earlier = _searchNumber;
  ForEachItem<ColorItem>([&](Slot* slot, const ColorItem* tile) {
    if (slot->_groupColor < 0 || slot->Has<IBlockClick>()) return;
    if (slot->_searchNumber > earlier) return;
    ++_searchNumber;
    const std::size_t begin = _colorGroupsSlots.size();
    FindColorGroup(_colorGroupsSlots, *slot, true, tile->Color());
    const auto found = std::span<Slot* const>(_colorGroupsSlots).subspan(begin);
    if (!found.empty()) _colorGroups.push_back({slot, found});
  });
  return _colorGroups;
}

bool BattleGrid::IsColorItemMatched(const ItemBase& first, const ItemBase& found) {
  const ColorItem* const a = first.As<ColorItem>();
  const ColorItem* const b = found.As<ColorItem>();
  return a && b && a->Color() == b->Color();
}

bool BattleGrid::IsInColorGroup(const Slot& slot) const {
  return slot._groupColor >= 0 &&
         std::ranges::any_of(DirectionExtensions::StraightSides, [&](Direction side) {
           const Slot* const nearest = slot._nearest[static_cast<std::size_t>(side)];
           if (!nearest || nearest->_groupColor != slot._groupColor) return false;
           // A group never goes from one pinned tile to another.
           return !slot.Has<IUnblockOnMatch>() || !nearest->Has<IUnblockOnMatch>();
         });
}

bool BattleGrid::IsColorMatchPossible() const {
  return std::ranges::any_of(_slots, [&](const Slot* slot) { return IsInColorGroup(*slot); });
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

void BattleGrid::MatchReaction(ElementColor color, std::span<Slot* const> slots,
                               CommandList* chainedCommands) {
  // What covers a slot takes the hit for everything under it.
  const auto react = [&](const Slot& slot, ItemBase& item) {
    if (ItemBase* const cover = slot.GetItem<IBlockClick>()) {
      cover->Destroy(true, chainedCommands);
    } else if (std::ranges::find(item.GetMatchReactionColors(), color) !=
               item.GetMatchReactionColors().end()) {
      item.Destroy(true, chainedCommands);
    }
  };

  ItemList once;
  for (ItemBase* const item :
       FindUniqueItemTypeNearSlots<IMatchReactionOneTimePerItem>(slots, true))
    once.push_back(item);
  for (const Ref<ItemBase>& item : once) {
    if (!item->Slots().empty()) react(*item->Slots().front(), *item);
  }
  for (const Slot* const slot : slots) {
    for (const Slot* const nearest : GetNearestSlots(*slot, true)) {
      const Ref<ItemBase> item = nearest->GetItem<IMatchReactionMultipleTimesPerItem>();
      if (item) react(*nearest, *item);
    }
  }
}

}  // namespace Brannick::Core::Battle
