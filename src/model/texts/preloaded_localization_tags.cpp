#include "model/texts/preloaded_localization_tags.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::Model {
namespace {

const Platform::Registered<PreloadedLocalizationTags> registered;

}  // namespace

const std::string& PreloadedLocalizationValues::Get(DeviceLanguage language) const {
  switch (language) {
#define GET(Name, Number, Code, Field) \
  case DeviceLanguage::Name:           \
    return Field.empty() ? Value : Field;
    EACH_LANGUAGE(GET)
#undef GET
    default:
      return Value;
  }
}

void PreloadedLocalizationValues::Describe(Platform::Fields& fields) {
#define DESCRIBE(Name, Number, Code, Field) fields(FIELDS(Field));
  EACH_LANGUAGE(DESCRIBE)
#undef DESCRIBE
}

void PreloadedLocalizationTag::Describe(Platform::Fields& fields) {
  fields(FIELDS(Tag, Values));
}

void PreloadedLocalizationTags::Describe(Platform::Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(Tags));
}

}  // namespace Brannick::Model
