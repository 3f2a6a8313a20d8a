#pragma once

#include <memory>
#include <string_view>

#include "base/callback.h"
#include "framework/core/events/event_args.h"
#include "framework/services/assets/asset_downloads.h"
#include "framework/services/assets/asset_request.h"
#include "framework/services/assets/streaming_asset_loader.h"

namespace Ostrel::Core {
class IApplicationController;
}

namespace Ostrel::Vantic::Assets {

class AssetsConfig;

// Finds the files of assets: among the downloads, among the files that come with the game, or on
// the content server. While a file is downloaded, a lower-quality one that came with the game is
// shown, if there is one.
class AssetWebProvider final : public IAssetProvider, public Base::Living {
 public:
  struct Parts {
    const AssetServices& Services;
    const AssetsConfig& Config;
    std::shared_ptr<IAssetFileLoader> SoundBankFileLoader;  // may be null
    IAssetsVerifier& AssetsVerifier;
    Core::IApplicationController& ApplicationController;
    Base::Callback<void(std::string_view message)> ReloadGame;
  };

  explicit AssetWebProvider(const Parts& parts);

  // Set later, because the communicator reports its errors to OnDownloadError.
  void SetNetworkCommunicator(std::shared_ptr<AssetDownloads::Communicator> communicator) {
    _downloads.SetCommunicator(std::move(communicator));
  }
  // Called when a download has failed for good. Usually restarts the game, but only once for a file
  // that is missing or has another critical error. After that, the file is requested from the
  // server's other addresses, and if none has it, the game goes on without it.
  void OnDownloadError(const Brannick::Net::RequestPointer& request, std::string_view error,
                       bool isCritical);

  std::shared_ptr<AssetRequest> Enqueue(const AssetInfo& info, RequestQueue& queue,
                                        Platform::GameObject* parent) override;
  bool IsCachedLocally(const AssetInfo& info) override;
  void ClearOldCache(std::unordered_set<std::string> currentFileNames) override;

 private:
  void OnQuit(const Core::EventArgs&) { _downloads.ShutDown(); }
  AssetRequest::Loading LoadFromDevice() const;
  AssetRequest::Loading DownloadAsset();
  void UpgradeQuality(const std::shared_ptr<AssetHandle>& substitute, const AssetInfo& wanted);

  const AssetServices _services;
  const AssetFileLoaders _loaders;
  const std::shared_ptr<const StreamingAssetLoader> _streamingAssetLoader;
  const std::shared_ptr<const DownloadedAssets> _downloadedAssets;
  const int64_t _waitFramesBeforeUpdate;
  const Base::Callback<void(std::string_view)> _reloadGame;
  AssetDownloads _downloads;
};

}  // namespace Ostrel::Vantic::Assets
