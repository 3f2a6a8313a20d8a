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

  // Returns what is wrong after an action that left these records. Empty if nothing is wrong.
  std::string FindFault(const CommandList& commands);

 private:
  std::string FindFaultOfHeroes() const;
  // Notes the deaths, revivals and health of heroes from a record. Returns a fault, or an empty
  // string.
  std::string Follow(const ICommand& command);

  RandomBattle& _battle;
  std::uint64_t _lastId = 0;
  std::set<const IBattleHero*> _dead;
  // Heroes who have had health again since their last death. A hero may die again before the record
  // of his revival.
  std::set<const IBattleHero*> _raised;
  std::map<const IBattleHero*, std::int64_t> _health;  // from the last record of each hero
  std::int64_t _kills = 0;                             // enemies killed in this action
  std::int64_t _obstacles = 0;                         // obstacles destroyed in this action
};

}  // namespace Brannick::Core::Battle
