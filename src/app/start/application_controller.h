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

// Connects the system's news about the application with one run of the game, and ends that run when
// the game can't go on: whatever is logged as an exception, or ends a thread, restarts it.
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

  // Developers can keep the game running in spite of errors.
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

// Sends a start from any other scene through the boot scene first, and then back there.
class BootSceneGuard : public Platform::Component {
 public:
  static bool WasBootSceneLoaded();
  void OnAwake() override;
  void Describe(Platform::Fields& fields) override;

 private:
  std::string _bootSceneName = "Boot";
};

}  // namespace Brannick::App
