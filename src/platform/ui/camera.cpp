#include "platform/ui/camera.h"

#include "platform/class_info.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/screen_view.h"

namespace Platform {
namespace {

const Registered<Camera> registered;

}  // namespace

Camera& Camera::Main() {
  return ScreenView::Current().MainCamera();
}

Vector3 Camera::WorldToViewportPoint(const Vector3& world) const {
  const Vector3 seen = world - Transform().Position();
  const Vector2 size = ScreenView::Current().CanvasSize();
  return {seen.X / size.X + 0.5F, seen.Y / size.Y + 0.5F, seen.Z};
}

Vector3 Camera::WorldToScreenPoint(const Vector3& world) const {
  const Vector3 point = WorldToViewportPoint(world);
  const Vector2 screen = ScreenView::Current().ScreenSize();
  return {point.X * screen.X, point.Y * screen.Y, point.Z};
}

Vector3 Camera::ScreenToWorldPoint(const Vector3& screen) const {
  const Vector2 pixels = ScreenView::Current().ScreenSize();
  const Vector2 size = ScreenView::Current().CanvasSize();
  const Vector3 seen{(screen.X / pixels.X - 0.5F) * size.X, (screen.Y / pixels.Y - 0.5F) * size.Y,
                     screen.Z};
  return seen + Transform().Position();
}

Vector2 Camera::ScreenPointToLocal(const RectTransform& rectangle, Vector2 screen) const {
  return rectangle.ToLocal(ScreenToWorldPoint(screen)).Flat();
}

bool Camera::IsInRectangle(const RectTransform& rectangle, Vector2 screen) const {
  return rectangle.Rect().Contains(ScreenPointToLocal(rectangle, screen));
}

}  // namespace Platform
