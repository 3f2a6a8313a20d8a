#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>

#include "tests/play/random_battle.h"

namespace Brannick::Core::Battle {

// Watches a battle and tells when it breaks a rule.
class Referee {
 public:
  explicit Referee(RandomBattle& battle) : _battle(battle) {}

  // What is wrong after an action that left these records; nothing when all is well.
  std::string FindFault(const CommandList& commands);

 private:
  std::string FindFaultOfHeroes() const;
  // Lets heroes die and come back as the record tells.
  std::string Follow(const ICommand& command);

  RandomBattle& _battle;
  std::uint64_t _lastId = 0;
  std::set<const IBattleHero*> _dead;
  // Had health since they died last: a hero may die again before its return is on record.
  std::set<const IBattleHero*> _raised;
  std::map<const IBattleHero*, std::int64_t> _health;  // as the last record of each tells
  std::int64_t _kills = 0;                             // in this action
  std::int64_t _obstacles = 0;                         // the same for them
};

}  // namespace Brannick::Core::Battle
