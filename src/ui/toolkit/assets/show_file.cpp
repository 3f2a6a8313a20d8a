#include "ui/toolkit/assets/show_file.h"

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "framework/core/engine/ostrel_image.h"

namespace Brannick::Ui {

void ShowFile(Ostrel::Vantic::OstrelImage& image, uint64_t fileId) {
  const auto* const services = SceneObject::ServiceLocator();
  auto* const assets = services ? services->AssetsLoader() : nullptr;
  if (assets && fileId != 0) image.LoadAssetAsync(*assets, fileId);
}

}  // namespace Brannick::Ui
