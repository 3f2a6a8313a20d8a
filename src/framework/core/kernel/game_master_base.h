#pragma once

#include "platform/scene/component.h"

namespace Ostrel::Core {
class IDependencyInjector;
}

namespace Ostrel::Kernel {

// The component that takes over the game once the kernel has booted.
class GameMasterBase : public Platform::Component {
 public:
  // Null if there is none.
  static GameMasterBase* Instance();
  // Whether the application has begun to quit.
  static bool IsExiting();

  void OnAwake() final;
  void OnDestroyed() override;
  void OnApplicationQuit() override;

  virtual void CustomAwake() {}
  virtual void LoadGame(Core::IDependencyInjector& dependencyInjector) = 0;
};

}  // namespace Ostrel::Kernel
