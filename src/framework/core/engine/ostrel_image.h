#pragma once

#include <cstdint>
#include <memory>

#include "platform/scene/handle.h"
#include "platform/ui/image.h"

namespace Ostrel::Vantic {

namespace Assets {
class AssetHandle;
class AssetsLoader;
}  // namespace Assets

// Loads a sprite by its file id and shows it. Draws nothing without a sprite. The layout can add an
// object that is only visible while the file loads.
class OstrelImage : public Platform::Image {
 public:
  ~OstrelImage() override;

  // Does nothing if that file is already shown or loading.
  void LoadAssetAsync(Assets::AssetsLoader& assetsLoader, uint64_t id);

  // Releases the file that is shown or loading, and shows `sprite` instead.
  void SetSprite(std::shared_ptr<Platform::Sprite> sprite);

  // An image without a sprite is hidden while its file loads.
  bool IsVisible() const override { return Sprite() || !_isLoading; }
  void Draw(Platform::Drawing& drawing) const override;
  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  void SetupLoadedSprite(Assets::AssetHandle& handle);
  void ReleaseAssets();
  void ReleaseHandle();
  void EndLoading();
  void StartFadeInAnimation();
  void StopFadeInAnimation();

  bool _fadeIn = false;
  float _fadeInDurationSec = 0.3F;
  bool _isUnscaled = false;
  float _defaultAlpha = 1;  // the alpha after fading in
  Platform::Handle<Platform::GameObject> _loading;

  // Set at run time, not by layouts.
  std::shared_ptr<Assets::AssetHandle> _asset;
  bool _isLoading = false;
  bool _isAnimating = false;
  float _animatingTime = 0;
};

class SingleColorOstrelImage : public OstrelImage {};

}  // namespace Ostrel::Vantic
