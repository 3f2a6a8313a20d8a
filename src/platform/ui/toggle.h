#pragma once

#include "platform/scene/scene_event.h"
#include "platform/ui/selectable.h"

namespace Platform {

// A switch that the player turns on and off.
class Toggle : public Selectable, public IPointerClickHandler {
 public:
  bool IsOn() const { return _isOn; }
  void SetIsOn(bool isOn) { Set(isOn, true); }
  void SetIsOnSilently(bool isOn) { Set(isOn, false); }

  SceneEvent<bool>& OnValueChanged() { return _onValueChanged; }
  std::string Reading() const override;

  void OnPointerClick(PointerEvent& event) override;
  void OnEnabled() override;
  void Describe(Fields& fields) override;

 private:
  void Set(bool isOn, bool isReported);
  void ShowMark(bool isInstant);

  bool _isOn = true;
  Handle<Graphic> _mark;  // only visible while the toggle is on
  SceneEvent<bool> _onValueChanged;
};

}  // namespace Platform
