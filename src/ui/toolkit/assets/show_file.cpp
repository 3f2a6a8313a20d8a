#include "ui/toolkit/assets/show_file.h"

#include <algorithm>

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "framework/core/engine/ostrel_image.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"
#include "platform/picture/screen_picture.h"
#include "platform/scene/game_object.h"

namespace Brannick::Ui {

void ShowFile(Ostrel::Vantic::OstrelImage& image, uint64_t fileId) {
  if (fileId != 0) image.LoadAssetAsync(*SceneObject::Services().AssetsLoader(), fileId);
}

void BringFile(uint64_t fileId) {
  if (fileId == 0) return;
  SceneObject::Services().AssetsLoader()->LoadAssetAsync(fileId)->OnCompleted(
      [](auto& picture) { picture.Release(); });
}

Platform::Routine ShowWithPictures(Platform::Handle<Platform::GameObject> changed) {
  constexpr double kLongestWait = 0.1;
  co_await Platform::EndOfFrame();  // by then all have been asked for
  auto& screen = Platform::ScreenPicture::Current();
  const auto isComplete = [changed] {
    return !changed || std::ranges::all_of(changed->GetAllBelow<Ostrel::Vantic::OstrelImage>(),
                                           &Ostrel::Vantic::OstrelImage::IsVisible);
  };
  if (screen.KeepsOld() || isComplete()) co_return;
  screen.KeepOld(kLongestWait);
  Platform::WaitWhile isLoading([&] { return screen.KeepsOld() && !isComplete(); });
  co_await isLoading;
  screen.ShowNew();
}

}  // namespace Brannick::Ui
