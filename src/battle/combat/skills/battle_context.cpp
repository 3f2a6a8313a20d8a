/*
 * Builds a context from the game config by looking up the heroes, wave and grid of the battle.
 */
#include "battle/combat/skills/battle_context.h"

#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/grid/grid_controller.h"

namespace Brannick::Core::Battle {

// The wave is looked up once, here, so a context kept past a change of wave would still refer to
// the earlier enemies.
BattleContext::BattleContext(const IGameConfig& gameConfig, ISkillCaster* caster,
                             IBattleContextAdditionalData additionalData)
    : BattleContext(caster, gameConfig.BattlePlayerHeroes().Heroes(),
                    gameConfig.EnemiesWaves().CurrentWave().Heroes(),
                    gameConfig.GridController().Grid(), std::move(additionalData)) {}

}  // namespace Brannick::Core::Battle
