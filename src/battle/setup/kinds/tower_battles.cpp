/*
 * Supplies the rules in which tower and ghost tower battles differ from a default battle. Both
 * kinds offer a key as the collectable and as the drop of some enemies. The ghost tower also
 * limits which heroes may start, by the colours of the grid, and turns the list of defenders into
 * one wave with one randomly drawn enemy. That enemy is centred above the grid, and the same start
 * column serves for hit slots and for skills.
 */
#include "battle/setup/kinds/tower_battles.h"

#include <algorithm>

#include "battle/engine/core/random.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items.h"
#include "battle/setup/assembly/combatants.h"
#include "battle/setup/records/conversions.h"
#include "data/root/data_root.h"
#include "model/heroes/enemies_templates.h"
#include "model/heroes/hero_interface.h"
#include "model/heroes/hero_template.h"
#include "model/levels/level.h"
#include "services/log/glog.h"

namespace Brannick::Setup {
namespace {

// Only allows heroes whose colour can appear on the grid.
class GhostTowerRequirements final : public BattleStartRequirementsProvider {
 public:
  bool IsHeroInstanceAllowedInCurrentBattle(const Battle::BattleGrid& grid,
                                            const Model::IHeroInstance& hero) override {
    // A hero colour without a namesake among the battle colours counts as red, so such a hero may
    // only join if red can appear.
    const auto color = ColorConverter::ConvertToElementColor(hero.Template()->Data().Color())
                           .value_or(Battle::ElementColor::Red);
    const auto colors = grid.GetPossibleColors();
    return std::ranges::find(colors, color) != colors.end();
  }
};

}  // namespace

std::vector<CollectableData> BattleDataTower::GetCollectables() const {
  return {{Battle::New<Battle::Key>()}};
}

std::vector<EnemyDropData> BattleDataTower::GetEnemyDropData(
    const Tables::BattleCharacter& enemy) const {
  // Id 0 marks a combatant that isn't an enemy, so it must not reach the template lookup.
  if (enemy.EnemyId() == 0) return {};
  const auto enemyTemplate =
      Parts().DataRoot.EnemiesTemplates().GetOrDefault(enemy.EnemyId(), true);
  if (!enemyTemplate->Data().IsBoss()) return {};
  return {{Battle::New<Battle::Key>()}};
}

std::vector<CollectableData> BattleDataGhostTower::GetCollectables() const {
  return {{Battle::New<Battle::Key>()}};
}

std::vector<EnemyDropData> BattleDataGhostTower::GetEnemyDropData(
    const Tables::BattleCharacter& enemy) const {
  // Unlike in the tower, there is no check for a boss: a nonzero id is enough for a key.
  if (enemy.EnemyId() == 0) return {};
  return {{Battle::New<Battle::Key>()}};
}

std::unique_ptr<BattleStartRequirementsProvider>
BattleDataGhostTower::GetStartBattleRequirementsProvider() const {
  return std::make_unique<GhostTowerRequirements>();
}

// Returns null, after logging an error, if no defender is usable or the chosen one can't be
// created, so callers must check the result.
Battle::IEnemiesWaves* BattleDataGhostTower::CreateWaves(Combatants& combatants,
                                                         const Model::Level& level) const {
  std::vector<Tables::BattleCharacter> candidates;
  const auto defenders = combatants.BattleSetup().Defenders();
  for (const auto& defender : defenders) {
    // Entries without mana count as empty and can't be drawn.
    if (defender.Mana() != 0) candidates.push_back(defender);
  }
  if (candidates.empty()) {
    GLog::Error("Null battle characters in ghost tower");
    return nullptr;
  }
  // Drawn only after the check for an empty list, which has no index to choose.
  const int32_t chosen = combatants.Random().Range(0, static_cast<int32_t>(candidates.size()));
  auto* const ghost = combatants.CreateEnemyHero(candidates[static_cast<std::size_t>(chosen)]);
  if (!ghost) {
    GLog::Error("Can't parse enemy in DefendersList, ghost tower");
    return nullptr;
  }
  return &combatants.JoinWaves({{ghost}}, level.TowerBossDeathHpMultiplier());
}

// The ghost stands above the middle of the grid.
int32_t BattleDataGhostTower::GetStartIndexForHitSlotPosition(
    const Tables::BattleCharacter& enemy, const Battle::BattleGrid& grid) const {
  // Both halves are rounded down: a grid of 7 columns and an enemy of width 3 give 3 - 1 = 2, so
  // the enemy covers columns 2 to 4.
  return grid.Size().X / 2 - enemy.Width() / 2;
}

Battle::Point2Int BattleDataGhostTower::GetEnemyPositionForSkill(
    const Tables::BattleCharacter& enemy, const Tables::BattleSetup&,
    const Battle::BattleGrid& grid) const {
  // Shares the column with the hit slots, so that both stay aligned; the row is fixed at 0.
  return {GetStartIndexForHitSlotPosition(enemy, grid), 0};
}

}  // namespace Brannick::Setup
