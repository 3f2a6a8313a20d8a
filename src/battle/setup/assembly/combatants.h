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

// Makes the fighters of one battle with their skills, and what the scene shows of them. What can't
// be made is null, with the reason in the log.
class Combatants {
 public:
  struct Parts {
    const BattleDataDefault& Kind;
    const Tables::BattleSetup& BattleSetup;
    VanticBattleGameConfig& Battle;  // gets all that is made
    Battle::GridController& GridController;
    Battle::MarkedTarget& MarkedTarget;  // of the player
    Battle::TriggersManager& TriggersManager;
    const Setup::SkillAttackConfigs& SkillAttackConfigs;
  };

  explicit Combatants(const Parts& parts);

  const Tables::BattleSetup& BattleSetup() const { return _parts.BattleSetup; }
  Battle::IRandom& Random() const;
  Battle::CommandsGatherer& CommandsGatherer() const;

  // From the left to the right.
  std::optional<Battle::HeroList> CreatePlayerHeroes();
  Battle::IBattleEnemyHero* CreateEnemyHero(const Tables::BattleCharacter& character);
  // From the last enemy of the server's list to the first. The kind of battle joins the waves.
  std::optional<std::vector<Battle::EnemyList>> CreateWaves();
  // They come round again where the kind of battle wants it.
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
  Battle::MarkedTarget& _noTarget;  // only the player marks enemies
};

}  // namespace Brannick::Setup
