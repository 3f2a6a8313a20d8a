#pragma once

#include <atomic>
#include <map>
#include <memory>

#include "framework/core/kernel/startup_logs.h"
#include "platform/scene/handle.h"

namespace Ostrel::Kernel {

class ApplicationBehaviour;
class GameMasterBase;
class Kernel;

// The kernel's state that survives restarts of the application inside the process. All other state
// belongs to one run and is destroyed with it.
struct ProcessState {
  static ProcessState& Current();
  // Resets everything to the state at the start of a process.
  static void Reset();

  ProcessState();
  ~ProcessState();

  std::unique_ptr<Ostrel::Kernel::Kernel> Kernel;
  Platform::Handle<ApplicationBehaviour> BootComponent;
  Platform::Handle<GameMasterBase> GameMaster;
  std::atomic<bool> IsExiting = false;  // read from any thread
  Vantic::VanticStartupLogsCache StartupLogs;
  Vantic::VanticTraceListener TraceListener;

  // State of other parts of the program: one object of each type, created on first use. For the
  // main thread only.
  template <class T>
  T& Slot() {
    static constexpr char type = 0;
    std::shared_ptr<void>& slot = _slots[&type];
    if (!slot) slot = std::make_shared<T>();
    return *static_cast<T*>(slot.get());
  }

 private:
  std::map<const void*, std::shared_ptr<void>> _slots;
};

}  // namespace Ostrel::Kernel
