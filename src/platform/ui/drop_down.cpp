#include "platform/ui/drop_down.h"

#include <algorithm>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/theme/theme.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/fitters.h"
#include "platform/ui/label.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/scroll_view.h"

namespace Platform {
namespace {

const Registered<DropDown> registered;

constexpr int kAboveAll = 30'000;  // place of the open list in the drawing order of its layer

void Cover(RectTransform& rectangle) {
  rectangle.SetAnchors({0, 0}, {1, 1});
  rectangle.SetAnchoredPosition({});
  rectangle.SetSizeDelta({});
}

}  // namespace

void DropDown::SetOptions(std::vector<std::string> options) {
  Close();
  _options = std::move(options);
  Set(_value, false);
  ShowValue();
}

void DropDown::Set(int value, bool isReported) {
  const int next = std::clamp(value, 0, std::max(static_cast<int>(_options.size()) - 1, 0));
  if (next == _value) return;
  _value = next;
  ShowValue();
  if (isReported) _onValueChanged(next);
}

void DropDown::ShowValue() {
  const auto value = static_cast<size_t>(_value);
  if (_caption) _caption->SetText(value < _options.size() ? _options[value] : "");
}

void DropDown::OnPointerClick(PointerEvent&) {
  if (IsUsable()) Open();
}

// Creates the list inside an invisible object that covers the screen. A touch on this object,
// outside the list, closes the list.
void DropDown::Open() {
  const Canvas* const canvas = Canvas::Of(Object());
  if (IsOpen() || !canvas || _options.empty()) return;
  GameObject& list = GameObject::Create("Options", &canvas->RootCanvas().Object());
  _list = &list;
  Cover(*list.Transform().AsRectangle());
  auto& ownCanvas = list.Add<Canvas>();
  ownCanvas.SetOverridesSorting(true);
  ownCanvas.SetSortingLayerId(canvas->DrawnPlace().LayerId);
  ownCanvas.SetSortingOrder(kAboveAll);
  list.Add<RayCaster>();
  list.Add<InvisibleGraphic>();
  list.Add<Button>().OnClick().Add({this, &DropDown::Close});

  GameObject& view = GameObject::Create("View", &list);
  GameObject& content = GameObject::Create("Content", &view);
  RectTransform& rectangle = *content.Transform().AsRectangle();
  Place(*view.Transform().AsRectangle(),
        Rectangle().Height() * static_cast<float>(_options.size()));
  rectangle.SetAnchors({0, 1}, {1, 1});
  rectangle.SetPivot({0.5F, 1});
  rectangle.SetAnchoredPosition({});
  rectangle.SetSizeDelta({});
  content.Add<VerticalLayoutGroup>();
  content.Add<SizeFitter>().SetVerticalFit(Fit::PreferredSize);
  auto& scroll = view.Add<ScrollView>();
  scroll.SetScrollsHorizontally(false);
  scroll.SetMovement(ScrollMovement::Clamped);
  scroll.SetContent(&rectangle);
  for (int i = 0; i < static_cast<int>(_options.size()); ++i)
    AddItem(content, i);
}

// Places the list below the control, or above it if the list doesn't fit below and there is more
// room above.
void DropDown::Place(RectTransform& list, float wantedHeight) const {
  const RectTransform& outer = *list.Parent()->AsRectangle();
  const Rect own = Rectangle().BoundsIn(outer);
  const Rect screen = outer.Rect();
  const float below = own.Y - screen.Y;
  const float above = screen.Top() - own.Top();
  const bool isBelow = below >= std::min(wantedHeight, above);
  const float height = std::min(wantedHeight, isBelow ? below : above);
  list.SetPivot({0, isBelow ? 1.0F : 0.0F});
  list.SetSize({own.Width, height});
  list.SetLocalPosition({own.X, isBelow ? own.Y : own.Top()});
}

Button& DropDown::MakeItem(GameObject& content) const {
  if (_itemTemplate) {
    Button& item = Copy(*_itemTemplate, &content);
    item.Object().SetActive(true);
    return item;
  }
  GameObject& object = GameObject::Create("Item", &content);
  object.Transform().AsRectangle()->SetSize(Rectangle().Size());
  const Theme& theme = Theme::Current();
  object.Add<Graphic>().SetColor(theme.Surface(1).Bottom);
  GameObject& text = GameObject::Create("Text", &object);
  Cover(*text.Transform().AsRectangle());
  auto& label = text.Add<Label>();
  label.SetColor(theme.Text);
  label.SetFontSize(theme.TextSize);
  label.SetAlignment(Alignment::MiddleLeft);
  label.Rectangle().SetOffsetMin({theme.Padding, 0});
  return object.Add<Button>();
}

void DropDown::AddItem(GameObject& content, int index) {
  Button& item = MakeItem(content);
  item.Object().SetName("Item " + std::to_string(index));
  if (Label* const label = item.Object().GetInChildren<Label>()) {
    label->SetText(_options[static_cast<size_t>(index)]);
  }
  item.OnClick().Add({this, [this, index] { Choose(index); }});
}

void DropDown::Choose(int value) {
  Close();
  SetValue(value);
}

void DropDown::Close() {
  if (!_list) return;
  _list->SetActive(false);
  Destroy(_list.Get());
  _list = nullptr;
}

void DropDown::OnEnabled() {
  Selectable::OnEnabled();
  ShowValue();
}

void DropDown::OnDisabled() {
  Close();
  Selectable::OnDisabled();
}

void DropDown::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields(FIELDS(_options, _value, _caption, _onValueChanged));
  fields.Optional(FIELDS(_itemTemplate));
  fields.Call("SetValue", &DropDown::SetValue);
}

}  // namespace Platform
