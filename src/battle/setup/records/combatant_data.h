#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "battle/engine/grid/item.h"
#include "battle/setup/forward.h"
#include "data/tables/static/enumerations.h"
#include "model/heroes/hero_sounds.h"
#include "model/heroes/hero_template.h"

namespace Brannick::Setup {

// A kind of grid item that the player collects in a battle.
struct CollectableData {
  Battle::Ref<Battle::ItemBase> Item;
};

// How many items of one kind the player has collected.
struct CollectedItems {
  Setup::CollectableData CollectableData;
  int32_t CounterValue = 0;
};

// A grid item that an enemy drops when it dies.
struct EnemyDropData {
  Battle::Ref<Battle::ItemBase> Item;
};

// The data of a combatant for the scene, and for the report at the end of the battle.
struct VanticBattleHeroData {
  std::string Name;
  int32_t Stars = 0;
  int32_t HeroLevel = 0;
  Model::HeroSounds Sounds;
  uint16_t HeroId = 0;   // 0 if the combatant isn't a hero
  uint16_t EnemyId = 0;  // 0 if the combatant is a hero
  std::string SkillName;
  std::string SkillDescription;
  uint32_t SkillLevel = 0;
  Model::SkillSpeed SkillSpeed = Model::SkillSpeed::VerySlow;
  uint64_t SkillIconId = 0;  // 0 for the default icon
  std::vector<Setup::EnemyDropData> EnemyDropData;
  Tables::HeroClass HeroClass = Tables::HeroClass::None;
  bool IsGhost = false;
};

using CombatantsDisplayData = Base::OrderedMap<Battle::IBattleHero*, VanticBattleHeroData>;

}  // namespace Brannick::Setup
