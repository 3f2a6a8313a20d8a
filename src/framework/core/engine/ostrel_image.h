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

// Shows a sprite by the id of its file, and nothing without one. While it loads another object may
// be shown in its place.
class OstrelImage : public Platform::Image {
 public:
  ~OstrelImage() override;

  // Does nothing when it shows or awaits that file already.
  void LoadAssetAsync(Assets::AssetsLoader& assetsLoader, uint64_t id);

  // Gives up the file that it shows or awaits.
  void SetSprite(std::shared_ptr<Platform::Sprite> sprite);

  // Nothing stands in for a file that is still on its way.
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
  float _defaultAlpha = 1;  // at which it rests
  Platform::Handle<Platform::GameObject> _loading;

  // At run time.
  std::shared_ptr<Assets::AssetHandle> _asset;
  bool _isLoading = false;
  bool _isAnimating = false;
  float _animatingTime = 0;
};

// For images of one colour.
class SingleColorOstrelImage : public OstrelImage {};

}  // namespace Ostrel::Vantic
