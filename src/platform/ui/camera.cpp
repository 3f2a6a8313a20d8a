#include "platform/ui/camera.h"

#include "platform/fields/class_info.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/screen_view.h"

namespace Platform {
namespace {

const Registered<Camera> registered;

}  // namespace

Camera& Camera::Main() {
  return ScreenView::Current().MainCamera();
}

Vector3 Camera::WorldToScreenPoint(const Vector3& world) const {
  const Vector3 seen = world - Transform().Position();
  const Vector2 scale = ScreenView::Current().PixelsPerUnit();
  const Vector2 screen = ScreenView::Current().ScreenSize();
  return {screen.X / 2 + seen.X * scale.X, screen.Y / 2 + seen.Y * scale.Y, seen.Z};
}

Vector3 Camera::WorldToViewportPoint(const Vector3& world) const {
  const Vector3 point = WorldToScreenPoint(world);
  const Vector2 screen = ScreenView::Current().ScreenSize();
  return {point.X / screen.X, point.Y / screen.Y, point.Z};
}

Vector3 Camera::ScreenToWorldPoint(const Vector3& point) const {
  const Vector2 scale = ScreenView::Current().PixelsPerUnit();
  const Vector2 screen = ScreenView::Current().ScreenSize();
  const Vector3 seen{(point.X - screen.X / 2) / scale.X, (point.Y - screen.Y / 2) / scale.Y,
                     point.Z};
  return seen + Transform().Position();
}

Vector2 Camera::ScreenPointToLocal(const RectTransform& rectangle, Vector2 screen) const {
  return rectangle.ToLocal(ScreenToWorldPoint(screen)).Flat();
}

}  // namespace Platform
