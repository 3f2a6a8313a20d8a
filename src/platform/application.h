#pragma once

#include <exception>
#include <functional>
#include <mutex>
#include <vector>

#include "platform/event.h"

namespace Platform {

// What the system tells the application. Reports may come from any thread; the events are raised
// on the main thread when the next frame begins, in the order of the reports.
class Application {
 public:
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

  void RaiseReported();

 private:
  void Report(std::function<void()> event);

  std::mutex _mutex;
  std::vector<std::function<void()>> _reported;
  bool _isPaused = false;
  bool _hasFocus = true;
  bool _hasQuit = false;
};

}  // namespace Platform
