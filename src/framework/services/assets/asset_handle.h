#pragma once

#include <concepts>
#include <cstdint>
#include <memory>

#include "base/callback.h"
#include "platform/effects/asset.h"

namespace Ostrel::Vantic::Assets {

struct AssetInfo {
  uint64_t ID = 0;  // of the file; 0 for none
};

// One of several references to an asset that is loaded or still loading. Whoever got it releases it
// once. For the main thread only.
class AssetHandle {
 public:
  using Handler = Base::Callback<void(AssetHandle&)>;

  virtual ~AssetHandle() = default;

  virtual const AssetInfo& Info() const = 0;
  virtual void Release() = 0;

  // The handler is called once when loading has ended, at once if it has already.
  virtual void OnCompleted(Handler handler) = 0;
  // The handler is called each time a better version of the file has replaced the asset.
  virtual void OnUpdated(Handler handler) = 0;
  // Takes the handler back from both.
  virtual void Unsubscribe(const Handler& handler) = 0;

  // Null when there is no asset of that type.
  template <std::derived_from<Platform::Asset> T>
  std::shared_ptr<T> GetAsset() {
    return std::dynamic_pointer_cast<T>(GetAsset());
  }

 protected:
  virtual std::shared_ptr<Platform::Asset> GetAsset() = 0;
};

}  // namespace Ostrel::Vantic::Assets
