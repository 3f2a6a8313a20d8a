#pragma once

#include <memory>

#include "platform/scene/component.h"

namespace Ostrel::Vantic::Assets {

class AssetHandle;

// Holds a reference to an asset for as long as its object lives.
class AssetDestroyGuard final : public Platform::Component {
 public:
  ~AssetDestroyGuard() override;

  const std::shared_ptr<AssetHandle>& Handle() const { return _handle; }
  // Takes over the caller's reference, and gives up the one that it had.
  void SetHandle(std::shared_ptr<AssetHandle> handle);

 private:
  std::shared_ptr<AssetHandle> _handle;
};

}  // namespace Ostrel::Vantic::Assets
