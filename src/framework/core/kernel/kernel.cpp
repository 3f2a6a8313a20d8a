/*
 * Starts, restarts and shuts down one application at a time. A restart first shuts down the
 * running application, if any, and creates the next one in the callback. The starting and
 * shutting-down flags span the asynchronous calls and block overlapping requests. Fatal errors are
 * logged and thrown.
 */
#include "framework/core/kernel/kernel.h"

#include "framework/core/kernel/process_state.h"
#include "platform/device/log.h"
#include "platform/device/trace.h"

namespace Ostrel::Kernel {

Kernel& Kernel::Instance() {
  auto& kernel = ProcessState::Current().Kernel;
  if (!kernel) {
    Log("Creating Kernel instance.");
    kernel = std::make_unique<Kernel>();
  }
  return *kernel;
}

// The thread that first calls Instance() becomes the only one allowed to restart the application.
Kernel::Kernel() : _kernelThreadId(std::this_thread::get_id()) {}

void Kernel::RestartApplication(ApplicationFactory applicationFactory, Callback finished) {
  Log("Called Kernel method RestartApplication");
  CheckCallThread();
  if (!applicationFactory) OnFatalError("Provided Application factory is null");
  if (_isAppStarting) {
    OnFatalError("Cannot perform application restart: app is during startup");
  }
  if (_isAppShuttingDown) {
    OnFatalError("Cannot perform application restart: app is during shut down");
  }
  // The factory is called inside this callback, so the new application isn't created until the old
  // one has reported a successful shutdown.
  auto run = [this, create = std::move(applicationFactory), finished = std::move(finished)] {
    RunApplication(create(), finished);
  };
  if (_runningApplication) {
    ShutdownApplication(std::move(run));
  } else {
    run();
  }
}

void Kernel::ShutdownApplicationDev(Callback finished) {
  // The order matters: during startup _runningApplication is still null, and checking it first
  // would give the wrong reason.
  const char* refusal = _isAppStarting         ? "app is during startup"
                        : _isAppShuttingDown   ? "app is during shut down"
                        : !_runningApplication ? "application is null"
                                               : nullptr;
  if (!refusal) return ShutdownApplication(std::move(finished));
  Log(std::string("Cannot perform application shutdown: ") + refusal);
  // The callback runs after a refusal too, so it doesn't prove that anything was shut down.
  if (finished) finished();
}

void Kernel::RunApplication(std::shared_ptr<IApplication> application, Callback finished) {
  if (!application) OnFatalError("Created Application is null");
  // Both members are set before the call because InitializeAsync may invoke its callback before it
  // returns.
  _isAppStarting = true;
  _startingApplication = application;
  try {
    application->InitializeAsync([this, finished = std::move(finished)](bool isSuccess) {
      const auto started = std::move(_startingApplication);
      _isAppStarting = false;
      if (!isSuccess) OnFatalError("Application initialization failed");
      // Set before finished runs, so that a restart requested from there finds an application to
      // shut down.
      _runningApplication = started;
      if (finished) finished();
    });
  } catch (...) {
    _isAppStarting = false;
    _startingApplication = nullptr;
    OnFatalError("Exception caught when calling InitializeAsync", std::current_exception());
  }
}

void Kernel::ShutdownApplication(Callback finished) {
  _isAppShuttingDown = true;
  // This copy keeps the application alive until ShutDownAsync returns, even if the callback clears
  // _runningApplication during the call.
  const auto application = _runningApplication;
  try {
    application->ShutDownAsync([this, finished = std::move(finished)](bool isSuccess) {
      _isAppShuttingDown = false;
      if (!isSuccess) OnFatalError("Application shutdown failed");
      // Cleared before finished, which during a restart starts the next application.
      _runningApplication = nullptr;
      if (finished) finished();
    });
  } catch (...) {
    _isAppShuttingDown = false;
    OnFatalError("Exception caught when calling ShutDownAsync", std::current_exception());
  }
}

void Kernel::CheckCallThread() const {
  if (std::this_thread::get_id() == _kernelThreadId) return;
  OnFatalError("Called Kernel method using different thread then one that created the Kernel.");
}

// Always ends in an exception. Callers rely on that and have no return after it: a null factory,
// for example, never reaches the state checks in RestartApplication.
void Kernel::OnFatalError(const std::string& message, const std::exception_ptr& exception) {
  Log("Kernel panic: " + message +
      ". Exception: " + (exception ? Platform::DescribeException(exception) : ""));
  throw KernelFatalErrorException(message);
}

void Kernel::Log(const std::string& message) {
  Platform::Trace::WriteLine("[KERNEL] " + message);
}

}  // namespace Ostrel::Kernel
