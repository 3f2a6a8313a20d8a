#pragma once

#include <exception>
#include <memory>
#include <stdexcept>
#include <string>
#include <thread>

#include "base/callback.h"

namespace Ostrel::Kernel {

// An application that runs inside the process. Starting it and shutting it down both report to a
// callback whether they succeeded, either during the call or later.
class IApplication {
 public:
  using Finished = Base::Callback<void(bool isSuccess)>;

  virtual ~IApplication() = default;
  virtual void InitializeAsync(Finished finished) = 0;
  virtual void ShutDownAsync(Finished finished) = 0;
};

// Thrown if the kernel is used wrongly, or if the application fails to start or stop. Contains the
// exception that caused it, if there is one.
class KernelFatalErrorException : public std::runtime_error, public std::nested_exception {
 public:
  using std::runtime_error::runtime_error;
};

// Starts, stops and restarts the application. A process has only one.
class Kernel {
 public:
  using ApplicationFactory = Base::Callback<std::shared_ptr<IApplication>()>;
  using Callback = Base::Callback<void()>;

  // Created on first use. RestartApplication may only be called on the thread that created the
  // kernel.
  static Kernel& Instance();

  Kernel();
  Kernel(const Kernel&) = delete;
  Kernel& operator=(const Kernel&) = delete;

  void RestartApplication(ApplicationFactory applicationFactory, Callback finished = {});
  void ShutdownApplicationDev(Callback finished = {});

 private:
  void RunApplication(std::shared_ptr<IApplication> application, Callback finished);
  void ShutdownApplication(Callback finished);
  void CheckCallThread() const;
  [[noreturn]] static void OnFatalError(const std::string& message,
                                        const std::exception_ptr& exception = nullptr);
  static void Log(const std::string& message);

  const std::thread::id _kernelThreadId;
  std::shared_ptr<IApplication> _runningApplication;
  std::shared_ptr<IApplication> _startingApplication;
  bool _isAppStarting = false;
  bool _isAppShuttingDown = false;
};

}  // namespace Ostrel::Kernel
