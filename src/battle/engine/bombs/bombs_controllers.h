#pragma once

#include <cstdint>
#include <span>

#include "battle/engine/bombs/bombs_controller.h"

namespace Brannick::Core::Battle {

// The common base of the next two classes.
class BombsControllerBase : public IBombsController {
 public:
  IBombsControllerConfig& Config() const final { return _config; }
  std::int64_t GetMatchesCountToSpawnBomb() const final {
    return _config.GetMatchesCountToSpawnBomb();
  }
  void TrySpawnBomb(Slot& slot, ColorItem& item, std::int64_t matches) final;

 protected:
  BombsControllerBase(BattleGrid& grid, IBombsControllerConfig& config,
                      IBombDestroyBehaviourController& bombDestroyBehaviour)
      : _grid(grid), _config(config), _bombDestroyBehaviour(bombDestroyBehaviour) {}
  ~BombsControllerBase() = default;

  // Sets off the bomb in `slot` without merging it with others.
  void DestroyBomb(GridController& gridController, const Slot& slot, CommandList& commands);

  BattleGrid& _grid;
  IBombsControllerConfig& _config;
  IBombDestroyBehaviourController& _bombDestroyBehaviour;
};

// Merges touching bombs into the combination of the best two, which then goes off.
class BombsControllerWithCombinations final : public BombsControllerBase {
 public:
  BombsControllerWithCombinations(BattleGrid& grid, IBombsControllerConfig& config,
                                  IBombDestroyBehaviourController& bombDestroyBehaviour)
      : BombsControllerBase(grid, config, bombDestroyBehaviour) {}

  void ParseClickOnBomb(GridController& gridController, Slot& clickedSlot,
                        std::span<Slot* const> slots, CommandList& commands) override;

  // Returns the combination of two bombs, or null if they have none. `first` has the higher
  // priority.
  static Ref<BombBase> GetBombType(const BombBase& first, const BombBase& second);

 private:
  void SpawnBombsCombination(const Slot& clickedSlot, const List<Ref<BombBase>>& bombs,
                             BombBase& combination, CommandList& commands);
};

// Every bomb goes off alone.
class BombsControllerWithoutCombinations final : public BombsControllerBase {
 public:
  BombsControllerWithoutCombinations(BattleGrid& grid, IBombsControllerConfig& config,
                                     IBombDestroyBehaviourController& bombDestroyBehaviour)
      : BombsControllerBase(grid, config, bombDestroyBehaviour) {}

  void ParseClickOnBomb(GridController& gridController, Slot& clickedSlot,
                        std::span<Slot* const> slots, CommandList& commands) override;
};

}  // namespace Brannick::Core::Battle
