#include "tests/support/platform/seen_screen.h"

#include <algorithm>

#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/mask.h"
#include "platform/ui/readable.h"
#include "platform/ui/screen_view.h"
#include "platform/ui/sprite_renderer.h"

namespace Platform {
namespace {

constexpr float kFaintest = 0.004F;  // alpha; fainter objects are invisible

Rect Intersection(const Rect& a, const Rect& b) {
  const float x = std::max(a.X, b.X);
  const float y = std::max(a.Y, b.Y);
  return {x, y, std::max(std::min(a.Right(), b.Right()) - x, 0.0F),
          std::max(std::min(a.Top(), b.Top()) - y, 0.0F)};
}

std::string InBrackets(const std::shared_ptr<Sprite>& sprite) {
  return sprite && !sprite->Name().empty() ? '[' + sprite->Name() + ']' : std::string();
}

std::string TextOn(const Graphic& graphic) {
  if (const auto* const label = dynamic_cast<const Label*>(&graphic)) return label->ShownText();
  const auto* const image = dynamic_cast<const Image*>(&graphic);
  return image ? InBrackets(image->Sprite()) : std::string();
}

bool Shows(const Graphic& graphic) {
  if (!graphic.IsActiveAndEnabled() || !graphic.IsVisible()) return false;
  const auto* const label = dynamic_cast<const Label*>(&graphic);
  return !(label && label->ShownText().empty()) && graphic.ShownColor().A > kFaintest;
}

std::string StateOf(const GameObject& object) {
  std::string state;
  for (const IReadable* const each : object.GetAll<IReadable>()) {
    if (!dynamic_cast<const Component*>(each)->IsActiveAndEnabled()) continue;
    const std::string reading = each->Reading();
    if (!state.empty() && !reading.empty()) state += ", ";
    state += reading;
  }
  return state;
}

// Returns whether the object shows a state. Such an object counts as visible even without a
// graphic.
bool HasVisibleState(const SeenObject& look) {
  return !look.State.empty() && CanvasGroup::On(*look.Object).Alpha > kFaintest;
}

// Converts points of an object's space to the screen. It is computed from the space of the parent,
// since going up to the root for each object would take long.
struct Space {
  Vector3 Origin;
  Vector3 X{1, 0, 0};
  Vector3 Y{0, 1, 0};
  Vector3 Z{0, 0, 1};

  Vector3 At(const Vector3& point) const {
    return Origin + X * point.X + Y * point.Y + Z * point.Z;
  }
  template <class Map>
  static Space Of(Map map) {
    // Measures each axis with a distant point, since this reduces rounding errors.
    constexpr float kFar = 1024;
    const Vector3 origin = map({});
    const auto axis = [&](const Vector3& end) { return (map(end) - origin) * (1 / kFar); };
    return {origin, axis({kFar, 0, 0}), axis({0, kFar, 0}), axis({0, 0, kFar})};
  }
  Space Inside(const GameObject& object) const {
    const Transform& transform = object.Transform();
    const Transform* const parent = transform.Parent();
    return Of([&](const Vector3& point) {
      return At(parent ? transform.ToSpace(*parent, point) : transform.ToWorld(point));
    });
  }
  Rect Bounds(const Rect& rect) const {
    const Vector3 corners[] = {At({rect.X, rect.Y, 0}), At({rect.X, rect.Top(), 0}),
                               At({rect.Right(), rect.Top(), 0}), At({rect.Right(), rect.Y, 0})};
    const auto [left, right] = std::ranges::minmax(corners, {}, &Vector3::X);
    const auto [low, high] = std::ranges::minmax(corners, {}, &Vector3::Y);
    return {left.X, low.Y, right.X - left.X, high.Y - low.Y};
  }
};

class Eye {
 public:
  std::vector<SeenObject> Look() const {
    std::vector<SeenObject> seen;
    for (const auto& scene : Runtime::Current().Scenes()) {
      for (const auto& root : scene->Roots())
        LookAt(*root, _world, _screen, seen);
    }
    return seen;
  }

  // Returns whether the object or one of its children is visible. Unlike `Look`, doesn't check the
  // rest of the screen.
  bool Sees(const GameObject& object) const {
    Space around = _world;
    Rect window = _screen;
    std::vector<SeenObject> seen;
    if (!object.Parent() || SeesInto(*object.Parent(), around, window)) {
      LookAt(object, around, window, seen);
    }
    return !seen.empty();
  }

 private:
  static bool IsThere(const GameObject& object) {
    const Vector3 scale = object.Transform().LocalScale();
    return object.IsActive() && !object.IsDestroyed() && scale.X != 0 && scale.Y != 0;
  }

  bool SeesInto(const GameObject& object, Space& place, Rect& window) const {
    if (object.Parent() && !SeesInto(*object.Parent(), place, window)) return false;
    place = place.Inside(object);
    const RectTransform* const rectangle = object.Transform().AsRectangle();
    if (rectangle) Narrow(window, object, place.Bounds(rectangle->Rect()));
    return IsThere(object);
  }

  // `window` is the part of the screen that masks leave open.
  void Narrow(Rect& window, const GameObject& object, const Rect& bounds) const {
    const Canvas* const canvas = object.Get<Canvas>();
    if (canvas && canvas->IsEnabled() && canvas->OverridesSorting()) window = _screen;
    const RectMask* const mask = object.Get<RectMask>();
    if (mask && mask->IsEnabled()) window = Intersection(window, bounds);
  }

  void LookAt(const GameObject& object, const Space& around, Rect window,
              std::vector<SeenObject>& seen) const {
    if (!IsThere(object)) return;
    SeenObject look;
    look.Object = &object;
    look.Name = object.Name();
    look.State = StateOf(object);
    const Space place = around.Inside(object);
    const RectTransform* const rectangle = object.Transform().AsRectangle();
    look.Place =
        rectangle ? place.Bounds(rectangle->Rect()) : Rect{place.Origin.X, place.Origin.Y, 0, 0};
    const bool isThere =
        rectangle ? LookAtGraphic(object, window, look) : LookAtSprite(object, look);
    for (const auto& child : object.Children())
      LookAt(*child, place, window, look.Parts);
    if (isThere || !look.Parts.empty()) seen.push_back(std::move(look));
  }

  bool LookAtGraphic(const GameObject& object, Rect& window, SeenObject& look) const {
    Narrow(window, object, look.Place);
    const Graphic* const graphic = object.Get<Graphic>();
    if (!look.Place.Overlaps(window)) return false;
    if (!graphic) return HasVisibleState(look);
    if (!Shows(*graphic)) return false;
    look.Text = TextOn(*graphic);
    look.Shade = graphic->ShownColor();
    return true;
  }

  bool LookAtSprite(const GameObject& object, SeenObject& look) const {
    const SpriteRenderer* const renderer = object.Get<SpriteRenderer>();
    if (!renderer || !renderer->IsEnabled() || !renderer->Sprite()) return HasVisibleState(look);
    look.Text = InBrackets(renderer->Sprite());
    look.Shade = renderer->Color();
    return look.Shade.A > kFaintest;
  }

  const Space _world =
      Space::Of([](const Vector3& point) { return Camera::Main().Transform().ToLocal(point); });
  Vector2 _size = ScreenView::Current().CanvasSize();
  Rect _screen{-_size.X / 2, -_size.Y / 2, _size.X, _size.Y};
};

void Write(const std::vector<SeenObject>& seen, size_t depth, std::string& text) {
  for (const SeenObject& each : seen) {
    text += std::string(depth * 2, ' ') + each.Name;
    if (!each.Text.empty()) text += " \"" + each.Text + '"';
    if (!each.State.empty()) text += " (" + each.State + ')';
    text += '\n';
    Write(each.Parts, depth + 1, text);
  }
}

}  // namespace

bool SeenObject::operator==(const SeenObject&) const = default;

std::vector<SeenObject> LookAtScreen() {
  return Eye().Look();
}

bool IsSeen(const GameObject& object) {
  return Eye().Sees(object);
}

std::string Describe(const std::vector<SeenObject>& seen) {
  std::string text;
  Write(seen, 0, text);
  return text;
}

std::string FindDifference(const std::vector<SeenObject>& a, const std::vector<SeenObject>& b) {
  for (size_t i = 0; i < std::max(a.size(), b.size()); ++i) {
    if (i >= a.size()) return b[i].Name;
    if (i >= b.size()) return a[i].Name;
    if (a[i] == b[i]) continue;
    const std::string below = FindDifference(a[i].Parts, b[i].Parts);
    return a[i].Name + (below.empty() ? "" : '/' + below);
  }
  return {};
}

}  // namespace Platform
