#pragma once

#include <optional>

#include "battle/combat/heroes/hero.h"
#include "battle/engine/core/element_color.h"
#include "battle/setup/forward.h"
#include "data/tables/static/enumerations.h"

// The enums of the tables and of the battle have different numbers for the same names, so these
// functions convert by name.
namespace Brannick::Setup {

struct ColorConverter {
  static std::optional<Battle::ElementColor> ConvertToElementColor(Tables::HeroColor color);
  static Tables::HeroColor ConvertToHeroColor(Battle::ElementColor color);
};

struct HeroClassExtensions {
  static std::optional<Battle::HeroClass> TranslateClassFrom(Tables::HeroClass heroClass);
};

}  // namespace Brannick::Setup
