/*
 * Small helpers that request files from the shared assets loader and treat id 0 as having no file.
 */
#include "ui/toolkit/assets/show_file.h"

#include "app/contract/client_configs.h"
#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "framework/core/engine/ostrel_image.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"
#include "ui/toolkit/configs/battle_configs.h"

namespace Brannick::Ui {

void ShowFile(Ostrel::Vantic::OstrelImage& image, uint64_t fileId) {
  if (fileId != 0) image.LoadAssetAsync(*SceneObject::Services().AssetsLoader(), fileId);
}

void ShowSkillIcon(Ostrel::Vantic::OstrelImage& image, uint64_t fileId) {
  if (fileId != 0) return ShowFile(image, fileId);
  const auto* const configs = SceneObject::Services().ClientConfigs();
  // If the configs or the section with the default icon are absent, the image keeps its present
  // picture.
  if (configs && configs->DefaultSkillIconAndSoundConfig()) {
    image.SetSprite(configs->DefaultSkillIconAndSoundConfig()->DefaultSkillIcon());
  }
}

void PreloadFile(uint64_t fileId) {
  if (fileId == 0) return;
  // The handle is released as soon as the load completes, so this function keeps no hold on the
  // file afterwards.
  SceneObject::Services().AssetsLoader()->LoadAssetAsync(fileId)->OnCompleted(
      [](auto& picture) { picture.Release(); });
}

}  // namespace Brannick::Ui
