#pragma once

#include <cstdint>

#include "base/ordered_map.h"
#include "battle/combat/skills/skill_behaviour.h"
#include "battle/combat/skills/skill_interface.h"
#include "battle/setup/forward.h"

namespace Brannick::Setup {

// The animation and sound files for one effect of a skill; 0 for none.
struct VanticSkillEffectData {
  uint64_t PlayerAnimationId = 0;
  uint64_t ProjectileAnimationId = 0;
  uint64_t TargetAnimationId = 0;
  uint64_t PlayerSoundId = 0;
  uint64_t ProjectileSoundId = 0;
  uint64_t TargetSoundId = 0;
};

// The sound of a skill, and the sounds and animations of its effects. Keeps the skill alive,
// because maps use the addresses of the skill and its behaviours as keys.
struct VanticSkillData {
  Battle::Ref<Battle::ISkill> Skill;
  uint64_t SoundId = 0;
  Base::OrderedMap<const Battle::ISkillBehaviour*, VanticSkillEffectData> Effects;
};

using SkillsDisplayData = Base::OrderedMap<const Battle::ISkill*, VanticSkillData>;

}  // namespace Brannick::Setup
