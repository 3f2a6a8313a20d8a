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

// A kind of grid item that the player gathers in a battle.
struct CollectableData {
  Battle::Ref<Battle::ItemBase> Item;
};

// How many of them he has by now.
struct CollectedItems {
  Setup::CollectableData CollectableData;
  int32_t CounterValue = 0;
};

// A grid item that an enemy leaves behind when it dies.
struct EnemyDropData {
  Battle::Ref<Battle::ItemBase> Item;
};

// What the scene shows of a combatant, and the report at the end calls it by.
struct VanticBattleHeroData {
  std::string Name;
  int32_t Stars = 0;
  int32_t HeroLevel = 0;
  Model::HeroSounds Sounds;
  uint16_t HeroId = 0;   // one of
  uint16_t EnemyId = 0;  // them is 0
  std::string SkillName;
  std::string SkillDescription;
  uint32_t SkillLevel = 0;
  Model::SkillSpeed SkillSpeed = Model::SkillSpeed::VerySlow;
  uint64_t SkillIconId = 0;  // 0 for the usual one
  std::vector<Setup::EnemyDropData> EnemyDropData;
  Tables::HeroClass HeroClass = Tables::HeroClass::None;
  bool IsGhost = false;
};

using CombatantsDisplayData = Base::OrderedMap<Battle::IBattleHero*, VanticBattleHeroData>;

}  // namespace Brannick::Setup
