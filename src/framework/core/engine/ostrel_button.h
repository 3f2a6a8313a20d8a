#pragma once

#include "platform/ui/button.h"
#include "platform/ui/toggle.h"

namespace Ostrel::Vantic {

// A button that also shows its state through the OstrelTransition on its object, if there is one.
class OstrelButton : public Platform::Button {
 public:
  // Replaces all listeners that were added at run time.
  void SetOnlyClickedAction(Platform::SceneEvent<>::Listener clickedCallback);

  void OnGroupChanged() override;

 protected:
  void DoStateTransition(Platform::SelectionState state, bool isInstant) override;
};

// A toggle that also shows its state through an OstrelTransition.
class OstrelToggle : public Platform::Toggle {
 protected:
  void DoStateTransition(Platform::SelectionState state, bool isInstant) override;
};

using ButtonHoldEvent = Platform::SceneEvent<>;

// Distinguishes taps from long presses, which never count as clicks.
class HoldableOstrelButton : public OstrelButton {
 public:
  ButtonHoldEvent& HoldBeginEvent() { return _holdBeginEvent; }
  ButtonHoldEvent& HoldEndEvent() { return _holdEndEvent; }

  void OnPointerDown(Platform::PointerEvent& event) override;
  void OnPointerUp(Platform::PointerEvent& event) override;
  void OnPointerClick(Platform::PointerEvent& event) override;
  void OnUpdate() override;
  void OnDisabled() override;
  void Describe(Platform::Fields& fields) override;

 private:
  float _tapTimeThreshold = 0.5F;
  ButtonHoldEvent _holdBeginEvent;
  ButtonHoldEvent _holdEndEvent;

  // Set at run time, not by layouts.
  bool _isHeldDown = false;
  bool _emittedHoldBeginEvent = false;
  float _timeHeld = 0;
};

}  // namespace Ostrel::Vantic
