#include "platform/content/arrangement.h"

#include <algorithm>
#include <vector>

#include "platform/device/log.h"
#include "platform/scene/game_object.h"
#include "platform/scene/scene.h"
#include "platform/theme/auto_part.h"
#include "platform/theme/popup.h"
#include "platform/theme/theme.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/drop_down.h"
#include "platform/ui/fitters.h"
#include "platform/ui/grid_layout_group.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/slider.h"
#include "platform/ui/text_field.h"
#include "platform/ui/toggle.h"

namespace Platform {
namespace {

constexpr float kUntouchedFontSize = 36;  // the default size; texts with other sizes keep theirs
constexpr Vector2 kWindowEdge{0.05F, 0.11F};  // relative to the screen, on each side
constexpr float kRibbonEdge = 0.17F;          // of the window's width, on each side
constexpr float kRibbonHeight = 74;
// The offset of the close button from the window's upper right corner.
constexpr Vector2 kCrossPlace{-17, -2};
constexpr float kCrossSize = 62;
// The name of an object that belongs behind a popup's window.
constexpr std::string_view kShine = "Shine";

void Stretch(RectTransform& rectangle, Vector2 padding = {}) {
  rectangle.SetAnchors({0, 0}, {1, 1});
  rectangle.SetOffsetMin(padding);
  rectangle.SetOffsetMax(-padding);
}

bool IsList(const GameObject& object) {
  return object.Get<ScrollView>() || object.Get<ILayoutGroup>();
}

// Whether the object has a graphic or a list, also below it.
bool HasContent(const GameObject& object) {
  const Graphic* const graphic = object.Get<Graphic>();
  return (graphic && graphic->IsVisible()) || IsList(object) ||
         std::ranges::any_of(object.Children(),
                             [](const auto& child) { return HasContent(*child); });
}

class Arrangement {
 public:
  explicit Arrangement(OpenParts& open) : _open(open) {}

  void ArrangeRoot(GameObject& root) {
    RectTransform* const rectangle = root.Transform().AsRectangle();
    if (rectangle && IsWindow(root)) {
      MakeWindow(root);
    } else if (rectangle && _open.Unplaced.erase(&root)) {
      Stretch(*rectangle);
      Mark(root, root.Get<Canvas>() ? AutoKind::Screen : KindOf(root));
    } else {
      MarkPlain(root);
      if (rectangle && root.Get<Canvas>()) PlaceOnDrawnScreen(root);
    }
    ArrangeBelow(root);
    LayOut(root);
  }

  void SizeCells() const {
    for (const auto& [list, item] : _open.Rows)
      SetCells(*list, const_cast<GameObject*>(item));
  }

 private:
  // Whether the root is a popup that needs a window. A popup that its layout stretches over the
  // whole screen needs none.
  bool IsWindow(const GameObject& root) const {
    if (!PopupTest::IsPopup(root)) return false;
    const RectTransform& rectangle = *root.Transform().AsRectangle();
    const bool isSpanning =
        rectangle.AnchorMin() == Vector2{0, 0} && rectangle.AnchorMax() == Vector2{1, 1};
    return IsOpen(root) || !isSpanning;
  }

  // Creates a window in the popup, and moves the popup's contents into it.
  void MakeWindow(GameObject& root) {
    std::vector<GameObject*> contents;
    for (const auto& child : root.Children())
      contents.push_back(child.get());
    GameObject& window = GameObject::Create("Window", &root);
    window.Add<AutoPart>().SetKind(AutoKind::Window);
    PlaceWindow(*window.Transform().AsRectangle(), root);
    Mark(root, AutoKind::Shade);
    Stretch(*root.Transform().AsRectangle());
    GameObject& ribbon = MakeRibbon(window);
    for (GameObject* const each : contents) {
      if (each->Name() == kShine) {
        each->SetParent(&MakeBackground(window), false);
        _open.Unplaced.erase(each);
        continue;
      }
      each->SetParent(&window, false);
      if (IsOpenTitle(*each)) {
        each->SetParent(&ribbon, false);
        PlaceTitle(*each, Alignment::MiddleCenter);
        Stretch(*each->Transform().AsRectangle(), {Theme::Current().Padding, 6});
      } else if (IsOpenWayOut(*each)) {
        PlaceWayOut(*each, {1, 1}, kCrossPlace, kCrossSize);
      }
    }
  }

  // Creates an object behind the window that has the same size.
  static GameObject& MakeBackground(const GameObject& window) {
    GameObject& background = GameObject::Create("Background", window.Parent());
    background.MakeFirst();
    const RectTransform& frame = *window.Transform().AsRectangle();
    auto& place = background.GetOrAdd<RectTransform>();
    place.SetAnchors(frame.AnchorMin(), frame.AnchorMax());
    place.SetPivot(frame.Pivot());
    place.SetSizeDelta(frame.SizeDelta());
    place.SetAnchoredPosition(frame.AnchoredPosition());
    return background;
  }

  // Puts the window where the layout places the popup, or in the middle.
  void PlaceWindow(RectTransform& frame, GameObject& popup) {
    if (_open.Unplaced.erase(&popup)) {
      frame.SetAnchors(kWindowEdge, Vector2{1, 1} - kWindowEdge);
      frame.SetSizeDelta({});
    } else {
      const RectTransform& place = *popup.Transform().AsRectangle();
      frame.SetAnchors(place.AnchorMin(), place.AnchorMax());
      frame.SetPivot(place.Pivot());
      frame.SetSizeDelta(place.SizeDelta());
      frame.SetAnchoredPosition(place.AnchoredPosition());
    }
  }

  static GameObject& MakeRibbon(GameObject& window) {
    GameObject& ribbon = GameObject::Create("Ribbon", &window);
    ribbon.Add<AutoPart>().SetKind(AutoKind::Ribbon);
    RectTransform& place = *ribbon.Transform().AsRectangle();
    place.SetAnchors({kRibbonEdge, 1}, {1 - kRibbonEdge, 1});
    place.SetSizeDelta({0, kRibbonHeight});
    return ribbon;
  }

  // Puts the title and the way out, which is a button that closes the screen, at their usual
  // positions.
  void PlaceOnDrawnScreen(GameObject& root) {
    const Theme& theme = Theme::Current();
    for (const auto& child : root.Children()) {
      if (IsOpenWayOut(*child)) {
        PlaceWayOut(*child, {0, 0}, Vector2{1, 1} * (theme.Edge + theme.ButtonHeight / 2),
                    theme.ButtonHeight);
      } else if (IsOpenTitle(*child)) {
        PlaceTitle(*child, Alignment::MiddleLeft);
        RectTransform& place = *child->Transform().AsRectangle();
        place.SetAnchors({0, 1}, {0.6F, 1});
        place.SetPivot({0, 1});
        place.SetAnchoredPosition({theme.Edge, -theme.Edge / 2});
        place.SetSizeDelta({-theme.Edge, theme.ToggleHeight});
      }
    }
  }

  bool IsOpen(const GameObject& object) const {
    return _open.Unplaced.contains(const_cast<GameObject*>(&object));
  }

  bool IsOpenTitle(const GameObject& object) const {
    return IsOpen(object) && object.Get<Label>() && object.Name().starts_with("Title");
  }

  bool IsOpenWayOut(const GameObject& object) const {
    return IsOpen(object) && object.Get<Button>() && IsWayOut(object.Name());
  }

  void PlaceTitle(GameObject& title, Alignment alignment) {
    _open.Unplaced.erase(&title);
    Mark(title, AutoKind::Text);
    Label& label = *title.Get<Label>();
    label.SetFontSize(Theme::Current().TitleSize);
    label.SetBold(true);
    label.SetAlignment(alignment);
  }

  void PlaceWayOut(GameObject& button, Vector2 corner, Vector2 place, float size) {
    _open.Unplaced.erase(&button);
    Mark(button, AutoKind::Button);
    RectTransform& rectangle = *button.Transform().AsRectangle();
    rectangle.SetAnchors(corner, corner);
    rectangle.SetPivot({0.5F, 0.5F});
    rectangle.SetSize({size, size});
    rectangle.SetAnchoredPosition(place);
  }

  AutoKind KindOf(const GameObject& object) const {
    using enum AutoKind;
    if (_open.Sized.contains(&object)) return None;
    if (object.Get<Platform::TextField>()) return Field;
    if (object.Get<Platform::Toggle>()) return Toggle;
    if (object.Get<Platform::Slider>()) return Slider;
    if (object.Get<Platform::DropDown>()) return DropDown;
    if (IsList(object)) return None;
    if (object.Get<Label>()) return Text;
    if (object.Get<Selectable>()) return Button;
    const Graphic* const graphic = object.Get<Graphic>();
    return graphic && graphic->IsVisible() ? Picture : None;
  }

  // Lets the theme draw an object, unless the layout says how it looks.
  static void Mark(GameObject& object, AutoKind kind) {
    if (kind != AutoKind::None && !object.Get<AutoPart>()) object.Add<AutoPart>().SetKind(kind);
    Label* const label = object.Get<Label>();
    if (!label || label->FontSize() != kUntouchedFontSize) return;
    const Theme& theme = Theme::Current();
    label->SetFontSize(theme.TextSize);
    label->SetSmallestFontSize(theme.SmallestTextSize);
    label->SetAlignment(Alignment::UpperLeft);
  }

  // Lets the theme draw an object that the layout file places, but for which it defines no look.
  void MarkPlain(GameObject& object) const {
    if (_open.Plain.contains(&object)) Mark(object, KindOf(object));
  }

  void ArrangeBelow(GameObject& object) {
    LayOutSelf(object);
    CallArrangers(object);
    PlaceParts(object);
    for (size_t i = 0; i < object.ChildCount(); ++i)
      ArrangeBelow(object.Child(i));
  }

  // Lets components place their own parts (see IArranger).
  void CallArrangers(GameObject& object) {
    for (size_t i = 0; i < object.Components().size(); ++i) {
      void* const arranger = ClassInfo::Of<IArranger>().Cast(*object.Components()[i]);
      if (!arranger) continue;
      Log::Guard([&] { static_cast<IArranger*>(arranger)->Arrange(_open.Unplaced); }, &object);
    }
  }

  // Places the other parts. Those without any content fill their parent, and so does the caption of
  // a control.
  void PlaceParts(GameObject& object) {
    const bool isFree = object.Transform().AsRectangle() && !object.Get<ILayoutGroup>();
    std::vector<GameObject*> rows;
    for (size_t i = 0; i < object.ChildCount(); ++i) {
      GameObject& part = object.Child(i);
      if (!part.Transform().AsRectangle() || !IsOpen(part)) {
        MarkPlain(part);
        continue;
      }
      Mark(part, KindOf(part));
      if (!part.IsActive() || !isFree) continue;
      if (_open.Rows.contains(&part)) {
        rows.push_back(&PutIntoView(part));
      } else if (HasContent(part)) {
        rows.push_back(&part);
      } else if (!HasSize(part)) {
        Stretch(*part.Transform().AsRectangle());
      }
    }
    if (rows.size() == 1 && rows[0]->Get<Label>() && object.Get<Selectable>()) {
      PlaceCaption(*rows[0], object);
    } else if (!rows.empty()) {
      PlaceRows(rows, object.Transform().AsRectangle()->Height());
    }
  }

  bool HasSize(const GameObject& part) const { return _open.Sized.contains(&part); }

  // Places parts one below the other. Those without a size of their own share the height that is
  // left. All heights here are relative to the parent's height.
  void PlaceRows(const std::vector<GameObject*>& parts, float whole) const {
    float left = 1;
    float sharing = 0;
    for (const GameObject* const part : parts) {
      if (HasSize(*part)) {
        left -= part->Transform().AsRectangle()->Height() / whole;
      } else {
        ++sharing;
      }
    }
    float top = 1;
    for (GameObject* const part : parts) {
      RectTransform& place = *part->Transform().AsRectangle();
      if (HasSize(*part)) {
        const float height = place.Height() / whole;
        place.SetAnchors({0.5F, top - height / 2}, {0.5F, top - height / 2});
        place.SetAnchoredPosition(Multiply(place.Pivot() - Vector2{0.5F, 0.5F}, place.Size()));
        top -= height;
      } else {
        const float height = std::max(left, 0.0F) / sharing;
        Stretch(place);
        place.SetAnchors({0, top - height}, {1, top});
        top -= height;
      }
    }
  }

  static void PlaceCaption(GameObject& caption, const GameObject& control) {
    Stretch(*caption.Transform().AsRectangle(), {Theme::Current().Padding, 4});
    Label& label = *caption.Get<Label>();
    const bool isButton = control.Get<Button>();
    label.SetAlignment(isButton ? Alignment::MiddleCenter : Alignment::MiddleLeft);
    label.SetBold(isButton);
  }

  // Puts a list into a new scroll view. The list becomes as wide as the view, and as high as it
  // needs to be.
  GameObject& PutIntoView(GameObject& list) {
    _open.Unplaced.erase(&list);
    GameObject& view = GameObject::Create(list.Name() + "View", list.Parent());
    view.SetSiblingIndex(list.SiblingIndex());
    view.Add<ScrollView>().SetScrollsHorizontally(false);
    list.SetParent(&view, false);
    RectTransform& rectangle = *list.Transform().AsRectangle();
    rectangle.SetAnchors({0, 1}, {1, 1});
    rectangle.SetPivot({0.5F, 1});
    rectangle.SetAnchoredPosition({});
    rectangle.SetSizeDelta({});
    list.Add<SizeFitter>().SetVerticalFit(Fit::PreferredSize);
    view.Get<ScrollView>()->SetContent(&rectangle);
    return view;
  }

  // Lays out the tree before it is activated. Layout groups skip children that are switched off, so
  // these children are laid out on their own.
  static void LayOut(GameObject& object) {
    LayOutSelf(object);
    for (size_t i = 0; i < object.ChildCount(); ++i)
      LayOut(object.Child(i));
  }

  static void LayOutSelf(GameObject& object) {
    RectTransform* const rectangle = object.Transform().AsRectangle();
    const GameObject* const parent = object.Parent();
    const bool isPart = parent && object.IsActive() && parent->Get<ILayoutGroup>();
    if (rectangle && object.Get<ILayoutController>() && !isPart) {
      Layout::Current().Prepare(*rectangle);
    }
  }

  // Makes the cells of a list as large as its items. Items without a size of their own become as
  // wide as the list.
  void SetCells(const GameObject& list, GameObject* item) const {
    auto* const grid = list.Get<GridLayoutGroup>();
    if (!grid) return;
    const Theme& theme = Theme::Current();
    Vector2 size{theme.PictureSize, theme.PictureSize};
    if (RectTransform* const place = item ? item->Transform().AsRectangle() : nullptr) {
      const bool hasSize = _open.Sized.contains(item);
      size = hasSize ? place->Size() : Vector2{grid->Rectangle().Width(), theme.PictureSize};
      place->SetSize(size);
    }
    grid->SetSpacing({theme.Gap, theme.Gap});
    grid->SetCellSize(size);
    grid->SetChildAlignment(Alignment::UpperCenter);
  }

  OpenParts& _open;
};

}  // namespace

void Arrange(const Scene& scene, OpenParts& open) {
  if (open.Unplaced.empty() && open.Plain.empty()) return;
  Arrangement arrangement(open);
  for (const auto& root : scene.Roots())
    arrangement.ArrangeRoot(*root);
  arrangement.SizeCells();
}

}  // namespace Platform
