#pragma once

#include <cstdint>

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic::Assets {
class AssetDestroyGuard;
class AssetHandle;
}  // namespace Ostrel::Vantic::Assets

namespace Brannick::Ui {

// Holds one downloaded file for its object. Never calls back for a file that was cleared or
// replaced.
class SafeAssetLoader : public SceneObject {
 public:
  using AssetHandle = Ostrel::Vantic::Assets::AssetHandle;
  using Handler = Base::Callback<void(AssetHandle&)>;

  // Doesn't call back if it already holds the loaded file. `onAssetUpdated` is called when a better
  // version arrives.
  void Load(uint64_t fileId, Handler onAssetLoaded, Handler onAssetUpdated = {});
  void Clear();
  bool IsLoading() const;

 protected:
  void CustomAwake() override;

 private:
  void AddGuard();
  void OnCompleted(AssetHandle& handle) { _onAssetLoaded(handle); }
  void OnUpdated(AssetHandle& handle) { _onAssetUpdated(handle); }

  // Set at run time, not by layouts.
  Platform::Handle<Ostrel::Vantic::Assets::AssetDestroyGuard> _guard;
  Handler _onAssetLoaded;
  Handler _onAssetUpdated;
};

}  // namespace Brannick::Ui
