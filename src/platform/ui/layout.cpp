#include "platform/ui/layout.h"

#include <algorithm>

#include "platform/device/log.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"

namespace Platform {
namespace {

const Registered<ILayoutElement, ILayoutController, ILayoutGroup> registered;

// A layout may change what other layouts depend on, so layouts are updated in rounds. If some
// still change after this many rounds, they are left as they are, and an error is logged.
constexpr int kMaxRounds = 10;

// Calls the visitor with every enabled component that is a T.
template <class T, class Visitor>
void Visit(const GameObject& object, Visitor&& visitor) {
  const ClassInfo& type = ClassInfo::Of<T>();
  for (size_t i = 0; i < object.Components().size(); ++i) {
    Component& component = *object.Components()[i];
    void* const found = type.Cast(component);
    if (!found || !component.IsEnabled() || component.IsDestroyed()) continue;
    visitor(*static_cast<T*>(found), component);
  }
}

template <class T>
bool Has(const GameObject& object) {
  bool has = false;
  Visit<T>(object, [&](T&, Component&) { has = true; });
  return has;
}

bool IsPresent(const GameObject& object) {
  return object.IsActiveInHierarchy() && !object.IsDestroyed();
}

int DepthOf(const GameObject& object) {
  int depth = 0;
  for (const GameObject* each = object.Parent(); each; each = each->Parent())
    ++depth;
  return depth;
}

bool IsPart(const GameObject& child) {
  return child.IsActive() && !child.IsDestroyed();
}

// Whether the layout continues with the object's children. Otherwise they are laid out separately.
bool LeadsOn(const GameObject& object) {
  return Has<ILayoutElement>(object) || Has<ILayoutGroup>(object);
}

void Calculate(GameObject& object, Axis axis) {
  if (!LeadsOn(object)) return;
  for (size_t i = 0; i < object.ChildCount(); ++i) {
    if (IsPart(object.Child(i))) Calculate(object.Child(i), axis);
  }
  Visit<ILayoutElement>(object, [&](ILayoutElement& element, Component&) {
    if (axis == Axis::Horizontal) {
      element.CalculateLayoutInputHorizontal();
    } else {
      element.CalculateLayoutInputVertical();
    }
  });
}

void Place(ILayoutController& controller, Axis axis) {
  if (axis == Axis::Horizontal) {
    controller.SetLayoutHorizontal();
  } else {
    controller.SetLayoutVertical();
  }
}

void Place(GameObject& object, Axis axis) {
  if (!Has<ILayoutController>(object)) return;
  Visit<ILayoutSelfController>(
      object, [&](ILayoutController& controller, Component&) { Place(controller, axis); });
  const ClassInfo& selfController = ClassInfo::Of<ILayoutSelfController>();
  Visit<ILayoutController>(object, [&](ILayoutController& controller, Component& component) {
    if (!selfController.IsInstance(component)) Place(controller, axis);
  });
  if (!LeadsOn(object)) return;
  for (size_t i = 0; i < object.ChildCount(); ++i) {
    if (IsPart(object.Child(i))) Place(object.Child(i), axis);
  }
}

// Chooses between the values that several layout elements of an object give for one size, such as
// its minimum width.
class Choice {
 public:
  void Offer(float value, int priority) {
    if (!(value >= 0) || priority < _priority) return;
    _value = priority > _priority ? value : std::max(_value, value);
    _priority = priority;
  }
  bool IsMade() const { return _value >= 0; }
  float Value() const { return std::max(_value, 0.0F); }

 private:
  float _value = -1;
  int _priority = std::numeric_limits<int>::min();
};

struct Answers {
  float Min;
  float Preferred;
  float Flexible;
};

Answers Ask(const ILayoutElement& element, Axis axis) {
  if (axis == Axis::Horizontal) {
    return {element.MinWidth(), element.PreferredWidth(), element.FlexibleWidth()};
  }
  return {element.MinHeight(), element.PreferredHeight(), element.FlexibleHeight()};
}

void CheckNumber(float& value, std::string_view question, Axis axis, const Component& component) {
  if (IsNumber(value)) return;
  value = -1;
  RectTransform* const rectangle = component.Transform().AsRectangle();
  rectangle->Complain(std::string(component.Class().ShortName()) + "." + std::string(question) +
                      (axis == Axis::Horizontal ? "Width" : "Height") + " must be a finite number");
}

}  // namespace

Layout::Layout(Runtime& runtime)
    : _phase(runtime.On(FramePhase::Layout).Subscribe([this] { Update(); })) {}

bool Layout::TakesPart(const GameObject& child) {
  if (!child.IsActive() || child.IsDestroyed() || !child.Transform().AsRectangle()) return false;
  bool takesPart = true;
  Visit<ILayoutIgnorer>(child, [&](const ILayoutIgnorer& ignorer, Component&) {
    if (ignorer.IgnoresLayout()) takesPart = false;
  });
  return takesPart;
}

bool Layout::IsPartOfGroup(const RectTransform& rectangle) {
  const GameObject* const parent = rectangle.Object().Parent();
  return parent && IsPresent(*parent) && Has<ILayoutGroup>(*parent);
}

RectTransform* Layout::RootOf(RectTransform& rectangle) {
  RectTransform* root = &rectangle;
  while (IsPartOfGroup(*root)) {
    RectTransform* const parent = root->Parent()->AsRectangle();
    if (!parent) break;
    root = parent;
  }
  return root != &rectangle || Has<ILayoutController>(root->Object()) ? root : nullptr;
}

void Layout::MarkDirty(RectTransform& rectangle, std::string_view cause) {
  RectTransform* const root = RootOf(rectangle);
  if (!root || std::exchange(root->_awaitsLayout, true)) return;
  _marks.push_back({root, &rectangle, cause});
}

// Calls the OnRectangleChanged hooks of the rectangle's object. Before that, requests a new layout,
// unless the running layout has set the size itself. If such a hook has set the size, a new layout
// is always requested.
void Layout::TellResized(RectTransform& rectangle) {
  const bool isOwnWork = _root && !_callsHooks && RootOf(rectangle) == _root;
  if (!isOwnWork) MarkDirty(rectangle, "the size");
  const bool calledHooks = std::exchange(_callsHooks, true);
  rectangle.Object().Tell(&HookSet::RectangleChanged, &Component::OnRectangleChanged);
  _callsHooks = calledHooks;
}

void Layout::Update() {
  if (!_marks.empty() && !_root) Settle(nullptr);
}

void Layout::Rebuild(RectTransform& rectangle) {
  if (_root) return MarkDirty(rectangle);
  if (!rectangle._awaitsLayout && IsPresent(rectangle.Object())) LayOut(rectangle);
  Settle(&rectangle.Object());
}

// Removes and returns the marks of changed layouts below `scope`, or all marks if `scope` is null.
// Parents come first, since they change the sizes of their descendants.
std::vector<Layout::Mark> Layout::TakeMarks(const GameObject* scope) {
  std::erase_if(_marks, [](const Mark& mark) { return !mark.Root; });
  const auto taken = std::ranges::stable_partition(
      _marks, [&](const Mark& mark) { return scope && !mark.Root->Object().IsBelow(*scope); });
  std::vector<Mark> marks(std::make_move_iterator(taken.begin()),
                          std::make_move_iterator(taken.end()));
  _marks.erase(taken.begin(), taken.end());
  std::ranges::stable_sort(marks, {},
                           [](const Mark& mark) { return DepthOf(mark.Root->Object()); });
  return marks;
}

void Layout::Settle(const GameObject* scope) {
  for (int round = 0; !_marks.empty(); ++round) {
    const std::vector<Mark> marks = TakeMarks(scope);
    if (marks.empty()) return;
    for (const Mark& mark : marks)
      mark.Root->_awaitsLayout = false;
    if (round == kMaxRounds) return GiveUp(marks);
    for (const Mark& mark : marks) {
      RectTransform* const root = mark.Root.Get();
      if (root && IsPresent(root->Object())) LayOut(*root);
    }
  }
}

void Layout::GiveUp(const std::vector<Mark>& marks) {
  for (const Mark& mark : marks) {
    std::string changed = mark.Changed ? mark.Changed->Object().Path() : "a destroyed object";
    mark.Root->Complain("the layout never settles, because it changes " + std::string(mark.Cause) +
                        " of " + changed);
  }
}

void Layout::LayOut(RectTransform& root) {
  RectTransform* const outer = std::exchange(_root, &root);
  const bool calledHooks = std::exchange(_callsHooks, false);
  GameObject& object = root.Object();
  Log::Guard(
      [&] {
        for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
          Calculate(object, axis);
          Place(object, axis);
        }
      },
      &root);
  _callsHooks = calledHooks;
  _root = outer;
}

LayoutSizes Layout::SizesOf(const RectTransform& rectangle, Axis axis) {
  Choice min;
  Choice preferred;
  Choice flexible;
  Visit<ILayoutElement>(rectangle.Object(),
                        [&](const ILayoutElement& element, const Component& component) {
                          Answers answers = Ask(element, axis);
                          CheckNumber(answers.Min, "Min", axis, component);
                          CheckNumber(answers.Preferred, "Preferred", axis, component);
                          CheckNumber(answers.Flexible, "Flexible", axis, component);
                          const int priority = element.LayoutPriority();
                          min.Offer(answers.Min, priority);
                          preferred.Offer(answers.Preferred, priority);
                          flexible.Offer(answers.Flexible, priority);
                        });
  return {.Min = min.Value(),
          .Preferred = std::max(min.Value(), preferred.Value()),
          .Flexible = flexible.Value(),
          .IsKnown = min.IsMade() || preferred.IsMade()};
}

}  // namespace Platform
