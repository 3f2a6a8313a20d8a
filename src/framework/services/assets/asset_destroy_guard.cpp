#include "framework/services/assets/asset_destroy_guard.h"

#include <utility>

#include "framework/services/assets/asset_handle.h"
#include "platform/device/log.h"
#include "platform/fields/class_info.h"

namespace Ostrel::Vantic::Assets {
namespace {

const Platform::Registered<AssetDestroyGuard> registered;

}  // namespace

// A guard can hold an asset even if it never woke up, so the asset is released here.
AssetDestroyGuard::~AssetDestroyGuard() {
  Platform::Log::Guard([&] { SetHandle(nullptr); });
}

void AssetDestroyGuard::SetHandle(std::shared_ptr<AssetHandle> handle) {
  if (handle == _handle) return;
  const auto old = std::exchange(_handle, std::move(handle));
  if (old) old->Release();
}

}  // namespace Ostrel::Vantic::Assets
