#include "tests/support/platform/look_check.h"

#include <algorithm>
#include <vector>

#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphic.h"
#include "platform/ui/label.h"
#include "platform/ui/mask.h"
#include "platform/ui/screen_view.h"

namespace {

using namespace Platform;

constexpr float kTolerance = 1;  // units of the canvas
// Texts may overlap by this part of their height, since few letters are as high as their line.
constexpr float kSlack = 0.2F;
constexpr float kOpaque = 0.85F;  // alpha
constexpr float kFaint = 0.05F;   // alpha; fainter texts can't be read

bool Holds(const Rect& outer, const Rect& inner) {
  return inner.X >= outer.X - kTolerance && inner.Y >= outer.Y - kTolerance &&
         inner.Right() <= outer.Right() + kTolerance && inner.Top() <= outer.Top() + kTolerance;
}

// Returns the area that both have in common.
Rect Overlap(const Rect& a, const Rect& b) {
  const float x = std::max(a.X, b.X);
  const float y = std::max(a.Y, b.Y);
  return {x, y, std::min(a.Right(), b.Right()) - x, std::min(a.Top(), b.Top()) - y};
}

class Critic {
 public:
  std::string Judge() {
    for (const auto& scene : Runtime::Current().Scenes()) {
      for (const auto& root : scene->Roots())
        Look(*root, _screen);
    }
    for (size_t i = 0; i < _texts.size(); ++i) {
      for (size_t k = 0; k < i; ++k) {
        if (Collide(_texts[k], _texts[i])) {
          Blame(*_texts[i].Shown, "covers " + _texts[k].Shown->Object().Path());
        }
      }
    }
    return std::move(_flaws);
  }

 private:
  // A text or a picture. `Number` is its position in the drawing order.
  struct Surface {
    const Graphic* Shown;
    Rect Area;
    SortingPlace Place;
    size_t Number;
  };

  bool Collide(const Surface& lower, const Surface& upper) const {
    if (lower.Place != upper.Place) return false;
    const Rect common = Overlap(lower.Area, upper.Area);
    const float slack = std::min(lower.Area.Height, upper.Area.Height) * kSlack;
    if (common.Width <= kTolerance || common.Height <= std::max(slack, kTolerance)) return false;
    return std::ranges::none_of(_pictures, [&](const Surface& each) {
      return each.Place == lower.Place && each.Number > lower.Number &&
             each.Number < upper.Number && Holds(each.Area, common);
    });
  }

  void Blame(const Component& part, const std::string& flaw) {
    _flaws += part.Object().Path() + ' ' + flaw + '\n';
  }

  Rect AreaOf(const RectTransform& rectangle) const { return rectangle.BoundsIn(_space); }

  void Look(const GameObject& object, Rect window) {
    const Vector3 scale = object.Transform().LocalScale();
    if (!object.IsActiveInHierarchy() || object.IsDestroyed() || scale.X == 0) return;
    const RectTransform* const rectangle = object.Transform().AsRectangle();
    if (rectangle && object.Get<RectMask>()) {
      const Rect own = AreaOf(*rectangle);
      window = window == _screen ? own : Overlap(window, own);
    }
    ++_number;
    const Label* const label = object.Get<Label>();
    const Graphic* const graphic = object.Get<Graphic>();
    if (graphic && !label && graphic->IsActiveAndEnabled() && graphic->IsVisible() &&
        graphic->ShownColor().A > kOpaque) {
      _pictures.push_back({graphic, AreaOf(*rectangle), PlaceOf(object), _number});
    }
    const bool isSeen = label && label->IsEnabled() && label->ShownColor().A > kFaint;
    if (isSeen && label->CharacterCount() > 0) LookAtText(*label, window);
    for (const auto& child : object.Children())
      Look(*child, window);
  }

  void LookAtText(const Label& label, const Rect& window) {
    const Rect own = label.TextBounds();
    const Vector2 low = _space.ToLocal(label.Transform().ToWorld({own.X, own.Y})).Flat();
    const Vector2 high = _space.ToLocal(label.Transform().ToWorld({own.Right(), own.Top()})).Flat();
    const Rect area{low.X, low.Y, high.X - low.X, high.Y - low.Y};
    if (!Holds(window, area)) {
      // Texts that are scrolled out of view, or that wait beside the screen, aren't flaws.
      if (window == _screen && area.Overlaps(window)) Blame(label, "leaves the screen");
      return;
    }
    if (label.Characters().back().Item.Size == 0) Blame(label, "is cut: " + label.ShownText());
    _texts.push_back({&label, area, PlaceOf(label.Object()), _number});
  }

  static SortingPlace PlaceOf(const GameObject& object) {
    const Canvas* const canvas = Canvas::Of(object);
    return canvas ? canvas->DrawnPlace() : SortingPlace();
  }

  const Transform& _space = Camera::Main().Transform();
  Vector2 _size = ScreenView::Current().CanvasSize();
  Rect _screen{-_size.X / 2, -_size.Y / 2, _size.X, _size.Y};
  std::vector<Surface> _texts;
  std::vector<Surface> _pictures;
  size_t _number = 0;
  std::string _flaws;
};

}  // namespace

std::string FindFlaws() {
  return Critic().Judge();
}
