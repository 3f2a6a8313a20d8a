#include "battle/engine/bombs/bombs_controller_config.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

namespace {

using IconGroups = List<CommandRefreshColorItemIcons::Group>;

// Returns the size of the smallest match that creates a bomb. If no match does, the result is
// larger than any match.
std::int64_t SmallestMatch(std::initializer_list<MinMaxBombConfig> kinds) {
  std::int64_t smallest = std::numeric_limits<std::int64_t>::max();
  for (const MinMaxBombConfig& kind : kinds) {
    if (kind.Min() > 0) smallest = std::min(smallest, kind.Min());
  }
  return smallest;
}

}  // namespace

BombsControllerWithCombinationsConfig::BombsControllerWithCombinationsConfig(
    IRandom& random, const BombsParameters& parameters)
    : _random(random),
      _parameters(parameters),
      _minSpawnBombMatchesCount(
          SmallestMatch({parameters.DiodeBomb, parameters.RadialBomb, parameters.ColorBomb})) {}

BombIconType BombsControllerWithCombinationsConfig::KindOfMatch(std::int64_t matchesCount) const {
  if (matchesCount < _minSpawnBombMatchesCount) return BombIconType::NoBomb;
  if (_parameters.DiodeBomb.IsBombMatch(matchesCount)) return BombIconType::DiodeBomb;
  if (_parameters.RadialBomb.IsBombMatch(matchesCount)) return BombIconType::RadialBomb;
  if (_parameters.ColorBomb.IsBombMatch(matchesCount)) return BombIconType::ColorBomb;
  return BombIconType::NoBomb;
}

Ref<ItemBase> BombsControllerWithCombinationsConfig::GetBomb(ColorItem& item,
                                                             std::int64_t matchesCount) {
  switch (KindOfMatch(matchesCount)) {
    case BombIconType::DiodeBomb:
      return NewRandomDiodeBomb(item.Color(), _random);
    case BombIconType::RadialBomb:
      return New<RadialBomb>();
    case BombIconType::ColorBomb:
      return New<ColorBomb>(item.Color());
    default:
      return nullptr;
  }
}

BombIconType BombsControllerWithCombinationsConfig::GetIcon(ColorItem& item) {
  if (item.Hint()) return *item.Hint();
  const SlotsList group = BattleGrid::GetColorGroup(item);
  // The drawn direction isn't used, because the hint for a line bomb is the same for both
  // directions. But the draw affects all later random numbers.
  if (KindOfMatch(std::ssize(group)) == BombIconType::DiodeBomb) _random.RangeInt(0, 2);
  // Pinned tiles don't count, because a match doesn't remove them.
  const BombIconType icon = KindOfMatch(
      std::ranges::count_if(group, [](const Slot* slot) { return !slot->Has<IUnblockOnMatch>(); }));
  for (const Slot* const slot : group) {
    ColorItem* const tile = slot->GetItem<ColorItem>();
    tile->SetHint(icon);
    _tilesWithHint.push_back(tile);
  }
  return icon;
}

void BombsControllerWithCombinationsConfig::RebuildBombIconsCache(
    std::span<ColorItem* const> items, CommandList& commands, CommandsGatherer& commandsGatherer) {
  for (const Ref<ColorItem>& tile : _tilesWithHint)
    tile->SetHint(std::nullopt);
  _tilesWithHint.clear();
  IconGroups groups;
  groups.reserve(items.size());
  for (ColorItem* const item : items)
    groups.push_back({{item}, GetIcon(*item), true});
  commandsGatherer.RecordInto<CommandRefreshColorItemIcons>(commands, items, std::move(groups));
}

BombsControllerWithoutCombinationsConfig::BombsControllerWithoutCombinationsConfig(
    IRandom& random, const BombsParameters& parameters)
    : _random(random),
      _parameters(parameters),
      _minSpawnBombMatchesCount(
          SmallestMatch({parameters.SmallCrossBomb, parameters.RadialBomb, parameters.DiodeBomb,
                         parameters.CrossBomb, parameters.ColorBomb})),
      _bombsIconsCache(*this) {}

BombIconType BombsControllerWithoutCombinationsConfig::GetBombInternal(std::int64_t count) {
  if (_parameters.RadialBomb.IsBombMatch(count)) return BombIconType::RadialBomb;
  if (_parameters.SmallCrossBomb.IsBombMatch(count)) return BombIconType::SmallCrossBomb;
  if (_parameters.DiodeBomb.IsBombMatch(count)) {
    return _random.RangeInt(0, 2) != 0 ? BombIconType::VerticalBomb : BombIconType::HorizontalBomb;
  }
  if (_parameters.CrossBomb.IsBombMatch(count)) return BombIconType::CrossBomb;
  if (_parameters.ColorBomb.IsBombMatch(count)) return BombIconType::ColorBomb;
  return BombIconType::NoBomb;
}

Ref<ItemBase> BombsControllerWithoutCombinationsConfig::GetBomb(ColorItem& item, std::int64_t) {
  const BombsIconsCache::Group* const group = _bombsIconsCache.GetGroup(item);
  switch (group ? group->BombIconType() : BombIconType::NoBomb) {
    case BombIconType::HorizontalBomb:
      return New<HorizontalBomb>(item.Color());
    case BombIconType::VerticalBomb:
      return New<VerticalBomb>(item.Color());
    case BombIconType::RadialBomb:
      return New<RadialBomb>();
    case BombIconType::ColorBomb:
      return New<ColorBomb>(item.Color());
    case BombIconType::CrossBomb:
      return New<CrossBombWithoutCombination>(item.Color());
    case BombIconType::SmallCrossBomb:
      return New<SmallCrossBomb>(_parameters.SmallCrossBombCreateProjectile);
    case BombIconType::NoBomb:
    case BombIconType::DiodeBomb:
      break;
  }
  return nullptr;
}

void BombsControllerWithoutCombinationsConfig::RebuildBombIconsCache(
    std::span<ColorItem* const> items, CommandList& commands, CommandsGatherer& commandsGatherer) {
  _bombsIconsCache.RebuildCache(items);
  IconGroups groups;
  for (const BombsIconsCache::Group& group : _bombsIconsCache.GetGroups())
    groups.push_back({group.GetItems(), group.BombIconType(), group.RefreshIcon()});
  CommandRefreshColorItemIcons::Group& others =
      groups.emplace_back(List<const ColorItem*>(), BombIconType::NoBomb, true);
  for (const ColorItem* const item : items) {
    if (!_bombsIconsCache.IsItemInAnyGroup(*item)) others.ColorItems.push_back(item);
  }
  commandsGatherer.RecordInto<CommandRefreshColorItemIcons>(commands, items, std::move(groups));
}

BombIconType BombsControllerWithoutCombinationsConfig::GetIcon(ColorItem& item) {
  if (!_bombsIconsCache.IsCached() && !item.Slots().empty()) {
    _bombsIconsCache.RebuildCache(item.Slots().front()->Grid().GetItems<ColorItem>());
  }
  const BombsIconsCache::Group* const group = _bombsIconsCache.GetGroup(item);
  return group ? group->BombIconType() : BombIconType::NoBomb;
}

}  // namespace Brannick::Core::Battle
