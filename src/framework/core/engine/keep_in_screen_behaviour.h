#pragma once

#include <optional>

#include "framework/core/engine/rect_transform_extensions.h"
#include "framework/core/events/weak_event.h"
#include "platform/scene/component.h"
#include "platform/ui/rect_transform.h"

namespace Ostrel::Vantic {

// Pushes a rectangle back whenever it sticks out of the screen or of a containment rectangle.
class KeepInScreenBehaviour : public Platform::Component {
 public:
  struct PositionChangedEventArgs : Core::EventArgs {
    RectTransformExtensions::ModifiedAxis ModifiedAxis = {};
  };

  Platform::RectTransform* ContainmentRect() const { return _containmentRect.Get(); }
  void SetContainmentRect(Platform::RectTransform* rectangle) { _containmentRect = rectangle; }
  // The rectangle stays at this position as long as it fits there.
  void SetOriginalPosition(Platform::Vector2 position) { _originalPosition = position; }

  // Raised in every frame in which the rectangle doesn't fit at its original position.
  Core::BevitorWeakEvent<PositionChangedEventArgs> PositionChangedEvent;

  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::RectTransform> _rectTransform;
  bool _isDynamicRect = false;

  // Set at run time, not by layouts.
  Platform::Handle<Platform::RectTransform> _containmentRect;
  Platform::Handle<Platform::RectTransform> _parentRect;
  std::optional<Platform::Vector2> _originalPosition;
  std::optional<Platform::Vector2> _screenDiff;
};

}  // namespace Ostrel::Vantic
