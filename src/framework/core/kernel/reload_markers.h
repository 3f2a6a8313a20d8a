#pragma once

#include "platform/scene/component.h"

namespace Ostrel::Kernel {

// A root object that carries it survives a restart of the application.
class DoNotDestroyOnKernelReload : public Platform::Component {};

// Its object survives the loading of other scenes.
class DoNotDestroyOnLoad : public Platform::Component {
 public:
  void OnAwake() override;
};

}  // namespace Ostrel::Kernel
