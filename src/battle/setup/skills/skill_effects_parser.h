#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "battle/combat/skills/skill.h"
#include "battle/setup/forward.h"
#include "battle/setup/records/skill_data.h"
#include "battle/setup/skills/skill_behaviour_parser.h"
#include "data/tables/static/skills.h"

namespace Brannick::Setup {

struct SkillsEffectsCache;

// One effect of a skill, created for a battle.
struct SkillEffectDTO {
  Battle::Ref<Battle::EffectsChain> EffectsChain;
  Battle::Ref<Battle::ISkillBehaviour> SkillBehaviour;
  Setup::VanticSkillEffectData VanticSkillEffectData;
  Tables::PassiveSkillTrigger PassiveSkillTrigger;
};

// Returns the effects in the order in which `skill` lists them. If an effect can't be created, logs
// the reason and returns nullopt.
std::optional<std::vector<SkillEffectDTO>> ParseSkillEffects(const Tables::StaticSkillEntity& skill,
                                                             SkillsEffectsCache& effects,
                                                             SkillGrade grade,
                                                             const SkillParts& parts);

// Creates a skill from these effects, and adds its data for the scene to `skillsData`.
Battle::Ref<Battle::ISkill> MakeSkill(std::span<const SkillEffectDTO> effects, uint64_t soundId,
                                      Battle::GridController& gridController,
                                      SkillsDisplayData& skillsData);

}  // namespace Brannick::Setup
