#pragma once

#include "platform/scene/component.h"

namespace Ostrel::Core {
class IDependencyInjector;
}

namespace Ostrel::Kernel {

// The component to which the kernel hands the game over once it has booted.
class GameMasterBase : public Platform::Component {
 public:
  // The one that lives, or null.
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
