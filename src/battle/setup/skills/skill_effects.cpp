/*
 * Registers the cache of skill effects and converts an effect's table colour into the battle's
 * element colour.
 */
#include "battle/setup/skills/skill_effects.h"

#include "battle/setup/records/conversions.h"

namespace Brannick::Setup {
namespace {

const Data::RegisteredObject<SkillsEffectsCache> registered;

}  // namespace

std::optional<Battle::ElementColor> SkillEffect::ElementColor() const {
  return ColorConverter::ConvertToElementColor(Data().Color());
}

}  // namespace Brannick::Setup
