/*
 * Gives the translated names of hero classes and the texts that explain them, both found through
 * the cached row of the class.
 */
#include "model/heroes/hero_class_names.h"

#include "base/format.h"
#include "base/text.h"
#include "model/texts/localization.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<HeroesClassesNamesCache> registered;

}  // namespace

std::string HeroClassName::Name() const {
  return TranslatedText(Root(), Data().TranslatedName(), Data().Name());
}

std::optional<std::string> HeroClassName::TryGetClassTooltipText(Localization& texts) const {
  // The key needs capitals: a class whose text is "Mage" is looked up as
  // T_CLASS_TOOLTIP_TEXT_MAGE.
  const std::string name = Base::ToUpper(Base::EnumText(Data().Class()));
  return texts.TryTranslate(Base::Format("{0}_{1}", TRANSLATION_TAG_PREFIX, name), false);
}

std::string HeroesClassesNamesCache::GetTranslatedHeroClassName(Tables::HeroClass heroClass) {
  const auto name = Find(heroClass);
  return name ? name->Name() : "";
}

}  // namespace Brannick::Model
