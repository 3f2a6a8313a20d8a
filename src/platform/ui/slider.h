#pragma once

#include "platform/scene/scene_event.h"
#include "platform/ui/selectable.h"

namespace Platform {

// Lets the player choose a number in a range by dragging a handle.
class Slider : public Selectable, public IDragHandler {
 public:
  float Value() const;
  // Keeps the value in the range, and rounds it if only whole numbers are allowed. Raises
  // OnValueChanged if the value has changed.
  void SetValue(float value) { Set(value, true); }
  void SetValueSilently(float value) { Set(value, false); }
  // From 0 to 1.
  float NormalizedValue() const;
  void SetNormalizedValue(float value);

  void SetMaxValue(float value);

  SceneEvent<float>& OnValueChanged() { return _onValueChanged; }
  std::string Reading() const override;

  void OnPointerDown(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEnabled() override;
  void OnAnimationApplied() override;
  void Describe(Fields& fields) override;

 private:
  float Clamp(float value) const;
  void Set(float value, bool isReported);
  void Show();
  void Follow(const PointerEvent& event);

  float _minValue = 0;
  float _maxValue = 1;
  float _value = 0;
  bool _hasWholeNumbers = false;
  Handle<RectTransform> _fill;
  Handle<RectTransform> _handle;
  SceneEvent<float> _onValueChanged;
};

}  // namespace Platform
