#include "platform/content/arrangement.h"

#include <algorithm>
#include <array>
#include <vector>

#include "platform/device/log.h"
#include "platform/scene/game_object.h"
#include "platform/scene/scene.h"
#include "platform/theme/auto_part.h"
#include "platform/theme/auto_rows.h"
#include "platform/theme/caption.h"
#include "platform/theme/popup.h"
#include "platform/theme/theme.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/drop_down.h"
#include "platform/ui/fitters.h"
#include "platform/ui/grid_layout_group.h"
#include "platform/ui/label.h"
#include "platform/ui/readable.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/screen_view.h"
#include "platform/ui/scroll_bar.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/slider.h"
#include "platform/ui/text_field.h"
#include "platform/ui/toggle.h"

namespace Platform {
namespace {

constexpr float kUntouchedFontSize = 36;  // the default size; texts with other sizes keep theirs
// Cards with up to kPartsInSmallCard parts are shown in four columns, and those with up to
// kPartsInMiddlingCard parts in two.
constexpr size_t kPartsInSmallCard = 5;
constexpr size_t kPartsInMiddlingCard = 10;
constexpr float kBadgeSize = 30;
constexpr float kWindowEdge = 0.05F;     // of the screen's width, on each side
constexpr float kSmallestWindow = 300;   // initial height of a window, in canvas units
constexpr float kHighestWindow = 0.78F;  // relative to the screen's height
constexpr float kRibbonEdge = 0.17F;     // of the window's width, on each side
constexpr float kRibbonHeight = 74;
// The offset of the close button from the window's upper right corner.
constexpr Vector2 kCrossPlace{-17, -2};
constexpr float kCrossSize = 62;
// The name of an object that belongs behind a popup's window.
constexpr std::string_view kShine = "Shine";
constexpr auto kPlainNames =
    std::to_array<std::string_view>({"Text", "Label", "Value", "Icon", "Image", "Picture"});

void Stretch(RectTransform& rectangle, Vector2 padding = {}) {
  rectangle.SetAnchors({0, 0}, {1, 1});
  rectangle.SetOffsetMin(padding);
  rectangle.SetOffsetMax(-padding);
}

bool IsControl(AutoKind kind) {
  using enum AutoKind;
  return kind == Button || kind == Tab || kind == Toggle || kind == Slider || kind == ScrollBar ||
         kind == Field || kind == DropDown;
}

size_t CountParts(const GameObject& object) {
  size_t count = 0;
  for (const auto& child : object.Children()) {
    if (child->IsActive()) count += 1 + CountParts(*child);
  }
  return count;
}

class Arrangement {
 public:
  explicit Arrangement(OpenParts open) : _open(std::move(open)) {}

  void ArrangeRoot(GameObject& root) {
    RectTransform* const rectangle = root.Transform().AsRectangle();
    GameObject* const window = rectangle && IsWindow(root) ? &MakeWindow(root) : nullptr;
    if (!window) PlaceRoot(root);
    MarkBelow(root);
    LayOut(root);
    CallArrangers(root);
    MakeListsScroll(root);
    LayOut(root);
    if (window && _fitted.contains(window)) FitWindow(*window);
    if (rectangle && MakeCrowdedScreenScroll(window ? *window : root)) LayOut(root);
    SizeTemplates(root);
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

  void PlaceRoot(GameObject& root) {
    RectTransform* const rectangle = root.Transform().AsRectangle();
    if (rectangle && _open.Unplaced.erase(&root)) {
      Stretch(*rectangle);
      MarkRoot(root);
    } else {
      MarkPlain(root);
      if (rectangle && root.Get<Canvas>()) PlaceOnDrawnScreen(root);
    }
  }

  // Creates a window in the popup, and moves the popup's contents into it.
  GameObject& MakeWindow(GameObject& root) {
    std::vector<GameObject*> contents;
    for (const auto& child : root.Children())
      contents.push_back(child.get());
    GameObject& window = GameObject::Create("Window", &root);
    window.Add<AutoPart>().Set(AutoKind::Window, ShownName(root.Name()), AutoPlace::Given);
    PlaceWindow(window, root);
    Mark(root, AutoKind::Shade, AutoPlace::Given);
    Stretch(*root.Transform().AsRectangle());
    GameObject& ribbon = MakeRibbon(window, ShownName(root.Name()));
    for (GameObject* const each : contents) {
      if (each->Name() == kShine) {
        each->SetParent(&MakeBackground(window), false);
        _open.Unplaced.erase(each);
        continue;
      }
      each->SetParent(&window, false);
      if (IsOpenTitle(*each)) {
        each->SetParent(&ribbon, false);
        _open.Unplaced.erase(each);
        Mark(*each, AutoKind::Text, AutoPlace::Given);
        Stretch(*each->Transform().AsRectangle(), {Theme::Current().Padding, 6});
        SetTitle(*each->Get<Label>(), Alignment::MiddleCenter);
      } else if (IsOpenWayOut(*each)) {
        PlaceWayOut(*each, {1, 1}, kCrossPlace, kCrossSize);
      }
    }
    return window;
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
  void PlaceWindow(GameObject& window, GameObject& popup) {
    RectTransform& frame = window.Get<AutoPart>()->Rectangle();
    if (_open.Unplaced.erase(&popup)) {
      frame.SetAnchors({kWindowEdge, 0.5F}, {1 - kWindowEdge, 0.5F});
      frame.SetSizeDelta({0, kSmallestWindow});
      _fitted.insert(&window);
    } else {
      const RectTransform& place = *popup.Transform().AsRectangle();
      frame.SetAnchors(place.AnchorMin(), place.AnchorMax());
      frame.SetPivot(place.Pivot());
      frame.SetSizeDelta(place.SizeDelta());
      frame.SetAnchoredPosition(place.AnchoredPosition());
    }
  }

  GameObject& MakeRibbon(GameObject& window, std::string title) {
    GameObject& ribbon = GameObject::Create("Ribbon", &window);
    _furniture.insert(&ribbon);
    ribbon.Add<AutoPart>().Set(AutoKind::Ribbon, std::move(title), AutoPlace::Given);
    RectTransform& place = ribbon.Get<AutoPart>()->Rectangle();
    place.SetAnchors({kRibbonEdge, 1}, {1 - kRibbonEdge, 1});
    place.SetSizeDelta({0, kRibbonHeight});
    place.SetAnchoredPosition({0, 0});
    return ribbon;
  }

  // Makes the window as high as its contents. If they are too high or can grow, it gets the
  // greatest height.
  static void FitWindow(GameObject& window) {
    const AutoRows* const rows = window.Get<AutoRows>();
    if (!rows) return;
    RectTransform& frame = *window.Transform().AsRectangle();
    const float most = ScreenView::Current().CanvasSize().Y * kHighestWindow;
    if (rows->FlexibleHeight() >= 1 || rows->PreferredHeight() > most) {
      frame.SetSizeDelta({0, most});
    } else {
      window.Add<SizeFitter>().SetVerticalFit(Fit::PreferredSize);
    }
    Layout::Current().Prepare(frame);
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
        _open.Unplaced.erase(child.get());
        Mark(*child, AutoKind::Text, AutoPlace::Given);
        RectTransform& place = *child->Transform().AsRectangle();
        place.SetAnchors({0, 1}, {0.6F, 1});
        place.SetPivot({0, 1});
        place.SetAnchoredPosition({theme.Edge, -theme.Edge / 2});
        place.SetSizeDelta({-theme.Edge, theme.ToggleHeight});
        SetTitle(*child->Get<Label>(), Alignment::MiddleLeft);
      }
    }
  }

  bool IsOpen(const GameObject& object) const {
    return _open.Unplaced.contains(const_cast<GameObject*>(&object));
  }

  bool IsOpenTitle(const GameObject& object) const {
    return IsOpen(object) && object.Get<Label>() && ShownName(object.Name()) == "Title";
  }

  bool IsOpenWayOut(const GameObject& object) const {
    return IsOpen(object) && object.Get<Button>() && IsWayOut(ShownName(object.Name()));
  }

  static void SetTitle(Label& label, Alignment alignment) {
    label.SetFontSize(Theme::Current().TitleSize);
    label.SetBold(true);
    label.SetAlignment(alignment);
  }

  void PlaceWayOut(GameObject& button, Vector2 corner, Vector2 place, float size) {
    _open.Unplaced.erase(&button);
    _furniture.insert(&button);
    Mark(button, AutoKind::Button, AutoPlace::Given);
    RectTransform& rectangle = *button.Transform().AsRectangle();
    rectangle.SetAnchors(corner, corner);
    rectangle.SetPivot({0.5F, 0.5F});
    rectangle.SetSize({size, size});
    rectangle.SetAnchoredPosition(place);
  }

  // A root is a screen if it has a canvas, or a button that closes the screen. A screen gets a
  // header if it has such a button, or a graphic of its own.
  void MarkRoot(GameObject& root) const {
    const bool hasWayOut = std::ranges::any_of(root.Children(), [](const auto& child) {
      return child->template Get<Button>() && IsWayOut(ShownName(child->Name()));
    });
    const bool isScreen = hasWayOut || root.Get<Canvas>();
    AutoPart& part = isScreen ? Mark(root, AutoKind::Screen, AutoPlace::Given)
                              : Mark(root, KindOf(root), AutoPlace::Copied);
    const bool needsHead = hasWayOut || root.Get<Graphic>();
    if (isScreen && !needsHead) part.Set(AutoKind::Screen, "", AutoPlace::Given);
  }

  AutoKind KindOf(const GameObject& object) const {
    using enum AutoKind;
    if (_open.Sized.contains(&object)) return Drawn;
    if (object.Get<Platform::TextField>()) return Field;
    if (object.Get<Platform::Toggle>()) return Toggle;
    if (object.Get<Platform::Slider>()) return Slider;
    if (object.Get<Platform::ScrollBar>()) return ScrollBar;
    if (object.Get<Platform::DropDown>()) return DropDown;
    if (object.Get<ScrollView>() || object.Get<ILayoutGroup>()) return List;
    if (object.Get<Label>()) return Text;
    const bool hasParts = object.ChildCount() > 0;
    if (object.Get<Selectable>() && !HasPictureBelow(object)) {
      return IsPlainButton(object) ? Button : Tab;
    }
    if (object.Get<IReadable>() && !HasContentBelow(object)) return State;
    if (hasParts) return Card;
    const Graphic* const graphic = object.Get<Graphic>();
    return graphic && graphic->IsVisible() ? Picture : Room;
  }

  static bool IsPlainButton(const GameObject& object) {
    return std::ranges::all_of(object.Components(), [](const auto& component) {
      return typeid(*component) == typeid(Platform::Button) || component->Class().IsTransform() ||
             dynamic_cast<const Graphic*>(component.get());
    });
  }

  // Whether the control contains more than a text and a badge.
  static bool HasPictureBelow(const GameObject& object) {
    return std::ranges::any_of(object.Children(), [](const auto& child) {
      const Graphic* const graphic = child->template Get<Graphic>();
      return (graphic && !dynamic_cast<const Label*>(graphic)) || child->ChildCount() > 1;
    });
  }

  static bool HasContentBelow(const GameObject& object) {
    return std::ranges::any_of(object.Children(), [](const auto& child) {
      return child->Components().size() > 1 || HasContentBelow(*child);
    });
  }

  AutoPart& Mark(GameObject& object, AutoKind kind, AutoPlace place) const {
    auto& part = object.GetOrAdd<AutoPart>();
    part.Set(kind, NameOf(object, kind), place);
    Label* const label = object.Get<Label>();
    if (label && label->FontSize() == kUntouchedFontSize) {
      const Theme& theme = Theme::Current();
      label->SetFontSize(theme.TextSize);
      label->SetSmallestFontSize(theme.SmallestTextSize);
      label->SetAlignment(Alignment::UpperLeft);
    }
    return part;
  }

  AutoPlace PlaceOf(const GameObject& object) const {
    if (!object.IsActive()) return AutoPlace::Copied;
    return _open.Pages.contains(&object) ? AutoPlace::Shared : AutoPlace::Rows;
  }

  // Returns the name to show for an object. Texts and pictures are named after their parent if they
  // are its only child, or have a plain name such as "Icon".
  static std::string NameOf(const GameObject& object, AutoKind kind) {
    const GameObject* named = &object;
    const auto saysNothing = [&] {
      const bool isSaid = std::ranges::find(kPlainNames, named->Name()) == kPlainNames.end();
      return !isSaid || named->Parent()->ChildCount() == 1;
    };
    if (kind == AutoKind::Text || kind == AutoKind::Picture) {
      while (named->Parent() && named->Parent()->Parent() && saysNothing())
        named = named->Parent();
    }
    return ShownName(named->Name());
  }

  void MarkBelow(GameObject& object) {
    const bool hasRows = CanHaveRows(object);
    const bool isDrawn = hasRows && HasDrawnPart(object);
    bool needsRows = false;
    for (size_t i = 0; i < object.ChildCount(); ++i) {
      GameObject& child = object.Child(i);
      if (!child.Transform().AsRectangle() || !IsOpen(child)) {
        MarkPlain(child);
      } else {
        const AutoKind kind = hasRows ? MarkInRows(child, isDrawn) : MarkInside(child, object);
        if (kind == AutoKind::Room) child.Add<AutoRows>();
        needsRows |= hasRows;
      }
      MarkBelow(child);
    }
    if (needsRows) object.GetOrAdd<AutoRows>();
  }

  // Whether the object's children can be placed in rows. Some objects place their children
  // themselves: layout groups, controls, and objects that show a word or a number.
  static bool CanHaveRows(const GameObject& object) {
    const AutoPart* const part = object.Get<AutoPart>();
    const bool isOneThing = part && (IsControl(part->Kind()) || part->Kind() == AutoKind::State);
    return object.Transform().AsRectangle() && !object.Get<ILayoutGroup>() && !isOneThing;
  }

  bool HasDrawnPart(const GameObject& object) const {
    return std::ranges::any_of(object.Children(), [&](const auto& child) {
      return child->Transform().AsRectangle() && !IsOpen(*child) &&
             !_furniture.contains(child.get());
    });
  }

  // Adds an AutoPart to a child that is placed in rows. `isDrawn` means that the layout file places
  // some of the child's siblings itself. A child that only shows a word or a number is invisible
  // then.
  AutoKind MarkInRows(GameObject& child, bool isDrawn) {
    AutoKind kind = KindOf(child);
    if (kind == AutoKind::State && isDrawn) kind = AutoKind::Inner;
    Mark(child, kind, PlaceOf(child));
    _inRows.insert(&child);
    return kind;
  }

  AutoKind MarkInside(GameObject& child, const GameObject& object) const {
    const AutoPart* const outer = object.Get<AutoPart>();
    AutoKind kind = KindOf(child);
    const bool isSeen = kind == AutoKind::Text || kind == AutoKind::State;
    if (outer && outer->Kind() == AutoKind::State) kind = AutoKind::Inner;
    if (outer && IsControl(outer->Kind()) && !isSeen) kind = AutoKind::Inner;
    Mark(child, kind, AutoPlace::Given);
    if (outer) PlaceInside(child, *outer);
    return kind;
  }

  // Lets the theme draw an object that the layout file places, but for which it defines no look.
  void MarkPlain(GameObject& object) const {
    if (_open.Plain.contains(&object)) Mark(object, KindOf(object), AutoPlace::Given);
  }

  // Places a badge, a text or another part inside a control.
  static void PlaceInside(GameObject& object, const AutoPart& outer) {
    RectTransform& rectangle = *object.Transform().AsRectangle();
    const AutoKind kind = object.Get<AutoPart>()->Kind();
    const bool isButton = outer.Kind() == AutoKind::Button || outer.Kind() == AutoKind::Tab;
    if (kind == AutoKind::State && isButton) {
      rectangle.SetAnchors({1, 1}, {1, 1});
      rectangle.SetPivot({1, 1});
      rectangle.SetSize({kBadgeSize, kBadgeSize});
      rectangle.SetAnchoredPosition({-4, -4});
      return;
    }
    if (kind != AutoKind::Text) return Stretch(rectangle);
    Stretch(rectangle, {Theme::Current().Padding, 4});
    Label& label = *object.Get<Label>();
    label.SetAlignment(isButton ? Alignment::MiddleCenter : Alignment::MiddleLeft);
    label.SetBold(isButton);
  }

  // Lays out the tree before it is activated. Layout groups skip children that are switched off, so
  // these children are laid out on their own.
  void LayOut(GameObject& object) {
    RectTransform* const rectangle = object.Transform().AsRectangle();
    const GameObject* const parent = object.Parent();
    const auto isPart = [&] { return parent && object.IsActive() && parent->Get<ILayoutGroup>(); };
    if (rectangle && object.Get<ILayoutController>() && !isPart()) {
      Layout::Current().Prepare(*rectangle);
    }
    for (size_t i = 0; i < object.ChildCount(); ++i)
      LayOut(object.Child(i));
  }

  // Lets components place their own parts (see IArranger), which are then taken out of the rows.
  void CallArrangers(GameObject& object) {
    for (size_t i = 0; i < object.Components().size(); ++i) {
      void* const arranger = ClassInfo::Of<IArranger>().Cast(*object.Components()[i]);
      if (!arranger) continue;
      Log::Guard([&] { static_cast<IArranger*>(arranger)->Arrange(_open.Unplaced); }, &object);
    }
    for (size_t i = 0; i < object.ChildCount(); ++i) {
      GameObject& child = object.Child(i);
      AutoPart* const part = child.Get<AutoPart>();
      if (part && part->IsInRows() && _inRows.contains(&child) && !IsOpen(child)) {
        part->SetPlacedBy(AutoPlace::Given);
      }
      CallArrangers(child);
    }
  }

  // Puts lists into scroll views, unless a component has placed them (see IArranger).
  void MakeListsScroll(GameObject& object) {
    for (size_t i = 0; i < object.ChildCount(); ++i) {
      GameObject& child = object.Child(i);
      MakeListsScroll(child);
      AutoPart* const part = child.Get<AutoPart>();
      if (!_open.Rows.contains(&child) || !part || !part->IsInRows()) continue;
      GameObject& view = MakeView(object, child.Name() + "View", i);
      part->SetPlacedBy(AutoPlace::Given);
      PutIntoView(child, view);
    }
  }

  static GameObject& MakeView(GameObject& parent, std::string name, size_t index) {
    GameObject& view = GameObject::Create(std::move(name), &parent);
    view.SetSiblingIndex(index);
    view.Add<AutoPart>().Set(AutoKind::List, ShownName(view.Name()), AutoPlace::Rows);
    view.Add<ScrollView>().SetScrollsHorizontally(false);
    return view;
  }

  // Puts the content into the view. The content becomes as wide as the view, and as high as it
  // needs to be.
  static void PutIntoView(GameObject& content, GameObject& view) {
    content.SetParent(&view, false);
    RectTransform& rectangle = *content.Transform().AsRectangle();
    rectangle.SetAnchors({0, 1}, {1, 1});
    rectangle.SetPivot({0.5F, 1});
    rectangle.SetAnchoredPosition({});
    rectangle.SetSizeDelta({});
    content.Add<SizeFitter>().SetVerticalFit(Fit::PreferredSize);
    view.Get<ScrollView>()->SetContent(&rectangle);
  }

  // If everything on the screen would become too small to read, the parts between its header and
  // its buttons are put into a scroll view. Returns whether this was necessary.
  static bool MakeCrowdedScreenScroll(GameObject& root) {
    const AutoPart* const self = root.Get<AutoPart>();
    const AutoRows* const rows = root.Get<AutoRows>();
    const bool isCrowded =
        self && (self->Kind() == AutoKind::Screen || self->Kind() == AutoKind::Window) && rows &&
        rows->PreferredHeight() * Theme::Current().SmallestScale >
            root.Get<RectTransform>()->Height();
    if (!isCrowded) return false;
    std::vector<GameObject*> moved;
    for (const auto& child : root.Children()) {
      const AutoPart* const part = child->Get<AutoPart>();
      if (part && part->IsInRows() && part->Kind() != AutoKind::Button &&
          part->Kind() != AutoKind::Room) {
        moved.push_back(child.get());
      }
    }
    if (moved.empty()) return false;
    GameObject& view = MakeView(root, "View", moved.front()->SiblingIndex());
    GameObject& content = GameObject::Create("Content", &view);
    content.Add<AutoPart>().Set(AutoKind::Group, "", AutoPlace::Given);
    for (GameObject* const child : moved)
      child->SetParent(&content, false);
    content.Add<AutoRows>();
    PutIntoView(content, view);
    return true;
  }

  // Gives templates the size that their copies need, and sets the cells of lists to this size.
  void SizeTemplates(GameObject& object) {
    for (size_t i = 0; i < object.ChildCount(); ++i) {
      GameObject& child = object.Child(i);
      const auto list = _open.Rows.find(&child);
      if (list != _open.Rows.end()) {
        SetCells(child, const_cast<GameObject*>(list->second));
      } else if (!child.IsActive() && _inRows.contains(&child) && !_sized.contains(&child)) {
        SizeCopy(child, object.Transform().AsRectangle()->Width());
      }
      SizeTemplates(child);
    }
  }

  void SetCells(GameObject& list, GameObject* item) {
    auto* const grid = list.Get<GridLayoutGroup>();
    const Theme& theme = Theme::Current();
    if (!grid) return;
    grid->SetSpacing({theme.Gap, theme.Gap});
    const bool hasRectangle = item && item->Transform().AsRectangle();
    grid->SetCellSize(hasRectangle ? SizeCopy(*item, list.Transform().AsRectangle()->Width())
                                   : Vector2{theme.PictureSize, theme.PictureSize});
    // Items with a size of their own may leave room at the side, so they are centred.
    if (_open.Sized.contains(item)) grid->SetChildAlignment(Alignment::UpperCenter);
  }

  // Gives the item the size of its copies. Simple items are narrow, so that more of them fit side
  // by side. Their height depends on their contents.
  Vector2 SizeCopy(GameObject& item, float width) {
    RectTransform& rectangle = *item.Transform().AsRectangle();
    _sized.insert(&item);
    if (_open.Sized.contains(&item)) return rectangle.Size();
    const size_t parts = CountParts(item);
    const float columns = parts <= kPartsInSmallCard ? 4 : parts <= kPartsInMiddlingCard ? 2 : 1;
    const Theme& theme = Theme::Current();
    Vector2 size{(width + theme.Gap) / columns - theme.Gap, theme.PictureSize};
    rectangle.SetSize(size);
    Layout::Current().Prepare(rectangle);
    size.Y = std::max(Layout::SizesOf(rectangle, Axis::Vertical).Preferred, size.Y);
    rectangle.SetSize(size);
    Layout::Current().Prepare(rectangle);
    return size;
  }

  OpenParts _open;
  std::unordered_set<const GameObject*> _fitted;     // windows as high as their contents
  std::unordered_set<const GameObject*> _furniture;  // title ribbons and close buttons
  UnplacedObjects _inRows;                       // objects in rows, unless an IArranger places them
  std::unordered_set<const GameObject*> _sized;  // templates that have got their size
};

}  // namespace

void Arrange(const Scene& scene, OpenParts open) {
  if (open.Unplaced.empty() && open.Plain.empty()) return;
  Arrangement arrangement(std::move(open));
  for (const auto& root : scene.Roots())
    arrangement.ArrangeRoot(*root);
}

}  // namespace Platform
