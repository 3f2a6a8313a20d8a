#include "ui/toolkit/assets/show_file.h"

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "framework/core/engine/ostrel_image.h"

namespace Brannick::Ui {

void ShowFile(Ostrel::Vantic::OstrelImage& image, uint64_t fileId) {
  if (fileId != 0) image.LoadAssetAsync(*SceneObject::Services().AssetsLoader(), fileId);
}

}  // namespace Brannick::Ui
