/*
 * Declares the two kinds of tower battle as final variants of the default battle data. Each
 * constructor fixes its own level type, so callers only pass the parts. The plain tower changes
 * just collectables and drops, while the ghost tower also replaces the start requirements, the
 * waves and the enemy's position.
 */
#pragma once

#include "battle/setup/kinds/battle_data.h"

namespace Brannick::Setup {

// A battle in the tower, where bosses drop keys.
class BattleDataTower final : public BattleDataDefault {
 public:
  explicit BattleDataTower(BattleDataParts parts)
      : BattleDataDefault(std::move(parts), Tables::LevelType::Tower) {}

  std::vector<CollectableData> GetCollectables() const override;
  std::vector<EnemyDropData> GetEnemyDropData(const Tables::BattleCharacter& enemy) const override;
};

// A battle against a single ghost, which drops a key and comes back stronger.
class BattleDataGhostTower final : public BattleDataDefault {
 public:
  explicit BattleDataGhostTower(BattleDataParts parts)
      : BattleDataDefault(std::move(parts), Tables::LevelType::GhostTower) {}

  std::vector<CollectableData> GetCollectables() const override;
  std::vector<EnemyDropData> GetEnemyDropData(const Tables::BattleCharacter& enemy) const override;
  std::unique_ptr<BattleStartRequirementsProvider> GetStartBattleRequirementsProvider()
      const override;
  // Null if no ghost could be created.
  Battle::IEnemiesWaves* CreateWaves(Combatants& combatants,
                                     const Model::Level& level) const override;
  // The leftmost grid column under the enemy; GetEnemyPositionForSkill builds on it, so a change
  // here moves both.
  int32_t GetStartIndexForHitSlotPosition(const Tables::BattleCharacter& enemy,
                                          const Battle::BattleGrid& grid) const override;
  Battle::Point2Int GetEnemyPositionForSkill(const Tables::BattleCharacter& enemy,
                                             const Tables::BattleSetup& battleSetup,
                                             const Battle::BattleGrid& grid) const override;
};

}  // namespace Brannick::Setup
