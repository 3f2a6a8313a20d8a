#include "framework/services/device/device_locale.h"

#include <unicode/dcfmtsym.h>

#include "base/format.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/core/utils/string_formatter.h"
#include "platform/device/device.h"

namespace Ostrel::Vantic {

ILocale AndroidLocale(const Platform::Device& device) {
  using Core::Utils::StringFormatter::FormatHourMinutesFromSeconds;
  const int32_t offset = device.TimeZoneOffsetSeconds;
  return {.CountryCode = device.CountryCode,
          .LanguageCode = device.LanguageCode,
          .TimeZoneName = Base::Format("(GMT{0}{1}) Local Time", offset < 0 ? "-" : "+",
                                       FormatHourMinutesFromSeconds(offset))};
}

ILocale FakeLocale() {
  return {.CountryCode = "PL", .LanguageCode = "pl", .TimeZoneName = "(GMT+01:00) Local Time"};
}

DeviceLocale::DeviceLocale(std::shared_ptr<Core::IOstrelLogger> logger,
                           const Platform::Device& device)
    : _logger(std::move(logger)),
      _platformLocale(Core::CodeStatics::IsEditor ? FakeLocale() : AndroidLocale(device)),
      _timeZoneId(device.TimeZoneId) {}

std::string DeviceLocale::CountryCode() const {
  const std::string found = _geoLocalization ? _geoLocalization->CountryCode() : "";
  return found.empty() ? _platformLocale.CountryCode : found;
}

std::string DeviceLocale::DecimalSeparator() const {
  UErrorCode error = U_ZERO_ERROR;
  const icu::DecimalFormatSymbols symbols(
      icu::Locale(LanguageCode().c_str(), _platformLocale.CountryCode.c_str()), error);
  std::string text;
  if (U_SUCCESS(error)) {
    symbols.getSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol).toUTF8String(text);
  }
  return text.empty() ? "." : text;
}

void DeviceLocale::InitializeGeoLocalization(GeoLocalization::Config config) {
  _geoLocalization = std::make_unique<GeoLocalization>(_logger, std::move(config));
  _geoLocalization->Get();
}

}  // namespace Ostrel::Vantic
