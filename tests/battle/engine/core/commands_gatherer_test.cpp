/*
 * Checks the list in which a battle records its commands: how ids are given out, where commands
 * are inserted, how they are found by type and how nested lists are kept and printed. The last
 * test covers the multiplier for combos of bombs, which needs no gatherer.
 */
#include "battle/engine/core/commands_gatherer.h"

#include <gtest/gtest.h>

#include <vector>

#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/combo_multiplier.h"
#include "battle/engine/core/grid_commands.h"
#include "battle/engine/core/item_commands.h"

namespace Brannick::Core::Battle {
namespace {

std::vector<std::uint64_t> Ids(const CommandList& commands) {
  std::vector<std::uint64_t> ids;
  for (const Ref<ICommand>& command : commands)
    ids.push_back(command->CommandId());
  return ids;
}

using IdList = std::vector<std::uint64_t>;

TEST(CommandsGathererTest, IdsAreNotResetBetweenActions) {
  CommandsGatherer gatherer;
  EXPECT_EQ(gatherer.Record<CommandWin>().CommandId(), 1u);
  // The list handed out here has to keep its contents when the gatherer is cleared.
  const Ref<CommandList> kept = gatherer.GetCommands();
  gatherer.Clear();
  // The id goes on to 2, so records from before and after Clear can't be confused.
  EXPECT_EQ(gatherer.Record<CommandLast>().CommandId(), 2u);
  EXPECT_EQ(Ids(*kept), IdList{1});
  EXPECT_TRUE((*kept)[0].Is<CommandWin>());
}

TEST(CommandsGathererTest, InsertsAfterARecord) {
  CommandsGatherer gatherer;
  const ICommand& first = gatherer.Record<CommandStartGridActions>();
  const ICommand& last = gatherer.Record<CommandEndGridActions>();
  // Create uses up an id, here 3, but doesn't put the command into the list.
  const Ref<CommandLast> elsewhere = gatherer.Create<CommandLast>();
  gatherer.InsertCommandAfter(gatherer.Create<CommandWin>(), &first);
  gatherer.InsertCommandAfter(gatherer.Create<CommandWin>(), &last);
  gatherer.InsertCommandAfter(gatherer.Create<CommandWin>(), nullptr);
  gatherer.InsertCommandAfter(gatherer.Create<CommandWin>(), elsewhere.get());
  // The inserted commands have the ids 4 to 7. Numbers 4 and 5 follow their records, and 6 goes to
  // the end because it has no record to follow. Number 7 is dropped, since the command it should
  // follow isn't in the list.
  EXPECT_EQ(Ids(gatherer.Commands()), (IdList{1, 4, 2, 5, 6}));
}

TEST(CommandsGathererTest, DerivedRecordsCountAsTheirBase) {
  CommandsGatherer gatherer;
  const Ref<CommandList> chained = CommandList::New();
  gatherer.Record<CommandDestroyItem>(nullptr, Point2Int{1, 2});
  gatherer.Record<CommandRotateDiodeBomb>(nullptr, Point2Int{3, 4}, true, chained);
  gatherer.Record<CommandCreateItem>(nullptr, Point2Int{}, false, true);

  const List<Ref<CommandDestroyItem>> destroyed = gatherer.GetCommands<CommandDestroyItem>();
  ASSERT_EQ(destroyed.size(), 2u);
  // A record made without a chained list has an empty one, not null.
  EXPECT_TRUE(destroyed[0]->ChainedCommands->IsEmpty());
  EXPECT_EQ(&destroyed[1]->Class(), &CommandRotateDiodeBomb::kClass);
  // A search by type also returns derived records: all three are grid commands, two destroy an
  // item, and one is exactly a CommandRotateDiodeBomb.
  EXPECT_EQ(gatherer.GetCommands<ICommandGrid>().size(), 3u);
  EXPECT_EQ(gatherer.GetCommands<CommandRotateDiodeBomb>().size(), 1u);

  // The record refers to the list `chained`, so it also contains what is added to the list later.
  gatherer.RecordInto<CommandChangeComboMultiplier>(*chained, 2, 1.75);
  // Chained commands take their ids from the same counter, so this one comes after the three
  // records above.
  EXPECT_EQ(Ids(*destroyed[1]->ChainedCommands), IdList{4});
  // A missing item is printed as none, and chained commands follow on indented lines.
  EXPECT_EQ(destroyed[1]->ToString(),
            "CommandRotateDiodeBomb Items:[none] Position:(3;4) IsBlockingAnimation:true\n"
            "  CommandChangeComboMultiplier ComboNumber:2 Value:1.750000");

  // A record can also be created without a gatherer.
  EXPECT_EQ(NewCommand<CommandLog>(0, "hello", CommandLog::Level::Warning)->ToString(),
            "CommandLog Log:hello ImportanceLevel:1");
}

TEST(CommandsGathererTest, EveryBombAfterTheFirstRaisesTheMultiplier) {
  ComboMultiplier combo(0.5, 0.25);
  std::vector<double> values = {combo.GetComboMultiplier()};
  for (int i = 0; i < 3; ++i) {
    combo.IncrementComboMultiplier();
    values.push_back(combo.GetComboMultiplier());
  }
  // The multiplier is 1 + 0.5 before and after the first bomb, and each further bomb adds 0.25.
  // These fractions are exact in binary, so the doubles can be compared with ==.
  EXPECT_EQ(values, (std::vector<double>{1.5, 1.5, 1.75, 2.0}));
  EXPECT_EQ(combo.GetComboNumber(), 3);
  combo.ResetComboMultiplier();
  EXPECT_EQ(combo.GetComboMultiplier(), 1.5);
}

}  // namespace
}  // namespace Brannick::Core::Battle
