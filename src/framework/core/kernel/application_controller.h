#pragma once

#include "framework/core/events/weak_event.h"

namespace Ostrel::Core {

// Notifies handlers of events that concern the whole application. Targets of handlers are held
// weakly, and each can subscribe only once to an event.
class IApplicationController {
 public:
  using Handler = WeakHandler<EventArgs>;
  using FlagHandler = WeakHandler<GenericEventArgs<bool>>;

  virtual ~IApplicationController() = default;
  virtual void AddOnApplicationQuit(const Handler& handler) = 0;
  // Raised before the game restarts inside the process.
  virtual void AddOnApplicationReload(const Handler& handler) = 0;
  virtual void AddOnApplicationPause(const FlagHandler& handler) = 0;
  virtual void NotifyApplicationPaused(bool isPaused) = 0;
  virtual void AddOnApplicationFocus(const FlagHandler& handler) = 0;
  virtual void NotifyApplicationFocus(bool hasFocus) = 0;
};

}  // namespace Ostrel::Core
