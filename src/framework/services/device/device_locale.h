#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "framework/services/device/geo_localization.h"

namespace Platform {
struct Device;
}

namespace Ostrel::Vantic {

// What a system says about the player's language and place.
struct ILocale {
  std::string CountryCode;
  std::string LanguageCode;
  std::string TimeZoneName;
};

ILocale AndroidLocale(const Platform::Device& device);
// Of the editor.
ILocale FakeLocale();

struct TimeZone {
  std::string Id;    // "Europe/Warsaw"
  std::string Name;  // "(GMT+01:00) Local Time", without daylight saving
};

// The player's language, country and time zone. For the main thread only.
class DeviceLocale {
 public:
  DeviceLocale(std::shared_ptr<Core::IOstrelLogger> logger, const Platform::Device& device);

  // Where the player is, if that was looked up, or the one that the system is set to. It may be
  // empty.
  std::string CountryCode() const;
  const std::string& LanguageCode() const { return _platformLocale.LanguageCode; }
  const std::string& TimeZoneName() const { return _platformLocale.TimeZoneName; }
  Vantic::TimeZone TimeZone() const { return {_timeZoneId, TimeZoneName()}; }

  // A sum of money as it is written where the player lives.
  std::string FormatCurrency(double sum) const;
  // What stands in front of decimals there.
  std::string DecimalSeparator() const;

  void InitializeGeoLocalization(GeoLocalization::Config config);

 private:
  const std::shared_ptr<Core::IOstrelLogger> _logger;
  const ILocale _platformLocale;
  const std::string _timeZoneId;
  std::unique_ptr<GeoLocalization> _geoLocalization;
};

}  // namespace Ostrel::Vantic
