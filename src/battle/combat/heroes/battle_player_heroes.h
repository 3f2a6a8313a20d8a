/*
 * Holds the list of the player's heroes and answers questions about it. The span from Heroes
 * points into that list, so it must not outlive this object.
 */
#pragma once

#include <utility>

#include "battle/combat/heroes/hero.h"

namespace Brannick::Core::Battle {

// The player's team.
class BattlePlayerHeroes final {
 public:
  explicit BattlePlayerHeroes(HeroList heroes) : _heroes(std::move(heroes)) {}

  // Includes dead heroes.
  HeroSpan Heroes() const { return _heroes; }
  HeroList GetAliveHeroes() const;
  HeroList GetHeroes(ElementColor color) const;
  bool IsAllDied() const;

 private:
  HeroList _heroes;
};

}  // namespace Brannick::Core::Battle
