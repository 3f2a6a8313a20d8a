/*
 * Loads and shows the background of a battle and moves it on when the wave changes. Init starts
 * the load, LoadBackground receives the asset, and ShowSkeleton or ShowTree puts it on screen
 * depending on its type. OnChangeWave then starts a routine that either triggers the tree's own
 * animation or plays the skeleton up to its next event. _isPlayingAnimation is true from the wave
 * change until that movement ends, and _fileId remembers what is loaded, so that a later battle
 * can reuse it.
 */
#include "battle/scene/hud/background.h"

#include "app/contract/input_blocker.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "battle/scene/enemies/enemies_heroes.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/records/battle_game_config.h"
#include "framework/services/assets/asset_destroy_guard.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"
#include "platform/animation/animator.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/toolkit/pools/prefab_values_tracker.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<VanticBattleBackgroundAnimated, VanticBackground> registered;

}  // namespace

void VanticBattleBackgroundAnimated::Setup(Base::Callback<void()> onFinish) {
  _onFinish = std::move(onFinish);
  ResetPrefab();
}

void VanticBattleBackgroundAnimated::ResetPrefab() {
  // Runs for a new tree and also when the next battle reuses the old one, which may have stopped
  // at a later wave.
  _animator->Rebind();
  if (_prefabValuesTracker) _prefabValuesTracker->ResetPrefab();
}

void VanticBattleBackgroundAnimated::SetBossWave(bool isBossWave) {
  _animator->SetBool("isBoss", isBossWave);
}

void VanticBattleBackgroundAnimated::OnWaveTransition() {
  _animator->SetTrigger("waveTransition");
}

void VanticBattleBackgroundAnimated::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_animator));
  fields.Optional(FIELDS(_prefabValuesTracker));
  // Lets the animation call the method by this name. That call ends the wave transition through
  // _onFinish, so the name must match the event in the cue below, and the cue's trigger must match
  // the one in OnWaveTransition.
  fields.Call("OnFinishWaveTransition", &VanticBattleBackgroundAnimated::OnFinishWaveTransition);
  fields.Cue({.Trigger = "waveTransition", .Events = {"OnFinishWaveTransition"}});
}

void VanticBackground::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_animatedBackground, _animatedBackgroundAnimationName, _spawnedParent));
  fields.Optional(FIELDS(_scenery));
}

void VanticBackground::CustomAwake() {
  SceneObject::CustomAwake();
  _backgroundAssetGuard = &Object().GetOrAdd<Ostrel::Vantic::Assets::AssetDestroyGuard>();
}

void VanticBackground::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  controller.VanticCommandsManager().Listen(this, &VanticBackground::OnChangeWave);
  const uint64_t fileId = controller.VanticBattleGameConfig().BackgroundFileId;
  // The same id means that the background is loaded or still loading, so a rewind is enough. This
  // also covers an Init that follows PreBattleInit. As _fileId starts at 0, a first battle with id
  // 0 loads nothing and leaves the scenery as it is.
  if (_fileId == fileId) {
    if (_spawnedBackground) _spawnedBackground->ResetPrefab();
    _animatedBackground->Rewind();
    return;
  }
  _fileId = fileId;
  SetLoadingAssets(true);
  // Removes the background of the last battle at once. It is better to show none than a wrong one.
  RemoveSpawned();
  _animatedBackground->Object().SetActive(false);
  const auto handle = Services().AssetsLoader()->LoadAssetAsync(fileId);
  // The guard must hold the handle before the callback is registered, because LoadBackground
  // ignores a handle that the guard doesn't hold.
  _backgroundAssetGuard->SetHandle(handle);
  handle->OnCompleted({this, &VanticBackground::LoadBackground});
}

void VanticBackground::SetLoadingAssets(bool isLoading) {
  // Acts on a change only, so each Block is matched by one Unblock. The flag is set even if there
  // is no blocker, which keeps IsLoadingAssets right.
  if (std::exchange(_isLoadingAssets, isLoading) == isLoading) return;
  if (_scenery) _scenery->SetEnabled(!isLoading);
  const auto* const panels = Services().PanelsManager();
  IInputBlocker* const blocker = panels ? panels->InputBlocker() : nullptr;
  if (!blocker) return;
  if (isLoading) {
    blocker->Block(InputBlockReason::GeneralLoading, *this);
  } else {
    blocker->Unblock(*this);
  }
}

void VanticBackground::ReturnToPool() {
  // The routine reads _controller when it resumes, so it must stop before the pointer is cleared.
  // The loaded background and _fileId stay for the next battle.
  StopRoutines();
  StandStill();
  _currentEvent = 0;
  _controller = nullptr;
}

void VanticBackground::StandStill() {
  _isPlayingAnimation = false;
  if (_animatedBackground) _animatedBackground->SetTimeScale(0);
}

void VanticBackground::LoadBackground(AssetHandle& handle) {
  // Drops a load that has been overtaken. If Init asks for file 7 and then for file 8, the guard
  // holds the handle of 8, and the late result of 7 ends here.
  if (_backgroundAssetGuard->Handle().get() != &handle) return;
  SetLoadingAssets(false);
  _animatedBackground->Object().SetActive(true);
  if (const auto data = handle.GetAsset<Platform::SkeletonData>()) return ShowSkeleton(data);
  if (auto* const object = handle.GetAsset<Platform::GameObject>(&_spawnedParent->Object())) {
    return ShowTree(*object);
  }
  // The battle continues without a background.
  GLog::Error(Base::Format("battle background is of unknown type: {0}", _fileId));
  // The next battle tries to load it again.
  _fileId = 0;
  _backgroundAssetGuard->SetHandle(nullptr);
}

void VanticBackground::ShowSkeleton(const std::shared_ptr<Platform::SkeletonData>& data) {
  // Without the motion, _events stays empty after RemoveSpawned, so a wave change moves nothing
  // and the routine just clears _isPlayingAnimation.
  if (!data->FindMotion(_animatedBackgroundAnimationName)) {
    GLog::Error("Animated background data doesn't have animation with name: " +
                _animatedBackgroundAnimationName + ". Loading default animated background");
    return;
  }
  _animatedBackground->SetData(data);
  _animatedBackground->SetAnimation(_animatedBackgroundAnimationName, true);
  // The skeleton stands still between waves. PlayBackgroundAnimation lets it run for one stretch
  // at a time.
  _animatedBackground->SetTimeScale(0);
  _animatedBackground->Object().SetActive(true);
  _events = GetSpineEvents(*data, _animatedBackgroundAnimationName);
}

void VanticBackground::ShowTree(Platform::GameObject& object) {
  _animatedBackground->Object().SetActive(false);
  // Kept so that RemoveSpawned can destroy the tree when another background replaces it.
  _spawnedObject = &object;
  object.SetActive(true);
  _spawnedBackground = object.GetInChildren<VanticBattleBackgroundAnimated>(true);
  // Such a tree is still shown, but it doesn't move when the wave changes.
  if (!_spawnedBackground) {
    GLog::Warning(
        Base::Format("Missing VanticBattleBackgroundAnimated component in {0}", object.Name()));
    return;
  }
  // The tree reports the end of its transition through ShowEnemy, which clears
  // _isPlayingAnimation.
  _spawnedBackground->Setup({this, &VanticBackground::ShowEnemy});
}

void VanticBackground::RemoveSpawned() {
  if (_spawnedObject) Destroy(_spawnedObject.Get());
  _spawnedObject = nullptr;
  _spawnedBackground = nullptr;
  _events.clear();
}

std::vector<float> VanticBackground::GetSpineEvents(const Platform::SkeletonData& data,
                                                    std::string_view animation) {
  std::vector<float> times;
  const auto* const motion = data.FindMotion(animation);
  if (!motion) return times;
  for (const auto& event : motion->Events)
    if (event.Time > 1e-6F) times.push_back(event.Time);
  return times;
}

bool VanticBackground::OnChangeWave(const Battle::CommandChangeWave& command) {
  if (_controller->VanticEnemiesHeroes().VanticEnemies().empty()) return false;
  // Set before the routine starts, so that the wait for death animations already counts as part of
  // the transition.
  _isPlayingAnimation = true;
  StartRoutine(PlayBackgroundAnimation(command.CurrentWaveNumber == command.MaxWaves));
  return false;
}

Platform::Routine VanticBackground::PlayBackgroundAnimation(bool isLastWave) {
  co_await Platform::WaitWhile(
      [this] { return _controller->VanticEnemiesHeroes().IsAnyHeroPlayingDeathAnimation(); });
  if (_spawnedBackground) {
    // The boss flag must be set before the trigger, so that the animator knows it when the
    // transition begins.
    _spawnedBackground->SetBossWave(isLastWave);
    _spawnedBackground->OnWaveTransition();
    // Leaves _isPlayingAnimation set, because the tree's callback clears it later.
    co_return;
  }
  if (!_events.empty()) {
    // Each wave change plays the stretch between two events. With events at 2 and 4.5, the first
    // change plays 2 seconds and the second 4.5 - 2 = 2.5 seconds. The index then wraps to 0.
    const float begin = _currentEvent == 0 ? 0 : _events.at(_currentEvent - 1);
    const float length = _events.at(_currentEvent) - begin;
    _currentEvent = (_currentEvent + 1) % _events.size();
    _animatedBackground->SetTimeScale(1);
    co_await Platform::WaitSeconds(length);
    _animatedBackground->SetTimeScale(0);
  }
  _isPlayingAnimation = false;
}

}  // namespace Brannick::BattleScene
