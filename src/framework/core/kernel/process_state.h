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

  // What others keep: one object of each type, made when it is first asked for. For the main thread
  // only.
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
