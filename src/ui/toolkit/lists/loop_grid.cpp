#include "ui/toolkit/lists/loop_grid.h"

#include <algorithm>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/lists/virtual_grid_layout_group.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<SmartTemplateSpawnerElement, LoopGrid> registered;

}  // namespace

void SmartTemplateSpawnerElement::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_setupEvent));
}

void LoopGrid::CustomAwake() {
  ExtendedBehaviour::CustomAwake();
  if (_elementTemplate) _elementTemplate->SetActive(false);
  if (_scroll) _scroll->OnPositionChanged().Add({this, &LoopGrid::OnPositionChanged});
}

void LoopGrid::CustomOnDisable() {
  if (_clearPoolOnDisable) Clear();
}

VirtualGridLayoutGroup& LoopGrid::VirtualGrid() const {
  return *_grid;
}

ScrollRectEx& LoopGrid::Scroll() const {
  return *_scroll;
}

int LoopGrid::VirtualCount() const {
  return _looping ? _elementsCount * std::max(_fakeLoopsCounts, 1) : _elementsCount;
}

const Platform::RectTransform& LoopGrid::View() const {
  return _customViewport ? *_customViewport : _scroll->Viewport();
}

// As large as all entries need it, where it scrolls. A shorter list doesn't begin beyond its end.
void LoopGrid::FitContent() const {
  using enum Platform::Axis;
  Platform::RectTransform& content = _grid->Rectangle();
  if (_scroll->ScrollsHorizontally()) content.SetSizeOn(Horizontal, _grid->PreferredWidth());
  if (_scroll->ScrollsVertically()) content.SetSizeOn(Vertical, _grid->PreferredHeight());
  for (const Platform::Axis axis : {Horizontal, Vertical}) {
    const float position = _scroll->NormalizedPosition(axis);
    const bool isOutside =
        On(axis, _scroll->ContentBounds().Size()) <= On(axis, _scroll->ViewBounds().Size()) ||
        position < 0 || position > 1;
    if (_scroll->ScrollsOn(axis) && isOutside) {
      _scroll->SetNormalizedPosition(std::clamp(position, 0.0F, 1.0F), axis);
    }
  }
}

void LoopGrid::SpawnElements(int elementsCount) {
  if (!_grid || !_scroll) return;
  _elementsCount = std::max(elementsCount, 0);
  _grid->Setup(VirtualCount());
  FitContent();
  ClearSpawnerIndexCache();
  Update();
  if (!_snap) return;
  const Platform::GridShape shape = _grid->Shape();
  const bool isFlexible = shape.Constraint == Platform::GridConstraint::Flexible;
  const int perPage = isFlexible ? 1 : std::max(shape.ConstraintCount, 1);
  _snap->OverrideChildrenCount((VirtualCount() + perPage - 1) / perPage);
}

void LoopGrid::ClearSpawnerIndexCache() {
  for (Element& element : _shown)
    element.Item = -1;
}

// After the layout, so that also a view that has just got its size shows the right rows.
void LoopGrid::OnLateUpdate() {
  if (std::exchange(_hasMoved, false) && _grid && _scroll) Update();
}

void LoopGrid::Update() {
  const auto visible = _grid->FindVisible(View());
  const bool hasScrolled = std::exchange(_first, visible.First) != visible.First;
  const bool hasOthers = static_cast<int>(_shown.size()) != visible.Count;
  Rearrange(visible.First, visible.Count);
  for (size_t i = 0; i < _shown.size(); ++i)
    Show(_shown[i], visible.First + static_cast<int>(i));
  if (hasOthers) ItemsActiveChangedEvent.Invoke({});
  if (hasScrolled) ItemsAnchoredPositionsChangedEvent.Invoke({});
}

// What stays in view stays as it is.
void LoopGrid::Rearrange(int first, int count) {
  const auto isGone = [&](const Element& element) {
    return !element.Object || element.Entry < first || element.Entry >= first + count;
  };
  for (const Element& element : _shown) {
    if (element.Object && isGone(element)) _free.push_back(element);
  }
  std::erase_if(_shown, isGone);
  const int known = _shown.empty() ? first + count : _shown.front().Entry;
  std::vector<Element> before;
  for (int entry = first; entry < known && entry < first + count; ++entry)
    before.push_back(TakeFree());
  std::erase_if(before, [](const Element& element) { return !element.Object; });
  for (size_t i = before.size(); i-- > 0;)
    before[i].Object->MakeFirst();
  _shown.insert(_shown.begin(), before.begin(), before.end());
  while (static_cast<int>(_shown.size()) < count) {
    const Element next = TakeFree();
    if (!next.Object) break;
    next.Object->MakeLast();
    _shown.push_back(next);
  }
  for (const Element& element : _free) {
    if (element.Object) element.Object->SetActive(false);
  }
}

LoopGrid::Element LoopGrid::TakeFree() {
  while (!_free.empty()) {
    const Element last = _free.back();
    _free.pop_back();
    if (last.Object) return last;
  }
  if (!_elementTemplate) return {};
  return {&Platform::Copy(*_elementTemplate, &_grid->Object())};
}

void LoopGrid::Show(Element& element, int entry) {
  const int item = ItemOf(entry);
  if (element.Entry != entry || element.Item != item) {
    element.Entry = entry;
    _grid->Place(*element.Object->Get<Platform::RectTransform>(), entry);
  }
  element.Object->SetActive(true);
  if (std::exchange(element.Item, item) == item) return;
  Platform::GameObject& object = *element.Object;
  if (auto* const listener = object.Get<SmartTemplateSpawnerElement>()) listener->Setup(item);
  SetupObjectEvent.Invoke(SetupObjectEventArgs(object, item));
}

void LoopGrid::Clear() {
  for (auto* const elements : {&_shown, &_free}) {
    for (const Element& element : std::exchange(*elements, {}))
      Platform::Destroy(element.Object.Get());
  }
}

std::vector<Platform::GameObject*> LoopGrid::Elements() const {
  std::vector<Platform::GameObject*> elements;
  for (const Element& element : _shown) {
    if (element.Object) elements.push_back(element.Object.Get());
  }
  return elements;
}

void LoopGrid::Snap(int elementIndex, bool isInstant) {
  if (!_snap) return;
  const Platform::GridShape shape = _grid->Shape();
  int page = elementIndex;
  if (_looping) {
    page += _elementsCount * (_fakeLoopsCounts / 2);  // in the copy in the middle
  } else if (shape.Constraint != Platform::GridConstraint::Flexible) {
    page /= std::max(shape.ConstraintCount, 1);
  }
  _snap->Snap(page, isInstant);
}

int LoopGrid::GetCurrentElementIndex() const {
  return _snap && _elementsCount > 0 ? std::max(_snap->CurrentTarget(), 0) % _elementsCount : 0;
}

// The entries lie on the content of the scroll view.
void LoopGrid::Arrange(Platform::UnplacedObjects& open) {
  if (!_grid || !_scroll || !_scroll->Content()) return;
  Platform::GameObject& grid = _grid->Object();
  if (!open.erase(&grid)) return;
  Platform::RectTransform& content = _grid->Rectangle();
  grid.SetParent(&_scroll->Viewport().Object(), false);
  content.SetAnchors({0, 1}, {1, 1});
  content.SetPivot({0, 1});
  content.SetAnchoredPosition({});
  content.SetSizeDelta({});
  _scroll->SetContent(&content);
}

void LoopGrid::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_scroll, _grid, _looping, _fakeLoopsCounts, _clearPoolOnDisable));
  fields.Template(FIELDS(_elementTemplate));
  fields.Optional(FIELDS(_snap, _customViewport));
}

}  // namespace Brannick::Ui
