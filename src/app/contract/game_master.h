#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "app/contract/forward.h"
#include "base/enum_names.h"
#include "framework/core/events/weak_event.h"
#include "framework/core/kernel/game_master_base.h"

namespace Brannick {

// The steps from the first request to the main screen, in their order.
enum class GameLoadingState : int32_t {
  Initialization,
  DownloadingStaticData,
  DownloadingGraphicsList,
  PlayerLogIn,
  LoadingDebugScene,
  InstallingStreamingAssets,
  PreloadingInitialAssets,
  PreloadingGameAssets,
  ShowingSplashScreenDelay,
  WaitingForPrivacyPolicyAccept,
  LoadingMainScene,
  LoadingInterfaceLoaders,
  Finished
};
constexpr auto EnumNames(GameLoadingState) {
  using enum GameLoadingState;
  return std::to_array<Base::EnumEntry>(
      {{Initialization, "Initialization"},
       {DownloadingStaticData, "DownloadingStaticData"},
       {DownloadingGraphicsList, "DownloadingGraphicsList"},
       {PlayerLogIn, "PlayerLogIn"},
       {LoadingDebugScene, "LoadingDebugScene"},
       {InstallingStreamingAssets, "InstallingStreamingAssets"},
       {PreloadingInitialAssets, "PreloadingInitialAssets"},
       {PreloadingGameAssets, "PreloadingGameAssets"},
       {ShowingSplashScreenDelay, "ShowingSplashScreenDelay"},
       {WaitingForPrivacyPolicyAccept, "WaitingForPrivacyPolicyAccept"},
       {LoadingMainScene, "LoadingMainScene"},
       {LoadingInterfaceLoaders, "LoadingInterfaceLoaders"},
       {Finished, "Finished"}});
}

struct GameLoadingEventArgs : Ostrel::Core::EventArgs {
  explicit GameLoadingEventArgs(GameLoadingState state) : State(state) {}

  GameLoadingState State;
  std::optional<std::string> Info;  // the table that is being downloaded
  std::optional<float> Pct;         // from 0 to 1
  std::optional<int64_t> DownloadedBytes;
  std::optional<int64_t> TotalBytes;
};

// Owns the services of a run and leads it from the loading scene to the main scene.
class IGameMaster : public Ostrel::Kernel::GameMasterBase {
 public:
  // Null before the loading scene has started and after it has been destroyed.
  static IGameMaster* FindGameMaster();

  // Restarts the game when it can't continue. Can be called on any thread. The player must first
  // confirm the message. If no screen can show the message yet, the game restarts at once and then
  // shows it. `applicationController` may be null. It is used if there is no game master any more.
  static void Reload(IApplicationController* applicationController, std::string_view message,
                     bool isForced);

  // Null until the game has begun to load.
  virtual Brannick::ServiceLocator* ServiceLocator() const = 0;
  // Publishes a new state, or the progress of the current one.
  virtual void LoadingStateChanged(const GameLoadingEventArgs& args) = 0;
  virtual const std::optional<GameLoadingEventArgs>& LastLoadingState() const = 0;

  Ostrel::Core::BevitorWeakEvent<GameLoadingEventArgs> LoadingStatus;

 protected:
  virtual void ReloadInternal(IApplicationController* applicationController,
                              std::string_view message, bool isForced) = 0;
};

}  // namespace Brannick
