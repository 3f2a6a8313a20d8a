#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "framework/services/device/geo_localization.h"

namespace Platform {
struct Device;
}

namespace Ostrel::Vantic {

// The system's settings for the player's language and region.
struct ILocale {
  std::string CountryCode;
  std::string LanguageCode;
  std::string TimeZoneName;
};

ILocale AndroidLocale(const Platform::Device& device);
// Returns the fixed locale for runs in the scene editor.
ILocale FakeLocale();

struct TimeZone {
  std::string Id;    // for example "Europe/Warsaw"
  std::string Name;  // for example "(GMT+01:00) Local Time", without daylight saving
};

// The player's language, country and time zone. For the main thread only.
class DeviceLocale {
 public:
  DeviceLocale(std::shared_ptr<Core::IOstrelLogger> logger, const Platform::Device& device);

  // Returns the country where the player is, if it was looked up, or else the country from the
  // system's settings. May be empty.
  std::string CountryCode() const;
  const std::string& LanguageCode() const { return _platformLocale.LanguageCode; }
  const std::string& TimeZoneName() const { return _platformLocale.TimeZoneName; }
  Vantic::TimeZone TimeZone() const { return {_timeZoneId, TimeZoneName()}; }

  // Returns the decimal separator for the system's language and country.
  std::string DecimalSeparator() const;

  void InitializeGeoLocalization(GeoLocalization::Config config);

 private:
  const std::shared_ptr<Core::IOstrelLogger> _logger;
  const ILocale _platformLocale;
  const std::string _timeZoneId;
  std::unique_ptr<GeoLocalization> _geoLocalization;
};

}  // namespace Ostrel::Vantic
