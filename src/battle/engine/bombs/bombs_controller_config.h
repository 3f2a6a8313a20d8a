#pragma once

#include <cstdint>
#include <span>

#include "battle/engine/bombs/bombs_controller.h"
#include "battle/engine/bombs/bombs_icons_cache.h"

namespace Brannick::Core::Battle {

// The sizes of a match that create a kind of bomb. If one of the limits is 0, nothing creates this
// kind.
class MinMaxBombConfig {
 public:
  MinMaxBombConfig() = default;  // no match creates this kind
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

// Which matches create which bombs, and how some of the bombs behave.
struct BombsParameters {
  bool RotateDiodeBomb = false;  // line bombs turn when they are hit along their own line
  bool SmallCrossBombCreateProjectile = false;
  MinMaxBombConfig DiodeBomb = {};
  MinMaxBombConfig RadialBomb = {};
  MinMaxBombConfig ColorBomb = {};
  // SmallCrossBomb and CrossBomb aren't used in battles that merge bombs.
  MinMaxBombConfig SmallCrossBomb = {};
  MinMaxBombConfig CrossBomb = {};
};

// For battles that merge bombs. Matches create line, radial and colour bombs.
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
  List<Ref<ColorItem>> _tilesWithHint;  // tiles that got a hint since the last refresh
};

// For battles that don't merge bombs. A match creates the bomb that its tiles showed as a hint.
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

  // Returns the bomb for a new group of this size. The direction of a line bomb is random.
  BombIconType GetBombInternal(std::int64_t count);

 private:
  IRandom& _random;
  BombsParameters _parameters;
  std::int64_t _minSpawnBombMatchesCount;
  BombsIconsCache _bombsIconsCache;
};

}  // namespace Brannick::Core::Battle
