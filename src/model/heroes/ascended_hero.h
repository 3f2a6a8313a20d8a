#pragma once

#include "model/heroes/hero_interface.h"
#include "model/heroes/hero_template.h"

namespace Brannick::Model {

// One of the player's heroes as he would be with so many stars: the team carries him as far as they
// allow.
struct AscendedHero {
  uint16_t Level = 0;
  HeroStats Stats;
};
AscendedHero WithStars(const Data::DataRoot& dataRoot, const IHeroInstance& hero, uint8_t stars);
// The team's level, as far as the stars allow: also that of whoever joins it.
uint16_t LevelInTeam(const Data::DataRoot& dataRoot, uint8_t stars);

}  // namespace Brannick::Model
