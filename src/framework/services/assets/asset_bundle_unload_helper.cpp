#include "framework/services/assets/asset_bundle_unload_helper.h"

#include "framework/services/assets/asset_bundle.h"
#include "platform/fields/class_info.h"
#include "platform/frame/runtime.h"

namespace Ostrel::Vantic::Assets {
namespace {

const Platform::Registered<AssetBundleUnloadHelper> registered;

int64_t CurrentFrame() {
  return Platform::Runtime::Current().Time().FrameCount;
}

}  // namespace

void AssetBundleUnloadHelper::UnloadBundle(const std::string& fileName,
                                           std::unique_ptr<AssetBundle> /*bundle*/) {
  _assetUnloadedFrameCount[fileName] = CurrentFrame();
}

Platform::Routine AssetBundleUnloadHelper::WaitForBundleToLoad(std::string fileName) {
  const auto unloaded = _assetUnloadedFrameCount.find(fileName);
  if (unloaded == _assetUnloadedFrameCount.end()) co_return;
  const int64_t rested = CurrentFrame() - unloaded->second;
  if (rested < FRAMES_DELAY) co_await Platform::WaitFrames(FRAMES_DELAY - rested);
}

}  // namespace Ostrel::Vantic::Assets
