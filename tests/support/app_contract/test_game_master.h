/*
 * Puts a game master into the scene that does no more than hand out the test's services and pass
 * on requests to reload. Nothing is loaded, and the loading state stays empty.
 */
#pragma once

#include "app/contract/application_controller.h"
#include "app/contract/game_master.h"
#include "app/contract/service_locator.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"

// Lets scene objects find the services of a test.
class TestGameMaster final : public Brannick::IGameMaster {
 public:
  // The services are not owned and must outlive the object. It is kept across scenes, so that a
  // test can change the scene without losing them.
  static void Use(Brannick::ServiceLocator& services) {
    auto& object = Platform::GameObject::Create("GameMaster");
    object.Add<TestGameMaster>()._services = &services;
    Platform::Runtime::Current().KeepAcrossScenes(object);
  }

  Brannick::ServiceLocator* ServiceLocator() const override { return _services; }
  void LoadGame(Ostrel::Core::IDependencyInjector&) override {}
  void LoadingStateChanged(const Brannick::GameLoadingEventArgs&) override {}
  const std::optional<Brannick::GameLoadingEventArgs>& LastLoadingState() const override {
    return _state;
  }
  void ReloadInternal(Brannick::IApplicationController*, std::string_view message,
                      bool isForced) override {
    _services->ApplicationController()->ReloadGame(message, isForced);
  }

 private:
  Brannick::ServiceLocator* _services = nullptr;
  std::optional<Brannick::GameLoadingEventArgs> _state;
};
