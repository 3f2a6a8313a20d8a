#pragma once

#include <memory>

#include "platform/scene/component.h"

namespace Ostrel::Vantic::Assets {

class AssetHandle;

// Holds a reference to an asset until the guard's object is destroyed.
class AssetDestroyGuard final : public Platform::Component {
 public:
  ~AssetDestroyGuard() override;

  const std::shared_ptr<AssetHandle>& Handle() const { return _handle; }
  // Takes over the caller's reference, and releases the previous one.
  void SetHandle(std::shared_ptr<AssetHandle> handle);

 private:
  std::shared_ptr<AssetHandle> _handle;
};

}  // namespace Ostrel::Vantic::Assets
