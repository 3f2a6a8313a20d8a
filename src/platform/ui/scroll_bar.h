#pragma once

#include "platform/scene/scene_event.h"
#include "platform/ui/selectable.h"
#include "platform/ui/sliding.h"

namespace Platform {

// Shows which part of something long is in view, and moves it.
class ScrollBar : public Selectable, public IBeginDragHandler, public IDragHandler {
 public:
  // From 0 to 1.
  float Value() const { return _value; }
  void SetValue(float value) { Set(value, true); }
  void SetValueSilently(float value) { Set(value, false); }
  // How much of the whole is in view: the length of the handle.
  float Size() const { return _size; }
  void SetSize(float size);
  void SetDirection(SlideDirection direction);

  SceneEvent<float>& OnValueChanged() { return _onValueChanged; }

  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEnabled() override;
  void Describe(Fields& fields) override;

 private:
  void Set(float value, bool isReported);
  void Show();
  float FractionAt(Vector2 screen) const;

  float _value = 0;
  float _size = 0.2F;
  SlideDirection _direction = SlideDirection::LeftToRight;
  Handle<RectTransform> _handle;
  SceneEvent<float> _onValueChanged;

  float _gripOffset = 0;  // of the handle's begin from the pointer
};

}  // namespace Platform
