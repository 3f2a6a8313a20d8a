#pragma once

#include <cstdint>

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic::Assets {
class AssetDestroyGuard;
class AssetHandle;
}  // namespace Ostrel::Vantic::Assets

namespace Brannick::Ui {

// Holds one downloaded file for its object, and never calls back for one that was given up.
class SafeAssetLoader : public SceneObject {
 public:
  using AssetHandle = Ostrel::Vantic::Assets::AssetHandle;
  using Handler = Base::Callback<void(AssetHandle&)>;

  // A file that it holds already is not told of again. An update brings a better version.
  void Load(uint64_t fileId, Handler onAssetLoaded, Handler onAssetUpdated = {});
  void Clear();
  bool IsLoading() const;

 protected:
  void CustomAwake() override;

 private:
  void AddGuard();
  void OnCompleted(AssetHandle& handle) { _onAssetLoaded(handle); }
  void OnUpdated(AssetHandle& handle) { _onAssetUpdated(handle); }

  // At run time.
  Platform::Handle<Ostrel::Vantic::Assets::AssetDestroyGuard> _guard;
  Handler _onAssetLoaded;
  Handler _onAssetUpdated;
};

}  // namespace Brannick::Ui
