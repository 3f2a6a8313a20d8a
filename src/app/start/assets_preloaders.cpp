#include "app/start/assets_preloaders.h"

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/graphic_files_cache.h"
#include "framework/core/kernel/reload_markers.h"
#include "framework/core/threading/coroutine_runner.h"
#include "framework/services/assets/asset_destroy_guard.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"
#include "platform/scene/game_object.h"

namespace Brannick::App {

void InitialAssetsPreloader::PreloadAssets() {
  if (_shared) return;
  _shared = _services.AssetsLoader()->LoadAssetAsync(
      _services.DataRoot()->GraphicFilesCache().Convert("ui_shared"));
  auto& guard = Platform::GameObject::Create("InitialAssetsGuard");
  guard.Add<Ostrel::Kernel::DoNotDestroyOnLoad>();
  guard.Add<Ostrel::Vantic::Assets::AssetDestroyGuard>().SetHandle(_shared);
}

bool InitialAssetsPreloader::AreAllAssetsPreloaded() const {
  return _shared && _shared->IsCompleted();
}

AssetsPreloader::~AssetsPreloader() = default;

void AssetsPreloader::PreLoad() {
  _toLoad = GetAssetsToLoad();
  for (const auto& handle : Handles(_toLoad))  // one that is there already leaves the list at once
    handle->OnCompleted({this, &AssetsPreloader::OnAssetLoaded});
}

void AssetsPreloader::OnAssetLoaded(AssetHandle& handle) {
  std::erase_if(_toLoad, [&](const auto& other) { return other->Info().ID == handle.Info().ID; });
  OnHandleLoaded(handle);
}

void AssetsPreloader::OnHandleLoaded(AssetHandle& handle) {
  handle.Release();
}

AssetsPreloader::Handles HomeBackgroundPreloader::GetAssetsToLoad() {
  return {_services.AssetsLoader()->LoadAssetAsync(
      _services.DataRoot()->GraphicFilesCache().Convert("ui__home__homebackground01"))};
}

void HomeBackgroundPreloader::OnHandleLoaded(AssetHandle& handle) {
  static constexpr float secondsToKeep = 5;
  _services.CoroutineRunner()->Schedule([kept = handle.shared_from_this()] { kept->Release(); },
                                        secondsToKeep);
}

}  // namespace Brannick::App
