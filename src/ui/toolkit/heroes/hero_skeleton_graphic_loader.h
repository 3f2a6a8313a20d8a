#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "app/contract/scene_object.h"
#include "framework/core/events/event_args.h"
#include "framework/core/events/weak_event.h"
#include "platform/animation/tween.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic {
class OstrelImage;
namespace Assets {
class AssetDestroyGuard;
class AssetHandle;
}  // namespace Assets
}  // namespace Ostrel::Vantic
namespace Platform {
class GameObject;
class Graphic;
class SkeletonData;
class SkeletonGraphic;
class Sprite;
}  // namespace Platform

namespace Brannick::Ui {

class HeroAdditionalSounds;

// Shows the figure of a hero or an enemy, as an animated skeleton or as a picture. The figure
// appears when it and all its sounds are loaded.
class HeroSkeletonGraphicLoader : public SceneObject {
 public:
  using Image = Ostrel::Vantic::OstrelImage;
  enum class LoadedAssetType : int32_t { None, Sprite, SkeletonData };

  ~HeroSkeletonGraphicLoader() override;

  // `heroFullBodyAvatar` shows figures that are pictures, and may be null. A figure that is already
  // shown isn't loaded again.
  void LoadHero(uint16_t heroId, Image* heroFullBodyAvatar);
  void LoadEnemy(uint16_t enemyId, Image* heroFullBodyAvatar);
  // Whether the last load has ended and its figure, if there is one, has faded in.
  bool HasAppeared() const { return _loaded && !_fadeInTween.IsPlaying(); }
  // Clears the figure and releases its files.
  void UnloadUnusedAssets();

  // Not raised for pictures.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> SkeletonLoadedEvent;

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  using AssetHandle = Ostrel::Vantic::Assets::AssetHandle;
  struct Figure {
    bool IsEnemy = false;
    uint16_t Id = 0;
    bool operator==(const Figure&) const = default;
  };

  bool BeforeLoad(Figure figure, Image* avatar);
  void Load(uint64_t bodyFile, const std::vector<uint64_t>& soundFiles);
  void AddGuard();
  void PreloadSound(uint64_t fileId);
  void ClearPreviousLoad();
  void ReleaseSounds();
  void OnSoundAssetLoaded(AssetHandle& handle);
  void OnMainAssetLoaded(AssetHandle& handle) { ShowAsset(handle, false); }
  void OnMainAssetUpdated(AssetHandle& handle) { ShowAsset(handle, true); }
  void ShowAsset(AssetHandle& handle, bool isUpdate);
  LoadedAssetType LoadFullBodyAvatar(std::shared_ptr<Platform::Sprite> sprite) const;
  LoadedAssetType LoadSkeleton(const std::shared_ptr<Platform::SkeletonData>& skeleton) const;
  void CheckAssetsLoadingProgress(bool isUpdate);
  void OnAllAssetsLoaded(bool isUpdate);
  void EnableVisibleObjects(LoadedAssetType type) const;
  void TryFadeIn(Platform::Graphic* graphic);

  Platform::Handle<Platform::SkeletonGraphic> _skeleton;
  Platform::Handle<HeroAdditionalSounds> _sounds;
  Platform::Handle<Platform::GameObject> _loading;
  Platform::Handle<Platform::GameObject> _shadow;  // shown and hidden with the figure
  bool _fadeIn = false;
  float _fadeInDurationSec = 0.3F;
  float _defaultAlpha = 1;

  // Set at run time, not by layouts.
  Platform::Tween _fadeInTween;
  std::optional<Figure> _previousFigure;
  LoadedAssetType _previousLoadedAssetType = LoadedAssetType::None;
  Platform::Handle<Image> _heroFullBodyAvatar;
  Platform::Handle<Ostrel::Vantic::Assets::AssetDestroyGuard> _guard;
  bool _loaded = false;
  std::vector<std::shared_ptr<AssetHandle>> _soundsToPreload;
};

// Shows the hero whose id the layout gives.
class HeroIdGraphicLoader : public HeroSkeletonGraphicLoader {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;

 private:
  uint16_t _heroId = 0;
};

}  // namespace Brannick::Ui
