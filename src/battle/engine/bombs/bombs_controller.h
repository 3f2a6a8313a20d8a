#pragma once

#include <cstdint>
#include <span>

#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// The hint that a colour tile shows: the bomb that a match of its group would make.
enum class BombIconType : std::int32_t {
  NoBomb = 0,
  HorizontalBomb = 1,
  VerticalBomb = 2,
  DiodeBomb = 3,
  RadialBomb = 4,
  ColorBomb = 5,
  CrossBomb = 6,
  SmallCrossBomb = 7,
};

class IBombsControllerConfig {
 public:
  // Whether line bombs turn when they are hit along their own line.
  virtual bool RotateDiodeBomb() const = 0;
  virtual std::int64_t GetMatchesCountToSpawnBomb() const = 0;
  // Creates the bomb for a match, without adding it to the grid. Returns null if the match creates
  // none.
  virtual Ref<ItemBase> GetBomb(ColorItem& item, std::int64_t matchesCount) = 0;
  virtual void RebuildBombIconsCache(std::span<ColorItem* const> items, CommandList& commands,
                                     CommandsGatherer& commandsGatherer) = 0;
  // May draw a random number.
  virtual BombIconType GetIcon(ColorItem& item) = 0;

 protected:
  ~IBombsControllerConfig() = default;
};

class IBombsController {
 public:
  virtual IBombsControllerConfig& Config() const = 0;
  virtual std::int64_t GetMatchesCountToSpawnBomb() const = 0;
  // Puts a bomb into the tapped slot if the match was large enough.
  virtual void TrySpawnBomb(Slot& slot, ColorItem& item, std::int64_t matches) = 0;
  // Sets off the bomb in the tapped slot. In battles that merge bombs, it first merges with the
  // bombs in `slots`, which touch it.
  virtual void ParseClickOnBomb(GridController& gridController, Slot& clickedSlot,
                                std::span<Slot* const> slots, CommandList& commands) = 0;

 protected:
  ~IBombsController() = default;
};

// Carries out a blast and its chain reaction.
class IBombDestroyBehaviourController {
 public:
  virtual void ParseDestroy(GridController& gridController, BombBase* bomb,
                            CommandList& commands) = 0;

 protected:
  ~IBombDestroyBehaviourController() = default;
};

}  // namespace Brannick::Core::Battle
