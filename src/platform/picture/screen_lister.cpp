#include "platform/picture/screen_lister.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <utility>

#include "platform/device/log.h"
#include "platform/effects/renderer.h"
#include "platform/effects/texture.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/theme/auto_part.h"
#include "platform/theme/theme.h"
#include "platform/ui/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"
#include "platform/ui/mask.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/screen_view.h"
#include "platform/ui/scroll_view.h"

namespace Platform {
namespace {

constexpr float kBeyond = 40;  // how far objects may reach beyond their rectangles, in pixels

// Returns null if the component isn't a T.
template <class T>
const T* As(Component& component) {
  static const ClassInfo& type = ClassInfo::Of<T>();
  return static_cast<const T*>(type.Cast(component));
}

bool IsAtWork(const Component& component) {
  return component.IsEnabled() && !component.IsDestroyed();
}

// Returns how far scrolled content must move to begin at a whole pixel. If the start of a page or
// the end of the content is less than half a pixel from the edge of the view, it is moved exactly
// to this edge instead. A page is as long as the view. `start` and `end` are the distances from the
// edges of the view to those of the content.
float WayToWholePixel(float start, float end, float viewSize) {
  const float beyondPage = std::remainder(start, viewSize);
  if (std::abs(beyondPage) < 0.5F) return -beyondPage;
  if (std::abs(end) < 0.5F) return -end;
  return std::round(start) - start;
}

// Rounds as the painter does.
bool HasNoPixel(const Rect& window) {
  return std::lround(window.X) >= std::lround(window.Right()) ||
         std::lround(window.Y) >= std::lround(window.Top());
}

}  // namespace

ScreenLister::ScreenLister(int width, int height) {
  _list.Width = width;
  _list.Height = height;
  _list.Background = Theme::Current().Background;
  const Vector2 units = ScreenView::Current().CanvasSize();
  const Vector2 eye = Camera::Main().Transform().Position().Flat();
  const Vector2 pixels{static_cast<float>(width), static_cast<float>(height)};
  const Vector2 screen = ScreenView::Current().ScreenSize();
  const Vector2 perUnit = ScreenView::Current().PixelsPerUnit();
  const Vector2 scale{perUnit.X * pixels.X / screen.X, -perUnit.Y * pixels.Y / screen.Y};
  _drawing._world = {{scale.X, 0}, {0, scale.Y}, pixels / 2 - Multiply(eye, scale)};
  // If the canvas is narrower than the screen, the next lines clip the game to the canvas.
  const float margin = (pixels.X - units.X * scale.X) / 2;
  if (margin < 1) return;
  DrawBeside(margin);
  const float right = pixels.X - margin;
  _list.Clips.push_back({-1, {{{margin, pixels.Y}, {margin, 0}, {right, 0}, {right, pixels.Y}}}});
  _wholeClip = 0;
}

void ScreenLister::DrawBeside(float margin) {
  const Theme& theme = Theme::Current();
  const float height = static_cast<float>(_list.Height);
  const auto draw = [&](const std::string& name, bool isLeft) {
    const auto sprite = NamedAssets::Get<Sprite>(name);
    if (!sprite->Texture()) return;
    const Vector2 size = sprite->Part().Size() * (height / sprite->Part().Height);
    const float x = isLeft ? margin - size.X : static_cast<float>(_list.Width) - margin;
    _drawing.Add(*sprite, {x, 0, size.X, size.Y}, {}, {});
  };
  const Affine world = std::exchange(_drawing._place, {{1, 0}, {0, -1}, {0, height}});
  draw(theme.LeftOfGame, true);
  draw(theme.RightOfGame, false);
  _drawing._place = world;
  _runs.push_back({{std::numeric_limits<int>::min(), 0}, false, 0, _list.Items.size()});
  _closedRuns = _runs.size();
}

DisplayList ScreenLister::List() && {
  for (const auto& scene : Runtime::Current().Scenes()) {
    for (const auto& root : scene->Roots())
      Visit(*root, {.Place = _drawing._world,
                    .Clip = _wholeClip,
                    .Window = Screen(),
                    .Ground = {_list.Background, -1}});
  }
  Sort();
  return std::move(_list);
}

Vector2 ScreenLister::PositionOf(const Platform::Transform& transform, const Around& around) {
  const RectTransform* const rectangle = transform.AsRectangle();
  if (!rectangle || !around.Frame) return transform.LocalPosition().Flat();
  return rectangle->_anchoredPosition +
         rectangle->AnchorPointWithin(around.Size, around.Frame->_pivot);
}

ScreenLister::Edges ScreenLister::EdgesOf(const Around& around) {
  const Vector2 low = -Multiply(around.Size, around.Frame->Pivot());
  const Vector2 high = low + around.Size;
  return {around.Place({low.X, high.Y}), around.Place({high.X, low.Y})};
}

// Moves scrolled content by less than a pixel, so that all of it moves as a whole. Otherwise its
// pictures and letters would reach the next row of pixels at different moments.
void ScreenLister::AlignContent(const Edges& view, Around& content) {
  if (!content.Place.IsUpright()) return;
  const Edges edges = EdgesOf(content);
  const Vector2 start = edges.UpperLeft - view.UpperLeft;
  const Vector2 end = edges.LowerRight - view.LowerRight;
  const Vector2 size = view.LowerRight - view.UpperLeft;
  for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
    if (!content.ScrollView->ScrollsOn(axis)) continue;
    On(axis, content.Place.Origin) +=
        WayToWholePixel(On(axis, start), On(axis, end), On(axis, size));
  }
}

// Changes `around` to the object's own space. Returns false if nothing in this space is visible.
bool ScreenLister::EnterSpace(const Platform::Transform& transform, Around& around) {
  const Vector3& scale = transform.LocalScale();
  if (scale.X == 0 || scale.Y == 0) return false;
  Affine own{.Origin = PositionOf(transform, around)};
  if (transform.LocalRotation() != 0) {
    const float angle = transform.LocalRotation() * std::numbers::pi_v<float> / 180;
    own.X = {std::cos(angle), std::sin(angle)};
    own.Y = {-own.X.Y, own.X.X};
  }
  own.X = own.X * scale.X;
  own.Y = own.Y * scale.Y;
  const RectTransform* const rectangle = transform.AsRectangle();
  const bool isScrolled =
      rectangle && around.Frame && around.ScrollView && rectangle == around.ScrollView->Content();
  const Edges view = isScrolled ? EdgesOf(around) : Edges();
  around.Place = around.Place * own;
  if (rectangle) {
    around.Size = around.Frame ? rectangle->SizeWithin(around.Size) : rectangle->Size();
  }
  around.Frame = rectangle;
  if (isScrolled) AlignContent(view, around);
  return IsNumber(around.Place.X) && IsNumber(around.Place.Y) && IsNumber(around.Place.Origin);
}

void ScreenLister::EnterCanvas(const Platform::Canvas& canvas, Around& around) const {
  const bool isOnItsOwn = canvas.OverridesSorting();
  if (!around.Canvas || isOnItsOwn) around.CanvasPlace = canvas.OwnPlace();
  if (isOnItsOwn) {  // a canvas with its own sorting also ignores the masks of its ancestors
    around.Clip = _wholeClip;
    around.Window = Screen();
  }
  around.Canvas = &canvas;
}

void ScreenLister::Visit(const GameObject& object, Around around) {
  if (!object.IsActive() || object.IsDestroyed()) return;
  if (!EnterSpace(object.Transform(), around)) return;
  const SortingGroup* sorting = nullptr;
  const RectMask* mask = nullptr;
  bool isCanvas = false;
  for (const auto& component : object.Components()) {
    if (!IsAtWork(*component)) continue;
    if (const auto* const canvas = As<Canvas>(*component)) {
      EnterCanvas(*canvas, around);
      isCanvas = true;
    } else if (const auto* const group = As<CanvasGroup>(*component)) {
      around.Alpha = group->Alpha() * (group->IgnoresParentGroups() ? 1 : around.Alpha);
    } else if (const auto* const found = As<SortingGroup>(*component)) {
      sorting = found;
    } else if (const auto* const cut = As<RectMask>(*component)) {
      mask = cut;
    } else if (const auto* const view = As<ScrollView>(*component)) {
      around.ScrollView = view;
    }
  }
  // Nothing of a hidden screen is drawn, not even groups that ignore their parents' alpha.
  if (isCanvas && around.Alpha <= 0) return;
  if (mask && around.Frame) {
    const Vector2 corner = -Multiply(around.Size, around.Frame->Pivot());
    Clip(around, {corner.X, corner.Y, around.Size.X, around.Size.Y});
    if (HasNoPixel(around.Window)) return;
  }
  if (sorting) {
    VisitGroup(object, *sorting, around);
  } else {
    VisitParts(object, around);
  }
}

// Sorts the group's renderers among themselves, and then gives all of them the group's position.
void ScreenLister::VisitGroup(const GameObject& object, const SortingGroup& group,
                              const Around& around) {
  const auto first = static_cast<ptrdiff_t>(_runs.size());
  _closedRuns = _runs.size();
  VisitParts(object, around);
  const auto canvases =
      std::stable_partition(_runs.begin() + first, _runs.end(), std::not_fn(&Run::IsCanvas));
  std::stable_sort(_runs.begin() + first, canvases,
                   [](const Run& a, const Run& b) { return a.Place < b.Place; });
  std::for_each(_runs.begin() + first, canvases, [&](Run& run) { run.Place = group.OwnPlace(); });
  _closedRuns = _runs.size();
}

void ScreenLister::VisitParts(const GameObject& object, Around around) {
  const AutoPart* const undrawn = around.Canvas ? object.Get<AutoPart>() : nullptr;
  const bool hasLook = undrawn && undrawn->Kind() != AutoKind::None;
  const bool isInView = IsInView(around);
  if (hasLook && isInView) Draw(*undrawn, around, around.CanvasPlace, true);
  for (const auto& component : object.Components()) {
    if (!IsAtWork(*component)) continue;
    if (const auto* const graphic = As<Graphic>(*component)) {
      if (!around.Canvas || hasLook || !graphic->IsVisible()) continue;
      if (!isInView && graphic->StaysInside()) continue;
      Draw(*graphic, around, around.CanvasPlace, true);
    } else if (const auto* const renderer = As<Renderer>(*component)) {
      Draw(*renderer, around, renderer->OwnPlace(), false);
    }
  }
  for (const auto& child : object.Children())
    Visit(*child, around);
}

template <class Part>
void ScreenLister::Draw(const Part& part, Around& around, SortingPlace place, bool isCanvas) {
  const size_t first = _list.Items.size();
  _drawing._place = around.Place;
  _drawing._clip = around.Clip;
  _drawing._ground = around.Ground;
  _drawing._alpha = isCanvas ? around.Alpha : 1;
  const auto* const last = _runs.size() > _closedRuns ? &_runs.back() : nullptr;
  const bool goesOn = last && last->Place == place && last->IsCanvas == isCanvas;
  if (!goesOn) _runs.push_back({place, isCanvas, first, first});
  _drawing.EndText();
  Log::Guard([&] { part.Draw(_drawing); }, const_cast<Part*>(&part));
  _runs.back().End = _list.Items.size();
  around.Ground = _drawing._ground;
}

void ScreenLister::Clip(Around& around, const Rect& area) {
  const Affine& place = around.Place;
  const std::array<Vector2, 4> corners{place({area.X, area.Y}), place({area.X, area.Top()}),
                                       place({area.Right(), area.Top()}),
                                       place({area.Right(), area.Y})};
  _list.Clips.push_back({around.Clip, corners});
  around.Clip = static_cast<int32_t>(_list.Clips.size()) - 1;
  const auto [left, right] = std::ranges::minmax(corners, {}, &Vector2::X);
  const auto [top, bottom] = std::ranges::minmax(corners, {}, &Vector2::Y);
  const float x = std::max(around.Window.X, left.X);
  const float y = std::max(around.Window.Y, top.Y);
  around.Window = {x, y, std::max(std::min(around.Window.Right(), right.X) - x, 0.0F),
                   std::max(std::min(around.Window.Top(), bottom.Y) - y, 0.0F)};
}

// Whether the object may be visible. Names and shadows reach a little beyond an object's rectangle,
// so the rectangle is enlarged for this test.
bool ScreenLister::IsInView(const Around& around) {
  if (!around.Frame) return true;
  const Affine& place = around.Place;
  const Vector2 center = place(Multiply(around.Size, Vector2{0.5F, 0.5F} - around.Frame->Pivot()));
  const Vector2 x = place.X * (around.Size.X / 2);
  const Vector2 y = place.Y * (around.Size.Y / 2);
  const Vector2 reach{std::abs(x.X) + std::abs(y.X) + kBeyond,
                      std::abs(x.Y) + std::abs(y.Y) + kBeyond};
  return around.Window.Overlaps({center.X - reach.X, center.Y - reach.Y, 2 * reach.X, 2 * reach.Y});
}

void ScreenLister::Sort() {
  const auto isBefore = [](const Run& a, const Run& b) { return a.Place < b.Place; };
  if (std::ranges::is_sorted(_runs, isBefore)) return;
  std::ranges::stable_sort(_runs, isBefore);
  std::vector<DisplayList::Item> sorted;
  sorted.reserve(_list.Items.size());
  for (const Run& run : _runs) {
    const auto items = _list.Items.begin();
    std::move(items + static_cast<ptrdiff_t>(run.First), items + static_cast<ptrdiff_t>(run.End),
              std::back_inserter(sorted));
  }
  _list.Items = std::move(sorted);
}

}  // namespace Platform
