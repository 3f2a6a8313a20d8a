#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "data/root/data_cache.h"
#include "data/tables/static/heroes.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {

class Localization;

class HeroClassName final
    : public RowWrapper<HeroClassName, Tables::StaticSettingsClassNameEntity> {
 public:
  static constexpr std::string_view TRANSLATION_TAG_PREFIX = "T_CLASS_TOOLTIP_TEXT";

  std::string Name() const;
  // A text that explains the class, or nullopt if there is none.
  std::optional<std::string> TryGetClassTooltipText(Localization& texts) const;
};

class HeroesClassesNamesCache final
    : public Data::ArrayDataCache<Tables::StaticSettingsClassNames, HeroClassName,
                                  &Tables::StaticSettingsClassNameEntity::Class> {
 public:
  explicit HeroesClassesNamesCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Empty for an unknown class.
  std::string GetTranslatedHeroClassName(Tables::HeroClass heroClass);
};

}  // namespace Brannick::Model
