#include "battle/engine/bombs/bombs_icons_cache.h"

#include <algorithm>
#include <utility>

#include "battle/engine/bombs/bombs_controller_config.h"
#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

namespace {

using ItemConnections = BombsIconsCache::Group::ItemConnections;

// False when the tile has other neighbours of its colour than before, or none.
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

void FindColorGroup(const ColorItem& item, SlotsList& found) {
  found.clear();
  Slot& slot = *item.Slots().front();
  slot.Grid().GetMatchedItems<ColorItem>(found, slot, item, true, BattleGrid::IsColorItemMatched);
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

bool BombsIconsCache::Group::ContainItem(const ColorItem& item) const {
  return std::ranges::any_of(_items,
                             [&](const ItemConnections& entry) { return entry.Item == &item; });
}

bool BombsIconsCache::Group::IsTheSame(const Group& other) const {
  return GetCount() == other.GetCount() &&
         std::ranges::all_of(
             _items, [&](const ItemConnections& entry) { return other.ContainItem(*entry.Item); });
}

void BombsIconsCache::Group::ValidateGroup(BombsControllerWithoutCombinationsConfig& config,
                                           SlotsList& found) {
  _refreshIcon = false;
  const bool areAllOnGrid = ValidateForDestroyedBlocks();
  const bool isSameMatch = ValidateMatchData(found);
  const bool areConnectionsSame = ValidateConnections();
  if (!areAllOnGrid || !isSameMatch || !areConnectionsSame) SetNewIcon(config);
}

bool BombsIconsCache::Group::ValidateForDestroyedBlocks() {
  const auto isGone = [](const ItemConnections& entry) { return entry.Item->Slots().empty(); };
  return std::erase_if(_items, isGone) == 0;
}

bool BombsIconsCache::Group::ValidateMatchData(SlotsList& found) {
  if (_items.empty()) return false;
  FindColorGroup(*_items.front().Item, found);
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
  // A line bomb always turns, whatever was drawn.
  const bool isTurning = IsLineIcon(icon) && IsLineIcon(_bombIconType);
  _bombIconType = isTurning ? GetOppositeDiodeBomb(_bombIconType) : icon;
  _refreshIcon = true;
}

void BombsIconsCache::RebuildCache(std::span<ColorItem* const> items) {
  _isCached = true;
  if (!items.empty()) _notes.Clear(items.front()->Slots().front()->Grid());
  ValidateGroups();
  DeleteGroupDuplicates();
  for (ColorItem* const item : items) {
    if (_notes[*item->Slots().front()] == SlotNotes::kNone) CreateNewGroup(*item);
  }
}

const BombsIconsCache::Group* BombsIconsCache::GetGroup(const ColorItem& item) const {
  const auto found =
      std::ranges::find_if(_groups, [&](const Group& group) { return group.ContainItem(item); });
  return found == _groups.end() ? nullptr : &*found;
}

void BombsIconsCache::ValidateGroups() {
  // From the last to the first: each of them may draw a number.
  for (std::size_t i = _groups.size(); i-- > 0;)
    _groups[i].ValidateGroup(_config, _found);
  std::erase_if(_groups, [&](const Group& group) {
    return std::cmp_less(group.GetCount(), _config.GetMatchesCountToSpawnBomb());
  });
}

// Groups that fell together are one now; the first of them stays.
void BombsIconsCache::DeleteGroupDuplicates() {
  std::size_t kept = 0;
  for (std::size_t i = 0; i < _groups.size(); ++i) {
    const Group& group = _groups[i];
    const bool isDuplicate = std::ranges::any_of(group.Items(), [&](const auto& entry) {
      const std::int32_t earlier = _notes[*entry.Item->Slots().front()];
      return earlier >= 0 && _groups[static_cast<std::size_t>(earlier)].IsTheSame(group);
    });
    if (isDuplicate) continue;
    if (kept != i) _groups[kept] = std::move(_groups[i]);
    EnterItems(kept++);
  }
  _groups.erase(_groups.begin() + static_cast<std::ptrdiff_t>(kept), _groups.end());
}

void BombsIconsCache::CreateNewGroup(ColorItem& item) {
  FindColorGroup(item, _found);
  if (std::cmp_less(_found.size(), _config.GetMatchesCountToSpawnBomb())) {
    // None of its tiles needs another search.
    for (const Slot* const slot : _found)
      _notes[*slot] = std::max(_notes[*slot], kTooSmall);
    return;
  }
  _groups.emplace_back(_config, _found);
  EnterItems(_groups.size() - 1);
}

void BombsIconsCache::EnterItems(std::size_t groupIndex) {
  for (const Group::ItemConnections& entry : _groups[groupIndex].Items()) {
    // A pinned tile belongs to every group next to it.
    std::int32_t& group = _notes[*entry.Item->Slots().front()];
    if (group < 0) group = static_cast<std::int32_t>(groupIndex);
  }
}

}  // namespace Brannick::Core::Battle
