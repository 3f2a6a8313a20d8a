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

// What file loaders and providers work with. Their jobs have it too, but leave the runner and the
// helper to the main thread.
struct AssetServices {
  std::shared_ptr<Core::IOstrelLogger> Logger;
  std::shared_ptr<Core::Threading::IDispatcher> Dispatcher;
  std::shared_ptr<Core::Threading::IBackgroundWorker> BackgroundWorker;
  std::shared_ptr<Vantic::FileStorage> FileStorage;
  Base::Weak<Wrappers::ICoroutineRunner> CoroutineRunner;
  Platform::Handle<AssetBundleUnloadHelper> BundleUnloadHelper;
  // With development tools, all assets come so much later, for people to see what that looks like.
  std::shared_ptr<std::atomic<int32_t>> DelayMilliseconds =
      std::make_shared<std::atomic<int32_t>>(0);

  // The same, with its own tag in the log.
  AssetServices WithTag(std::string_view tag) const;
  // For jobs, which must not wait until a line is printed.
  void LogSoon(std::string text) const;
  // On any thread.
  void Fail(std::shared_ptr<AssetRequest> request) const;
  // On any thread. What can't be read is logged as this failure, with the reason, and fails.
  void LoadData(std::shared_ptr<AssetRequest> request, IAssetFileLoader& loader,
                const std::function<std::vector<uint8_t>()>& read,
                const std::string& failure) const;
  // On any thread, for a request whose file is of no use. Unless the content is what the name says,
  // the file is deleted, and the next load finds a sound one elsewhere.
  void DeleteIfDamaged(const AssetRequest& request) const;
  // Calls at once, unless there is a delay.
  void AfterDelay(Base::Callback<void()> complete) const;
};

}  // namespace Ostrel::Vantic::Assets
