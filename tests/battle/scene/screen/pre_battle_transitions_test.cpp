/*
 * Runs the transitions of a controller on a small object tree and checks where its panels end up
 * and which callbacks are called. The fixture builds the tree from a text template, with one panel
 * that is moved and one that is faded. Callbacks add a word to a shared list, and the driver moves
 * time forward, so a test starts transitions, advances, and then reads the list and the panels.
 */
#include "battle/scene/screen/pre_battle_transitions.h"

#include <gtest/gtest.h>

#include "platform/content/content.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"
#include "tests/support/platform/test_driver.h"

namespace Brannick::BattleScene {
namespace {

struct TransitionsTest : testing::Test {
  TransitionsTest() { Controller.Init(Tables::LevelType::Tower, false); }
  Platform::RectTransform& Part(std::string_view name) {
    return *Driver.Find(name)->Transform().AsRectangle();
  }
  PreBattleTransitionsController::Action Note(std::string what) {
    // The text is captured by value, because the callback runs long after the argument of Note is
    // gone.
    return {&Life, [this, what] { Heard.push_back(what); }};
  }

  // Members are initialized in this order: Driver needs Runtime, and the template is instantiated
  // after both.
  Platform::Runtime Runtime;
  Platform::TestDriver Driver{Runtime};
  PreBattleTransitionsController& Controller = *Platform::Template::Read(R"(object "Screen" {
        RectTransform {}
        PreBattleTransitionsController {
          _outOfPreBattlePanelsToAnimate: [{
            _animatePosition: true _rectangle: "./List"
            _defaultStartPosition: (0, 0) _defaultEndPosition: (0, -300)
            _customPositionTransitions: [{ Type: Tower Start: (10, 0) End: (10, -500) }]
          }]
          _teamEditPanelsToAnimate: [{ _animateAlpha: true _canvasGroup: "./Team" }]
        }
        object "List" { RectTransform {} }
        object "Team" { RectTransform {} CanvasGroup {} }
      })",
                                                                         "Screen")
                                                    ->Instantiate(&Platform::Canvas::Create())
                                                    .Get<PreBattleTransitionsController>();
  struct : Base::Living {
  } Life;
  std::vector<std::string> Heard;
};

TEST_F(TransitionsTest, LevelTypesCanHaveTheirOwnPositions) {
  // Init was given Tower, so the panel already stands at the Start of the Tower entry, not at the
  // default (0, 0).
  EXPECT_EQ(Part("List").AnchoredPosition(), (Platform::Vector2{10, 0}));
  Controller.TransitionOutOfPreBattle(Note("out"));
  // While a transition runs, a transition into the fight waits until it has ended. All other new
  // transitions are dropped.
  Controller.TransitionIntoBattle(Note("fight"));
  Controller.TransitionIntoTeamEdit(Note("edit"));
  EXPECT_TRUE(Heard.empty());
  Driver.Advance(1);
  // "edit" is missing because its transition was dropped, and one step of time is enough for the
  // running and the waiting transition.
  EXPECT_EQ(Heard, (std::vector<std::string>{"out", "fight"}));
  EXPECT_EQ(Part("List").AnchoredPosition(), (Platform::Vector2{10, -500}));
  Controller.TransitionIntoTeamEdit({});
  Driver.Advance(1);
  EXPECT_EQ(Driver.Find("Team")->Get<Platform::CanvasGroup>()->Alpha(), 1);
  Controller.TransitionOutOfTeamEdit({});
  Driver.Advance(1);
  EXPECT_EQ(Driver.Find("Team")->Get<Platform::CanvasGroup>()->Alpha(), 0);
}

}  // namespace
}  // namespace Brannick::BattleScene
