#include "ui/toolkit/heroes/hero_skeleton_graphic_loader.h"

#include "app/contract/audio.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "framework/services/assets/asset_destroy_guard.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"
#include "model/heroes/enemies_templates.h"
#include "model/heroes/hero_template.h"
#include "platform/animation/tweens.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/toolkit/heroes/hero_sounds_behaviours.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<HeroSkeletonGraphicLoader, HeroIdGraphicLoader> registered;

void ShowTarget(const Platform::Component* target, bool isShown) {
  if (target) target->Object().SetActive(isShown);
}

}  // namespace

HeroSkeletonGraphicLoader::~HeroSkeletonGraphicLoader() {
  ReleaseSounds();
}

void HeroSkeletonGraphicLoader::CustomAwake() {
  SceneObject::CustomAwake();
  AddGuard();
}

void HeroSkeletonGraphicLoader::AddGuard() {
  if (!_guard) _guard = &Object().GetOrAdd<Ostrel::Vantic::Assets::AssetDestroyGuard>();
}

void HeroSkeletonGraphicLoader::LoadHero(uint16_t heroId, Image* heroFullBodyAvatar) {
  if (!BeforeLoad({false, heroId}, heroFullBodyAvatar)) return;
  const auto hero = Services().DataRoot()->HeroesTemplates().GetOrDefault(heroId, false);
  if (_sounds) _sounds->Init(hero);
  Load(hero->Data().BodyFile(), hero->GetAllSoundFiles());
}

void HeroSkeletonGraphicLoader::LoadEnemy(uint16_t enemyId, Image* heroFullBodyAvatar) {
  if (!BeforeLoad({true, enemyId}, heroFullBodyAvatar)) return;
  const auto enemy = Services().DataRoot()->EnemiesTemplates().GetOrDefault(enemyId, false);
  Load(enemy->Data().BodyFile(), enemy->GetAllSoundFiles());
}

// Returns false if there is nothing to load. If a load has ended without a figure, it is tried
// again.
bool HeroSkeletonGraphicLoader::BeforeLoad(Figure figure, Image* avatar) {
  _heroFullBodyAvatar = avatar;
  if (_previousFigure == figure) {
    if (_previousLoadedAssetType == LoadedAssetType::None) return _loaded;
    EnableVisibleObjects(_previousLoadedAssetType);
    return false;
  }
  EnableVisibleObjects(LoadedAssetType::None);
  _previousFigure = figure;
  return true;
}

void HeroSkeletonGraphicLoader::Load(uint64_t bodyFile, const std::vector<uint64_t>& soundFiles) {
  ClearPreviousLoad();
  if (_loading) _loading->SetActive(true);
  _loaded = false;
  _previousLoadedAssetType = LoadedAssetType::None;
  for (const uint64_t file : soundFiles)
    PreloadSound(file);
  AddGuard();
  const auto handle = Services().AssetsLoader()->LoadAssetAsync(bodyFile);
  _guard->SetHandle(handle);
  handle->OnUpdated({this, &HeroSkeletonGraphicLoader::OnMainAssetUpdated});
  handle->OnCompleted({this, &HeroSkeletonGraphicLoader::OnMainAssetLoaded});
}

void HeroSkeletonGraphicLoader::PreloadSound(uint64_t fileId) {
  const auto sound = fileId != 0 ? Services().AudioManager()->PreloadSound(fileId, this) : nullptr;
  if (!sound) return;
  _soundsToPreload.push_back(sound);
  sound->OnCompleted({this, &HeroSkeletonGraphicLoader::OnSoundAssetLoaded});
}

void HeroSkeletonGraphicLoader::ReleaseSounds() {
  for (const auto& sound : std::exchange(_soundsToPreload, {})) {
    sound->Unsubscribe({this, &HeroSkeletonGraphicLoader::OnSoundAssetLoaded});
    sound->Release();
  }
}

void HeroSkeletonGraphicLoader::ClearPreviousLoad() {
  ReleaseSounds();
  if (!_guard || !_guard->Handle()) return;
  _guard->Handle()->Unsubscribe({this, &HeroSkeletonGraphicLoader::OnMainAssetLoaded});
  _guard->Handle()->Unsubscribe({this, &HeroSkeletonGraphicLoader::OnMainAssetUpdated});
  _guard->SetHandle(nullptr);
}

void HeroSkeletonGraphicLoader::OnSoundAssetLoaded(AssetHandle&) {
  std::erase_if(_soundsToPreload, [](const auto& sound) {
    if (!sound->IsCompleted()) return false;
    sound->Release();
    return true;
  });
  CheckAssetsLoadingProgress(false);
}

void HeroSkeletonGraphicLoader::ShowAsset(AssetHandle& handle, bool isUpdate) {
  if (_guard->Handle().get() != &handle) return;
  auto sprite = handle.GetAsset<Platform::Sprite>();
  _previousLoadedAssetType = sprite ? LoadFullBodyAvatar(std::move(sprite))
                                    : LoadSkeleton(handle.GetAsset<Platform::SkeletonData>());
  CheckAssetsLoadingProgress(isUpdate);
}

HeroSkeletonGraphicLoader::LoadedAssetType HeroSkeletonGraphicLoader::LoadFullBodyAvatar(
    std::shared_ptr<Platform::Sprite> sprite) const {
  if (!_heroFullBodyAvatar) return LoadedAssetType::None;
  _heroFullBodyAvatar->SetSprite(std::move(sprite));
  return LoadedAssetType::Sprite;
}

HeroSkeletonGraphicLoader::LoadedAssetType HeroSkeletonGraphicLoader::LoadSkeleton(
    const std::shared_ptr<Platform::SkeletonData>& skeleton) const {
  if (!_skeleton) return LoadedAssetType::None;
  _skeleton->SetData(skeleton);
  if (!skeleton) return LoadedAssetType::None;
  _skeleton->FitToBounds();
  return LoadedAssetType::SkeletonData;
}

void HeroSkeletonGraphicLoader::CheckAssetsLoadingProgress(bool isUpdate) {
  const bool hasFigure = _guard && _guard->Handle() && _guard->Handle()->IsCompleted();
  if (hasFigure && _soundsToPreload.empty()) OnAllAssetsLoaded(isUpdate);
}

void HeroSkeletonGraphicLoader::OnAllAssetsLoaded(bool isUpdate) {
  _loaded = true;
  const bool isSkeleton = _previousLoadedAssetType == LoadedAssetType::SkeletonData;
  if (isSkeleton) TryFadeIn(_skeleton.Get());
  if (_previousLoadedAssetType == LoadedAssetType::Sprite) TryFadeIn(_heroFullBodyAvatar.Get());
  EnableVisibleObjects(_previousLoadedAssetType);
  if (_sounds && !isUpdate) _sounds->SkeletonLoaded();
  if (_loading) _loading->SetActive(false);
  if (isSkeleton) SkeletonLoadedEvent.Invoke({});
}

void HeroSkeletonGraphicLoader::EnableVisibleObjects(LoadedAssetType type) const {
  ShowTarget(_skeleton.Get(), type == LoadedAssetType::SkeletonData);
  ShowTarget(_heroFullBodyAvatar.Get(), type == LoadedAssetType::Sprite);
  if (_shadow) _shadow->SetActive(type != LoadedAssetType::None);
}

void HeroSkeletonGraphicLoader::TryFadeIn(Platform::Graphic* graphic) {
  if (!graphic) return;
  _fadeInTween.Kill(true);
  graphic->SetAlpha(_fadeIn ? 0 : _defaultAlpha);
  if (_fadeIn) {
    _fadeInTween = Platform::Tweens::Alpha(*graphic, _defaultAlpha, _fadeInDurationSec);
  }
}

void HeroSkeletonGraphicLoader::UnloadUnusedAssets() {
  if (_heroFullBodyAvatar) _heroFullBodyAvatar->SetSprite(nullptr);
  if (_skeleton) _skeleton->Clear();
  ClearPreviousLoad();
  _previousFigure.reset();
  _previousLoadedAssetType = LoadedAssetType::None;
}

void HeroSkeletonGraphicLoader::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_skeleton));
  fields.Optional(FIELDS(_sounds, _loading, _shadow));
  fields(FIELDS(_fadeIn, _fadeInDurationSec, _defaultAlpha));
}

void HeroIdGraphicLoader::CustomOnEnable() {
  HeroSkeletonGraphicLoader::CustomOnEnable();
  LoadHero(_heroId, nullptr);
}

void HeroIdGraphicLoader::Describe(Platform::Fields& fields) {
  HeroSkeletonGraphicLoader::Describe(fields);
  fields(FIELDS(_heroId));
}

}  // namespace Brannick::Ui
