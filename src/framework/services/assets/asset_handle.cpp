/*
 * Carries one requested file through loading, use, replacement and release, for all who share it
 * by reference count. SetResource or SetInstantiatedAsset ends the loading through Complete, which
 * tells the subscribers once. A loaded asset first sits in `_resource`; TakeAsset moves it to
 * `_asset`, and TakeObject creates a scene object from it on demand. UpdateResource swaps in the
 * content of another handle. ReleaseAll is final, and can also come before loading has ended.
 */
#include "framework/services/assets/asset_handle.h"

#include "base/format.h"
#include "framework/core/engine/resource_manager.h"
#include "framework/services/assets/asset_bundle.h"
#include "platform/content/content.h"
#include "platform/scene/game_object.h"

namespace Ostrel::Vantic::Assets {

using Platform::Asset;
using Platform::GameObject;
using Platform::Template;

AssetHandle::AssetHandle(std::shared_ptr<Core::IOstrelLogger> logger, AssetInfo info,
                         GameObject* parent)
    : _logger(std::move(logger)), _info(std::move(info)), _parent(parent) {}

AssetHandle::~AssetHandle() = default;

std::shared_ptr<AssetHandle> AssetHandle::EmptyAssetHandle() {
  auto silent = std::make_shared<Core::OstrelLoggerWrapper>(nullptr, "");
  auto handle = std::make_shared<AssetHandle>(std::move(silent), AssetInfo());
  handle->_isCompleted = true;
  return handle;
}

bool AssetHandle::Retain() {
  if (_isReleased) return false;
  ++_referenceCount;
  return true;
}

void AssetHandle::Release() {
  if (!_isReleased && --_referenceCount <= 0) ReleaseAll();
}

void AssetHandle::ForceRelease() {
  if (_isReleased) return;
  // ReleaseAll sets `_isReleased`, so later calls of Retain and Release by the remaining holders
  // return early and no longer touch this count.
  _referenceCount = -1;
  ReleaseAll();
}

void AssetHandle::OnCompleted(Handler handler) {
  if (_isCompleted) return handler(*this);
  _completed.Add(std::move(handler));
}

void AssetHandle::OnUpdated(Handler handler) {
  _updated.Add(std::move(handler));
}

void AssetHandle::OnCacheUpdate(Handler handler) {
  _cacheUpdate.Add(std::move(handler));
}

void AssetHandle::Unsubscribe(const Handler& handler) {
  _completed.Remove(handler);
  _updated.Remove(handler);
  _cacheUpdate.Remove(handler);
}

void AssetHandle::SetResource(std::shared_ptr<IAssetResource> resource, AssetSource source) {
  Complete(source, [&] { _resource = std::move(resource); });
}

void AssetHandle::SetInstantiatedAsset(std::shared_ptr<Asset> asset, AssetSource source) {
  Complete(source, [&] { _asset = std::move(asset); });
}

template <class Take>
void AssetHandle::Complete(AssetSource source, const Take& take) {
  _source = source;
  _isLoading = false;
  if (_isCompleted) {
    _logger->Error(Base::Format("cannot set resource more than once: {0}", _info.ToString()));
    return;
  }
  // Set before the handlers run, so that one that subscribes again is called at once and not added
  // to an event that has already fired.
  _isCompleted = true;
  take();
  // The last reference may have gone while the file was loading. The resource is taken first so
  // that DropAsset can release it, and no handler is called.
  if (_isReleased) {
    _logger->Info(
        Base::Format("asset already released, releasing resource: {0}", _info.ToString()));
    return DropAsset();
  }
  if (_info != AssetInfo()) {
    _logger->Info(Base::Format("asset handle resource set: {0}", _info.ToString()));
  }
  const auto self = weak_from_this().lock();  // keeps this handle alive if subscribers release it
  std::exchange(_completed, {})(*this);
}

void AssetHandle::UpdateResource(AssetHandle& updatedHandle) {
  const auto self = weak_from_this().lock();
  _logger->Info(Base::Format("asset updated (released: {0})\ncurrent:{1}\nnew:{2}", IsReleased(),
                             _info.ToString(), updatedHandle._info.ToString()));
  _cacheUpdate(updatedHandle);
  // A `_cacheUpdate` handler may just have released this handle, so the check has to come after
  // that call.
  if (_isReleased) return updatedHandle.Release();
  const auto& resource = updatedHandle._resource;
  if (const auto* const bundle = resource ? resource->AssetBundle() : nullptr;
      bundle && !bundle->IsValid()) {
    _logger->Info(Base::Format("not updating asset, bundle is not valid\n{0}",
                               updatedHandle._info.ToString()));
    return;
  }
  DropAsset();
  // The old object may still be in use, so it is set aside until ReleaseAll. With `_object` empty,
  // the next TakeObject creates a copy of the new asset.
  if (_object) _replacedObjects.push_back(std::exchange(_object, {}));
  // Both members are moved out before the release below, which would otherwise release the
  // resource that this handle is taking over.
  _resource = std::exchange(updatedHandle._resource, nullptr);
  _asset = std::exchange(updatedHandle._asset, nullptr);
  updatedHandle.Release();
  _updated(*this);
}

void AssetHandle::ChangeAssetToLoad(AssetInfo info) {
  if (info.ID != _info.ID) {
    _logger->Error(Base::Format("cannot change asset to load from:\n{0}\nto\n{1}", _info.ToString(),
                                info.ToString()));
    return;
  }
  _logger->Info(
      Base::Format("changing asset to load\nfrom:{0}\nto:{1}", _info.ToString(), info.ToString()));
  _info = std::move(info);
}

std::shared_ptr<Asset> AssetHandle::PeekAsset() const {
  return _asset || !_resource ? _asset : _resource->Get();
}

// Stores the asset before it releases the resource, which closes the bundle if there is one. From
// then on LoadAllAssets finds no resource and returns an empty list, until an update brings a new
// one. If the resource has no asset, it stays in place.
std::shared_ptr<Asset> AssetHandle::TakeAsset() {
  if (!_asset && _resource) {
    _asset = _resource->Get();
    if (_asset) std::exchange(_resource, nullptr)->Release();
  }
  return _asset;
}

GameObject* AssetHandle::TakeObject(GameObject* parent) {
  // Later calls return the same object and ignore `parent`.
  if (_object) return _object.Get();
  const auto source = std::dynamic_pointer_cast<Template>(TakeAsset());
  if (!source) return nullptr;
  GameObject* const place = parent ? parent : _parent.Get();
  _object = &ResourceManager().Instantiate(source->Object(), place);
  return _object.Get();
}

bool AssetHandle::HoldsObject() const {
  return _object || HasAsset<Template>();
}

std::vector<std::shared_ptr<Asset>> AssetHandle::LoadAllAssets() const {
  const AssetBundleWrapper* const bundle = _resource ? _resource->AssetBundle() : nullptr;
  return bundle ? bundle->LoadAllAssets() : std::vector<std::shared_ptr<Asset>>();
}

void AssetHandle::DropAsset() {
  if (_resource) std::exchange(_resource, nullptr)->Release();
  _asset = nullptr;
}

// If somebody has moved the object to another parent, it is theirs and isn't destroyed.
void AssetHandle::DestroyOwn(const Platform::Handle<GameObject>& object) const {
  const bool isHere = object && !_parent.IsLost() && object->Parent() == _parent.Get();
  if (isHere) ResourceManager().Destroy(object.Get());
}

void AssetHandle::ReleaseAll() {
  // Set first, so that a Release or ForceRelease during the steps below can't run them a second
  // time.
  _isReleased = true;
  DropAsset();
  DestroyOwn(_object);
  for (const auto& replaced : _replacedObjects)
    DestroyOwn(replaced);
  _completed.Clear();
  _updated.Clear();
}

}  // namespace Ostrel::Vantic::Assets
