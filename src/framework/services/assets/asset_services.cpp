/*
 * Supplies the steps that asset jobs share: it reads a file's data and passes it to a loader, or
 * turns a failed read into a log line, a check of the file on disk and a failed request. Work for
 * the main thread goes through Dispatcher in lambdas that own what they use, so they don't depend
 * on the caller's lifetime.
 */
#include "framework/services/assets/asset_services.h"

#include "framework/core/kernel/code_statics.h"
#include "framework/core/utils/crypto.h"
#include "framework/services/assets/asset_interfaces.h"
#include "framework/services/assets/asset_request.h"
#include "framework/services/storage/remove_file.h"

namespace Ostrel::Vantic::Assets {

AssetServices AssetServices::WithTag(std::string_view tag) const {
  AssetServices tagged = *this;
  // Wraps the current logger, so tags add up. The copy shares the other services and the delay
  // value.
  tagged.Logger = std::make_shared<Core::OstrelLoggerWrapper>(Logger, tag);
  return tagged;
}

void AssetServices::LogSoon(std::string text) const {
  Dispatcher->TryExecuteOnMainThreadAsync(
      [logger = Logger, text = std::move(text)] { logger->Info(text); });
}

void AssetServices::Fail(std::shared_ptr<AssetRequest> request) const {
  Dispatcher->TryExecuteOnMainThreadAsync([request = std::move(request)] { request->Fail(); });
}

void AssetServices::LoadData(std::shared_ptr<AssetRequest> request, IAssetFileLoader& loader,
                             const std::function<std::vector<uint8_t>()>& read,
                             const std::string& failure) const {
  std::vector<uint8_t> data;
  try {
    data = read();
  } catch (const std::exception& error) {
    Logger->Error(failure, {error.what()});
    // Must come before Fail, which takes the request away.
    DeleteIfDamaged(*request);
    return Fail(std::move(request));
  }
  // Stays outside the try block, so an exception from the loader doesn't count as a failed read.
  loader.Load(std::move(request), std::move(data));
}

void AssetServices::DeleteIfDamaged(const AssetRequest& request) const {
  const std::string_view hash = AssetNameRules::GetHash(request.AssetInfo.FileName);
  // Without a hash in the name there is nothing to compare with, so the file stays.
  if (request.FullPath.empty() || hash.empty()) return;
  const auto isIntact = [&] {
    try {
      return Core::Utils::Crypto::GenerateMD5(FileStorage->LoadFile(request.FullPath)) == hash;
    } catch (const std::exception&) {
      // A file that can't be read counts as damaged too.
      return false;
    }
  };
  if (!isIntact()) TryRemoveFile(*FileStorage, request.FullPath);
}

void AssetServices::AfterDelay(Base::Callback<void()> complete) const {
  // Read once, so that the check and the wait use the same value. For example, 1500 becomes 1.5
  // seconds.
  const int32_t milliseconds = *DelayMilliseconds;
  if (!Core::CodeStatics::EnableDevelopmentTools() || milliseconds <= 0) return complete();
  CoroutineRunner->Schedule(std::move(complete), static_cast<float>(milliseconds) / 1000);
}

}  // namespace Ostrel::Vantic::Assets
