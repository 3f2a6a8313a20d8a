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

// Creates the attack rules of both sides from the parameters that the server sends for a battle.
namespace Brannick::Setup {

// Returns whether the minimum of each attack factor is at most its maximum. Otherwise, drawing a
// random factor would throw.
bool CanDrawAttackFactors(const Tables::BattleParams& params);

// Returns how colours change the damage of the player's matches. Skills have their own rules.
Battle::List<Battle::ElementColorDamageModifiers::Rule> GetColorDamageRulesList(
    const Tables::BattleParams& battleParams);

// Determines how the skills of both sides turn attack into damage. Must outlive the skills, which
// refer to it.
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

// Creates the rules by which enemies choose their targets. Enemies attack random heroes, unless the
// server makes them prefer some heroes.
struct BattleTargetSelectorFactory {
  static Battle::ITargetSelector& GetTargetSelector(Battle::BattleObjects& battle,
                                                    Battle::IRandom& random,
                                                    const Tables::BattleParams& battleParams);
};

Battle::EnemiesAttackParameters GetEnemiesAttackParameters(const Tables::BattleParams& battleParams,
                                                           int32_t attackRateRemovePerTurn);
Battle::GridAttackParameters GetGridAttackParameters(const Tables::BattleParams& battleParams);

// Creates the object that carries out the player's attacks. The server chooses its class by a
// number. Returns null if the number is unknown.
struct GridCommandsProcessorFactory {
  static Battle::GridCommandsProcessorBase* GetGridCommandsProcessor(
      Battle::BattleObjects& battle, const Tables::BattleParams& battleParams,
      const Battle::GridAttackParts& parts, const Battle::List<double>& damageWeights);
};

}  // namespace Brannick::Setup
