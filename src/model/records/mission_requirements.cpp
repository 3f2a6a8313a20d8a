/*
 * Colour and class are read from the row of the hero's template, not from the hero's own data.
 */
#include "model/records/mission_requirements.h"

#include "model/heroes/hero_template.h"

namespace Brannick::Model {

bool ColorMissionRequirement::ValidateOne(const IHeroInstance& hero) const {
  return hero.Template()->Data().Color() == _heroColor;
}

bool ClassMissionRequirement::ValidateOne(const IHeroInstance& hero) const {
  return hero.Template()->Data().Class() == _heroClass;
}

}  // namespace Brannick::Model
