/*
 * Picks heroes from the player's team by state or colour. The lists are new but refer to the same
 * heroes, in team order.
 */
#include "battle/combat/heroes/battle_player_heroes.h"

#include <algorithm>
#include <iterator>

namespace Brannick::Core::Battle {

HeroList BattlePlayerHeroes::GetAliveHeroes() const {
  HeroList heroes;
  heroes.reserve(_heroes.size());
  std::ranges::copy_if(_heroes, std::back_inserter(heroes),
                       [](const IBattleHero* hero) { return !hero->IsDied(); });
  return heroes;
}

// Dead heroes of this colour are included.
HeroList BattlePlayerHeroes::GetHeroes(ElementColor color) const {
  HeroList heroes;
  heroes.reserve(_heroes.size());
  std::ranges::copy_if(_heroes, std::back_inserter(heroes),
                       [&](const IBattleHero* hero) { return hero->HeroColor() == color; });
  return heroes;
}

// True for an empty team as well.
bool BattlePlayerHeroes::IsAllDied() const {
  return std::ranges::all_of(_heroes, &IBattleHero::IsDied);
}

}  // namespace Brannick::Core::Battle
