#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/callback.h"
#include "base/weak.h"
#include "framework/core/log/logger.h"
#include "framework/core/threading/background_worker.h"
#include "framework/core/threading/coroutine_runner.h"
#include "framework/services/assets/asset_bundle_unload_helper.h"
#include "framework/services/storage/file_storage.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic::Assets {

class AssetRequest;
class IAssetFileLoader;

// The services that file loaders and providers use. Background jobs may use all of them except
// CoroutineRunner and BundleUnloadHelper, which are for the main thread only.
struct AssetServices {
  std::shared_ptr<Core::IOstrelLogger> Logger;
  std::shared_ptr<Core::Threading::IDispatcher> Dispatcher;
  std::shared_ptr<Core::Threading::IBackgroundWorker> BackgroundWorker;
  std::shared_ptr<Vantic::FileStorage> FileStorage;
  Base::Weak<Wrappers::ICoroutineRunner> CoroutineRunner;
  Platform::Handle<AssetBundleUnloadHelper> BundleUnloadHelper;
  // Delays all assets by this time, so that developers can see the game while it loads. Only works
  // with development tools.
  std::shared_ptr<std::atomic<int32_t>> DelayMilliseconds =
      std::make_shared<std::atomic<int32_t>>(0);

  // Returns a copy that puts this tag before its log lines.
  AssetServices WithTag(std::string_view tag) const;
  // Logs on the main thread. For jobs, which must not wait until a line is printed.
  void LogSoon(std::string text) const;
  // Can be called on any thread.
  void Fail(std::shared_ptr<AssetRequest> request) const;
  // Can be called on any thread. If `read` throws, logs `failure` with the reason and fails the
  // request.
  void LoadData(std::shared_ptr<AssetRequest> request, IAssetFileLoader& loader,
                const std::function<std::vector<uint8_t>()>& read,
                const std::string& failure) const;
  // Can be called on any thread, for a request whose file is unusable. Deletes the file if its
  // content doesn't match the hash in its name, so that the next request gets an intact file from
  // elsewhere.
  void DeleteIfDamaged(const AssetRequest& request) const;
  // Calls `complete` after DelayMilliseconds, or at once if there is no delay.
  void AfterDelay(Base::Callback<void()> complete) const;
};

}  // namespace Ostrel::Vantic::Assets
