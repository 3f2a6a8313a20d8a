/*
 * Compares what the events of one action tell with the state of the battle afterwards, and returns
 * the first difference as text. FindFault goes through the records by rising id, while Follow
 * turns them into notes on deaths, health and kills. The grid, the kill goal and the heroes are
 * checked only once all records are followed. The notes on deaths and health last from one action
 * to the next, so the events of each action must be passed in once and in the order played.
 */
#include "tests/play/referee.h"

#include <algorithm>
#include <utility>
#include <variant>
#include <vector>

#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/goals.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/gravity.h"
#include "battle/engine/grid/grid_controller.h"
#include "tests/support/battle/grid_faults.h"

namespace Brannick::Core::Battle {

namespace {

// Returns how often the action has advanced a kill goal.
std::int64_t CountedKills(const std::vector<const ICommand*>& records) {
  return std::ranges::count_if(records, [](const ICommand* record) {
    const auto* const change = record->As<CommandChangeGoal>();
    return change && change->Goal->IsTypeGoal();
  });
}

}  // namespace

std::string Referee::FindFault(const CommandList& commands) {
  std::vector<const ICommand*> records;
  ForEachRecord(commands, [&](const ICommand& record) { records.push_back(&record); });
  // Follow depends on the order of events, such as health before a second death. Sorting also puts
  // equal ids side by side, where the check against _lastId finds them. As _lastId outlives the
  // action, an id from an earlier action is found too.
  std::ranges::sort(records, {}, &ICommand::CommandId);
  bool isRefilled = false;
  for (const ICommand* const record : records) {
    if (record->CommandId() <= _lastId) return "an id is used twice: " + record->ToString();
    _lastId = record->CommandId();
    isRefilled |= record->Is<CommandGridGravity>();
    const std::string fault = Follow(*record);
    if (!fault.empty()) return fault;
  }
  if (isRefilled) {
    const Direction gravity = _battle.battle.GridController().Gravity().GravityDirection();
    // The namespace is needed here, since the member FindFault hides the function of the same
    // name.
    const std::string fault = Battle::FindFault(_battle.grid, gravity);
    if (!fault.empty()) return fault;
  }
  // Follow has counted these for this action only, so they start again from 0 for the next.
  const std::int64_t kills = std::exchange(_kills, 0);
  const std::int64_t obstacles = std::exchange(_obstacles, 0);
  const std::int64_t counted = CountedKills(records);
  // Each enemy killed in this action must have advanced the kill goal. A destroyed obstacle may
  // have advanced it, but needn't. Revivals are left out, since they don't check the goals.
  const auto& moves = _battle.Moves();
  const bool isRevival = !moves.empty() && std::holds_alternative<ReviveAll>(moves.back());
  // With 2 kills and 1 destroyed obstacle, 2 or 3 goal records pass, but 1 or 4 don't.
  if (_battle.HasKillGoal() && !isRevival && (counted < kills || counted > kills + obstacles)) {
    return "deaths of enemies and the kill goal differ";
  }
  return FindFaultOfHeroes();
}

std::string Referee::Follow(const ICommand& command) {
  if (const auto* const wave = command.As<CommandChangeWave>()) {
    for (const IBattleEnemyHero* const enemy : wave->Wave->Heroes()) {
      // Heroes of the new wave start without notes, so a death or health recorded earlier isn't
      // held against them.
      _dead.erase(enemy);
      _health.erase(enemy);
    }
  } else if (const auto* const die = command.As<CommandHeroDie>()) {
    const IBattleHero* const hero = die->Heroes().front();
    const bool isDeadAlready = !_dead.insert(hero).second;
    // This runs for a first death too, so one raise allows just one more death. The records death,
    // health 50, death pass, but another death right after them is a fault.
    const bool isRaised = _raised.erase(hero) > 0;
    if (isDeadAlready && !isRaised) return "a hero dies twice";
    if (const auto* const enemy = die->Hero->AsEnemy())
      ++(enemy->IsObstacle() ? _obstacles : _kills);
  } else if (const auto* const resurrect = command.As<CommandHeroResurrect>()) {
    _dead.erase(resurrect->Heroes().front());
  } else if (const auto* const health = command.As<CommandChangeHealth>()) {
    if (health->CurrentValue < 0) return "a record of negative health";
    // A record of 0 health doesn't raise a hero, so the blow that kills him can't excuse a second
    // death.
    if (health->CurrentValue > 0) _raised.insert(health->Heroes().front());
    _health[health->Heroes().front()] = health->CurrentValue;
  } else if (const auto* const mana = command.As<CommandChangeMana>()) {
    // Only gains are checked. A dead hero may still lose mana.
    const bool isDead = _dead.contains(mana->Hero) && !_raised.contains(mana->Hero);
    if (isDead && mana->ChangeValue > 0) return "a dead hero gains mana";
  }
  return "";
}

std::string Referee::FindFaultOfHeroes() const {
  const EnemySpan wave = _battle.battle.Config().EnemiesWaves().CurrentWave().Heroes();
  for (IBattleHero* const hero : _battle.Everybody()) {
    const Health& health = hero->Health();
    const Mana& mana = hero->Mana();
    if (health.CurrentValue() < 0 || health.CurrentValue() > health.MaxValue()) {
      return "health out of bounds";
    }
    if (mana.CurrentValue() < 0 || mana.CurrentValue() > mana.MaxValue()) {
      return "mana out of bounds";
    }
    if (hero->IsDied() != (health.CurrentValue() < 1)) return "health and life differ";
    const auto told = _health.find(hero);
    // A hero without a health record so far has nothing to compare.
    if (told != _health.end() && told->second != health.CurrentValue()) {
      return "the last record of a hero's health differs from his health";
    }
    // Enemies outside the current wave are not compared with the noted deaths. Their bounds and
    // last recorded health are still checked above.
    const bool isOnStage =
        !hero->AsEnemy() || std::ranges::find(wave, hero->AsEnemy()) != wave.end();
    if (isOnStage && hero->IsDied() != _dead.contains(hero)) {
      return hero->IsDied() ? "a death without a record" : "a hero that lives after its death";
    }
  }
  return "";
}

}  // namespace Brannick::Core::Battle
