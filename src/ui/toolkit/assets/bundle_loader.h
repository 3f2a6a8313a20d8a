#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "app/contract/scene_object.h"
#include "base/type_name.h"
#include "framework/core/events/event_args.h"
#include "framework/core/events/weak_event.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "platform/scene/scene_event.h"

namespace Ostrel::Vantic::Assets {
class AssetHandle;
}

namespace Brannick::Ui {

class MultiSwitch;
class SafeAssetLoader;

// The base class of all loaders for downloaded layouts. Shows a copy of one layout as a child of
// its own object.
class BundleLoaderBase : public SceneObject {
 public:
  bool IsLoading() const;
  void Describe(Platform::Fields& fields) override;

 protected:
  void LoadFile(uint64_t fileId);
  bool HasCopy() const { return static_cast<bool>(_copy); }
  // Fills the copy. Returns false if the copy lacks the component that the loader expects.
  virtual bool SetupCopy(Platform::GameObject& copy) = 0;
  virtual std::string_view BehaviourName() const = 0;

 private:
  using AssetHandle = Ostrel::Vantic::Assets::AssetHandle;

  void OnLoaded(AssetHandle& handle);
  void Instantiate(AssetHandle& handle);
  void DestroyCopy();
  void ShowLoading(bool isLoading) const;

  Platform::Handle<SafeAssetLoader> _assetLoader;
  Platform::Handle<MultiSwitch> _isLoadingSwitch;
  Platform::SceneEvent<> _onBundleLoaded;

  // Set at run time, not by layouts.
  uint64_t _loadedFileId = 0;
  Platform::Handle<Platform::GameObject> _copy;
};

// Shows an item in a layout that the server chooses for it.
template <class TItem, class TBehaviour>
class BundleLoader : public BundleLoaderBase {
 public:
  using Action = Base::Callback<void(TBehaviour&)>;

  // `beforeSetupAction` is called each time before the layout is filled, which also happens when a
  // better version of the file has arrived.
  void LoadBundleAsync(TItem item, Action beforeSetupAction = {}) {
    Object().SetActive(true);
    _item = std::move(item);
    _beforeSetupAction = std::move(beforeSetupAction);
    LoadFile(GetFileId(_item));
  }

  // Null if no layout is loaded.
  TBehaviour* ItemInstance() const { return HasCopy() ? _itemInstance.Get() : nullptr; }

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::GenericEventArgs<TBehaviour*>>
      BundleInitializedEvent;

 protected:
  virtual uint64_t GetFileId(const TItem& item) = 0;
  virtual void SetupBundle(const TItem& item, TBehaviour& behaviour) = 0;

  bool SetupCopy(Platform::GameObject& copy) override {
    auto* const behaviour = copy.Get<TBehaviour>();
    if (!behaviour) return false;
    _itemInstance = behaviour;
    _beforeSetupAction(*behaviour);
    SetupBundle(_item, *behaviour);
    BundleInitializedEvent.Invoke(Ostrel::Core::GenericEventArgs<TBehaviour*>(behaviour));
    return true;
  }
  std::string_view BehaviourName() const override { return Base::TypeName<TBehaviour>(); }

 private:
  // Set at run time, not by layouts.
  TItem _item{};
  Action _beforeSetupAction;
  Platform::Handle<TBehaviour> _itemInstance;
};

// Shows any layout, by the short name of its file.
class GameObjectBundleLoader : public BundleLoader<std::string, Platform::Component> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;
  uint64_t GetFileId(const std::string& item) override;
  void SetupBundle(const std::string&, Platform::Component&) override {}

 private:
  std::string _bundleName;
};

}  // namespace Brannick::Ui
