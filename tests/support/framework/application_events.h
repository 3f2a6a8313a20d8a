#pragma once

#include "framework/core/kernel/application_controller.h"

namespace Ostrel::Core {

// An application that pauses, reloads and quits when the test says so.
class ApplicationEvents : public IApplicationController {
 public:
  void AddOnApplicationQuit(const Handler& handler) override { Quit.SubscribeOnceAsWeak(handler); }
  void AddOnApplicationReload(const Handler& handler) override {
    Reload.SubscribeOnceAsWeak(handler);
  }
  void AddOnApplicationPause(const FlagHandler& handler) override {
    Pause.SubscribeOnceAsWeak(handler);
  }
  void NotifyApplicationPaused(bool isPaused) override {
    Pause.Invoke(GenericEventArgs<bool>(isPaused));
  }
  void AddOnApplicationFocus(const FlagHandler& handler) override {
    Focus.SubscribeOnceAsWeak(handler);
  }
  void NotifyApplicationFocus(bool hasFocus) override {
    Focus.Invoke(GenericEventArgs<bool>(hasFocus));
  }

  BevitorWeakEvent<EventArgs> Quit;
  BevitorWeakEvent<EventArgs> Reload;
  BevitorWeakEvent<GenericEventArgs<bool>> Pause;
  BevitorWeakEvent<GenericEventArgs<bool>> Focus;
};

}  // namespace Ostrel::Core
