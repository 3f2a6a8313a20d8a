#pragma once

#include "battle/combat/skills/damage_behaviours.h"
#include "battle/combat/skills/skill_interface.h"
#include "battle/engine/controllers/battle_objects.h"
#include "battle/engine/controllers/element_color_damage_modifiers.h"
#include "battle/engine/controllers/enemies_turn.h"
#include "battle/engine/controllers/player_damage.h"
#include "battle/engine/controllers/target_selectors.h"
#include "battle/setup/forward.h"
#include "data/tables/player/battle_setup.h"

// How both sides attack, by the parameters that the server gives a battle.
namespace Brannick::Setup {

// Whether the factors of all attacks have a range to be drawn from: without it the draw would
// throw.
bool CanDrawAttackFactors(const Tables::BattleParams& params);

// Of the player's matches; skills have rules of their own.
Battle::List<Battle::ElementColorDamageModifiers::Rule> GetColorDamageRulesList(
    const Tables::BattleParams& battleParams);

// How the skills of either side turn attack into damage. The skills go on using it.
class SkillAttackConfigs {
 public:
  explicit SkillAttackConfigs(const Tables::BattleParams& battleParams);
  SkillAttackConfigs(const SkillAttackConfigs&) = delete;

  const Battle::SkillAttackConfig& GetSkillAttackConfig(Battle::SkillSource source) const {
    return source == Battle::SkillSource::EnemyHero ? _enemyHeroConfig : _playerHeroConfig;
  }

 private:
  const Battle::ElementColorDamageModifiers _enemyColors;
  const Battle::ElementColorDamageModifiers _playerColors;
  const Battle::SkillAttackConfig _enemyHeroConfig;
  const Battle::SkillAttackConfig _playerHeroConfig;
};

// Whom the enemies attack: anybody, unless the server has them prefer some heroes.
struct BattleTargetSelectorFactory {
  static Battle::ITargetSelector& GetTargetSelector(Battle::BattleObjects& battle,
                                                    Battle::IRandom& random,
                                                    const Tables::BattleParams& battleParams);
};

Battle::EnemiesAttackParameters GetEnemiesAttackParameters(const Tables::BattleParams& battleParams,
                                                           int32_t attackRateRemovePerTurn);
Battle::GridAttackParameters GetGridAttackParameters(const Tables::BattleParams& battleParams);

// Null for a number that no processor stands for.
struct GridCommandsProcessorFactory {
  static Battle::GridCommandsProcessorBase* GetGridCommandsProcessor(
      Battle::BattleObjects& battle, const Tables::BattleParams& battleParams,
      const Battle::GridAttackParts& parts, const Battle::List<double>& damageWeights);
};

}  // namespace Brannick::Setup
