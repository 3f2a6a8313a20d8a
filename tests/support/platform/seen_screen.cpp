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

constexpr float kFaintest = 0.004F;  // of the alpha that can still be seen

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

// States count even if nobody has drawn them.
bool HasVisibleState(const SeenObject& look) {
  return !look.State.empty() && CanvasGroup::On(*look.Object).Alpha > kFaintest;
}

class Eye {
 public:
  std::vector<SeenObject> Look() const {
    std::vector<SeenObject> seen;
    for (const auto& scene : Runtime::Current().Scenes()) {
      for (const auto& root : scene->Roots())
        LookAt(*root, _screen, seen);
    }
    return seen;
  }

  // Whether the object is among them, without a look at its neighbours.
  bool Sees(const GameObject& object) const {
    Rect window = _screen;
    std::vector<SeenObject> seen;
    if (!object.Parent() || SeesInto(*object.Parent(), window)) LookAt(object, window, seen);
    return !seen.empty();
  }

 private:
  static bool IsThere(const GameObject& object) {
    const Vector3 scale = object.Transform().LocalScale();
    return object.IsActive() && !object.IsDestroyed() && scale.X != 0 && scale.Y != 0;
  }

  bool SeesInto(const GameObject& object, Rect& window) const {
    if (object.Parent() && !SeesInto(*object.Parent(), window)) return false;
    const RectTransform* const rectangle = object.Transform().AsRectangle();
    if (rectangle) Narrow(window, object, *rectangle);
    return IsThere(object);
  }

  // `window` is the part of the screen that masks leave open.
  void Narrow(Rect& window, const GameObject& object, const RectTransform& rectangle) const {
    const Canvas* const canvas = object.Get<Canvas>();
    if (canvas && canvas->IsEnabled() && canvas->OverridesSorting()) window = _screen;
    const RectMask* const mask = object.Get<RectMask>();
    if (mask && mask->IsEnabled()) window = Intersection(window, rectangle.BoundsIn(_space));
  }

  void LookAt(const GameObject& object, Rect window, std::vector<SeenObject>& seen) const {
    if (!IsThere(object)) return;
    SeenObject look;
    look.Object = &object;
    look.Name = object.Name();
    look.State = StateOf(object);
    const RectTransform* const rectangle = object.Transform().AsRectangle();
    const bool isThere =
        rectangle ? LookAtGraphic(object, *rectangle, window, look) : LookAtSprite(object, look);
    for (const auto& child : object.Children())
      LookAt(*child, window, look.Parts);
    if (isThere || !look.Parts.empty()) seen.push_back(std::move(look));
  }

  bool LookAtGraphic(const GameObject& object, const RectTransform& rectangle, Rect& window,
                     SeenObject& look) const {
    Narrow(window, object, rectangle);
    look.Place = rectangle.BoundsIn(_space);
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
    const Vector3 place = _space.ToLocal(object.Transform().Position());
    look.Place = {place.X, place.Y, 0, 0};
    look.Text = InBrackets(renderer->Sprite());
    look.Shade = renderer->Color();
    return look.Shade.A > kFaintest;
  }

  const Transform& _space = Camera::Main().Transform();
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
