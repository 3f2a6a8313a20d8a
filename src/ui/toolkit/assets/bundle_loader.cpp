/*
 * Loads a layout file and shows one instance of it under this object. LoadFile either fills the
 * present copy again or asks the SafeAssetLoader for the file, and OnLoaded then builds a new
 * copy, which the subclass fills in SetupCopy. `_loadedFileId` and `_copy` together decide whether
 * a request can be met without loading.
 */
#include "ui/toolkit/assets/bundle_loader.h"

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/graphic_files_cache.h"
#include "framework/services/assets/asset_handle.h"
#include "platform/content/content.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "services/log/glog.h"
#include "ui/toolkit/assets/safe_asset_loader.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<GameObjectBundleLoader> registered;

}  // namespace

void BundleLoaderBase::LoadFile(uint64_t fileId) {
  // The id alone isn't enough, because the copy is missing while the file loads or after its setup
  // failed. Filling the copy again doesn't raise `_onBundleLoaded`.
  if (fileId == _loadedFileId && _copy) {
    SetupCopy(*_copy);
    return;
  }
  DestroyCopy();
  // `Load` doesn't call back for a file that is already loaded, so the loader is cleared first.
  // This isn't necessary while the file is still loading.
  if (!_assetLoader->IsLoading()) _assetLoader->Clear();
  _loadedFileId = fileId;
  if (fileId == 0) {
    GLog::Warning(std::string(Class().ShortName()) + " will not load bundle with id: 0");
    _assetLoader->Clear();
    // No callback follows for id 0, so the switch stays in its loading state until a later request
    // succeeds.
    return ShowLoading(true);
  }
  ShowLoading(true);
  // Both events share one handler, so a better version of the file replaces the copy in the same
  // way as the first load.
  _assetLoader->Load(fileId, {this, &BundleLoaderBase::OnLoaded},
                     {this, &BundleLoaderBase::OnLoaded});
}

void BundleLoaderBase::OnLoaded(AssetHandle& handle) {
  if (handle.HasAsset<Platform::GameObject>()) {
    Instantiate(handle);
    ShowLoading(false);
    _onBundleLoaded();
  } else {
    GLog::Warning(Base::Format("Could not parse asset sent to {0}, FileID: {1}, FileName: {2}",
                               "BundleLoader", handle.Info().ID, handle.Info().FileName));
  }
}

void BundleLoaderBase::Instantiate(AssetHandle& handle) {
  // An update can arrive while the previous copy is still shown.
  DestroyCopy();
  _copy = &handle.GetAsset<Platform::Template>()->Instantiate(&Object());
  if (SetupCopy(*_copy)) return;
  GLog::Warning(
      Base::Format("Could not initialize downloaded bundle, desired behaviour was not found {0}",
                   BehaviourName()));
  DestroyCopy();
  // Clearing also unsubscribes the callbacks, so a later version of this unsuitable file isn't
  // instantiated.
  _assetLoader->Clear();
}

void BundleLoaderBase::DestroyCopy() {
  if (_copy) Platform::Destroy(_copy.Get());
  _copy = nullptr;
}

bool BundleLoaderBase::IsLoading() const {
  return _assetLoader && _assetLoader->IsLoading();
}

void BundleLoaderBase::ShowLoading(bool isLoading) const {
  if (_isLoadingSwitch) _isLoadingSwitch->SetState(isLoading);
}

void BundleLoaderBase::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_assetLoader));
  fields.Optional(FIELDS(_isLoadingSwitch));
  fields(FIELDS(_onBundleLoaded));
}

void GameObjectBundleLoader::CustomOnEnable() {
  BundleLoader::CustomOnEnable();
  // Runs on each enable. If the copy is still there and the name gives the same id, it is only set
  // up again.
  LoadBundleAsync(_bundleName);
}

uint64_t GameObjectBundleLoader::GetFileId(const std::string& item) {
  return Services().DataRoot()->GraphicFilesCache().Convert(item).ID;
}

void GameObjectBundleLoader::Describe(Platform::Fields& fields) {
  BundleLoader::Describe(fields);
  fields(FIELDS(_bundleName));
}

}  // namespace Brannick::Ui
