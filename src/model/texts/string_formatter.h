#pragma once

#include <chrono>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "data/tables/static/enumerations.h"
#include "model/items/currency_type.h"
#include "model/texts/date_time_span.h"

namespace Brannick::Data {
class ProjectedServerTime;
}

namespace Brannick::Model {

class Localization;

// Formats numbers, times and icons for the screens.
class StringFormatter final {
 public:
  // `decimalSeparator` is the one that the device uses.
  StringFormatter(Model::Localization& localization, const Data::ProjectedServerTime& serverTime,
                  std::string decimalSeparator = ".");

  // For example 9999, 10k, 12.34k, 1.5M, 2.14G. Cut off after two decimals, not rounded.
  std::string FormatBigNumberWithSymbols(int64_t value) const;
  std::string FormatCurrencyAmount(int64_t amount) const {
    return FormatBigNumberWithSymbols(amount);
  }
  std::string FormatPowerAmount(int64_t value) const { return FormatBigNumberWithSymbols(value); }
  std::string FormatStatAmount(int64_t stat) const { return FormatBigNumberWithSymbols(stat); }
  // Replaces the decimal point by the device's separator.
  std::string WithSeparator(const std::string& number) const;
  // For example "1 234 567", or "+1 234 567" if `forceSign` is set.
  static std::string FormatLongNumber(int64_t number, bool forceSign = false);

  // The currency's icon as markup.
  static std::string FormatCurrencyType(CurrencyType currencyType);
  static std::string FormatCurrencyTypeGrey(CurrencyType currencyType);
  // The icon and the amount of a price, for buttons and questions.
  std::string FormatPrice(CurrencyType currencyType, int64_t amount, bool isGrey = false) const;
  // The name of the element that belongs to this colour, for example "Fire" in red.
  static std::string FormatHeroColor(Tables::HeroColor color);

  static std::string RemoveBBCode(std::string_view text);
  // Writes each attribute on its own line, indented by `indention` percent.
  std::string FormatSkillDescription(float indention,
                                     std::span<const std::string> skillAttributes) const;

  // Returns the largest units of a time, at most `amountOfElements`: "2d 0h". `formats` can replace
  // the translated formats for days, hours, minutes and seconds, in this order. An empty format
  // replaces nothing.
  std::string FormatToHumanReadable(std::chrono::seconds timeSpan, int32_t amountOfElements,
                                    std::span<const std::string> formats = {}) const;

  std::string FormatTimeAgo(std::string_view time) const;
  // How long ago a time of the server was, in its largest unit. Future times read like past ones.
  std::string TimeTillNow(double timestamp) const;

 private:
  std::string FormatCount(std::string_view one, std::string_view several, int32_t count) const;
  std::string GetFormattedTimeSpan(std::string_view tag, std::span<const std::string> formats,
                                   size_t index, int64_t timeValue) const;

  Model::Localization& _localization;
  const Data::ProjectedServerTime& _serverTime;
  const std::string _decimalSeparator;
};

}  // namespace Brannick::Model
