/*
 * Checks how layout groups, fitters and layout elements together size and place rectangles. A test
 * builds a small tree below the fixture's frame, changes a setting, lets the layout run and
 * compares the result with numbers worked out by hand. The layout runs either with a step of the
 * runtime or at once, through Update or Rebuild of Layout::Current(). Some tests add small
 * components whose hooks change or count the layout while it runs, and the fixture collects log
 * lines so that reported problems can be compared too.
 */
#include "platform/ui/layout.h"

#include <gtest/gtest.h>

#include <cmath>

#include "platform/device/log.h"
#include "platform/scene/game_object.h"
#include "platform/ui/fitters.h"
#include "platform/ui/grid_layout_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/linear_layout_group.h"
#include "platform/ui/shrinking_layout_group.h"

namespace Platform {
namespace {

class LayoutTest : public testing::Test {
 protected:
  LayoutTest() {
    _frame = &GameObject::Create("frame").Add<RectTransform>();
    _frame->SetSize({400, 200});
    _log = Log::Listen([&](auto message, auto, LogType) { _lines.emplace_back(message); });
  }
  // Without a parent the rectangle becomes a child of the frame, so a layout group added to the
  // frame arranges it. The size given here counts as the preferred size in a group as long as no
  // layout element says otherwise.
  RectTransform& Make(std::string name, Vector2 size = {100, 50}, GameObject* parent = nullptr) {
    GameObject& object = GameObject::Create(std::move(name), parent ? parent : &_frame->Object());
    object.Transform().AsRectangle()->SetSize(size);
    return *object.Transform().AsRectangle();
  }
  // Returns the rectangle's position and size. The position is counted from the frame's upper left
  // corner, to the right and downwards.
  Rect Seen(const RectTransform& rectangle) const {
    // Local coordinates grow upwards, so Y is the distance between the two upper edges. With the
    // frame's top at 100 and the rectangle's top at 95, Y is 5.
    const Rect seen = rectangle.BoundsIn(*_frame);
    const Rect frame = _frame->Rect();
    return {seen.X - frame.X, frame.Top() - seen.Top(), seen.Width, seen.Height};
  }

  // The order of these members matters. The runtime has to exist before the constructor creates
  // objects, and as members are destroyed in reverse order, _log goes before the _lines that its
  // listener writes to.
  Runtime _runtime;
  RectTransform* _frame = nullptr;
  std::vector<std::string> _lines;
  Subscription _log;
};

TEST_F(LayoutTest, RowGivesChildrenTheirSizesAsFarAsThereIsRoom) {
  auto& row = _frame->Object().Add<HorizontalLayoutGroup>();
  row.SetPadding({.Left = 10, .Right = 20, .Top = 5, .Bottom = 15});
  row.SetSpacing(10);
  RectTransform& plain = Make("plain");
  RectTransform& wide = Make("wide");
  auto& element = wide.Object().Add<LayoutElement>();
  element.SetMinWidth(40);
  element.SetPreferredWidth(120);
  element.SetFlexibleHeight(1);
  element.SetPreferredHeight(10);
  _runtime.Step(0.1);
  // The second child starts at 10 + 100 + 10 = 120. Its flexible height overrules the preferred
  // height of 10 and fills what the padding leaves: 200 - 5 - 15 = 180.
  EXPECT_EQ(Seen(plain), (Rect{10, 5, 100, 50}));
  EXPECT_EQ(Seen(wide), (Rect{120, 5, 120, 180}));

  // Only this child is flexible, so it takes all the free width: 400 - 30 padding - 10 spacing -
  // 100 for the other child = 260.
  element.SetFlexibleWidth(2);
  _runtime.Step(0.1);
  EXPECT_EQ(Seen(wide), (Rect{120, 5, 260, 180}));

  _frame->SetSize({220, 200});  // between the smallest and the preferred size
  _runtime.Step(0.1);
  // Now 220 - 30 - 10 = 180 is left for both. The plain child can't get smaller than its 100, so
  // the other one gets 80, which lies between its minimum of 40 and its preferred 120.
  EXPECT_EQ(Seen(wide), (Rect{120, 5, 80, 180}));

  element.SetFlexibleWidth(0);
  _frame->SetSize({400, 200});
  // Alignment only shows when nothing takes the free space, hence the flexible width of 0 above.
  // The children need 100 + 10 + 120 = 230 of 370, so they move 140 to the right: 10 + 140 = 150.
  // The lower edge is at 200 - 15, which puts the 50 high child at 135.
  row.SetChildAlignment(Alignment::LowerRight);
  _runtime.Step(0.1);
  EXPECT_EQ(Seen(wide), (Rect{260, 5, 120, 180}));
  EXPECT_EQ(Seen(plain), (Rect{150, 135, 100, 50}));
}

TEST_F(LayoutTest, RowLeavesNoGapsForChildrenOutsideTheLayout) {
  _frame->Object().Add<HorizontalLayoutGroup>();
  RectTransform& dragged = Make("dragged");
  RectTransform& hidden = Make("hidden");
  RectTransform& destroyed = Make("destroyed");
  RectTransform& last = Make("last");
  _runtime.Step(0.1);
  // Four children of 100 stand side by side, so the last starts at 300. Each one that leaves the
  // layout below must move it 100 to the left.
  EXPECT_EQ(Seen(last).X, 300);

  dragged.Object().Add<LayoutElement>().SetIgnoresLayout(true);
  hidden.Object().SetActive(false);
  // Update is called without a step of the runtime, so the group has to notice ignored, inactive
  // and destroyed children by itself and not only at the next frame.
  Layout::Current().Update();
  EXPECT_EQ(Seen(last).X, 100);
  Destroy(&destroyed.Object());
  Layout::Current().Update();
  EXPECT_EQ(Seen(last).X, 0);
  hidden.Object().SetActive(true);
  // Moving a child to the front must change the order in the row as well. The dragged child is
  // still ignored, so the row now holds just the last child at 0 and the shown one at 100, with
  // its new width of 30.
  last.Object().MakeFirst();
  hidden.SetSize({30, 50});
  _runtime.Step(0.1);
  EXPECT_EQ(Seen(last).X, 0);
  EXPECT_EQ(Seen(hidden), (Rect{100, 0, 30, 50}));
}

TEST_F(LayoutTest, FittedColumnGrowsWithItsContentInOnePass) {
  RectTransform& list = Make("list");
  list.SetPivot({0, 1});
  auto& fitter = list.Object().Add<SizeFitter>();
  fitter.SetHorizontalFit(Fit::PreferredSize);
  fitter.SetVerticalFit(Fit::PreferredSize);
  auto& column = list.Object().Add<VerticalLayoutGroup>();
  column.SetSpacing(5);
  // The row starts at 1 x 1, so its final size can only come from its own children. The outer
  // column depends on it, which means that inner sizes must be known before outer ones are set.
  RectTransform& row = Make("row", {1, 1}, &list.Object());
  row.Object().Add<HorizontalLayoutGroup>();
  Make("a", {30, 20}, &row.Object());
  RectTransform& b = Make("b", {40, 10}, &row.Object());
  RectTransform& c = Make("c", {60, 10}, &list.Object());

  Layout::Current().Rebuild(list);
  // The row is 30 + 40 = 70 wide and 20 high. The column takes the widest child, 70, and adds the
  // heights and the spacing: 20 + 5 + 10 = 35.
  EXPECT_EQ(list.Size(), Vector2(70, 35));
  EXPECT_EQ(row.Size(), Vector2(70, 20));
  // The list has its pivot in the upper left corner, so places below it are negative. The lower
  // edge of the last child is at -(20 + 5 + 10) = -35.
  EXPECT_EQ(b.BoundsIn(list), (Rect{30, -10, 40, 10}));
  EXPECT_EQ(c.BoundsIn(list), (Rect{0, -35, 60, 10}));

  // The size is changed while the fitter is off. Enabling it again has to be enough to bring the
  // fitted size back.
  fitter.SetEnabled(false);
  list.SetSize({10, 10});
  fitter.SetEnabled(true);
  _runtime.Step(0.1);
  EXPECT_EQ(list.Size(), Vector2(70, 35));
}

TEST_F(LayoutTest, GridFillsItsCellsFromTheChosenCorner) {
  struct Case {
    GridConstraint Constraint;
    int Count;
    GridCorner Corner;
    Axis Lines;
    Alignment Place;
    Vector2 First;
    Vector2 Last;
  };
  using enum GridConstraint;
  // Cells are 50 x 20 with gaps of 10, so columns are 60 apart and rows 30. The seventh cell in
  // three columns starts the third row, at Y 60. A flexible grid fits six columns into 400,
  // because 6 * 60 - 10 = 350 while seven need 410, so its seventh cell starts the second row. In
  // the last case the whole grid of 170 x 80 moves to the lower right, by 230 and 120.
  const Case cases[] = {
      {FixedColumnCount,
       3,
       GridCorner::UpperLeft,
       Axis::Horizontal,
       Alignment::UpperLeft,
       {0, 0},
       {0, 60}},
      {FixedColumnCount,
       3,
       GridCorner::LowerRight,
       Axis::Horizontal,
       Alignment::UpperLeft,
       {120, 60},
       {120, 0}},
      {FixedRowCount,
       2,
       GridCorner::UpperLeft,
       Axis::Vertical,
       Alignment::UpperLeft,
       {0, 0},
       {180, 0}},
      {FixedRowCount,
       1,
       GridCorner::UpperLeft,
       Axis::Horizontal,
       Alignment::UpperLeft,
       {0, 0},
       {360, 0}},
      {Flexible, 1, GridCorner::UpperLeft, Axis::Horizontal, Alignment::UpperLeft, {0, 0}, {0, 30}},
      {FixedColumnCount,
       3,
       GridCorner::UpperLeft,
       Axis::Horizontal,
       Alignment::LowerRight,
       {230, 120},
       {230, 180}},
  };
  auto& grid = _frame->Object().Add<GridLayoutGroup>();
  grid.SetCellSize({50, 20});
  grid.SetSpacing({10, 10});
  std::vector<RectTransform*> cells;
  for (int i = 0; i < 7; ++i)
    cells.push_back(&Make("cell"));
  for (const Case& each : cases) {
    SCOPED_TRACE(&each - cases);
    // Each case sets all five settings, so no case depends on the one before it.
    grid.SetConstraint(each.Constraint);
    grid.SetConstraintCount(each.Count);
    grid.SetStartCorner(each.Corner);
    grid.SetStartAxis(each.Lines);
    grid.SetChildAlignment(each.Place);
    Layout::Current().Update();
    const Rect first = Seen(*cells.front());
    const Rect last = Seen(*cells.back());
    EXPECT_EQ(Vector2(first.X, first.Y), each.First);
    EXPECT_EQ(Vector2(last.X, last.Y), each.Last);
    EXPECT_EQ(last.Size(), Vector2(50, 20));
  }
  // A count below 1 would leave no column or row to fill, so it is raised to 1.
  grid.SetConstraintCount(0);
  EXPECT_EQ(grid.ConstraintCount(), 1);
}

TEST_F(LayoutTest, ManyChildrenShrinkUntilTheyHaveRoom) {
  _frame->SetSize({400, 70});
  RectTransform& row = Make("row");
  auto& group = row.Object().Add<ShrinkingLayoutGroup>();
  group.SetSpacing(20);
  group.SetChildAlignment(Alignment::LowerRight);
  std::vector<RectTransform*> cards;
  for (int i = 0; i < 7; ++i)
    cards.push_back(&Make("card", {100, 60}, &row.Object()));
  const auto showOnly = [&](size_t count) {
    for (size_t i = 0; i < cards.size(); ++i)
      cards[i]->Object().SetActive(i < count);
  };
  _runtime.Step(0.1);
  // Seven cards at full size need far more than 400 x 70. At half size the spacing shrinks to 10
  // as well, so four cards take 4 * 50 + 3 * 10 = 230 and start at 170, and two rows take 30 + 10
  // + 30 = 70. The cards end at the frame's lower right corner, not at that of the 100 x 50 row.
  EXPECT_EQ(Seen(*cards[0]), (Rect{170, 0, 50, 30})) << "the rows have four and three cards";
  EXPECT_EQ(Seen(*cards[6]), (Rect{350, 40, 50, 30}));
  showOnly(3);
  _runtime.Step(0.1);
  // Three cards fit at full size again: 3 * 100 + 2 * 20 = 340, so they start at 60. Shrinking
  // must therefore begin from the original size and not from the last result.
  EXPECT_EQ(Seen(*cards[0]), (Rect{60, 10, 100, 60}));
  EXPECT_EQ(Seen(*cards[2]), (Rect{300, 10, 100, 60}));

  _frame->Object().SetActive(false);
  _frame->SetSize({170, 70});
  _runtime.Step(0.1);
  _frame->Object().SetActive(true);
  _runtime.Step(0.1);
  // In a width of 170 the three cards just fit at half size: 3 * 50 + 2 * 10 = 170.
  EXPECT_EQ(Seen(*cards[0]), (Rect{0, 40, 50, 30})) << "also what has changed unseen";
  _frame->SetSize({400, 70});
  _runtime.Step(0.1);
  EXPECT_EQ(Seen(*cards[0]), (Rect{60, 10, 100, 60}));
}

TEST_F(LayoutTest, AspectFitterKeepsTheRatio) {
  RectTransform& picture = Make("picture", {100, 100});
  auto& fitter = picture.Object().Add<AspectFitter>();
  fitter.SetRatio(4);
  fitter.SetMode(AspectMode::WidthControlsHeight);
  // The fitter works at once, as no step of the runtime comes between a change and its check. Here
  // the height is 100 / 4 = 25.
  EXPECT_EQ(picture.Size(), Vector2(100, 25));
  fitter.SetMode(AspectMode::FitInParent);
  // In a parent of 400 x 200 the width is the limit when fitting inside. Enveloping has to cover
  // the height too, so it takes 200 * 4 = 800.
  EXPECT_EQ(picture.Size(), Vector2(400, 100));
  fitter.SetMode(AspectMode::EnvelopeParent);
  EXPECT_EQ(picture.Size(), Vector2(800, 200));
  _frame->SetSize({400, 50});
  EXPECT_EQ(picture.Size(), Vector2(400, 100));
}

// Asks for a larger size each time it has been laid out.
class Restless : public UiComponent {
 public:
  // Setting the preferred width makes the surrounding group give a new width, which calls this
  // hook again. The component needs a LayoutElement on the same object, which is used without a
  // check.
  void OnRectangleChanged() override {
    auto& element = *Object().Get<LayoutElement>();
    element.SetPreferredWidth(element.PreferredWidth() + 1);
  }
};

TEST_F(LayoutTest, ALayoutThatDependsOnItselfIsReportedAndGivenUp) {
  _frame->Object().Add<HorizontalLayoutGroup>();
  RectTransform& child = Make("child");
  child.Object().Add<LayoutElement>().SetPreferredWidth(20);
  child.Object().Add<Restless>();
  _runtime.Step(0.1);
  child.Object().Get<LayoutElement>()->SetPreferredWidth(300);
  _runtime.Step(0.1);
  // Both steps above start an endless layout, from 20 and from 300, and each must come to an end.
  // Only one line is expected for the two of them.
  ASSERT_EQ(_lines.size(), 1U);
  EXPECT_EQ(_lines[0],
            "frame: the layout never settles, because it changes _preferredWidth of frame/child");
}

class Broken : public UiComponent, public ILayoutElement {
 public:
  float PreferredWidth() const override { return NAN; }
};

TEST_F(LayoutTest, SizesThatAreNotANumberAreReportedAndIgnored) {
  _frame->Object().Add<HorizontalLayoutGroup>();
  RectTransform& child = Make("child");
  child.Object().Add<Broken>();
  RectTransform& next = Make("next");
  _runtime.Step(0.1);
  // The number that can't be used is left out, so the child keeps its width of 100 and the next
  // one starts right after it.
  EXPECT_EQ(Seen(next).X, 100);
  ASSERT_EQ(_lines.size(), 1U);
  EXPECT_EQ(_lines[0], "frame/child: Broken.PreferredWidth must be a finite number");
}

// Gives its own size to its parent's first child.
class Twin : public UiComponent {
 public:
  void OnRectangleChanged() override {
    // The first child is already placed when this runs for a later one, so the group has to run
    // again to move everything after it.
    Object().Parent()->Child(0).Transform().AsRectangle()->SetSize(Rectangle().Size());
  }
};

TEST_F(LayoutTest, ChangesByHooksDuringALayoutAreLaidOut) {
  _frame->Object().Add<HorizontalLayoutGroup>();
  Make("first");
  RectTransform& twin = Make("twin");
  twin.Object().Add<Twin>();
  RectTransform& last = Make("last");
  _runtime.Step(0.1);
  twin.Object().Add<LayoutElement>().SetPreferredWidth(130);
  _runtime.Step(0.1);
  // The twin passes its width of 130 on to the first child, so the twin moves to 130 and the last
  // child to 130 + 130 = 260.
  EXPECT_EQ(Seen(twin).X, 130);
  EXPECT_EQ(Seen(last).X, 260);
}

// A changed layout is still updated if it moves out of the layout group around it, or if that group
// is destroyed.
TEST_F(LayoutTest, ChangesAreLaidOutEvenWithoutTheOuterGroup) {
  for (const bool moves : {true, false}) {
    RectTransform& outer = Make("outer");
    auto& group = outer.Object().Add<VerticalLayoutGroup>();
    RectTransform& column = Make("column", {100, 50}, &outer.Object());
    column.Object().Add<VerticalLayoutGroup>();
    column.Object().Add<SizeFitter>().SetVerticalFit(Fit::PreferredSize);
    auto& item = Make("item", {100, 50}, &column.Object()).Object().Add<LayoutElement>();
    item.SetPreferredHeight(30);
    _runtime.Step(0.1);
    // The change is waiting for the next step when the group around the column goes away. Had it
    // been noted only for that group, the column would stay 30 high.
    item.SetPreferredHeight(70);
    if (moves) {
      column.Object().SetParent(&_frame->Object());
    } else {
      Destroy(&group);
    }
    _runtime.Step(0.1);
    EXPECT_EQ(column.Height(), 70) << moves;
  }
}

// Counts how often its height is calculated.
class Counter : public UiComponent, public ILayoutElement {
 public:
  void CalculateLayoutInputVertical() override { ++Count; }
  int Count = 0;
};

TEST_F(LayoutTest, UnchangedLayoutsAreNotCalculatedAgain) {
  _frame->Object().Add<VerticalLayoutGroup>();
  RectTransform& child = Make("child");
  auto& counter = child.Object().Add<Counter>();
  _runtime.Step(0.1);
  EXPECT_EQ(counter.Count, 1);
  _runtime.Step(0.1);
  EXPECT_EQ(counter.Count, 1);
  child.SetSize({10, 10});
  _runtime.Step(0.1);
  EXPECT_EQ(counter.Count, 2);
  child.SetSize({20, 10});
  // Rebuild counts as the one calculation for this change. The step after it must not add another,
  // so the count goes from 2 to 3 and not to 4.
  Layout::Current().Rebuild(*_frame);
  _runtime.Step(0.1);
  EXPECT_EQ(counter.Count, 3);
}

}  // namespace
}  // namespace Platform
