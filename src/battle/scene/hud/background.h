#pragma once

#include <string>
#include <vector>

#include "app/contract/scene_object.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/scene/screen/battle_part.h"
#include "platform/effects/skeleton_data.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic::Assets {
class AssetDestroyGuard;
class AssetHandle;
}  // namespace Ostrel::Vantic::Assets
namespace Platform {
class Animator;
class Graphic;
class RectTransform;
class SkeletonGraphic;
}  // namespace Platform
namespace Brannick::Ui {
class PrefabValuesTracker;
}

namespace Brannick::BattleScene {

// A background that is an object tree. It moves on at each wave, and reports when this animation
// has ended.
class VanticBattleBackgroundAnimated : public SceneObject {
 public:
  void Setup(Base::Callback<void()> onFinish);
  void ResetPrefab();
  void SetBossWave(bool isBossWave);
  void OnWaveTransition();
  void Describe(Platform::Fields& fields) override;

 private:
  void OnFinishWaveTransition() { _onFinish(); }

  Platform::Handle<Platform::Animator> _animator;
  Platform::Handle<Ui::PrefabValuesTracker> _prefabValuesTracker;

  // Set at run time, not by layouts.
  Base::Callback<void()> _onFinish;
};

// The background of a battle. It is either an object tree, or a skeleton whose animation has an
// event where each wave begins.
class VanticBackground : public SceneObject, public IBattlePart {
 public:
  void PreBattleInit(BattleScene::VanticGameController& controller) override { Init(controller); }
  // Doesn't load the background again if the last battle had the same one.
  void Init(BattleScene::VanticGameController& controller) override;
  void ReturnToPool() override;
  bool IsLoadingAssets() const override { return _isLoadingAssets; }
  // Whether the background is moving on to the next wave.
  bool IsPlayingAnimation() const { return _isPlayingAnimation; }
  // Returns the times of an animation's events, except those at its beginning.
  static std::vector<float> GetSpineEvents(const Platform::SkeletonData& data,
                                           std::string_view animation);
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  // Ends the animation, because the fight needn't wait for the background while another screen
  // hides it.
  void CustomOnDisable() override {
    SceneObject::CustomOnDisable();
    StandStill();
  }

 private:
  using AssetHandle = Ostrel::Vantic::Assets::AssetHandle;

  void LoadBackground(AssetHandle& handle);
  // Blocks the player's input during loading, so that no fight begins without a background.
  void SetLoadingAssets(bool isLoading);
  void ShowSkeleton(const std::shared_ptr<Platform::SkeletonData>& data);
  void ShowTree(Platform::GameObject& object);
  void RemoveSpawned();
  bool OnChangeWave(const Battle::CommandChangeWave& command);
  Platform::Routine PlayBackgroundAnimation(bool isLastWave);
  void ShowEnemy() { _isPlayingAnimation = false; }
  void StandStill();

  Platform::Handle<Platform::SkeletonGraphic> _animatedBackground;
  std::string _animatedBackgroundAnimationName = "waves";
  Platform::Handle<Platform::RectTransform> _spawnedParent;
  // default landscape, shown if the battle has no background
  Platform::Handle<Platform::Graphic> _scenery;

  // Set at run time, not by layouts.
  BattleScene::VanticGameController* _controller = nullptr;
  Platform::Handle<Ostrel::Vantic::Assets::AssetDestroyGuard> _backgroundAssetGuard;
  Platform::Handle<Platform::GameObject> _spawnedObject;
  Platform::Handle<VanticBattleBackgroundAnimated> _spawnedBackground;
  uint64_t _fileId = 0;
  std::vector<float> _events;
  size_t _currentEvent = 0;
  bool _isLoadingAssets = false;
  bool _isPlayingAnimation = false;
};

}  // namespace Brannick::BattleScene
