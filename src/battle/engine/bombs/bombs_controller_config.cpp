#include "battle/engine/bombs/bombs_controller_config.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

namespace {

using BombRange = std::optional<MinMaxBombConfig>;
using IconGroup = CommandRefreshColorItemIcons::Group;

bool IsBombMatch(const BombRange& range, std::int64_t count) {
  return range && range->IsBombMatch(count);
}

// So large that no match makes a bomb when there is no range at all.
std::int64_t SmallestMatch(std::initializer_list<BombRange> ranges) {
  std::int64_t smallest = std::numeric_limits<std::int64_t>::max();
  for (const BombRange& range : ranges) {
    if (range && range->Min() > 0) smallest = std::min(smallest, range->Min());
  }
  return smallest;
}

}  // namespace

BombsControllerWithCombinationsConfig::BombsControllerWithCombinationsConfig(
    IRandom& random, bool rotateDiodeBomb, std::optional<MinMaxBombConfig> diodeBombConfig,
    std::optional<MinMaxBombConfig> radialBombConfig,
    std::optional<MinMaxBombConfig> colorBombConfig)
    : _random(random),
      _rotateDiodeBomb(rotateDiodeBomb),
      _diodeBombConfig(diodeBombConfig),
      _radialBombConfig(radialBombConfig),
      _colorBombConfig(colorBombConfig),
      _minSpawnBombMatchesCount(
          SmallestMatch({diodeBombConfig, radialBombConfig, colorBombConfig})) {}

BombIconType BombsControllerWithCombinationsConfig::KindOfMatch(std::int64_t matchesCount) const {
  if (IsBombMatch(_diodeBombConfig, matchesCount)) return BombIconType::DiodeBomb;
  if (IsBombMatch(_radialBombConfig, matchesCount)) return BombIconType::RadialBomb;
  if (IsBombMatch(_colorBombConfig, matchesCount)) return BombIconType::ColorBomb;
  return BombIconType::NoBomb;
}

Ref<IItem> BombsControllerWithCombinationsConfig::GetBomb(ColorItem& item,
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
  if (const BombIconType* const icon = _icons.Find(item)) return *icon;
  if (item.Slots().empty()) return BombIconType::NoBomb;
  ISlot& slot = *item.Slots().front();
  _group.clear();
  slot.Grid().GetMatchedItems<ColorItem>(_group, slot, item, true, BattleGrid::IsColorItemMatched);
  const BombIconType icon = KindOfMatch(static_cast<std::int64_t>(_group.size()));
  // The hint is the same for both directions, but a direction is drawn with every line bomb.
  if (icon == BombIconType::DiodeBomb) _random.RangeInt(0, 2);
  for (const ISlot* const each : _group)
    _icons.Set(*each->GetItem<ColorItem>(), icon);
  return icon;
}

void BombsControllerWithCombinationsConfig::RebuildBombIconsCache(
    std::span<ColorItem* const> items, CommandList& commands, ICommandsGatherer& commandsGatherer) {
  _icons.Clear();
  List<IconGroup> groups;
  groups.reserve(items.size());
  for (ColorItem* const item : items)
    groups.push_back({List<Ref<ColorItem>>(1, item), GetIcon(*item), true});
  commandsGatherer.RecordInto<CommandRefreshColorItemIcons>(commands, items, std::move(groups));
}

BombsControllerWithoutCombinationsConfig::BombsControllerWithoutCombinationsConfig(
    IRandom& random, bool rotateDiodeBomb, bool smallCrossBombCreateProjectile,
    std::optional<MinMaxBombConfig> smallCrossBomb, std::optional<MinMaxBombConfig> radialBomb,
    std::optional<MinMaxBombConfig> diodeBomb, std::optional<MinMaxBombConfig> crossBomb,
    std::optional<MinMaxBombConfig> colorBombConfig)
    : _random(random),
      _rotateDiodeBomb(rotateDiodeBomb),
      _smallCrossBombCreateProjectile(smallCrossBombCreateProjectile),
      _smallCrossBomb(smallCrossBomb),
      _radialBomb(radialBomb),
      _diodeBomb(diodeBomb),
      _crossBomb(crossBomb),
      _colorBomb(colorBombConfig),
      _minSpawnBombMatchesCount(
          SmallestMatch({smallCrossBomb, radialBomb, diodeBomb, crossBomb, colorBombConfig})),
      _bombsIconsCache(*this) {}

BombIconType BombsControllerWithoutCombinationsConfig::GetBombInternal(std::int64_t count) {
  if (IsBombMatch(_radialBomb, count)) return BombIconType::RadialBomb;
  if (IsBombMatch(_smallCrossBomb, count)) return BombIconType::SmallCrossBomb;
  if (IsBombMatch(_diodeBomb, count)) {
    return _random.RangeInt(0, 2) != 0 ? BombIconType::VerticalBomb : BombIconType::HorizontalBomb;
  }
  if (IsBombMatch(_crossBomb, count)) return BombIconType::CrossBomb;
  if (IsBombMatch(_colorBomb, count)) return BombIconType::ColorBomb;
  return BombIconType::NoBomb;
}

Ref<IItem> BombsControllerWithoutCombinationsConfig::GetBomb(ColorItem& item, std::int64_t) {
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
      return New<SmallCrossBomb>(_smallCrossBombCreateProjectile);
    case BombIconType::NoBomb:
    case BombIconType::DiodeBomb:
      break;
  }
  return nullptr;
}

void BombsControllerWithoutCombinationsConfig::RebuildBombIconsCache(
    std::span<ColorItem* const> items, CommandList& commands, ICommandsGatherer& commandsGatherer) {
  _bombsIconsCache.RebuildCache(items);
  List<IconGroup> groups;
  groups.reserve(_bombsIconsCache.GetGroups().size() + 1);
  for (const BombsIconsCache::Group& group : _bombsIconsCache.GetGroups())
    groups.push_back({group.GetItems(), group.BombIconType(), group.RefreshIcon()});

  IconGroup rest{{}, BombIconType::NoBomb, true};
  rest.ColorItems.reserve(items.size());
  for (ColorItem* const item : items) {
    if (!_bombsIconsCache.IsItemInAnyGroup(*item)) rest.ColorItems.push_back(item);
  }
  groups.push_back(std::move(rest));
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
