/*
 * Converts colours and hero classes between tables and battle by looking up the name of one enum's
 * value in the other.
 */
#include "battle/setup/records/conversions.h"

#include "base/enum_names.h"

namespace Brannick::Setup {

std::optional<Battle::ElementColor> ColorConverter::ConvertToElementColor(Tables::HeroColor color) {
  return Base::ParseEnum<Battle::ElementColor>(Base::EnumName(color));
}

Tables::HeroColor ColorConverter::ConvertToHeroColor(Battle::ElementColor color) {
  // A colour without a namesake becomes None here, whereas the opposite direction returns an empty
  // optional.
  return Base::ParseEnum<Tables::HeroColor>(Base::EnumName(color))
      .value_or(Tables::HeroColor::None);
}

std::optional<Battle::HeroClass> HeroClassExtensions::TranslateClassFrom(
    Tables::HeroClass heroClass) {
  return Base::ParseEnum<Battle::HeroClass>(Base::EnumName(heroClass));
}

}  // namespace Brannick::Setup
