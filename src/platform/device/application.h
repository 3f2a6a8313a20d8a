#pragma once

#include <exception>
#include <functional>
#include <mutex>
#include <vector>

#include "platform/frame/event.h"
#include "platform/frame/runtime.h"

namespace Platform {

// What the system tells the application. Reports may come from any thread; when the next frame
// begins, the components hear of them and the events are raised, in the order of the reports.
class Application : public RuntimeSystem {
 public:
  explicit Application(Runtime& runtime);
  static Application& Current() { return Runtime::Current().System<Application>(); }

  Event<bool> Paused;
  Event<bool> FocusChanged;
  Event<> LowMemory;
  Event<> Quitting;
  // An exception that ended a thread's work without anyone to catch it.
  Event<std::exception_ptr> UnhandledException;

  void ReportPause(bool isPaused);
  void ReportFocus(bool hasFocus);
  void ReportLowMemory();
  void ReportUnhandledException(std::exception_ptr error);
  // Asks for an orderly end: it is announced once, and from then on `HasQuit` tells.
  void Quit();

  bool IsPaused() const { return _isPaused; }
  bool HasFocus() const { return _hasFocus; }
  bool HasQuit() const { return _hasQuit; }

 private:
  void Report(std::function<void()> event);
  void RaiseReported();
  void TellComponents(const std::function<void(Component&)>& tell) const;

  Runtime& _runtime;
  Subscription _input;
  std::mutex _mutex;
  std::vector<std::function<void()>> _reported;
  bool _isPaused = false;
  bool _hasFocus = true;
  bool _hasQuit = false;
};

}  // namespace Platform
