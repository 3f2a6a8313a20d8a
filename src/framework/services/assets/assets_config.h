#pragma once

#include <cstdint>
#include <string_view>

#include "platform/scene/component.h"

namespace Ostrel::Vantic::Assets {

// Limits for the asset system. This is a component of the loading scene.
class AssetsConfig final : public Platform::Component {
 public:
  // The first of these three folders is in the game's package, the other two are in the device's
  // data folder.
  static constexpr std::string_view STREAMING_ASSETS_DIR = "bundles_included";
  static constexpr std::string_view ASSETS_DIR = "assets";
  static constexpr std::string_view INSTALLED_ASSETS_DIR = "assets_installed";
  // The name, without ".json", of the file that lists the content of STREAMING_ASSETS_DIR.
  static constexpr std::string_view INCLUDED_BUNDLES_TEXT_ASSET = "bundles_included";

  uint32_t MaxConcurrentAssetsLoading() const { return _maxConcurrentAssetsLoading; }
  uint32_t MaxConcurrentAssetsDownloading() const { return _maxConcurrentAssetsDownloading; }
  // The number of frames between closing a bundle and opening the better one that replaces it.
  uint32_t WaitFramesBeforeAssetUnloadAndUpdate() const {
    return _waitFramesBeforeAssetUnloadAndUpdate;
  }

  void Describe(Platform::Fields& fields) override;

 private:
  uint32_t _maxConcurrentAssetsLoading = 20;
  uint32_t _maxConcurrentAssetsDownloading = 5;
  uint32_t _waitFramesBeforeAssetUnloadAndUpdate = 2;
};

}  // namespace Ostrel::Vantic::Assets
