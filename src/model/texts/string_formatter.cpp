#include "model/texts/string_formatter.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/format.h"
#include "base/number_text.h"
#include "base/rounding.h"
#include "base/text.h"
#include "data/root/projected_server_time.h"
#include "framework/core/utils/string_extensions.h"
#include "model/texts/localization.h"
#include "platform/device/host.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

using Ostrel::Core::Utils::StringExtensions::SafeFormat;

std::string CurrencyIcon(CurrencyType type, std::string_view variant) {
  switch (type) {
    case CurrencyType::Gems:
    case CurrencyType::Gold:
    case CurrencyType::Energy:
    case CurrencyType::Elixir:
    case CurrencyType::Brew:
    case CurrencyType::AutoLootTicket:
    case CurrencyType::PvpReRollCurrency:
      return Base::Format("<sprite name=\"{0}{1}\">", type, variant);
    case CurrencyType::Unknown:
    case CurrencyType::Exp:
    case CurrencyType::DailySummonToken:
    case CurrencyType::EpicSummonToken:
    case CurrencyType::ElementalSummonToken:
    case CurrencyType::ExpeditionSkipTicket:
    case CurrencyType::PvpEnergy:
      break;
  }
  GLog::Warning(Base::Format("Could not convert {0} to text icon", type));
  return Base::EnumText(type);
}

// Returns the icon for a price. Some currencies only have an icon in prices.
std::string PriceIcon(CurrencyType type, std::string_view variant) {
  const auto sign = [&](std::string_view thing) {
    return Base::Format("<sprite name=\"{0}{1}\">", thing, variant);
  };
  switch (type) {
    case CurrencyType::Exp:
      return sign("experience");
    case CurrencyType::DailySummonToken:
      return sign("daily_token");
    case CurrencyType::EpicSummonToken:
      return sign("epic_token");
    case CurrencyType::ElementalSummonToken:
      return sign("elemental_token");
    case CurrencyType::ExpeditionSkipTicket:
      return sign("portal_ticket");
    case CurrencyType::PvpEnergy:
      return sign("arena_energy");
    default:
      return CurrencyIcon(type, variant);
  }
}

// Converts a timestamp to the player's local time. If it is out of the calendar's range, uses 0.
DateTime LocalTime(double timestamp) {
  constexpr double firstYear = -62'135'596'800;
  constexpr double pastLastYear = 253'402'300'800;
  if (!(timestamp >= firstYear && timestamp < pastLastYear)) {
    GLog::Info("timestamp: " + Base::ToText(timestamp) + " is not a valid date");
    timestamp = 0;
  }
  const auto time =
      std::chrono::floor<DateTime::duration>(std::chrono::duration<double>(timestamp));
  const Platform::Clock& clock = Platform::Host::Current().Clock();
  return DateTime(time + clock.LocalOffset(Platform::Clock::Moment(time)));
}

}  // namespace

StringFormatter::StringFormatter(Model::Localization& localization,
                                 const Data::ProjectedServerTime& serverTime,
                                 std::string decimalSeparator)
    : _localization(localization),
      _serverTime(serverTime),
      _decimalSeparator(std::move(decimalSeparator)) {}

std::string StringFormatter::FormatBigNumberWithSymbols(int64_t value) const {
  static constexpr std::array suffixes = {"k", "M", "G"};
  const auto isWithin = [value](int64_t limit) { return value <= limit && value >= -limit; };
  if (isWithin(9'999)) return Base::ToText(value);
  // Divides step by step, since the resulting digits depend on it.
  double scaled = static_cast<double>(value) / 1000.0;
  size_t suffix = 0;
  for (int64_t limit = 999'999; suffix + 1 < suffixes.size() && !isWithin(limit); ++suffix) {
    scaled /= 1000.0;
    limit = limit * 1000 + 999;
  }
  const double cut = std::trunc(scaled * 100.0) / 100.0;
  return WithSeparator(Base::ToText(Base::HalfToEvenDecimals(cut, 2))) + suffixes[suffix];
}

std::string StringFormatter::FormatLongNumber(int64_t number, bool forceSign) {
  const std::string text = Base::GroupedText(number, 0, " ");
  return forceSign && number >= 0 ? "+" + text : text;
}

std::string StringFormatter::FormatCurrencyType(CurrencyType currencyType) {
  return CurrencyIcon(currencyType, "");
}

std::string StringFormatter::FormatCurrencyTypeGrey(CurrencyType currencyType) {
  return CurrencyIcon(currencyType, "Grey");
}

std::string StringFormatter::FormatPrice(CurrencyType currencyType, int64_t amount,
                                         bool isGrey) const {
  return PriceIcon(currencyType, isGrey ? "Grey" : "") + FormatCurrencyAmount(amount);
}

std::string StringFormatter::FormatHeroColor(Tables::HeroColor color) {
  switch (color) {
    case Tables::HeroColor::Red:
      return "<color=#BA3A1D>Fire</color>";
    case Tables::HeroColor::Green:
      return "<color=#4F9D2D>Nature</color>";
    case Tables::HeroColor::Blue:
      return "<color=#47A0C6>Water</color>";
    case Tables::HeroColor::Yellow:
      return "<color=#9B8D2C>Light</color>";
    case Tables::HeroColor::Purple:
      return "<color=#7B27DB>Night</color>";
    default:
      return Base::EnumText(color);
  }
}

std::string StringFormatter::RemoveBBCode(std::string_view text) {
  std::string plain;
  while (!text.empty()) {
    const size_t open = text.find('<');
    plain += text.substr(0, open);
    if (open == text.npos) break;
    text.remove_prefix(open);
    const size_t close = text.find('>');
    // "<>" and a "<" that is never closed aren't tags.
    const bool isTag = close != text.npos && close > 1;
    if (!isTag) plain += '<';
    text.remove_prefix(isTag ? close + 1 : 1);
  }
  return plain;
}

std::string StringFormatter::FormatSkillDescription(
    float indention, std::span<const std::string> skillAttributes) const {
  const std::string indent = WithSeparator(Base::ToText(std::clamp(indention, 0.0f, 100.0f)));
  std::string text;
  for (const std::string& attribute : skillAttributes) {
    if (!attribute.empty()) text += "<indent=" + indent + "%>" + attribute + "</indent><br>";
  }
  return text;
}

std::string StringFormatter::FormatToHumanReadable(std::chrono::seconds timeSpan,
                                                   int32_t amountOfElements,
                                                   std::span<const std::string> formats) const {
  static constexpr std::array tags = {"GENERIC_DAYS_FORMAT", "GENERIC_HOURS_FORMAT",
                                      "GENERIC_MINUTES_FORMAT", "GENERIC_SECONDS_FORMAT"};
  const int64_t seconds = std::abs(timeSpan.count());
  const std::array<int64_t, 4> values = {seconds / 86'400, seconds / 3'600 % 24, seconds / 60 % 60,
                                         seconds % 60};
  std::string text;
  const auto append = [&](size_t index) {
    if (!text.empty()) text += " ";
    text += GetFormattedTimeSpan(tags[index], formats, index, values[index]);
  };
  bool isStarted = false;
  int32_t remaining = amountOfElements;
  for (size_t i = 0; i < 3; ++i) {
    if (!isStarted && values[i] == 0) continue;
    if (remaining-- <= 0) continue;
    append(i);
    isStarted = true;
  }
  if (!isStarted || remaining > 0) append(3);
  return timeSpan.count() < 0 ? "-" + text : text;
}

std::string StringFormatter::GetFormattedTimeSpan(std::string_view tag,
                                                  std::span<const std::string> formats,
                                                  size_t index, int64_t timeValue) const {
  if (index < formats.size() && !formats[index].empty()) {
    return SafeFormat(formats[index], {timeValue});
  }
  return _localization.Translate(tag, {timeValue});
}

std::string StringFormatter::FormatTimeAgo(std::string_view time) const {
  return std::string(time) + " " + _localization.Translate("T_AGO");
}

std::string StringFormatter::TimeTillNow(double timestamp) const {
  const DateTimeSpan span =
      DateTimeSpan::CompareDates(LocalTime(timestamp), LocalTime(_serverTime.Now()));
  if (span.Years > 0) return FormatCount("T_YEAR", "T_YEARS", span.Years);
  if (span.Months > 0) return FormatCount("T_MONTH", "T_MONTHS", span.Months);
  if (span.Days > 0) return FormatCount("T_DAY", "T_DAYS", span.Days);
  if (span.Hours > 0) return FormatCount("T_HOUR", "T_HOURS", span.Hours);
  if (span.Minutes > 0) return FormatCount("T_MINUTE", "T_MINUTES", span.Minutes);
  return _localization.Translate("T_NOW");
}

std::string StringFormatter::FormatCount(std::string_view one, std::string_view several,
                                         int32_t count) const {
  return FormatTimeAgo(count == 1 ? _localization.Translate(one)
                                  : _localization.Translate(several, {count}));
}

std::string StringFormatter::WithSeparator(const std::string& number) const {
  return Base::ReplaceAll(number, ".", _decimalSeparator);
}

}  // namespace Brannick::Model
