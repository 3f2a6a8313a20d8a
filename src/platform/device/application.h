#pragma once

#include <functional>
#include <mutex>
#include <vector>

#include "base/callback.h"
#include "platform/frame/event.h"
#include "platform/frame/runtime.h"

namespace Platform {

// Events that the system reports to the application. Reports may come from any thread. When the
// next frame begins, the components are notified and the events are raised, in the order of the
// reports.
class Application : public RuntimeSystem {
 public:
  explicit Application(Runtime& runtime);
  static Application& Current() { return Runtime::Current().System<Application>(); }

  Event<bool> Paused;
  Event<bool> FocusChanged;
  Event<> LowMemory;
  Event<> Quitting;

  void ReportPause(bool isPaused);
  void ReportFocus(bool hasFocus);
  void ReportLowMemory();
  // Requests an orderly end. When the next frame begins, this is announced once, and HasQuit
  // becomes true.
  void Quit();

  bool HasQuit() const { return _hasQuit; }

 private:
  void Report(Base::Callback<void()> event);
  void RaiseReported();
  void TellComponents(const std::function<void(Component&)>& tell) const;

  Runtime& _runtime;
  Subscription _input;
  std::mutex _mutex;
  std::vector<Base::Callback<void()>> _reported;
  bool _isPaused = false;
  bool _hasFocus = true;
  bool _hasQuit = false;
};

}  // namespace Platform
