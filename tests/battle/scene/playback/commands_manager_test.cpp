/*
 * Checks how the commands manager hands records of battle events to its listeners, and when it
 * goes on to the next record. Two views subscribe to the same three record types and write what
 * they hear into one shared list, so the order of calls shows across both. A test plays a list
 * through the external or the internal entry, confirms blocking records by hand, and steps the
 * driver so that the manager can continue. The callback given to Init counts finished playbacks.
 */
#include "battle/scene/playback/commands_manager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "battle/engine/core/battle_commands.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "tests/support/platform/test_driver.h"

namespace Brannick::BattleScene {
namespace {

using Battle::CommandLast;
using Battle::CommandLose;
using Battle::CommandNone;
using Battle::CommandWin;
using testing::ElementsAre;

// A listener that notes which records of battle events it receives. It blocks the queue of records
// if `IsBlocking` is true.
struct View : Base::Living {
  bool OnNone(const CommandNone&) { return Hear("none"); }
  bool OnLast(const CommandLast&) {
    Hear("last");
    return false;
  }
  bool OnWin(const CommandWin&) {
    // Unsubscribes from within its own call, so the listeners of this record change while the
    // record is still being handed out.
    Commands->RemoveListener<CommandWin>({this, &View::OnWin});
    return Hear("win");
  }
  bool Hear(const std::string& what) {
    Heard->push_back(Name + what);
    return IsBlocking;
  }

  std::string Name;
  std::vector<std::string>* Heard = nullptr;
  VanticCommandsManager* Commands = nullptr;
  bool IsBlocking = false;
};

struct CommandsManagerTest : testing::Test {
  CommandsManagerTest() {
    Commands.Init({&Life, [this] { ++Finished; }});
    for (View* const view : {&First, &Second}) {
      view->Heard = &Heard;
      view->Commands = &Commands;
      Commands.AddListener<CommandNone>({view, &View::OnNone});
      Commands.AddListener<CommandLast>({view, &View::OnLast});
      Commands.AddListener<CommandWin>({view, &View::OnWin});
    }
    First.Name = "1 ";
    Second.Name = "2 ";
  }
  template <class... Records>
  static Battle::Ref<Battle::CommandList> Listed() {
    // The fold below adds one record per type argument, from left to right.
    const auto list = Battle::CommandList::New();
    (list->Add(Battle::NewCommand<Records>(1)), ...);
    return list;
  }

  Platform::Runtime Runtime;
  Platform::TestDriver Driver{Runtime};
  VanticCommandsManager& Commands =
      Platform::GameObject::Create("Commands").Add<VanticCommandsManager>();
  struct : Base::Living {
  } Life;
  View First, Second;
  std::vector<std::string> Heard;
  int Finished = 0;
};

TEST_F(CommandsManagerTest, WaitsForAllBlockingListeners) {
  First.IsBlocking = Second.IsBlocking = true;
  EXPECT_TRUE(Commands.PlayExternalCommands(*Listed<CommandNone, CommandLast>()));
  // This list arrives while the first one is blocked, so its record has to wait in the queue,
  // where ContainsCommand finds it.
  EXPECT_TRUE(Commands.PlayExternalCommands(*Listed<CommandLose>()));
  EXPECT_TRUE(Commands.ContainsCommand<CommandLose>());
  Driver.Step(3);
  // One of two confirmations is not enough: even after three more steps, "last" has not been
  // heard.
  Commands.ConfirmOfCommandExecution<CommandNone>({&First, &View::OnNone});
  Driver.Step(3);
  EXPECT_THAT(Heard, ElementsAre("1 none", "2 none"));
  EXPECT_EQ(Finished, 0);
  Commands.ConfirmOfCommandExecution<CommandNone>({&Second, &View::OnNone});
  Driver.Step();
  EXPECT_THAT(Heard, ElementsAre("1 none", "2 none", "1 last", "2 last"));
  EXPECT_EQ(Finished, 1);
  EXPECT_FALSE(Commands.IsPlayingCommands());
}

TEST_F(CommandsManagerTest, PlaysNonBlockingRecordsAtOnce) {
  // Nothing blocks, so the whole list is played within the call, which returns false. No step of
  // the driver is needed.
  EXPECT_FALSE(Commands.PlayExternalCommands(*Listed<CommandNone, CommandLose, CommandLast>()));
  EXPECT_THAT(Heard, ElementsAre("1 none", "2 none", "1 last", "2 last"));
  EXPECT_EQ(Finished, 1);
}

TEST_F(CommandsManagerTest, CallsEachListenerOnceEvenIfOneUnsubscribes) {
  Commands.PlayInternalCommands(*Listed<CommandWin>());
  EXPECT_THAT(Heard, ElementsAre("1 win", "2 win"));
}

TEST_F(CommandsManagerTest, OneConfirmationReleasesBothQueues) {
  First.IsBlocking = true;
  Commands.PlayExternalCommands(*Listed<CommandNone>());
  // Both queues now wait for the same listener and the same record type.
  Commands.PlayInternalCommands(*Listed<CommandNone>());
  Commands.ConfirmOfCommandExecution<CommandNone>({&First, &View::OnNone});
  Driver.Step();
  EXPECT_FALSE(Commands.IsPlayingCommands());
}

TEST_F(CommandsManagerTest, LeaveStopsAPlaybackThatBeganWhenTheLastOneFinished) {
  Commands.Init({&Life, [this] {
                   // Only the first finish starts another playback. Its record blocks, so the
                   // outer call returns true although CommandLast itself does not block.
                   if (++Finished == 1) Commands.PlayExternalCommands(*Listed<CommandNone>());
                 }});
  First.IsBlocking = true;
  EXPECT_TRUE(Commands.PlayExternalCommands(*Listed<CommandLast>()));
  Commands.Leave();
  Driver.Step(2);
  EXPECT_EQ(Finished, 1);
}

TEST_F(CommandsManagerTest, LeaveDropsRemainingRecords) {
  First.IsBlocking = true;
  Commands.PlayExternalCommands(*Listed<CommandNone, CommandLast>());
  Commands.Leave();
  // Between Leave and the next Init, a list is dropped: "last" is missing from what was heard.
  EXPECT_FALSE(Commands.PlayExternalCommands(*Listed<CommandLast>()));
  Commands.Init({&Life, [this] { ++Finished; }});
  Driver.Step(2);
  EXPECT_THAT(Heard, ElementsAre("1 none", "2 none"));
  EXPECT_FALSE(Commands.IsPlayingCommands());
}

}  // namespace
}  // namespace Brannick::BattleScene
