#include "ui/toolkit/assets/show_file.h"

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "framework/core/engine/ostrel_image.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"

namespace Brannick::Ui {

void ShowFile(Ostrel::Vantic::OstrelImage& image, uint64_t fileId) {
  if (fileId != 0) image.LoadAssetAsync(*SceneObject::Services().AssetsLoader(), fileId);
}

void BringFile(uint64_t fileId) {
  if (fileId == 0) return;
  SceneObject::Services().AssetsLoader()->LoadAssetAsync(fileId)->OnCompleted(
      [](auto& picture) { picture.Release(); });
}

}  // namespace Brannick::Ui
