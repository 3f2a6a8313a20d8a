#include "tests/robot/touchables.h"

#include <optional>
#include <set>

#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"
#include "platform/ui/input.h"
#include "platform/ui/pointer_event.h"
#include "platform/ui/ray_casts.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/screen_view.h"
#include "platform/ui/selectable.h"

namespace Robot {
namespace {

using namespace Platform;

// Returns the object's path below the panels, with # for numbers. So the days of a week, for
// example, have the same name.
std::string NameOf(const GameObject& object) {
  const std::string path = object.Path();
  constexpr std::string_view screens = "/Panels/";
  const size_t screen = path.find(screens);
  std::string name;
  for (const char letter : path.substr(screen == path.npos ? 0 : screen + screens.size())) {
    const bool isDigit = letter >= '0' && letter <= '9';
    if (!isDigit) name += letter;
    if (isDigit && !name.ends_with('#')) name += '#';
  }
  return name;
}

// Returns a point of the rectangle at which a touch reaches the object's handler. Only a few points
// are tried.
template <class Handler>
std::optional<Vector2> FindPoint(const GameObject& object) {
  const RectTransform* const rectangle = object.Transform().AsRectangle();
  if (!rectangle) return std::nullopt;
  const Vector2 size = ScreenView::Current().ScreenSize();
  const Rect screen{0, 0, size.X, size.Y};
  const auto corners = rectangle->WorldCorners();
  const Vector2 low = Camera::Main().WorldToScreenPoint(corners[0]).Flat();
  const Vector2 high = Camera::Main().WorldToScreenPoint(corners[2]).Flat();
  for (const Vector2 part : {Vector2{0.5F, 0.5F}, {0.2F, 0.8F}, {0.8F, 0.2F}}) {
    const Vector2 point = low + Multiply(high - low, part);
    if (!screen.Contains(point)) continue;
    const Graphic* const hit = RayCasts::Current().Topmost(point);
    if (hit && Input::FindHandler<Handler>(&hit->Object()) == &object) return point;
  }
  return std::nullopt;
}

template <class Handler>
void Add(std::vector<Touchable>& list, std::set<const GameObject*>& known) {
  for (const Handler* const handler : Runtime::Current().FindAll<Handler>()) {
    const Component& component = dynamic_cast<const Component&>(*handler);
    GameObject& object = component.Object();
    const Selectable* const control = object.Get<Selectable>();
    const bool isUsable = component.IsActiveAndEnabled() && (!control || control->IsUsable()) &&
                          CanvasGroup::On(object).BlocksRayCasts;
    if (!isUsable || !known.insert(&object).second) continue;
    if (const auto point = FindPoint<Handler>(object)) {
      list.push_back({&object, NameOf(object), *point});
    }
  }
}

}  // namespace

std::vector<Touchable> FindTouchables() {
  std::vector<Touchable> list;
  std::set<const GameObject*> known;
  Add<IPointerClickHandler>(list, known);
  Add<IPointerDownHandler>(list, known);
  return list;
}

std::vector<Touchable> FindDraggables() {
  std::vector<Touchable> list;
  std::set<const GameObject*> known;
  Add<IDragHandler>(list, known);
  return list;
}

}  // namespace Robot
