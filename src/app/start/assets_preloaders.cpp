/*
 * Loads asset files ahead of the main scene and tells whether any are still on their way.
 * AssetsPreloader::PreLoad gets a list of handles from its subclass, and each handle leaves the
 * list when it has loaded, so an empty list means that nothing is pending. Loaded handles are
 * released at once, except for the home background, which waits a few seconds.
 * InitialAssetsPreloader works without this list and keeps its single handle.
 */
#include "app/start/assets_preloaders.h"

#include <algorithm>

#include "app/contract/audio.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/graphic_files_cache.h"
#include "data/root/local_data_manager.h"
#include "data/root/projected_server_time.h"
#include "framework/core/kernel/reload_markers.h"
#include "framework/core/threading/coroutine_runner.h"
#include "framework/services/assets/asset_destroy_guard.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"
#include "model/events/events.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_teams.h"
#include "model/player/seen_badges.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"

namespace Brannick::App {

void InitialAssetsPreloader::PreloadAssets() {
  // A second call does nothing, so there is one handle and one guard object.
  if (_shared) return;
  _shared = _services.AssetsLoader()->LoadAssetAsync(
      _services.DataRoot()->GraphicFilesCache().Convert("ui_shared"));
  _shared->OnCompleted({this, [](const AssetHandle&) {
                          GLog::Info("[InitialAssetsPreloader] assets to preload: 0");
                        }});
  // The guard object is marked to survive the loading of scenes, and it holds the shared file's
  // handle beyond the loading scene.
  auto& guard = Platform::GameObject::Create("InitialAssetsGuard");
  guard.Add<Ostrel::Kernel::DoNotDestroyOnLoad>();
  guard.Add<Ostrel::Vantic::Assets::AssetDestroyGuard>().SetHandle(_shared);
}

bool InitialAssetsPreloader::AreAllAssetsPreloaded() const {
  // This is false before PreloadAssets has been called, so a loop that waits for it needs that
  // call first.
  return _shared && _shared->IsCompleted();
}

AssetsPreloader::~AssetsPreloader() = default;

void AssetsPreloader::PreLoad() {
  // The list must be complete before callbacks are attached, because OnAssetLoaded erases from it.
  // If one of three handles is loaded already, two are left after the loop.
  _toLoad = GetAssetsToLoad();
  // Loops over a copy, because a handle that is already loaded is removed from the list at once.
  for (const auto& handle : Handles(_toLoad))
    handle->OnCompleted({this, &AssetsPreloader::OnAssetLoaded});
}

void AssetsPreloader::OnAssetLoaded(AssetHandle& handle) {
  // Compares IDs instead of pointers, so if a file is in the list twice, both entries go when the
  // first one is loaded.
  std::erase_if(_toLoad, [&](const auto& other) { return other->Info().ID == handle.Info().ID; });
  OnHandleLoaded(handle);
}

void AssetsPreloader::OnHandleLoaded(AssetHandle& handle) {
  handle.Release();
}

AssetsPreloader::Handles HeroesPreloader::GetAssetsToLoad() {
  Handles handles;
  Model::HeroesTeams& teams = _services.DataRoot()->HeroesTeams();
  const int32_t defenceTeam = teams.CurrentDefenceTeamIndex();
  // An index outside the list, such as -1, or 3 with three teams, gives no handles, and IsLoading
  // is then false at once.
  if (defenceTeam < 0 || defenceTeam >= std::ssize(teams.Teams())) return handles;
  for (const auto& slot : teams.Teams()[defenceTeam].Slots()) {
    if (!slot.HasHero()) continue;
    const auto hero = slot.Hero()->Template();
    handles.push_back(_services.AssetsLoader()->LoadAssetAsync(hero->Data().BodyFile()));
    handles.push_back(_services.AssetsLoader()->LoadAssetAsync(hero->Data().AvatarFile()));
    // Without an audio manager, just the pictures are loaded.
    if (!_services.AudioManager()) continue;
    for (const uint64_t file : hero->GetAllSoundFiles()) {
      // A sound without a handle must stay out of the list, because PreLoad dereferences each
      // entry.
      if (auto sound = _services.AudioManager()->PreloadSound(file)) {
        handles.push_back(std::move(sound));
      }
    }
  }
  return handles;
}

AssetsPreloader::Handles EventsPreloader::GetAssetsToLoad() {
  const Model::SeenBadges& badges = *_services.SeenBadges();
  const std::array seen = {_services.LocalData()->SeenWelcomePopups,
                           badges.SeenEventWelcomePopups(), badges.SeenEvents()};
  Handles handles;
  for (const auto& event :
       _services.DataRoot()->EventsCache().GetAllEventsToShow(_services.ProjectedServerTime())) {
    // An ID in any one of the three lists counts as seen, so its popup isn't loaded.
    const bool isSeen = std::ranges::any_of(
        seen, [&](const auto& ids) { return std::ranges::find(ids, event->Id()) != ids.end(); });
    if (isSeen || !event->Data()->HasWelcomePopup()) continue;
    handles.push_back(_services.AssetsLoader()->LoadAssetAsync(event->Data()->WelcomePopupId()));
  }
  return handles;
}

AssetsPreloader::Handles HomeBackgroundPreloader::GetAssetsToLoad() {
  return {_services.AssetsLoader()->LoadAssetAsync(
      _services.DataRoot()->GraphicFilesCache().Convert("ui__home__homebackground01"))};
}

void HomeBackgroundPreloader::OnHandleLoaded(AssetHandle& handle) {
  static constexpr float secondsToKeep = 5;
  // The handle has already left the list, so the action keeps it alive with its own shared
  // pointer. IsLoading doesn't wait for these seconds.
  _services.CoroutineRunner()->Schedule([kept = handle.shared_from_this()] { kept->Release(); },
                                        secondsToKeep);
}

}  // namespace Brannick::App
