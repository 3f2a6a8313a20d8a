#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <string_view>

#include "app/contract/application_controller.h"
#include "app/contract/extended_behaviour.h"
#include "app/contract/forward.h"
#include "framework/core/kernel/dispatcher.h"
#include "platform/frame/routine.h"
#include "platform/frame/subscription.h"
#include "platform/scene/handle.h"

namespace Brannick::App {

// Passes application events from the system to one run of the game. Restarts the game when an
// exception or a failed assertion is logged.
class ApplicationController final : public IApplicationController, public Base::Living {
 public:
  using EventArgs = Ostrel::Core::EventArgs;
  using FlagArgs = Ostrel::Core::GenericEventArgs<bool>;
  using DispatcherPointer = std::shared_ptr<Ostrel::Core::Threading::IDispatcher>;

  ApplicationController(ServiceLocator& services, DispatcherPointer dispatcher,
                        IGameMaster& gameMaster);

  void AddOnApplicationQuit(const Handler& handler) override {
    _quitting.SubscribeOnceAsWeak(handler);
  }
  void AddOnApplicationReload(const Handler& handler) override {
    _reloading.SubscribeOnceAsWeak(handler);
  }
  void AddOnApplicationPause(const FlagHandler& handler) override {
    _paused.SubscribeOnceAsWeak(handler);
  }
  void NotifyApplicationPaused(bool isPaused) override { _paused.Invoke(FlagArgs(isPaused)); }
  void AddOnApplicationFocus(const FlagHandler& handler) override {
    _focused.SubscribeOnceAsWeak(handler);
  }
  void NotifyApplicationFocus(bool hasFocus) override { _focused.Invoke(FlagArgs(hasFocus)); }

  void ReloadGame(std::string_view message, bool isForced) override;
  bool HasReloadingStarted() const { return _hasReloadingStarted; }

  // Whether the game restarts after errors. Only developers can turn this off.
  bool IsReloadingEnabled() const;
  void SetReloadingEnabled(bool isEnabled);

 private:
  void ReloadGameSafe(const std::string& message);
  Platform::Routine ReleaseResources();
  Platform::Routine ReleaseVanticAssets();
  Platform::Routine StopThreads();
  void LogRunningThreads() const;

  ServiceLocator& _services;
  const DispatcherPointer _dispatcher;
  const Platform::Handle<IGameMaster> _gameMaster;
  std::atomic<bool> _isReloadingEnabled;
  std::atomic<bool> _hasReloadingStarted = false;
  Ostrel::Core::BevitorWeakEvent<EventArgs> _quitting;
  Ostrel::Core::BevitorWeakEvent<EventArgs> _reloading;
  Ostrel::Core::BevitorWeakEvent<FlagArgs> _paused;
  Ostrel::Core::BevitorWeakEvent<FlagArgs> _focused;
  std::vector<Platform::Subscription> _subscriptions;
};

// If the game was started in another scene, this loads the boot scene first. The game returns to
// the other scene later.
class BootSceneGuard : public Platform::Component {
 public:
  static bool WasBootSceneLoaded();
  void OnAwake() override;
  void Describe(Platform::Fields& fields) override;

 private:
  std::string _bootSceneName = "Boot";
};

}  // namespace Brannick::App
