#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>

#include "tests/play/random_battle.h"

namespace Brannick::Core::Battle {

// Watches a battle and finds broken rules.
class Referee {
 public:
  explicit Referee(RandomBattle& battle) : _battle(battle) {}

  // Returns what is wrong after an action that caused these events, or an empty string.
  std::string FindFault(const CommandList& commands);

 private:
  std::string FindFaultOfHeroes() const;
  // Notes the deaths, revivals and health of heroes from a recorded event. Returns a fault, or an
  // empty string.
  std::string Follow(const ICommand& command);

  RandomBattle& _battle;
  std::uint64_t _lastId = 0;
  std::set<const IBattleHero*> _dead;
  // Heroes who have had more than 0 health since their last death. Such a hero may die again, even
  // if his revival hasn't been recorded yet.
  std::set<const IBattleHero*> _raised;
  // The last recorded health of each hero.
  std::map<const IBattleHero*, std::int64_t> _health;
  std::int64_t _kills = 0;      // enemies killed in this action
  std::int64_t _obstacles = 0;  // obstacles destroyed in this action
};

}  // namespace Brannick::Core::Battle
