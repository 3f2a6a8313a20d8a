#include "platform/content/arrangement.h"

#include <span>
#include <unordered_map>
#include <vector>

#include "platform/device/log.h"
#include "platform/scene/game_object.h"
#include "platform/scene/scene.h"
#include "platform/ui/grid_layout_group.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/screen_view.h"

namespace Platform {
namespace {

constexpr float kMargin = 0.05F;    // of its part, on each side: what remains is the parent's own
constexpr float kGroupWeight = 10;  // for what will be put into it later
constexpr float kCellsAcross = 4;

class Arrangement {
 public:
  explicit Arrangement(OpenParts open) : _open(std::move(open)) {}

  void ArrangeRoot(GameObject& root) {
    RectTransform* const rectangle = root.Transform().AsRectangle();
    if (rectangle && _open.Unplaced.erase(&root))
      rectangle->SetSize(ScreenView::Current().CanvasSize());
    Weigh(root);
    ArrangeBelow(root);
  }

 private:
  using Rectangles = std::span<RectTransform* const>;

  // Objects with much below them get more room.
  float Weigh(const GameObject& object) {
    float weight = object.Get<ILayoutGroup>() ? kGroupWeight : 1;
    for (const auto& child : object.Children())
      weight += Weigh(*child);
    return _weights[&object] = weight;
  }

  float WeightOf(const RectTransform& rectangle) const {
    const auto weight = _weights.find(&rectangle.Object());
    return weight == _weights.end() ? 1 : weight->second;
  }

  void ArrangeBelow(GameObject& object) {
    for (size_t i = 0; i < object.Components().size(); ++i) {
      if (auto* const arranger = dynamic_cast<IArranger*>(object.Components()[i].get())) {
        Log::Guard([&] { arranger->Arrange(_open.Unplaced); }, &object);
      }
    }
    std::vector<RectTransform*> rectangles;
    for (const auto& child : object.Children()) {
      RectTransform* const rectangle = child->Transform().AsRectangle();
      if (rectangle && _open.Unplaced.erase(child.get())) rectangles.push_back(rectangle);
    }
    const RectTransform* const parent = object.Transform().AsRectangle();
    const Vector2 size = parent ? parent->Size() : ScreenView::Current().CanvasSize();
    if (!rectangles.empty() && !object.Get<ILayoutGroup>()) {
      Divide({0, 0, 1, 1}, size, rectangles, parent != nullptr);
    }
    for (size_t i = 0; i < object.ChildCount(); ++i)  // arrangers may move some
      ArrangeBelow(object.Child(i));
  }

  // Cuts the part of the parent across its longer side, until each rectangle has its own.
  void Divide(const Rect& part, Vector2 size, Rectangles rectangles, bool isTied) {
    if (rectangles.size() == 1) return Place(*rectangles.front(), part, size, isTied);
    float total = 0;
    for (const RectTransform* const rectangle : rectangles)
      total += WeightOf(*rectangle);
    size_t count = 1;
    float share = WeightOf(*rectangles.front()) / total;
    for (; count + 1 < rectangles.size() && share < 0.5F; ++count)
      share += WeightOf(*rectangles[count]) / total;
    Rect first = part;
    Rect second = part;
    if (part.Width * size.X >= part.Height * size.Y) {
      first.Width *= share;
      second.X += first.Width;
      second.Width -= first.Width;
    } else {
      second.Height *= 1 - share;
      first.Y += second.Height;
      first.Height -= second.Height;
    }
    Divide(first, size, rectangles.first(count), isTied);
    Divide(second, size, rectangles.subspan(count), isTied);
  }

  void Place(RectTransform& rectangle, const Rect& part, Vector2 size, bool isTied) const {
    if (_open.Sized.contains(&rectangle.Object())) {
      const Vector2 ownSize = rectangle.Size();
      rectangle.SetAnchors({0.5F, 0.5F}, {0.5F, 0.5F});
      PlaceWithin(rectangle, part, size, false);
      rectangle.SetSize(ownSize);
      const Vector2 offset = Multiply(ownSize, rectangle.Pivot() - Vector2{0.5F, 0.5F});
      return rectangle.SetAnchoredPosition(rectangle.AnchoredPosition() + offset);
    }
    PlaceWithin(rectangle, part, size, isTied);
    const auto row = _open.Rows.find(&rectangle.Object());
    if (row == _open.Rows.end()) return;
    const bool isSized = _open.Sized.contains(row->second);
    rectangle.Object().Get<GridLayoutGroup>()->SetCellSize(
        isSized ? row->second->Transform().AsRectangle()->Size() : rectangle.Size() / kCellsAcross);
  }

  // Tied to the parent it grows with it. Templates keep their size, since their copies go to other
  // parents.
  static void PlaceWithin(RectTransform& rectangle, const Rect& part, Vector2 size, bool isTied) {
    const Vector2 margin{part.Width * kMargin, part.Height * kMargin};
    const Vector2 min = Vector2{part.X, part.Y} + margin;
    const Vector2 max = Vector2{part.Right(), part.Top()} - margin;
    if (isTied && rectangle.Object().IsActive()) {
      rectangle.SetAnchors(min, max);
      rectangle.SetAnchoredPosition({});
      rectangle.SetSizeDelta({});
      return;
    }
    const Vector2 center = (min + max) / 2 - Vector2{0.5F, 0.5F};
    rectangle.SetAnchoredPosition({center.X * size.X, center.Y * size.Y});
    rectangle.SetSize({(max.X - min.X) * size.X, (max.Y - min.Y) * size.Y});
  }

  OpenParts _open;
  std::unordered_map<const GameObject*, float> _weights;
};

}  // namespace

void Arrange(const Scene& scene, OpenParts open) {
  Arrangement arrangement(std::move(open));
  for (const auto& root : scene.Roots())
    arrangement.ArrangeRoot(*root);
}

}  // namespace Platform
