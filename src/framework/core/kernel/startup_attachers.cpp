/*
 * Connects the process-wide log cache and trace listener, which live in ProcessState and so
 * outlast a restart. The components and the free functions take the same path.
 */
#include "framework/core/kernel/startup_attachers.h"

#include "framework/core/kernel/process_state.h"
#include "platform/device/log.h"
#include "platform/fields/class_info.h"

namespace Ostrel::Vantic {
namespace {

const Platform::Registered<VanticStartupLogsAttacher, TraceAutoAttacher> registered;

template <class Target>
void AttachOrWarn(Target& target, const char* name) {
  // An exception ends here as a warning, so a failed attachment doesn't stop the start-up.
  try {
    target.Attach();
  } catch (...) {
    Platform::Log::Warning(std::string("Exception when trying to attach to ") + name + ": " +
                           Platform::DescribeException(std::current_exception()));
  }
}

}  // namespace

void AttachStartupLogs() {
  AttachOrWarn(Kernel::ProcessState::Current().StartupLogs, "vantic logs");
}

void AttachTrace() {
  AttachOrWarn(Kernel::ProcessState::Current().TraceListener, "trace");
}

}  // namespace Ostrel::Vantic
