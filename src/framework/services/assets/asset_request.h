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

// A request to load one file. It is created and ends on the main thread. In between, it is used by
// one job at a time.
class AssetRequest {
 public:
  // The function that loads the file on a job. It must own everything it uses, because the game may
  // end in the meantime.
  using Loading = std::function<void(std::shared_ptr<AssetRequest>)>;

  struct Options {
    AssetRequest::Loading Loading = {};
    bool IsCachedLocally = false;
    int32_t Priority = 0;  // for downloads; lower values are downloaded first
    // Runs before a bundle is opened.
    Base::Callback<Platform::Routine()> ExecuteBeforeBundleLoad = {};
  };

  AssetRequest(std::shared_ptr<Core::IOstrelLogger> logger, AssetInfo info,
               Platform::GameObject* parent, Options options);

  static void Load(std::shared_ptr<AssetRequest> request);
  // Both functions end the request and must be called on the main thread.
  void Complete(const std::shared_ptr<IAssetResource>& resource);
  void Fail();
  Platform::Routine WaitBeforeBundleLoad() const;

  // Switches to another file with the same id. Not allowed while a job uses the request.
  void ChangeAssetToLoad(const Assets::AssetInfo& info);

  Assets::AssetInfo AssetInfo;
  const std::shared_ptr<AssetHandle> Handle;
  const bool IsCachedLocally;
  const int32_t Priority;
  int32_t Retries = 0;           // number of times that a damaged download was repeated
  int32_t Address = 0;           // index of the content server's address to download from
  int32_t AddressesWithout = 0;  // number of addresses that couldn't deliver the file
  AssetSource Source = AssetSource::Unknown;
  std::string FullPath;  // path of the file on the device, for the file loaders
  Base::Event<AssetRequest&, const std::shared_ptr<IAssetResource>&> OnCompleted;

 private:
  const Loading _loading;
  const Base::Callback<Platform::Routine()> _executeBeforeBundleLoad;
};

}  // namespace Ostrel::Vantic::Assets
