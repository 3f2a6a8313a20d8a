#pragma once

#include "platform/scene/component.h"

namespace Ostrel::Kernel {

// A root object with this component survives a restart of the application.
class DoNotDestroyOnKernelReload : public Platform::Component {};

// An object with this component survives the loading of other scenes.
class DoNotDestroyOnLoad : public Platform::Component {
 public:
  void OnAwake() override;
};

}  // namespace Ostrel::Kernel
