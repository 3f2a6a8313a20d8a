#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/liveness.h"
#include "framework/core/kernel/clocks.h"
#include "framework/core/log/logger.h"
#include "framework/services/storage/local_data.h"

namespace Ostrel::Core::Threading {
class IBackgroundWorker;
}

namespace Ostrel::Vantic {

class IGeoLocalizationStorage {
 public:
  virtual ~IGeoLocalizationStorage() = default;
  virtual LocalDataSetting<std::string>& GeoLocalizationCountryCode() = 0;
  virtual LocalDataSetting<std::string>& GeoLocalizationRawData() = 0;
  // Unix seconds of the last successful lookup.
  virtual LocalDataSetting<int64_t>& GeoLocalizationTimestamp() = 0;
};

// Asks an online service in which country the player is, and stores the answer for some days.
class GeoLocalization : public Base::Living {
 public:
  static std::string DownloadText(const std::string& address);

  struct Config {
    bool IsEnabled = true;
    std::string AccessKey;       // if empty, the country is never looked up
    int32_t ExpirationDays = 0;  // if less than 1, the country never expires
    std::shared_ptr<Core::IUnixTimeProvider> UnixTimeProvider;
    IGeoLocalizationStorage* Storage = nullptr;
    std::shared_ptr<Core::Threading::IBackgroundWorker> BackgroundWorker;
    // Returns the text at an address, or throws. Called on a background job.
    std::function<std::string(const std::string& address)> Download = DownloadText;
  };

  static constexpr std::string_view URL = "https://api.ipstack.com/";

  GeoLocalization(std::shared_ptr<Core::IOstrelLogger> logger, Config config);

  // Starts a lookup, unless the country is known.
  void Get();
  // Returns the last known country, even if it has expired. Empty if there is none yet.
  std::string CountryCode() const;

  bool IsInitialized() const { return _config.UnixTimeProvider && !_config.AccessKey.empty(); }
  bool HasExpired() const;
  bool IsDataReady() const { return !HasExpired() && !CountryCode().empty(); }

 private:
  static std::optional<std::string> Download(
      Core::IOstrelLogger& logger,
      const std::function<std::string(const std::string& address)>& download,
      const std::string& accessKey);
  void OnDownloaded(const std::optional<std::string>& answer);

  const std::shared_ptr<Core::IOstrelLogger> _logger;
  const Config _config;
  bool _requestInProgress = false;
};

}  // namespace Ostrel::Vantic
