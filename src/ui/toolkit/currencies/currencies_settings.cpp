#include "ui/toolkit/currencies/currencies_settings.h"

#include <algorithm>
#include <ranges>

#include "platform/effects/texture.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<CurrenciesSettings> registered;

}  // namespace

// The last one counts.
const CurrenciesSettings::CurrencySetting* CurrenciesSettings::Find(
    Model::CurrencyType type) const {
  const auto found =
      std::ranges::find(std::views::reverse(_currencies), type, &CurrencySetting::_currencyType);
  return found == _currencies.rend() ? nullptr : &*found;
}

const CurrenciesSettings::CurrencySetting& CurrenciesSettings::GetSetting(
    Model::CurrencyType type) const {
  static const CurrencySetting none;
  if (const CurrencySetting* const setting = Find(type)) return *setting;
  const CurrencySetting* const unknown = Find(Model::CurrencyType::Unknown);
  return unknown ? *unknown : none;
}

void CurrenciesSettings::CurrencySetting::Describe(Platform::Fields& fields) {
  fields(FIELDS(_currencyType, _sprite));
}

void CurrenciesSettings::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_currencies));
}

}  // namespace Brannick::Ui
