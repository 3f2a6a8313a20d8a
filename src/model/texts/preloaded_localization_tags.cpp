#include "model/texts/preloaded_localization_tags.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::Model {
namespace {

const Platform::Registered<PreloadedLocalizationTags> registered;

}  // namespace

const std::string& PreloadedLocalizationValues::Get(DeviceLanguage language) const {
  const auto orDefault = [this](const std::string& text) -> const std::string& {
    return text.empty() ? Value : text;
  };
  switch (language) {
    case DeviceLanguage::French:
      return orDefault(ValueFR);
    case DeviceLanguage::German:
      return orDefault(ValueDE);
    case DeviceLanguage::Italian:
      return orDefault(ValueIT);
    case DeviceLanguage::Japanese:
      return orDefault(ValueJP);
    case DeviceLanguage::Polish:
      return orDefault(ValuePL);
    case DeviceLanguage::Portuguese:
      return orDefault(ValuePT);
    case DeviceLanguage::Russian:
      return orDefault(ValueRU);
    case DeviceLanguage::Spanish:
      return orDefault(ValueES);
    default:
      return Value;
  }
}

void PreloadedLocalizationValues::Describe(Platform::Fields& fields) {
  fields(FIELDS(Value, ValueFR, ValueDE, ValueRU, ValueES, ValuePT, ValueIT, ValuePL, ValueJP));
}

void PreloadedLocalizationTag::Describe(Platform::Fields& fields) {
  fields(FIELDS(Tag, Values));
}

void PreloadedLocalizationTags::Describe(Platform::Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(Tags));
}

}  // namespace Brannick::Model
