/*
 * Defines the kinds of currency and their names as text. The enum and its name table have to stay
 * in step, because CurrenciesManager takes the length of its array from the number of names.
 */
#pragma once

#include <array>
#include <cstdint>

#include "base/enum_names.h"

namespace Brannick::Model {

// The values run from 0 for Unknown to 13 for PvpEnergy. A new currency also needs an entry in
// EnumNames.
enum class CurrencyType : int32_t {
  Unknown,
  Gems,
  Gold,
  Energy,
  Elixir,
  Brew,
  Exp,
  AutoLootTicket,
  DailySummonToken,
  EpicSummonToken,
  ElementalSummonToken,
  PvpReRollCurrency,
  ExpeditionSkipTicket,
  PvpEnergy
};
constexpr auto EnumNames(CurrencyType) {
  using enum CurrencyType;
  // There are 14 entries, and CurrenciesManager leaves out Unknown, so it holds 13 currencies.
  return std::to_array<Base::EnumEntry>({{Unknown, "Unknown"},
                                         {Gems, "Gems"},
                                         {Gold, "Gold"},
                                         {Energy, "Energy"},
                                         {Elixir, "Elixir"},
                                         {Brew, "Brew"},
                                         {Exp, "Exp"},
                                         {AutoLootTicket, "AutoLootTicket"},
                                         {DailySummonToken, "DailySummonToken"},
                                         {EpicSummonToken, "EpicSummonToken"},
                                         {ElementalSummonToken, "ElementalSummonToken"},
                                         {PvpReRollCurrency, "PvpReRollCurrency"},
                                         {ExpeditionSkipTicket, "ExpeditionSkipTicket"},
                                         {PvpEnergy, "PvpEnergy"}});
}

}  // namespace Brannick::Model
