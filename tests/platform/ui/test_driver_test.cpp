/*
 * Checks the driver that uses a canvas in place of a player: taps that are refused with a reason,
 * a text picture of what is visible, running until nothing moves, and test failures for unexpected
 * log lines. The tests build small scenes with the Make functions of the fixture, change one thing
 * at a time and compare the exact words of the driver. Scenes build up within a test, so a state
 * has to be undone before the next reason can show.
 */
#include "tests/support/platform/test_driver.h"

#include <gmock/gmock.h>
#include <gtest/gtest-spi.h>

#include "platform/animation/tweens.h"
#include "platform/device/log.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/slider.h"
#include "platform/ui/toggle.h"
#include "ui_fixture.h"

namespace Platform {
namespace {

class TestDriverTest : public UiFixture {
 protected:
  // Really taps the thing, so an empty text means that the tap went through.
  std::string Refusal(std::string_view name) { return _driver.Tap(name).message(); }
};

TEST_F(TestDriverTest, SaysWhyAThingCantBeTapped) {
  GameObject& popup = Make("Popup", {-200, -200, 400, 400});
  Button& button = MakeButton("Buy", {-50, -50, 100, 100}, &popup);
  EXPECT_EQ(Refusal("Buy"), "");
  EXPECT_EQ(Refusal("Sell"), "Sell is not there");

  // The button itself stays switched on. The driver has to look at its parents and name the one
  // that is off.
  popup.SetActive(false);
  EXPECT_EQ(Refusal("Buy"), "Buy is not active: Canvas/Popup is switched off");
  popup.SetActive(true);

  button.SetInteractable(false);
  EXPECT_EQ(Refusal("Buy"), "Buy is not interactable");
  button.SetInteractable(true);
  CanvasGroup& group = popup.Add<CanvasGroup>();
  group.SetInteractable(false);
  EXPECT_EQ(Refusal("Popup/Buy"), "Popup/Buy is not interactable, for a group");
  // The group is still not interactable here, so this also shows which of the two reasons is told
  // first.
  group.SetBlocksRayCasts(false);
  EXPECT_EQ(Refusal("Buy"), "Buy can't be touched: a canvas group lets the pointer through");
  // Ends both effects of the group, which would otherwise hide the reasons checked below.
  group.SetEnabled(false);

  // Reaches from -500 to 500 both ways, which is the whole canvas, and is made after the popup, so
  // it lies over the button.
  InvisibleGraphic& blocker = Make<InvisibleGraphic>("Blocker", {-500, -500, 1000, 1000});
  EXPECT_EQ(Refusal("Buy"), "Buy is covered by Canvas/Blocker");
  EXPECT_EQ(Refusal("Blocker"), "Blocker does nothing when it is tapped");
  blocker.Object().Add<Slider>();
  EXPECT_EQ(Refusal("Blocker"), "") << "a slider reacts when it is pressed";
  blocker.SetEnabled(false);

  // Lies directly on the canvas, while the first one is in the popup. A plain name finds both, and
  // an index from 0 chooses one in the order of the message.
  MakeButton("Buy", {100, 100, 20, 20});
  EXPECT_EQ(Refusal("Buy"), "Buy is not the only one: there are Canvas/Popup/Buy and Canvas/Buy");
  EXPECT_EQ(Refusal("Buy[1]"), "");
  // The button is 100 wide, so it now reaches from 550 to 650, past the right edge at 500.
  button.Rectangle().SetAnchoredPosition({600, 0});
  EXPECT_EQ(Refusal("Buy[0]"), "Buy[0] is outside of the screen");
}

TEST_F(TestDriverTest, DescribesTheVisibleScreen) {
  Make<Label>("Title", {-100, 100, 200, 50}).SetText("<b>Shop</b>");
  GameObject& list = Make("List", {-100, -100, 200, 100});
  for (const std::string price : {"10", "20"}) {
    Button& item = MakeButton("Item", {-100, -50, 200, 50}, &list);
    item.SetInteractable(price == "10");
    Make<Label>("Price", {-100, -25, 200, 50}, &item.Object()).SetText(price);
  }
  GameObject& sound = Make("Sound", {100, 300, 20, 20});
  const auto icon = std::make_shared<Sprite>();
  icon->SetName("Speaker");
  sound.Add<Image>().SetSprite(icon);
  sound.Add<Toggle>();
  Make<Slider>("Volume", {0, 200, 100, 20}).SetValue(0.3F);
  // This graphic and the next two must be missing from the dump: one is transparent, one starts at
  // 600, beyond the edge at 500, and one is scaled to nothing.
  Make<Graphic>("Faded", {0, 0, 10, 10}).SetAlpha(0);
  Make<Graphic>("Outside", {600, 0, 10, 10});
  Make<Graphic>("Shrunk", {0, 0, 10, 10}).Transform().SetLocalScale({0, 0, 0});
  EXPECT_EQ(_driver.Dump(),
            "Canvas\n"
            "  Title \"Shop\"\n"
            "  List\n"
            "    Item\n"
            "      Price \"10\"\n"
            "    Item (disabled)\n"
            "      Price \"20\"\n"
            "  Sound \"[Speaker]\" (on)\n"
            "  Volume (30%)\n");
  EXPECT_THAT(_driver.ListOf("List"), testing::ElementsAre("10", "20"));
  EXPECT_EQ(_driver.TextOf("Item[1]/Price"), "20");
  EXPECT_TRUE(_driver.IsOn("Sound"));
  // Two labels have this name, which is no obstacle to this question.
  EXPECT_TRUE(_driver.IsSeen("Price"));
  EXPECT_FALSE(_driver.IsSeen("Faded"));
  EXPECT_THROW(_driver.TextOf("Nothing"), std::invalid_argument);
}

TEST_F(TestDriverTest, IsIdleOnceNothingMoves) {
  Graphic& graphic = Make<Graphic>("Door", {0, 0, 100, 100});
  Tweens::AnchoredX(graphic.Rectangle(), 200, 2);
  EXPECT_TRUE(_driver.RunUntilIdle());
  EXPECT_EQ(graphic.Rectangle().AnchoredPosition().X, 200);
  EXPECT_TRUE(_driver.RunUntil([&] { return _runtime.Time().Time > 3; }));
  // Goes back and forth without end, so only the limit of 2 seconds stops the wait.
  Tweens::AnchoredX(graphic.Rectangle(), 0, 1).SetLoops(Tween::kEndless, Tween::Loop::Return);
  EXPECT_STREQ(_driver.RunUntilIdle(2).message(), "Canvas/Door still changes after 2 seconds");
}

// Has a routine that never ends. The test starts it on the runtime instead of the object, so it
// continues after the object is destroyed.
struct Popup : Component {
  Routine Blink() {
    while (true)
      co_await NextFrame();
  }
};

TEST_F(TestDriverTest, FailsOnUnexpectedLogLinesAndLeftoverRoutines) {
  // "fine" is only a part of the expected line, and that is enough to leave the line out of the
  // failure. The warning was not expected, so it counts like an error.
  EXPECT_NONFATAL_FAILURE(
      {
        _driver.ExpectError("fine");
        Log::Warning("it creaks");
        Log::Error("all is fine");
        Log::Error("broken");
        _driver.Step();
      },
      "logged in frame 1, last:\nWarning: it creaks\nError: broken");
  // The temporary driver is gone at the end of this statement, with its expected line still
  // missing.
  EXPECT_NONFATAL_FAILURE(TestDriver(_runtime).ExpectError("rain"), "never logged: rain");
  Popup& popup = Make<Popup>("Popup", {});
  _runtime.Routines().Start(popup.Blink());
  _driver.Step();
  Destroy(&popup);
  EXPECT_NONFATAL_FAILURE(_driver.Step(), "a routine has outlived its object");
  _driver.ExpectError("running routine");
  _driver.Step();
  // Lines that have already made a test fail can still be read from the log.
  EXPECT_THAT(_driver.TakeLog(), testing::Contains("Error: broken"));
}

}  // namespace
}  // namespace Platform
