/*
 * Builds random trees of controls and changes them over many frames, to find crashes and layouts
 * that are left out of date. Act makes one random change, and it is also hooked into clicks,
 * scrolling, tweens and animation cues, so that changes happen in the middle of other work. After
 * each frame the layout is calculated once more, and no size may change by that. All choices come
 * from one generator with a known seed, so a failure can be repeated from the seed and frame it
 * prints.
 */
#include <random>

#include "platform/animation/animator.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/fitters.h"
#include "platform/ui/grid_layout_group.h"
#include "platform/ui/input.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/text_field.h"
#include "ui_fixture.h"

namespace Platform {
namespace {

class Acting : public Component {
 public:
  // An object can have this component without an action, for example before one has been set, so
  // an empty one is skipped.
  void Act() {
    if (Action) Action();
  }
  void Describe(Fields& fields) override {
    Component::Describe(fields);
    fields(FIELDS(_trigger));
    fields.Call("Act", &Acting::Act);
    // One trigger calls Act twice, so the second call has to cope with whatever the first one did
    // to the object and its animator.
    fields.Cue({.Trigger = "_trigger", .Events = {"Act", "Act"}});
  }

  std::string _trigger;
  Base::Callback<void()> Action;
};
// Registers the class before the tests start, as the constructor of a global object runs before
// main.
const Registered<Acting> registered;

// Makes random changes to a tree of controls at any time, even inside the controls' own callbacks.
class RandomScreenTest : public UiFixture {
 protected:
  // Returns 0 to count - 1, so count must be above 0. The plain remainder is used because the
  // standard distributions may give other numbers with another standard library, while the
  // generator itself gives the same ones everywhere.
  int Roll(int count) { return static_cast<int>(_random() % static_cast<unsigned>(count)); }
  float RollSize() { return static_cast<float>(Roll(400)); }

  GameObject& Pick() {
    GameObject* object = _root;
    // Goes one level deeper with a chance of 3 in 4, so the root, branches and leaves can all be
    // picked.
    while (object->ChildCount() > 0 && Roll(4) > 0)
      object = &object->Child(static_cast<size_t>(Roll(static_cast<int>(object->ChildCount()))));
    return *object;
  }
  Component* PickPart(const GameObject& object) {
    // Index 0 gives null, so the object's first component is never removed or disabled.
    const size_t index = static_cast<size_t>(Roll(static_cast<int>(object.Components().size())));
    return index > 0 ? object.Components()[index].get() : nullptr;
  }

  void ChangeTree(GameObject& object) {
    GameObject* const other = &Pick();
    Component* const part = PickPart(object);
    // The root only gets new children. It must stay in place until the seed is done, since Pick
    // and FindUnsettled start from it.
    switch (&object == _root ? 0 : Roll(7)) {
      case 1:
        return Destroy(&object);
      case 2:
        return object.SetActive(!object.IsActive());
      case 3:
        // An object can't move below one of its own descendants, as that would make a loop in the
        // tree.
        return other->IsBelow(object) ? void() : object.SetParent(other);
      case 4:
        return Destroy(part);
      case 5:
        return part ? part->SetEnabled(!part->IsEnabled()) : void();
      case 6:
        Copy(object, _root);
        return;
      default:
        Make<Graphic>("object", {RollSize() - 200, RollSize() - 200, 100, 60}, &object);
    }
  }

  void ChangeLayout(GameObject& object) {
    // Two groups on one object would both place the same children, and the layout could never
    // settle. So a group is added only where there is none.
    const bool isGroup = object.Get<ILayoutGroup>() != nullptr;
    switch (Roll(6)) {
      case 0:
        if (!isGroup) object.Add<VerticalLayoutGroup>();
        return;
      case 1:
        if (!isGroup) object.Add<GridLayoutGroup>();
        return;
      case 2:
        return object.GetOrAdd<SizeFitter>().SetVerticalFit(Fit::PreferredSize);
      case 3:
        return object.GetOrAdd<LayoutElement>().SetPreferredHeight(RollSize());
      case 4:
        return object.GetOrAdd<Label>().SetText(std::string(static_cast<size_t>(Roll(40)), 'x'));
      default:
        object.Transform().AsRectangle()->SetSize({RollSize(), RollSize()});
    }
  }

  void ChangeControls(GameObject& object) {
    // The callbacks pass different arguments, or none, so the lambda takes anything and ignores
    // it. Callbacks pile up on a control that is picked again, so one click can cause several
    // changes.
    const auto act = [this](auto&&...) { Act(); };
    switch (Roll(7)) {
      case 0:
        return object.GetOrAdd<Button>().OnClick().Add(act);
      case 1:
        return object.GetOrAdd<TextField>().OnEndEdit().Add(act);
      case 2:
        if (object.ChildCount() == 0) return;
        // The first child becomes the content, which is why objects without children are left out
        // above.
        object.GetOrAdd<ScrollView>().SetContent(object.Child(0).Transform().AsRectangle());
        return object.Get<ScrollView>()->OnPositionChanged().Add(act);
      case 3:
        object.GetOrAdd<Acting>().Action = act;
        return object.GetOrAdd<Animator>().SetTrigger("Acting._trigger", act);
      case 4:
        // The scale ends at 0, 0.5 or 1. Zero is included because it can't be inverted.
        Tweens::Scale(object.Transform(), static_cast<float>(Roll(3)) / 2, 0.3F).OnComplete(act);
        return;
      case 5:
        return Tween::KillAllOf(object.Transform(), Roll(2) == 0);
      default:
        object.GetOrAdd<CanvasGroup>().SetInteractable(Roll(2) == 0);
    }
  }

  void Act() {
    // A change can run a callback that calls Act again. Three nested calls are allowed and the
    // fourth returns, or a chain of callbacks might never end.
    if (_depth == 3) return;
    ++_depth;
    const int kind = Roll(3);
    if (kind == 0) ChangeTree(Pick());
    if (kind == 1) ChangeLayout(Pick());
    if (kind == 2) ChangeControls(Pick());
    --_depth;
  }

  void Touch() {
    // The values in braces are calculated from left to right, so X is always rolled before Y and a
    // seed gives the same points with each compiler.
    const Vector2 point{static_cast<float>(Roll(1000)), static_cast<float>(Roll(1000))};
    const int kind = Roll(4);
    // Moves and releases may come without a press, and presses may follow each other, so the input
    // gets sequences that a real finger wouldn't make.
    if (kind == 0) Input::Current().ReportPress(point);
    if (kind == 1) Input::Current().ReportMove(point);
    if (kind == 2) Input::Current().ReportRelease();
    if (kind == 3) Input::Current().ReportText("abc");
  }

  // Returns the path of an object whose size changes if the layout is calculated once more, or an
  // empty string.
  std::string FindUnsettled() const {
    const std::vector<RectTransform*> rectangles = _root->GetAllInChildren<RectTransform>();
    std::vector<Vector2> sizes;
    for (const RectTransform* const each : rectangles)
      sizes.push_back(each->Size());
    // The old sizes are all stored before the first rebuild, because one rebuild can also resize
    // other rectangles in the list.
    for (RectTransform* const each : rectangles) {
      if (each->Object().Get<ILayoutController>()) Layout::Current().Rebuild(*each);
    }
    for (size_t i = 0; i < rectangles.size(); ++i) {
      const Vector2 change = rectangles[i]->Size() - sizes[i];
      // Small differences from rounding are allowed, up to 0.1 for width and height together.
      if (std::abs(change.X) + std::abs(change.Y) > 0.1F) return rectangles[i]->Object().Path();
    }
    return {};
  }

  std::mt19937 _random;
  GameObject* _root = nullptr;
  int _depth = 0;
};

TEST_F(RandomScreenTest, RandomChangesNeverCrashOrLeaveAnOldLayout) {
  for (unsigned seed = 0; seed < 200; ++seed) {
    _random.seed(seed);
    _root = &Make("root", {-400, -400, 800, 800});
    for (int frame = 0; frame < 60; ++frame) {
      // Makes zero to four changes before the step. More can follow within the step, through the
      // callbacks.
      for (int i = Roll(5); i > 0; --i)
        Act();
      Touch();
      _driver.Step();
      ASSERT_EQ(FindUnsettled(), "") << "seed " << seed << ", frame " << frame;
    }
    // Tweens are stopped before the tree goes, so that none of their callbacks changes objects
    // during the next seed.
    Tween::KillAll();
    Destroy(_root);
    _driver.Step();
    // Triggers can be set on animators that don't fit them, so warnings about animators are
    // expected. Any other line is a failure.
    for (const std::string& line : _driver.TakeLog())
      EXPECT_TRUE(line.starts_with("Warning: The animator of")) << line;
  }
}

}  // namespace
}  // namespace Platform
