#pragma once

#include "data/tables/static/enumerations.h"

namespace Brannick::Model {

// One condition on the team of an event: a colour that may fight, or a class that may not.
struct BattleEventRequirementsSlotConfig {
  Tables::HeroColor Color = Tables::HeroColor::None;
  Tables::HeroClass DenyClass = Tables::HeroClass::None;
};

}  // namespace Brannick::Model
