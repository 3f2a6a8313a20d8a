/*
 * Checks the rectangle in every late update and leaves the correction to one of two helpers,
 * depending on whether the rectangle is dynamic. The helper's result names the axis that was
 * modified, and listeners receive it through PositionChangedEvent.
 */
#include "framework/core/engine/keep_in_screen_behaviour.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/camera.h"
#include "platform/ui/rect_transform.h"

namespace Ostrel::Vantic {
namespace {

const Platform::Registered<KeepInScreenBehaviour> registered;

}  // namespace

void KeepInScreenBehaviour::Describe(Platform::Fields& fields) {
  Component::Describe(fields);
  fields.SameObject(FIELDS(_rectTransform));
  fields(FIELDS(_isDynamicRect));
}

// Runs late so that movements made in this frame's OnUpdate are already included in the check.
void KeepInScreenBehaviour::OnLateUpdate() {
  using namespace RectTransformExtensions;
  const Platform::Camera* const camera = &Platform::Camera::Main();
  const auto modifiedAxis =
      _isDynamicRect ? KeepDynamicRectInScreen(_rectTransform.Get(), camera, _parentRect,
                                               _originalPosition, ContainmentRect())
                     : KeepStaticRectInScreen(_rectTransform.Get(), camera, _parentRect,
                                              _originalPosition, _screenDiff, ContainmentRect());
  // None means that the rectangle needed no correction, so listeners hear nothing in such a frame.
  if (modifiedAxis != ModifiedAxis::None) PositionChangedEvent.Invoke({{}, modifiedAxis});
}

}  // namespace Ostrel::Vantic
