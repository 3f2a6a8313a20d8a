/*
 * Looks up the sound for a spent currency in a configured list, and describes the fields of that
 * list.
 */
#include "model/items/currency_used_sounds_config.h"

#include <algorithm>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::Model {
namespace {

const Platform::Registered<CurrencyUsedSoundsConfig> registered;

}  // namespace

std::string CurrencyUsedSoundsConfig::GetSound(CurrencyType type) const {
  // If a type is listed twice, the first entry wins. A type that isn't listed gives an empty
  // string.
  const auto found = std::ranges::find(_config, type, &ButtonSoundConfig::Type);
  return found == _config.end() ? "" : found->SoundName;
}

void CurrencyUsedSoundsConfig::ButtonSoundConfig::Describe(Platform::Fields& fields) {
  fields(FIELDS(Type, SoundName));
}

void CurrencyUsedSoundsConfig::Describe(Platform::Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(_config));
}

}  // namespace Brannick::Model
