/*
 * Works out what level and stats an owned hero would have with another number of stars, using the
 * template for the stats and the player's team for the level.
 */
#include "model/heroes/ascended_hero.h"

#include <algorithm>

#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "model/heroes/heroes_exps.h"
#include "model/player/current_player.h"

namespace Brannick::Model {

AscendedHero WithStars(const Data::DataRoot& dataRoot, const IHeroInstance& hero, uint8_t stars) {
  const uint16_t level = LevelInTeam(dataRoot, stars);
  const uint8_t skillLevel = hero.SkillLevel();
  // Only stars and level change, while the skill level stays as it is. The power in this result is
  // the previewed one, so it is replaced below.
  HeroStats stats = hero.Template()->TryGetHeroStats({stars, level}, skillLevel);
  // The hero will be his, so it counts like that of the others.
  stats.Power = Tables::HeroPower({.Attack = stats.Attack,
                                   .Defence = stats.Defence,
                                   .Health = stats.Health,
                                   .SkillLevel = skillLevel},
                                  dataRoot.GameSettings());
  return {level, stats};
}

uint16_t LevelInTeam(const Data::DataRoot& dataRoot, uint8_t stars) {
  // With a team level of 50, stars that allow 40 give 40, and stars that allow 60 give 50.
  return std::min(dataRoot.CurrentPlayer().Get().TeamLevel(),
                  dataRoot.HeroesExpsCache().GetMaxLevelForStars(stars));
}

}  // namespace Brannick::Model
