/*
 * Places each movable object at its marker while the marker is near the screen, and otherwise
 * parks it at a distant point and makes its group transparent and unresponsive. Enabling restarts
 * a frame count during which each complete element is rewritten; after that, `OnLateUpdate` keeps
 * moving the shown elements but touches a hidden one only when it changes.
 */
#include "ui/toolkit/scrolling/reparent_clip.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/camera.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/screen_view.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ReparentClip> registered;

constexpr Platform::Vector3 kFarAway{-10'000, 0, 0};

}  // namespace

ReparentClip::Bounds ReparentClip::GetScreenWidthBounds(int screenWidth) {
  // A width of 1000 gives -499 and 1499. The halves are integer divisions, so 1001 gives -499 and
  // 1500.
  return {static_cast<float>(1 - screenWidth / 2),
          static_cast<float>(screenWidth + screenWidth / 2 - 1)};
}

bool ReparentClip::IsInScreenRange(const Platform::Vector3& worldPosition) {
  const float x = Platform::Camera::Main().WorldToScreenPoint(worldPosition).X;
  const auto width = static_cast<int>(Platform::ScreenView::Current().ScreenSize().X);
  const Bounds bounds = GetScreenWidthBounds(width);
  return x > bounds.From && x < bounds.To;
}

void ReparentClip::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  _frames = 0;
  Reposition(true);
}

void ReparentClip::OnLateUpdate() {
  // With `_framesToUpdate` at 3, the first three late updates are forced, on top of the pass in
  // `CustomOnEnable`.
  const bool isSettling = _frames < _framesToUpdate;
  if (isSettling) ++_frames;
  Reposition(isSettling);
}

void ReparentClip::Reposition(bool isForced) {
  for (Element& element : _elements) {
    if (!element.Movable || !element.Marker) continue;
    const Platform::Vector3 place = element.Marker->Position();
    const bool isShown = IsInScreenRange(place);
    const bool hasChanged = isForced || isShown != element.IsEnabled;
    if (hasChanged) Show(element, isShown);
    // A shown object must follow its marker in each frame, because the marker moves with the
    // scrolled content.
    if (isShown || hasChanged) element.Movable->SetPosition(isShown ? place : kFarAway);
  }
}

void ReparentClip::Show(Element& element, bool isShown) {
  element.IsEnabled = isShown;
  if (!element.Group) return;
  element.Group->SetAlpha(isShown ? 1 : 0);
  element.Group->SetInteractable(isShown);
  element.Group->SetBlocksRayCasts(isShown);
}

void ReparentClip::Element::Describe(Platform::Fields& fields) {
  fields(FIELDS(Movable, Marker, Group));
}

void ReparentClip::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Optional(FIELDS(_elements));
  fields(FIELDS(_framesToUpdate));
  fields.Call("ForceReposition", &ReparentClip::ForceReposition);
}

}  // namespace Brannick::Ui
