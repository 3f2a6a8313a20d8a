/*
 * Keeps one asset handle in an AssetDestroyGuard on its own object and passes the handle's events
 * on to the stored handlers. Load reuses the handle if the id matches, and otherwise clears it and
 * requests the new file.
 */
#include "ui/toolkit/assets/safe_asset_loader.h"

#include "app/contract/service_locator.h"
#include "framework/services/assets/asset_destroy_guard.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"
#include "platform/fields/class_info.h"
#include "platform/scene/game_object.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<SafeAssetLoader> registered;

}  // namespace

void SafeAssetLoader::CustomAwake() {
  SceneObject::CustomAwake();
  AddGuard();
}

void SafeAssetLoader::AddGuard() {
  // Load calls this too, so it also works before CustomAwake has run.
  if (!_guard) _guard = &Object().GetOrAdd<Ostrel::Vantic::Assets::AssetDestroyGuard>();
}

void SafeAssetLoader::Load(uint64_t fileId, Handler onAssetLoaded, Handler onAssetUpdated) {
  // The handlers are replaced before the id check, so a repeated request for a file that is still
  // loading reports to the newest caller.
  _onAssetLoaded = std::move(onAssetLoaded);
  _onAssetUpdated = std::move(onAssetUpdated);
  AddGuard();
  if (_guard->Handle() && _guard->Handle()->Info().ID == fileId) return;
  Clear();
  const auto handle = Services().AssetsLoader()->LoadAssetAsync(fileId);
  // The guard gets the handle before the events are attached, because a handler may call Clear, as
  // BundleLoaderBase does.
  _guard->SetHandle(handle);
  handle->OnUpdated({this, &SafeAssetLoader::OnUpdated});
  handle->OnCompleted({this, &SafeAssetLoader::OnCompleted});
}

void SafeAssetLoader::Clear() {
  if (!_guard || !_guard->Handle()) return;
  _guard->Handle()->Unsubscribe({this, &SafeAssetLoader::OnCompleted});
  _guard->Handle()->Unsubscribe({this, &SafeAssetLoader::OnUpdated});
  _guard->SetHandle(nullptr);
}

bool SafeAssetLoader::IsLoading() const {
  return _guard && _guard->Handle() && !_guard->Handle()->IsCompleted();
}

}  // namespace Brannick::Ui
