#include "framework/services/device/geo_localization.h"

#include <stdexcept>
#include <utility>

#include "base/callback.h"
#include "base/format.h"
#include "base/json.h"
#include "base/text.h"
#include "platform/network/http_client.h"

namespace Ostrel::Vantic {
namespace {

constexpr int64_t SECONDS_PER_DAY = 86400;

struct IPStackData {
  std::string country_code;
  RECORD(country_code);
};

}  // namespace

std::string GeoLocalization::DownloadText(const std::string& address) {
  const Platform::HttpAnswer answer = Platform::SendHttp({.Url = address});
  if (answer.StatusCode != 200) {
    throw std::runtime_error(Base::Format("{0} {1}", answer.StatusCode, answer.Reason));
  }
  return {answer.Body.begin(), answer.Body.end()};
}

GeoLocalization::GeoLocalization(std::shared_ptr<Core::IOstrelLogger> logger, Config config)
    : _logger(std::make_shared<Core::OstrelLoggerWrapper>(std::move(logger), "GEO_LOC")),
      _config(std::move(config)) {}

std::string GeoLocalization::CountryCode() const {
  return _config.Storage->GeoLocalizationCountryCode().Get();
}

bool GeoLocalization::HasExpired() const {
  if (!IsInitialized() || _config.ExpirationDays < 1) return false;
  return _config.Storage->GeoLocalizationTimestamp().Get() +
             _config.ExpirationDays * SECONDS_PER_DAY <
         _config.UnixTimeProvider->GetUnixTimeSeconds();
}

void GeoLocalization::Get() {
  if (!IsInitialized() || !_config.IsEnabled) {
    return _logger->Info(Base::Format("not getting - initialized={0} enabled:{1}", IsInitialized(),
                                      _config.IsEnabled));
  }
  if (_requestInProgress) return;
  if (IsDataReady()) return _logger->Info("data ready");
  _requestInProgress = true;
  const Base::Callback<void(const std::optional<std::string>&)> store(
      this, &GeoLocalization::OnDownloaded);
  const auto job = _config.BackgroundWorker->TryExecuteOnBackgroundThread(
      [logger = _logger, download = _config.Download, key = _config.AccessKey, store](
          const auto& dispatcher, const auto& run) {
        run->NetworkRequestWait();
        const std::optional<std::string> answer = Download(*logger, download, key);
        run->NetworkRequestResume();
        dispatcher->TryExecuteOnMainThread([&] { store(answer); });
      },
      "GeoLocalization");
  if (!job) _requestInProgress = false;
}

// Removes the access key from error messages, which may contain the address with the key.
std::optional<std::string> GeoLocalization::Download(
    Core::IOstrelLogger& logger,
    const std::function<std::string(const std::string& address)>& download,
    const std::string& accessKey) {
  try {
    return download(std::string(URL)
                        .append("check?access_key=")
                        .append(accessKey)
                        .append("&field&fields=country_code"));
  } catch (const std::exception& error) {
    logger.Info("cannot download data\n" + Base::ReplaceAll(error.what(), accessKey, "..."));
    return std::nullopt;
  }
}

void GeoLocalization::OnDownloaded(const std::optional<std::string>& answer) {
  _requestInProgress = false;
  if (!answer) return;
  _config.Storage->GeoLocalizationRawData().Set(*answer);
  _logger->Info("raw data:\n" + *answer);
  try {
    const std::string countryCode = Base::FromJson<IPStackData>(*answer).country_code;
    if (countryCode.empty()) {
      return _logger->Warning("cannot find country code in data", {*answer});
    }
    _config.Storage->GeoLocalizationCountryCode().Set(countryCode);
    _config.Storage->GeoLocalizationTimestamp().Set(_config.UnixTimeProvider->GetUnixTimeSeconds());
  } catch (const Base::JsonError& error) {
    _logger->Warning("cannot deserialize geo localization data", {error.what(), *answer});
  }
}

}  // namespace Ostrel::Vantic
