#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "battle/combat/heroes/battle_hero.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/skills/battle_context.h"
#include "battle/combat/skills/triggers.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/sudden_death.h"
#include "battle/engine/grid/gravity.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/grid_random_replace.h"
#include "battle/engine/grid/matches_counter.h"
#include "battle/engine/grid/poison_controller.h"
#include "battle/engine/grid/projectiles.h"
#include "tests/support/battle/recording_bombs.h"
#include "tests/support/battle/test_grid.h"

namespace Brannick::Core::Battle {

// Two heroes against a wave of two enemies, all real, on a small board.
class TestBattle : public IGameConfig {
 public:
  // Heroes have 100 health, attack and defence, need 5 mana for a skill, and never miss. Enemies
  // attack every 3 turns.
  static BattleHeroData Hero();
  static BattleEnemyHeroData Enemy();

  // The heroes and enemies differ only in class and colour.
  explicit TestBattle(const BattleHeroData& hero = Hero(),
                      const BattleEnemyHeroData& enemy = Enemy());

  // Returns a line for each event of the battle, such as "ChangeHealth Ann 0 -30 70 Rat". It only
  // contains names and values. Without an argument, describes the events in `board.gatherer`.
  std::vector<std::string> Story() const { return Story(board.gatherer.Commands()); }
  std::vector<std::string> Story(const CommandList& commands) const;
  // Like `Story`, but also removes the events from `board.gatherer`.
  std::vector<std::string> TakeStory();

  // Gives the status to its target hero. The resulting events are added to `board.gatherer`.
  void Apply(const Ref<IStatus>& status);
  // The next two functions record no events.
  void SetHealth(IBattleHero& hero, std::int64_t health);
  void SetMana(IBattleHero& hero, double mana);

  BattleContext Context(ISkillCaster* caster, IBattleContextAdditionalData data = {}) const {
    return {*this, caster, std::move(data)};
  }
  // Returns the text with a short name, such as "Ann", in place of each hero's description.
  std::string Named(std::string text) const;

  Battle::CommandsGatherer& CommandsGatherer() const override { return _self.board.gatherer; }
  Battle::GridController& GridController() const override { return _self.controller; }
  Battle::BattlePlayerHeroes& BattlePlayerHeroes() const override { return _self.team; }
  IEnemiesWaves& EnemiesWaves() const override { return _self.waves; }
  Battle::TriggersManager& TriggersManager() const override { return _self.triggers; }
  GridCommandsProcessorBase& GridCommandsProcessor() const override { throw Missing(); }
  Battle::EnemiesStatusesProcessor& EnemiesStatusesProcessor() const override { throw Missing(); }
  Battle::PlayerHeroesStatusesProcessor& PlayerHeroesStatusesProcessor() const override {
    throw Missing();
  }
  Battle::EnemiesAbilityProcessor& EnemiesAbilityProcessor() const override { throw Missing(); }
  Battle::EnemiesAttackProcessor& EnemiesAttackProcessor() const override { throw Missing(); }
  MarkedTarget& EnemyMarkedTarget() const override { throw Missing(); }
  Battle::BattleConsumablesInfo& BattleConsumablesInfo() const override { throw Missing(); }
  Battle::AutoBattleManager& AutoBattleManager() const override { throw Missing(); }
  Battle::BattleMovesRecorder& BattleMovesRecorder() const override { throw Missing(); }
  const Battle::SuddenDeathData* SuddenDeathData() const override {
    return suddenDeath ? &*suddenDeath : nullptr;
  }

  TestGrid board{R"(
    r  r
    b  y
  )"};
  GravityDownController gravity{board.grid};
  RecordingBombs bombs;
  OneProjectileController projectiles{board.grid, board.gatherer, bombs};
  PoisonController poison{board.grid, board.random};
  GridRandomReplaceDefault replace;
  Battle::GridController controller{board.grid, gravity, bombs, projectiles, poison, replace};
  Battle::TriggersManager triggers;
  std::optional<Battle::SuddenDeathData> suddenDeath;
  BattleHero ann;       // a red attacker
  BattleHero bob;       // a blue healer
  BattleEnemyHero rat;  // a green tank
  BattleEnemyHero owl;  // a purple mage
  Battle::BattlePlayerHeroes team{{&ann, &bob}};
  EnemiesWave wave{{&rat, &owl}};
  EnemiesWavesNoLoop waves{{&wave}};

 private:
  static std::logic_error Missing() { return std::logic_error("not in a test battle"); }

  TestBattle& _self = *this;  // lets const getters return objects that can change
};

}  // namespace Brannick::Core::Battle
