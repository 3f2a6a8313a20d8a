#pragma once

#include "app/contract/extended_behaviour.h"
#include "framework/core/events/weak_event.h"

namespace Brannick::App {

// Raises an event when the system's back button is pressed.
class SystemBackEventDispatcher : public ExtendedBehaviour {
 public:
  void OnUpdate() override;

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> BackButtonPressedEvent;
};

}  // namespace Brannick::App
