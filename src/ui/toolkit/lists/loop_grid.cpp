#include "ui/toolkit/lists/loop_grid.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "base/format.h"
#include "framework/core/engine/game_object_extensions.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/theme/theme.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/toolkit/lists/virtual_grid_layout_group.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"

namespace Brannick::Ui {
namespace {

using Platform::Axis;

const Platform::Registered<SmartTemplateSpawnerElement, LoopGrid> registered;

}  // namespace

void SmartTemplateSpawnerElement::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_setupEvent));
}

void LoopGrid::CustomAwake() {
  ExtendedBehaviour::CustomAwake();
  GLog::Info(Base::Format("Calling awake on loop grid helper: {0}, hierarchy: {1}", Object().Name(),
                          Ostrel::Vantic::GameObjectExtensions::GetHierarchy(&Object())));
  if (_elementTemplate) _elementTemplate->SetActive(false);
  if (!HasGrid()) return;
  _scroll->OnPositionChanged().Add({this, &LoopGrid::OnPositionChanged});
  _grid->ChangedEvent.Add({this, &LoopGrid::Update});
}

void LoopGrid::CustomOnEnable() {
  ExtendedBehaviour::CustomOnEnable();
  if (_elementsCount > 0) Update();
}

// Updates the list after a custom viewport has moved. The scroll view doesn't report this, because
// other components move the viewport.
void LoopGrid::OnLateUpdate() {
  if (!_customViewport || !HasGrid()) return;
  const auto place = _grid->Rectangle().Position().Flat() - View().Position().Flat();
  if (std::exchange(_placeInView, place) != place) Update();
}

void LoopGrid::CustomOnDisable() {
  ExtendedBehaviour::CustomOnDisable();
  if (_clearPoolOnDisable) Drop();
}

bool LoopGrid::HasGrid() {
  if (!_scroll || !_scroll->Content()) return false;
  if (!_grid) _grid = &_scroll->Content()->Object().GetOrAdd<VirtualGridLayoutGroup>();
  return true;
}

VirtualGridLayoutGroup& LoopGrid::VirtualGrid() {
  HasGrid();
  return *_grid;
}

ScrollRectEx& LoopGrid::Scroll() const {
  return *_scroll;
}

int LoopGrid::VirtualCount() const {
  return _looping ? _elementsCount * std::max(_fakeLoopsCounts, 1) : _elementsCount;
}

int LoopGrid::EntriesPerPage() const {
  const Platform::GridShape shape = _grid->Shape();
  const bool isFlexible = shape.Constraint == Platform::GridConstraint::Flexible;
  return isFlexible ? 1 : std::max(shape.ConstraintCount, 1);
}

const Platform::RectTransform& LoopGrid::View() const {
  return _customViewport ? *_customViewport : _scroll->Viewport();
}

// Cells without a size get the size of the template. Pages, and entries with a flexible width, are
// as wide as the view.
void LoopGrid::SizeCells() {
  _grid->SetLayout();
  _sizesCells |= _grid->Shape().CellSize == Platform::Vector2{};
  if (!_sizesCells || !_elementTemplate) return;
  const auto* const rectangle = _elementTemplate->Transform().AsRectangle();
  if (!rectangle) return;
  const Platform::Vector2 page = View().Size() - Platform::Vector2{2 * _neighbourWidth, 0};
  Platform::Vector2 size = _snap ? page : rectangle->Size();
  const auto* const element = _elementTemplate->Get<Platform::LayoutElement>();
  if (element && element->FlexibleWidth() > 0) size.X = page.X;
  _grid->SetCellSize(size);
}

// Makes the content large enough for all entries, in the directions in which it scrolls. If the
// content shrinks, the view moves back so that it doesn't show the space beyond the end.
void LoopGrid::FitContent() const {
  Platform::RectTransform& content = _grid->Rectangle();
  for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
    if (!_scroll->ScrollsOn(axis)) continue;
    float wanted = axis == Axis::Horizontal ? _grid->PreferredWidth() : _grid->PreferredHeight();
    // Makes the content at least as large as the view, so that a few entries can be centred in it.
    if (_grid->IsCentred()) wanted = std::max(wanted, On(axis, View().Size()));
    const float before = On(axis, content.Size());
    if (wanted == before) continue;
    content.SetSizeOn(axis, wanted);
    if (wanted > before) continue;
    const bool isSeenWhole = wanted <= On(axis, _scroll->ViewBounds().Size());
    const float position = _scroll->NormalizedPosition(axis);
    if (isSeenWhole || position < 0 || position > 1) {
      _scroll->SetNormalizedPosition(std::clamp(position, 0.0F, 1.0F), axis);
    }
  }
}

void LoopGrid::SpawnElements(int elementsCount) {
  if (!HasGrid()) return;
  _elementsCount = std::max(elementsCount, 0);
  _grid->Setup(VirtualCount());
  ClearSpawnerIndexCache();
  Update();
  if (!_snap) return;
  const int perPage = EntriesPerPage();
  _snap->OverrideChildrenCount((VirtualCount() + perPage - 1) / perPage);
}

void LoopGrid::ClearSpawnerIndexCache() {
  for (Element& element : _shown)
    element.Item = -1;
}

// Listeners may set up the list again while they are called, so no references to elements are kept
// across calls.
void LoopGrid::Update() {
  if (!HasGrid()) return;
  SizeCells();
  FitContent();
  const auto visible = _grid->FindVisible(View());
  const bool hasScrolled = std::exchange(_first, visible.First) != visible.First;
  const bool hasOthers = static_cast<int>(_shown.size()) != visible.Count;
  Rearrange(visible.First, visible.Count);
  for (size_t i = 0; i < _shown.size(); ++i)
    Show(i);
  if (hasOthers) ItemsActiveChangedEvent.Invoke({});
  if (hasScrolled) ItemsAnchoredPositionsChangedEvent.Invoke({});
}

// Elements that stay in view don't change. Elements that leave the view are reused for the entries
// that enter it.
void LoopGrid::Rearrange(int first, int count) {
  const int end = first + count;
  std::vector<Element> shown(count);
  for (const Element& element : _shown) {
    if (!element.Object) continue;
    if (element.Entry >= first && element.Entry < end) {
      shown[element.Entry - first] = element;
    } else {
      _free.push_back(element.Object);
    }
  }
  // The next lines add objects for the entries that enter the view. Each object becomes the first
  // or the last child of the grid, so that the objects in the scene have the same order as their
  // entries.
  const auto isThere = [](const Element& element) { return static_cast<bool>(element.Object); };
  const auto enter = [&](int index, void (Platform::GameObject::*move)()) {
    Platform::GameObject* const object = TakeFree();
    if (object) (object->*move)();
    shown[index] = {object, first + index};
  };
  const auto stayed = static_cast<int>(std::ranges::find_if(shown, isThere) - shown.begin());
  for (int i = stayed < count ? stayed : 0; i-- > 0;)
    enter(i, &Platform::GameObject::MakeFirst);
  for (int i = 0; i < count; ++i) {
    if (!isThere(shown[i])) enter(i, &Platform::GameObject::MakeLast);
  }
  std::erase_if(shown, std::not_fn(isThere));
  _shown = std::move(shown);
  for (const auto& object : _free) {
    if (object) object->SetActive(false);
  }
}

Platform::GameObject* LoopGrid::TakeFree() {
  while (!_free.empty()) {
    Platform::GameObject* const last = _free.back().Get();
    _free.pop_back();
    if (last) return last;
  }
  return _elementTemplate ? &Platform::Copy(*_elementTemplate, &_grid->Object()) : nullptr;
}

void LoopGrid::Show(size_t index) {
  Element& element = _shown[index];
  if (!element.Object) return;
  Platform::GameObject& object = *element.Object;
  _grid->Place(*object.Transform().AsRectangle(), element.Entry);
  const int item = element.Entry % std::max(_elementsCount, 1);
  const bool isNew = std::exchange(element.Item, item) != item;
  object.SetActive(true);
  if (!isNew) return;
  if (auto* const listener = object.Get<SmartTemplateSpawnerElement>()) listener->Setup(item);
  SetupObjectEvent.Invoke(SetupObjectEventArgs(object, item));
}

void LoopGrid::Clear() {
  _elementsCount = 0;
  if (HasGrid()) _grid->Setup(0);
  Drop();
}

void LoopGrid::Drop() {
  for (const Element& element : std::exchange(_shown, {}))
    Platform::Destroy(element.Object.Get());
  for (const auto& object : std::exchange(_free, {}))
    Platform::Destroy(object.Get());
}

std::vector<Platform::GameObject*> LoopGrid::Elements() const {
  std::vector<Platform::GameObject*> elements;
  for (const Element& element : _shown) {
    if (element.Object) elements.push_back(element.Object.Get());
  }
  return elements;
}

ScrollRectSnap& LoopGrid::ShowPages(float neighbours) {
  if (_snap) return *_snap;
  _neighbourWidth = neighbours;
  const auto edge = static_cast<int16_t>(neighbours);
  VirtualGrid().SetPadding({.Left = edge, .Right = edge});
  _scroll->SetScrollsHorizontally(true);
  _scroll->SetScrollsVertically(false);
  _snap = &_scroll->Object().GetOrAdd<ScrollRectSnap>();
  _sizesCells = true;
  VirtualGrid().SetSpacing({});
  VirtualGrid().SetConstraint(Platform::GridConstraint::FixedRowCount, 1);
  return *_snap;
}

// An endless list moves to a position near its middle, which leaves the most space on both sides.
void LoopGrid::Snap(int elementIndex, bool isInstant) {
  if (!_snap || !HasGrid()) return;
  const int before = _looping ? _elementsCount * (_fakeLoopsCounts / 2) : 0;
  _snap->Snap((before + elementIndex) / EntriesPerPage(), isInstant);
}

int LoopGrid::GetCurrentElementIndex() const {
  if (!_snap || _elementsCount == 0) return 0;
  return std::max(_snap->CurrentTarget(), 0) * EntriesPerPage() % _elementsCount;
}

// Arranges the entries in centred rows, beginning at the top. The content becomes as wide as the
// view.
void LoopGrid::Arrange(Platform::UnplacedObjects& open) {
  Platform::RectTransform* const content = _scroll ? _scroll->Content() : nullptr;
  if (!content || !open.erase(&content->Object())) return;
  content->Object().SetParent(&_scroll->Viewport().Object(), false);
  content->SetAnchors({0, 1}, {1, 1});
  content->SetPivot({0, 1});
  content->SetAnchoredPosition({});
  content->SetSizeDelta({});
  _scroll->SetScrollsHorizontally(false);
  const float gap = Platform::Theme::Current().Gap;
  VirtualGrid().SetSpacing({gap, gap});
  VirtualGrid().SetCellSize({});
  VirtualGrid().SetChildAlignment(Platform::Alignment::UpperCenter);
}

void LoopGrid::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.SameObject(FIELDS(_scroll));
  fields.Template(FIELDS(_elementTemplate));
  fields(FIELDS(_looping, _fakeLoopsCounts, _clearPoolOnDisable));
  fields.Optional(FIELDS(_grid, _snap, _customViewport));
}

}  // namespace Brannick::Ui
