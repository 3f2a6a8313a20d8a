#include "battle/engine/bombs/bombs_icons_cache.h"

#include <algorithm>
#include <utility>

#include "battle/engine/bombs/bombs_controller_config.h"
#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

namespace {

using ItemConnections = BombsIconsCache::Group::ItemConnections;

// Updates the list of a tile's neighbours of the same colour. Returns false if the list has changed
// or is empty.
bool CalculateConnections(ItemConnections& entry) {
  const Slot& slot = *entry.Item->Slots().front();
  InlineList<Ref<ColorItem>, 4> connections;
  for (const Slot* const nearest : slot.Grid().GetNearestSlots(slot, true)) {
    ColorItem* const tile = nearest->GetItem<ColorItem>();
    if (tile && tile->Color() == entry.Item->Color()) connections.push_back(tile);
  }
  const auto isOld = [&](const Ref<ColorItem>& tile) {
    return std::ranges::find(entry.connections, tile) != entry.connections.end();
  };
  const bool isUnchanged = !connections.empty() && connections.size() == entry.connections.size() &&
                           std::ranges::all_of(connections, isOld);
  entry.connections = connections;
  return isUnchanged;
}

ItemConnections Connect(ColorItem& item) {
  ItemConnections entry{&item, {}};
  CalculateConnections(entry);
  return entry;
}

// Returns the tiles that a match of the group removes. Pinned tiles stay, so they don't count for
// the bomb.
SlotsList GetMatchedGroup(const ColorItem& tile) {
  SlotsList group = BattleGrid::GetColorGroup(tile);
  std::erase_if(group, [](const Slot* slot) { return slot->Has<IUnblockOnMatch>(); });
  return group;
}

bool IsLineIcon(BombIconType icon) {
  return icon == BombIconType::HorizontalBomb || icon == BombIconType::VerticalBomb;
}

BombIconType GetOppositeDiodeBomb(BombIconType icon) {
  return icon == BombIconType::HorizontalBomb ? BombIconType::VerticalBomb
                                              : BombIconType::HorizontalBomb;
}

}  // namespace

BombsIconsCache::Group::Group(BombsControllerWithoutCombinationsConfig& config,
                              std::span<Slot* const> slots) {
  _items.reserve(slots.size());
  for (const Slot* const slot : slots)
    _items.push_back(Connect(*slot->GetItem<ColorItem>()));
  _bombIconType = config.GetBombInternal(static_cast<std::int64_t>(GetCount()));
}

List<const ColorItem*> BombsIconsCache::Group::GetItems() const {
  List<const ColorItem*> items;
  for (const ItemConnections& entry : _items)
    items.push_back(entry.Item.get());
  return items;
}

bool BombsIconsCache::Group::ContainItem(const ColorItem& item) const {
  return std::ranges::any_of(_items,
                             [&](const ItemConnections& entry) { return entry.Item == &item; });
}

bool BombsIconsCache::Group::IsTheSame(const Group& other) const {
  return GetCount() == other.GetCount() &&
         std::ranges::all_of(
             _items, [&](const ItemConnections& entry) { return other.ContainItem(*entry.Item); });
}

void BombsIconsCache::Group::ValidateGroup(BombsControllerWithoutCombinationsConfig& config) {
  _refreshIcon = false;
  const bool areAllOnGrid = ValidateForDestroyedBlocks();
  const bool isSameMatch = ValidateMatchData();
  const bool areConnectionsSame = ValidateConnections();
  if (!areAllOnGrid || !isSameMatch || !areConnectionsSame) SetNewIcon(config);
}

bool BombsIconsCache::Group::ValidateForDestroyedBlocks() {
  const auto isGone = [](const ItemConnections& entry) { return entry.Item->Slots().empty(); };
  return std::erase_if(_items, isGone) == 0;
}

bool BombsIconsCache::Group::ValidateMatchData() {
  if (_items.empty()) return false;
  const SlotsList found = GetMatchedGroup(*_items.front().Item);
  const std::size_t removed = std::erase_if(_items, [&](const ItemConnections& entry) {
    return std::ranges::find(found, entry.Item->Slots().front()) == found.end();
  });
  const std::size_t left = _items.size();
  for (const Slot* const slot : found) {
    ColorItem& item = *slot->GetItem<ColorItem>();
    if (!ContainItem(item)) _items.push_back(Connect(item));
  }
  return removed == 0 && _items.size() == left;
}

bool BombsIconsCache::Group::ValidateConnections() {
  bool isUnchanged = true;
  for (ItemConnections& entry : _items)
    isUnchanged &= CalculateConnections(entry);
  std::erase_if(_items, [](const ItemConnections& entry) { return entry.connections.empty(); });
  return isUnchanged;
}

void BombsIconsCache::Group::SetNewIcon(BombsControllerWithoutCombinationsConfig& config) {
  const Battle::BombIconType icon = config.GetBombInternal(static_cast<std::int64_t>(GetCount()));
  // If the group's bomb was a line bomb and is one again, its direction always changes, whichever
  // direction was drawn.
  const bool isTurning = IsLineIcon(icon) && IsLineIcon(_bombIconType);
  _bombIconType = isTurning ? GetOppositeDiodeBomb(_bombIconType) : icon;
  _refreshIcon = true;
}

void BombsIconsCache::RebuildCache(std::span<ColorItem* const> items) {
  _isCached = true;
  ValidateGroups();
  DeleteGroupDuplicates();
  if (items.empty()) return;
  // The next lines mark the slots whose group is known, so that each group is only searched for
  // once.
  const BattleGrid& grid = items.front()->Slots().front()->Grid();
  List<char> isKnown(grid.GetAllSlots().size());  // indexed like the slots of the grid
  for (const Group& group : _groups) {
    for (const ColorItem* const item : group.GetItems())
      isKnown[grid.IndexOf(*item->Slots().front())] = true;
  }
  for (const ColorItem* const item : items) {
    if (isKnown[grid.IndexOf(*item->Slots().front())]) continue;
    const SlotsList group = GetMatchedGroup(*item);
    for (const Slot* const slot : group)
      isKnown[grid.IndexOf(*slot)] = true;
    CreateNewGroup(group);
  }
}

const BombsIconsCache::Group* BombsIconsCache::GetGroup(const ColorItem& item) const {
  const auto found =
      std::ranges::find_if(_groups, [&](const Group& group) { return group.ContainItem(item); });
  return found == _groups.end() ? nullptr : &*found;
}

void BombsIconsCache::ValidateGroups() {
  // Goes from the last group to the first. The order matters, because each group may draw a random
  // number.
  for (std::size_t i = _groups.size(); i-- > 0;)
    _groups[i].ValidateGroup(_config);
  std::erase_if(_groups, [&](const Group& group) {
    return std::cmp_less(group.GetCount(), _config.GetMatchesCountToSpawnBomb());
  });
}

// Removes all but the first of several equal groups. Groups that have joined on the board are
// equal.
void BombsIconsCache::DeleteGroupDuplicates() {
  for (std::size_t i = 0; i < _groups.size(); ++i) {
    const auto isSame = [&](const Group& later) { return later.IsTheSame(_groups[i]); };
    const auto next = _groups.begin() + static_cast<std::ptrdiff_t>(i) + 1;
    _groups.erase(std::remove_if(next, _groups.end(), isSame), _groups.end());
  }
}

void BombsIconsCache::CreateNewGroup(std::span<Slot* const> slots) {
  if (std::cmp_less(slots.size(), _config.GetMatchesCountToSpawnBomb())) return;
  _groups.emplace_back(_config, slots);
}

}  // namespace Brannick::Core::Battle
