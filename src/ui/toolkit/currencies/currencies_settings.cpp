/*
 * Finds the setting, and with it the icon, for a currency type. GetSetting tries the type itself,
 * then the entry for Unknown, and at last an empty setting, so it has a reference to return in
 * each case.
 */
#include "ui/toolkit/currencies/currencies_settings.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "platform/effects/texture.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "services/log/glog.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<CurrenciesSettings> registered;

}  // namespace

// If a type has several entries, the last one counts.
const CurrenciesSettings::CurrencySetting* CurrenciesSettings::Find(
    Model::CurrencyType type) const {
  const auto found =
      std::ranges::find(std::views::reverse(_currencies), type, &CurrencySetting::_currencyType);
  return found == _currencies.rend() ? nullptr : &*found;
}

const CurrenciesSettings::CurrencySetting& CurrenciesSettings::GetSetting(
    Model::CurrencyType type) const {
  // Static, because the caller receives a reference to it. Its sprite is null.
  static const CurrencySetting none;
  if (const CurrencySetting* const setting = Find(type)) return *setting;
  if (const CurrencySetting* const unknown = Find(Model::CurrencyType::Unknown)) return *unknown;
  // The flag limits the error to one for each component, however often icons are requested. It is
  // mutable because this method is const.
  if (!std::exchange(_isMissingLogged, true))
    GLog::Error("CurrenciesSettings: Cannot find unknown currency setting", this);
  return none;
}

void CurrenciesSettings::CurrencySetting::Describe(Platform::Fields& fields) {
  fields(FIELDS(_currencyType, _sprite));
}

void CurrenciesSettings::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_currencies));
}

}  // namespace Brannick::Ui
