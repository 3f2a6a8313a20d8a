#pragma once

#include <cstdint>
#include <span>

#include "battle/engine/bombs/bombs_controller.h"
#include "battle/engine/bombs/bombs_icons_cache.h"

namespace Brannick::Core::Battle {

// The sizes of a match that make a kind of bomb. With a 0 the kind is switched off.
class MinMaxBombConfig {
 public:
  MinMaxBombConfig() = default;  // off
  MinMaxBombConfig(std::uint32_t min, std::uint32_t max) : _min(min), _max(max) {}

  std::int64_t Min() const { return _min; }
  std::int64_t Max() const { return _max; }
  bool IsBombMatch(std::int64_t count) const {
    return _min > 0 && _max > 0 && _min <= count && count <= _max;
  }

 private:
  std::int64_t _min = 0;
  std::int64_t _max = 0;
};

// Which matches make which bombs, and what some of them do.
struct BombsParameters {
  bool RotateDiodeBomb = false;  // line bombs turn in a chain
  bool SmallCrossBombCreateProjectile = false;
  MinMaxBombConfig DiodeBomb = {};
  MinMaxBombConfig RadialBomb = {};
  MinMaxBombConfig ColorBomb = {};
  // These two never come about where bombs combine.
  MinMaxBombConfig SmallCrossBomb = {};
  MinMaxBombConfig CrossBomb = {};
};

// Matches make line, radial and colour bombs.
class BombsControllerWithCombinationsConfig final : public IBombsControllerConfig {
 public:
  BombsControllerWithCombinationsConfig(IRandom& random, const BombsParameters& parameters);

  bool RotateDiodeBomb() const override { return _parameters.RotateDiodeBomb; }
  std::int64_t GetMatchesCountToSpawnBomb() const override { return _minSpawnBombMatchesCount; }
  Ref<ItemBase> GetBomb(ColorItem& item, std::int64_t matchesCount) override;
  void RebuildBombIconsCache(std::span<ColorItem* const> items, CommandList& commands,
                             CommandsGatherer& commandsGatherer) override;
  BombIconType GetIcon(ColorItem& item) override;

 private:
  BombIconType KindOfMatch(std::int64_t matchesCount) const;

  IRandom& _random;
  BombsParameters _parameters;
  std::int64_t _minSpawnBombMatchesCount;
  List<Ref<ColorItem>> _tilesWithHint;  // since the last refresh
};

// Matches make the bomb that their tiles showed.
class BombsControllerWithoutCombinationsConfig final : public IBombsControllerConfig {
 public:
  BombsControllerWithoutCombinationsConfig(IRandom& random, const BombsParameters& parameters);
  BombsControllerWithoutCombinationsConfig(const BombsControllerWithoutCombinationsConfig&) =
      delete;

  bool RotateDiodeBomb() const override { return _parameters.RotateDiodeBomb; }
  std::int64_t GetMatchesCountToSpawnBomb() const override { return _minSpawnBombMatchesCount; }
  Ref<ItemBase> GetBomb(ColorItem& item, std::int64_t matchesCount) override;
  void RebuildBombIconsCache(std::span<ColorItem* const> items, CommandList& commands,
                             CommandsGatherer& commandsGatherer) override;
  BombIconType GetIcon(ColorItem& item) override;

  // The bomb for a new group of this size. The direction of a line bomb is drawn.
  BombIconType GetBombInternal(std::int64_t count);

 private:
  IRandom& _random;
  BombsParameters _parameters;
  std::int64_t _minSpawnBombMatchesCount;
  BombsIconsCache _bombsIconsCache;
};

}  // namespace Brannick::Core::Battle
