#pragma once

#include <optional>

#include "battle/combat/heroes/hero.h"
#include "battle/engine/core/element_color.h"
#include "battle/setup/forward.h"
#include "data/tables/static/enumerations.h"

// The game's tables and the battle number the same things differently: only names count.
namespace Brannick::Setup {

struct ColorConverter {
  static std::optional<Battle::ElementColor> ConvertToElementColor(Tables::HeroColor color);
  static Tables::HeroColor ConvertToHeroColor(Battle::ElementColor color);
};

struct HeroClassExtensions {
  static std::optional<Battle::HeroClass> TranslateClassFrom(Tables::HeroClass heroClass);
};

}  // namespace Brannick::Setup
