#pragma once

#include "platform/scene/scene_event.h"
#include "platform/ui/selectable.h"
#include "platform/ui/sliding.h"

namespace Platform {

// Shows which part of the content is visible, and scrolls it.
class ScrollBar : public Selectable, public IBeginDragHandler, public IDragHandler {
 public:
  // From 0 to 1.
  float Value() const { return _value; }
  void SetValue(float value) { Set(value, true); }
  void SetValueSilently(float value) { Set(value, false); }
  // The visible fraction of the content, which is also the length of the handle.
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

  float _gripOffset = 0;  // from the beginning of the handle to the pointer
};

}  // namespace Platform
