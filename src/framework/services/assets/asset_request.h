#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "base/callback.h"
#include "base/event.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/asset_info.h"
#include "platform/frame/routine.h"

namespace Ostrel::Vantic::Assets {

// One load of one file, until it completes or fails. What it loads is decided on the main thread,
// where it also ends; in between, one job at a time has it.
class AssetRequest {
 public:
  // How it loads, on a job. Owns what it uses, for the game may end meanwhile.
  using Loading = std::function<void(std::shared_ptr<AssetRequest>)>;

  struct Options {
    AssetRequest::Loading Loading = {};
    bool IsCachedLocally = false;
    int32_t Priority = 0;  // of downloads: lower ones come first
    // Runs before a bundle is opened.
    Base::Callback<Platform::Routine()> ExecuteBeforeBundleLoad = {};
  };

  AssetRequest(std::shared_ptr<Core::IOstrelLogger> logger, AssetInfo info,
               Platform::GameObject* parent, Options options);

  static void Load(std::shared_ptr<AssetRequest> request);
  // Both end the request, on the main thread.
  void Complete(const std::shared_ptr<IAssetResource>& resource);
  void Fail();
  Platform::Routine WaitBeforeBundleLoad() const;

  // Loads another file of the same id, as long as no job has the request.
  void ChangeAssetToLoad(const Assets::AssetInfo& info);

  Assets::AssetInfo AssetInfo;
  const std::shared_ptr<AssetHandle> Handle;
  const bool IsCachedLocally;
  const int32_t Priority;
  int32_t Retries = 0;  // of a download that came damaged
  int32_t Address = 0;  // which one of the content server's a download asks
  int32_t AddressesWithout = 0;
  AssetSource Source = AssetSource::Unknown;
  std::string FullPath;  // of the file on the device, for the file loaders
  Base::Event<AssetRequest&, const std::shared_ptr<IAssetResource>&> OnCompleted;

 private:
  const Loading _loading;
  const Base::Callback<Platform::Routine()> _executeBeforeBundleLoad;
};

}  // namespace Ostrel::Vantic::Assets
