#pragma once

#include <atomic>
#include <memory>

#include "framework/core/kernel/startup_logs.h"
#include "platform/scene/handle.h"

namespace Ostrel::Kernel {

class ApplicationBehaviour;
class GameMasterBase;
class Kernel;

// All of the kernel that lives on when the application restarts inside the process. Everything else
// belongs to one run and goes with it.
struct ProcessState {
  static ProcessState& Current();
  // As if the process had just begun.
  static void Reset();

  ProcessState();
  ~ProcessState();

  std::unique_ptr<Ostrel::Kernel::Kernel> Kernel;
  Platform::Handle<ApplicationBehaviour> BootComponent;
  Platform::Handle<GameMasterBase> GameMaster;
  std::atomic<bool> IsExiting = false;  // asked from any thread
  Vantic::VanticStartupLogsCache StartupLogs;
  Vantic::VanticTraceListener TraceListener;
  int32_t ResourceUnloadCounter = 1;  // cleans since unused assets were last unloaded
};

}  // namespace Ostrel::Kernel
