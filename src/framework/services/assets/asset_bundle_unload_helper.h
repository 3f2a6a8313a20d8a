#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>

#include "platform/frame/routine.h"
#include "platform/scene/component.h"

namespace Ostrel::Vantic::Assets {

class AssetBundle;

// Closes bundles, and makes sure that some frames pass before their files are opened again. This is
// a component of the loading scene.
class AssetBundleUnloadHelper final : public Platform::Component {
 public:
  static constexpr int64_t FRAMES_DELAY = 2;

  void UnloadBundle(const std::string& fileName, std::unique_ptr<AssetBundle> bundle);
  Platform::Routine WaitForBundleToLoad(std::string fileName);

 private:
  std::unordered_map<std::string, int64_t> _assetUnloadedFrameCount;
};

}  // namespace Ostrel::Vantic::Assets
