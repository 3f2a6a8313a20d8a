#pragma once

#include <optional>
#include <string>
#include <vector>

#include "battle/combat/skills/skill_interface.h"
#include "battle/engine/controllers/battle_objects.h"
#include "battle/setup/forward.h"
#include "battle/setup/rules/attack_rules.h"
#include "battle/setup/skills/skill_behaviour_parser.h"
#include "data/tables/player/battle_setup.h"

namespace Brannick::Setup {

class Skill;

// Creates the fighters of one battle with their skills, and their data for the scene. If something
// can't be created, the functions log the reason and return null.
class Combatants {
 public:
  struct Parts {
    const BattleDataDefault& Kind;
    const Tables::BattleSetup& BattleSetup;
    VanticBattleGameConfig& Battle;  // everything that is created is stored here
    Battle::GridController& GridController;
    Battle::MarkedTarget& MarkedTarget;  // the enemy that the player has marked
    Battle::TriggersManager& TriggersManager;
    const Setup::SkillAttackConfigs& SkillAttackConfigs;
  };

  explicit Combatants(const Parts& parts);

  const Tables::BattleSetup& BattleSetup() const { return _parts.BattleSetup; }
  Battle::IRandom& Random() const;
  Battle::CommandsGatherer& CommandsGatherer() const;

  // Returns the heroes from left to right.
  std::optional<Battle::HeroList> CreatePlayerHeroes();
  Battle::IBattleEnemyHero* CreateEnemyHero(const Tables::BattleCharacter& character);
  // Creates the enemies in the reverse order of the server's list, and divides them into waves. The
  // caller then passes the waves to JoinWaves.
  std::optional<std::vector<Battle::EnemyList>> CreateWaves();
  // Combines the waves into one object. The waves repeat if AreWavesLooping returns true for this
  // kind of battle.
  Battle::IEnemiesWaves& JoinWaves(std::vector<Battle::EnemyList> waves,
                                   float loopHealthMultiplier);
  Battle::Ref<Battle::ISkill> CreateSkill(uint32_t skillId, SkillGrade grade,
                                          Battle::SkillSource source);

 private:
  Battle::IBattleHero* CreatePlayerHero(const Tables::BattleCharacter& character);
  bool AddPassive(const Tables::BattleCharacter& character, Battle::SkillSource source,
                  Battle::IBattleHero& hero);
  SkillParts SkillPartsOf(Battle::SkillSource source) const;
  void AddVanticBattleHeroData(Battle::IBattleHero& hero, const Tables::BattleCharacter& character);
  std::string DescribeSkills(const Skill& skill, const Tables::BattleCharacter& character) const;

  const Parts _parts;
  Battle::BattleObjects& _objects;
  // Always empty. The skills of enemies and consumables use it in place of the enemy that the
  // player has marked.
  Battle::MarkedTarget& _noTarget;
};

}  // namespace Brannick::Setup
