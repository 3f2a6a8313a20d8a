#include "tests/support/platform/look_check.h"

#include <vector>

#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/theme/auto_part.h"
#include "platform/theme/auto_rows.h"
#include "platform/ui/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/label.h"
#include "platform/ui/mask.h"
#include "platform/ui/screen_view.h"

namespace {

using namespace Platform;

constexpr float kTolerance = 1;  // units

bool Holds(const Rect& outer, const Rect& inner) {
  return inner.X >= outer.X - kTolerance && inner.Y >= outer.Y - kTolerance &&
         inner.Right() <= outer.Right() + kTolerance && inner.Top() <= outer.Top() + kTolerance;
}

bool Cover(const Rect& a, const Rect& b) {
  const Rect smaller{a.X + kTolerance, a.Y + kTolerance, a.Width - 2 * kTolerance,
                     a.Height - 2 * kTolerance};
  return smaller.Width > 0 && smaller.Height > 0 && smaller.Overlaps(b);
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
        const bool isSameCanvas = _texts[i].Place == _texts[k].Place;
        if (isSameCanvas && Cover(_texts[i].Area, _texts[k].Area)) {
          Blame(*_texts[i].Shown, "covers " + _texts[k].Shown->Object().Path());
        }
      }
    }
    return std::move(_flaws);
  }

 private:
  struct Text {
    const Label* Shown;
    Rect Area;
    SortingPlace Place;
  };

  void Blame(const Component& part, const std::string& flaw) {
    _flaws += part.Object().Path() + ' ' + flaw + '\n';
  }

  Rect AreaOf(const RectTransform& rectangle) const { return rectangle.BoundsIn(_space); }

  void Look(const GameObject& object, Rect window) {
    const Vector3 scale = object.Transform().LocalScale();
    if (!object.IsActiveInHierarchy() || object.IsDestroyed() || scale.X == 0) return;
    const RectTransform* const rectangle = object.Transform().AsRectangle();
    if (rectangle && object.Get<RectMask>()) window = AreaOf(*rectangle);
    const Label* const label = object.Get<Label>();
    if (label && label->IsEnabled() && label->CharacterCount() > 0) LookAtText(*label, window);
    if (object.Get<AutoRows>()) LookAtParts(object);
    for (const auto& child : object.Children())
      Look(*child, window);
  }

  void LookAtText(const Label& label, const Rect& window) {
    const Rect own = label.TextBounds();
    const Vector2 low = _space.ToLocal(label.Transform().ToWorld({own.X, own.Y})).Flat();
    const Vector2 high = _space.ToLocal(label.Transform().ToWorld({own.Right(), own.Top()})).Flat();
    const Rect area{low.X, low.Y, high.X - low.X, high.Y - low.Y};
    if (!Holds(window, area)) {
      // What is scrolled out of view has no flaw.
      if (window == _screen) Blame(label, "leaves the screen");
      return;
    }
    if (label.Characters().back().Item.Size == 0) Blame(label, "is cut: " + label.ShownText());
    const Canvas* const canvas = Canvas::Of(label.Object());
    _texts.push_back({&label, area, canvas ? canvas->DrawnPlace() : SortingPlace()});
  }

  void LookAtParts(const GameObject& object) {
    std::vector<const AutoPart*> parts;
    for (const auto& child : object.Children()) {
      const AutoPart* const part = child->Get<AutoPart>();
      const bool isThing = part && part->IsInRows() && part->Kind() != AutoKind::Room;
      if (!isThing || part->SharesPlace() || !child->IsActive()) continue;
      const Rect area = AreaOf(part->Rectangle());
      if (!Holds(AreaOf(*object.Transform().AsRectangle()), area))
        Blame(*part, "leaves its parent");
      for (const AutoPart* const other : parts) {
        if (Cover(area, AreaOf(other->Rectangle()))) {
          Blame(*part, "covers " + other->Object().Path());
        }
      }
      parts.push_back(part);
    }
  }

  const Transform& _space = Camera::Main().Transform();
  Vector2 _size = ScreenView::Current().CanvasSize();
  Rect _screen{-_size.X / 2, -_size.Y / 2, _size.X, _size.Y};
  std::vector<Text> _texts;
  std::string _flaws;
};

}  // namespace

std::string FindFlaws() {
  return Critic().Judge();
}
