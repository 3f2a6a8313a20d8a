/*
 * Checks the small building blocks that the battle engine rests on: points, directions, colors,
 * number helpers, the error hook, counted references and lists of handlers. The tests don't depend
 * on each other, but the error hook is global, so its test has to put the old one back.
 */
#include <gtest/gtest.h>

#include <stdexcept>
#include <string>
#include <vector>

#include "battle/engine/core/debug.h"
#include "battle/engine/core/direction.h"
#include "battle/engine/core/element_color.h"
#include "battle/engine/core/handlers.h"
#include "battle/engine/core/math_extension.h"
#include "battle/engine/core/point2int.h"
#include "battle/engine/core/shared.h"

namespace Brannick::Core::Battle {
namespace {

TEST(ValueTypesTest, Points) {
  EXPECT_EQ(Point2Int({3, 5}).ToString(), "(3;5)");
  EXPECT_NE(Point2Int({1, 2}), Point2Int({2, 1}));
  EXPECT_EQ(Point2Int({1, 2}).GetHashCode(), 1 ^ 8);
  EXPECT_EQ(Point2Int::Distance({0, 0}, {3, 4}), 5.0f);
  // The difference of 4294967294 doesn't fit into 32 bits, so the distance has to be computed with
  // a wider type.
  EXPECT_EQ(Point2Int::Distance({-2147483647, 0}, {2147483647, 0}), 4294967294.0f);
}

TEST(ValueTypesTest, DirectionsAndColours) {
  using enum Direction;
  Point2Int around;
  // Three steps up and two down leave one up, and one right and two left leave one left. Up lowers
  // Y, so the walk ends at (-1;-1), which is also the offset of UpLeft.
  for (const Direction direction : {Up, Right, Down, Down, Left, Left, Up, Up})
    around = around + DirectionExtensions::DirectionOffset(direction);
  EXPECT_EQ(around, (Point2Int{-1, -1}));
  EXPECT_EQ(DirectionExtensions::DirectionOffset(UpLeft), around);
  EXPECT_THROW(DirectionExtensions::DirectionOffset(Direction{8}), std::out_of_range);

  std::string letters;
  for (const ElementColor color : ElementColorExtensions::AllColors)
    letters += ElementColorExtensions::ColorToStringId(color);
  EXPECT_EQ(letters, "RGYBP");
  // The message matters here as well as the type, so the exception is caught by hand.
  try {
    ElementColorExtensions::ColorToStringId(ElementColor{7});
    FAIL();
  } catch (const std::out_of_range& error) {
    EXPECT_STREQ(error.what(), "UNKNOWN COLOR: 7");
  }
}

TEST(ValueTypesTest, Numbers) {
  using namespace MathExtension;
  // The tolerance grows with the numbers: at a million, a difference of 0.5 is accepted and 2 is
  // not. Near zero a tiny difference still counts as equal.
  EXPECT_TRUE(Approximately(1e6, 1e6 + 0.5));
  EXPECT_FALSE(Approximately(1e6, 1e6 + 2));
  EXPECT_TRUE(Approximately(0.0, 1e-50));
  // These are neighbouring floats, so the float version tells apart even the smallest step at 1.
  EXPECT_FALSE(Approximately(1.0f, 1.0000001f));
  EXPECT_TRUE(Approximately(1.5f, 1.5f));
  EXPECT_EQ(Clamp(7, 0, 5), 5);
  // Maps 1 from the range 0 to 3 onto 10 to 20: 10 + 10 / 3 is 13.33, cut to 13.
  EXPECT_EQ(Normalize(10, 20, 1, 0, 3), 13);
}

TEST(ValueTypesTest, ErrorsReachTheHookWithTheirLines) {
  const Debug::ErrorHook before = Debug::LogErrorDelegate();
  std::vector<std::string> logged;
  Debug::LogErrorDelegate() = [&](std::string_view message, std::span<const std::string> lines) {
    logged.emplace_back(message);
    logged.insert(logged.end(), lines.begin(), lines.end());
  };
  Debug::LogError("broken", std::vector<std::string>{"here"});
  // Without a hook, an error is dropped silently, so "unheard" must not appear in the list.
  Debug::LogErrorDelegate() = nullptr;
  Debug::LogError("unheard");
  Debug::LogErrorDelegate() = before;
  EXPECT_EQ(logged, (std::vector<std::string>{"broken", "here"}));
}

// Counts its living instances in a variable of the test, which has to outlive them.
struct Counted : Shared {
  explicit Counted(int& alive) : alive(alive) { ++alive; }
  ~Counted() override { --alive; }
  int& alive;
};

TEST(ValueTypesTest, SharedObjectsLiveAsLongAsTheyAreHeld) {
  int alive = 0;
  Ref<Counted> first = New<Counted>(alive);
  Counted* const plain = first.get();
  // A second reference made from the plain pointer shares the count with the first, so the object
  // survives when the first one is cleared.
  Ref<Shared> second = Ref<Counted>(plain);
  first = nullptr;
  EXPECT_EQ(alive, 1);
  // Assigning a reference to itself, or to a new one for the same object, must not release the
  // object in between.
  second = second;
  second = Ref<Shared>(second.get());
  EXPECT_EQ(alive, 1);
  second = nullptr;
  EXPECT_EQ(alive, 0);
}

struct Listener {
  void OnFirst(int value) {
    heard += value;
    // Remove gets a newly made handler, so handlers are compared by their method and object. This
    // runs while Raise is still going through the list.
    handlers.Remove(Handler<int>::Of<&Listener::OnFirst>(this));
  }
  void OnSecond(int value) { heard += 10 * value; }

  Handlers<int> handlers;
  int heard = 0;
};

TEST(ValueTypesTest, AHandlerMayRemoveItself) {
  Listener listener;
  listener.handlers.Add(Handler<int>::Of<&Listener::OnFirst>(&listener));
  listener.handlers.Add(Handler<int>::Of<&Listener::OnSecond>(&listener));
  listener.handlers.Raise(1);
  listener.handlers.Raise(1);
  // The first call adds 1 and 10. OnFirst has then removed itself without OnSecond being skipped,
  // so the second call adds only 10.
  EXPECT_EQ(listener.heard, 21);
}

}  // namespace
}  // namespace Brannick::Core::Battle
