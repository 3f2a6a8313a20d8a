#include "framework/services/assets/asset_destroy_guard.h"

#include <utility>

#include "framework/services/assets/asset_handle.h"
#include "platform/device/log.h"
#include "platform/fields/class_info.h"

namespace Ostrel::Vantic::Assets {
namespace {

const Platform::Registered<AssetDestroyGuard> registered;

}  // namespace

// Releases the asset here, because OnDestroyed isn't called for a guard that never woke up.
AssetDestroyGuard::~AssetDestroyGuard() {
  Platform::Log::Guard([&] { SetHandle(nullptr); });
}

void AssetDestroyGuard::SetHandle(std::shared_ptr<AssetHandle> handle) {
  if (handle == _handle) return;
  const auto old = std::exchange(_handle, std::move(handle));
  if (old) old->Release();
}

}  // namespace Ostrel::Vantic::Assets
