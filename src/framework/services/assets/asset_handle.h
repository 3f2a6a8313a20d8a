#pragma once

#include <atomic>
#include <concepts>
#include <cstdint>
#include <memory>
#include <type_traits>
#include <vector>

#include "base/event.h"
#include "framework/core/log/logger.h"
#include "framework/services/assets/asset_info.h"
#include "framework/services/assets/asset_resource.h"
#include "platform/effects/asset.h"
#include "platform/scene/handle.h"

namespace Platform {
class GameObject;
}

namespace Ostrel::Vantic::Assets {

// Where an asset was found.
enum class AssetSource : int32_t { Unknown, Local, Remote, Cache, Stream };

// An asset that is loaded or still loading, shared by all who have requested the file. Each of them
// has one reference and must release it once. The last release frees the asset. For the main thread
// only, except for functions whose comments say otherwise.
class AssetHandle final : public std::enable_shared_from_this<AssetHandle> {
 public:
  using Handler = Base::Callback<void(AssetHandle&)>;

  // The handle starts with one reference. Copies of scene objects become children of `parent`.
  AssetHandle(std::shared_ptr<Core::IOstrelLogger> logger, AssetInfo info,
              Platform::GameObject* parent = nullptr);
  AssetHandle(const AssetHandle&) = delete;
  AssetHandle& operator=(const AssetHandle&) = delete;
  ~AssetHandle();

  // Returns a new handle that has completed without an asset.
  static std::shared_ptr<AssetHandle> EmptyAssetHandle();

  const AssetInfo& Info() const { return _info; }
  AssetSource Source() const { return _source; }
  int32_t ReferenceCount() const { return _referenceCount; }
  // True once loading has ended, even if there is no asset.
  bool IsCompleted() const { return _isCompleted; }
  // These two functions can be called on any thread.
  bool IsReleased() const { return _isReleased; }
  bool IsLoading() const { return _isLoading; }

  // Returns false if the asset has already been released.
  bool Retain();
  void Release();
  // Releases the asset even if there are other references.
  void ForceRelease();

  // The handler is called once: when loading ends, or at once if it has already ended.
  void OnCompleted(Handler handler);
  // The handler is called each time a better version of the file has replaced the asset.
  void OnUpdated(Handler handler);
  // The handler is called before a better version of the file replaces the asset, with the handle
  // of the new asset.
  void OnCacheUpdate(Handler handler);
  // Removes the handler from all three events.
  void Unsubscribe(const Handler& handler);

  // Returns the asset, or null if it has another type:
  //
  //   image.SetSprite(handle.GetAsset<Platform::Sprite>());
  template <std::derived_from<Platform::Asset> T>
  std::shared_ptr<T> GetAsset() {
    return std::dynamic_pointer_cast<T>(TakeAsset());
  }
  // Returns the handle's copy of a scene object, which is created at the first call. The copy is
  // inactive until it is moved to its place in the scene, and then it belongs to the caller. To
  // create several copies, get the `Platform::Template` instead.
  template <std::same_as<Platform::GameObject> T>
  T* GetAsset(Platform::GameObject* parent = nullptr) {
    return TakeObject(parent);
  }
  template <class T>
  bool HasAsset() const {
    if constexpr (std::is_same_v<T, Platform::GameObject>) {
      return HoldsObject();
    } else {
      return dynamic_cast<const T*>(PeekAsset().get()) != nullptr;
    }
  }
  // Returns all assets of a bundle, with null for those of another type. The list is empty once an
  // asset was taken by GetAsset.
  template <std::derived_from<Platform::Asset> T>
  std::vector<std::shared_ptr<T>> GetAllAssets() const {
    std::vector<std::shared_ptr<T>> all;
    for (const auto& asset : LoadAllAssets())
      all.push_back(std::dynamic_pointer_cast<T>(asset));
    return all;
  }
  // Returns the loaded resource, or null if it has another class or the asset was taken.
  template <std::derived_from<IAssetResource> T>
  T* GetResource() const {
    return dynamic_cast<T*>(_resource.get());
  }

  // The functions below are for code that loads assets.
  void SetResource(std::shared_ptr<IAssetResource> resource, AssetSource source);
  void SetInstantiatedAsset(std::shared_ptr<Platform::Asset> asset, AssetSource source);
  // Takes over the asset of another handle with the same id, and releases that handle.
  void UpdateResource(AssetHandle& updatedHandle);
  // Switches to another file with the same id.
  void ChangeAssetToLoad(AssetInfo info);
  void SetParent(Platform::GameObject* parent) { _parent = parent; }
  void StartLoading() { _isLoading = true; }  // can be called on any thread

 private:
  std::shared_ptr<Platform::Asset> PeekAsset() const;
  std::shared_ptr<Platform::Asset> TakeAsset();
  Platform::GameObject* TakeObject(Platform::GameObject* parent);
  bool HoldsObject() const;
  std::vector<std::shared_ptr<Platform::Asset>> LoadAllAssets() const;
  template <class Take>
  void Complete(AssetSource source, const Take& take);
  void DropAsset();
  void DestroyOwn(const Platform::Handle<Platform::GameObject>& object) const;
  void ReleaseAll();

  const std::shared_ptr<Core::IOstrelLogger> _logger;
  AssetInfo _info;
  AssetSource _source = AssetSource::Unknown;
  int32_t _referenceCount = 1;
  bool _isCompleted = false;
  std::atomic<bool> _isReleased = false;
  std::atomic<bool> _isLoading = false;
  std::shared_ptr<IAssetResource> _resource;
  std::shared_ptr<Platform::Asset> _asset;  // null until it is taken out of the resource
  Platform::Handle<Platform::GameObject> _object;
  // Objects from earlier versions of the file. They may still be in use.
  std::vector<Platform::Handle<Platform::GameObject>> _replacedObjects;
  Platform::Handle<Platform::GameObject> _parent;
  Base::Event<AssetHandle&> _completed;
  Base::Event<AssetHandle&> _updated;
  Base::Event<AssetHandle&> _cacheUpdate;
};

}  // namespace Ostrel::Vantic::Assets
