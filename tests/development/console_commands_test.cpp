/*
 * Runs typed lines through a console and compares the answers, which carry both results and error
 * messages. The parameter types of a registered function decide how its arguments are read, so the
 * fixture's two commands cover optional, enum, number and text arguments. Further tests cover
 * completion, a handler that sees lines first, and the game's own shared console.
 */
#include "development/console_commands.h"

#include <gmock/gmock.h>

using namespace Brannick::Development;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

enum class Side { Left, Right };
// Is found through the type of its argument, so it has to be in the same namespace as `Side`.
constexpr auto EnumNames(Side) {
  return std::to_array<Base::EnumEntry>({{Side::Left, "Left"}, {Side::Right, "Right"}});
}

class ConsoleCommandsTest : public testing::Test {
 protected:
  ConsoleCommandsTest() {
    Console.Add("test.", {{"mode",
                           [this](std::optional<bool> value) {
                             // Without an argument the value is only read. The answer is the
                             // current value in both cases.
                             if (value) _mode = *value;
                             return _mode;
                           }},
                          {"go", [](Side side, uint8_t steps, std::string name) {
                             return Base::EnumText(side) + std::to_string(steps) + name;
                           }}});
  }

  ConsoleCommands Console;

 private:
  bool _mode = false;
};

TEST_F(ConsoleCommandsTest, ReadAndSetValuesAndReportErrors) {
  // The lines run in this order on one console: the second sets the mode that the third reads. 256
  // is refused because `steps` is a `uint8_t`, which ends at 255.
  const std::pair<std::string, std::string> lines[] = {
      {"test.mode", "false"},
      {"TEST.mode on", "true"},
      {"test.mode", "true"},
      {"test.go right 7 \"two words\"", "Right7two words"},
      {"  ", ""},
      {"test.mode maybe", "'maybe' is neither on nor off"},
      {"test.go up 7 x", "'up' must be one of <Left/Right>"},
      {"test.go left 256 x", "'256' isn't a valid number here"},
      {"test.go left 7", "Missing: <text>"},
      {"test.go left 7 x y", "Too many arguments: y"},
      {"test.go left 7 \"x", "A quotation mark is missing"},
      {"test", "There is no command test"},
  };
  for (const auto& [line, answer] : lines)
    EXPECT_EQ(Console.Execute(line), answer) << line;
}

TEST_F(ConsoleCommandsTest, AreCompletedAndCanBeHandledElsewhere) {
  EXPECT_THAT(Console.Complete("Test."),
              ElementsAre("test.go <Left/Right> <number> <text>", "test.mode [on/off]"));
  // Returning true means that the line is handled, which gives an empty answer. Other lines go on
  // to the commands.
  Console.SetHandler([](const std::string& line) { return line.starts_with('.'); });
  EXPECT_EQ(Console.Execute(".anything"), "");
  EXPECT_THAT(Console.Execute("anything"), HasSubstr("no command"));
}

// All commands of the game are registered, but do nothing without a running game.
TEST(GameCommandsTest, DoNothingWithoutAGame) {
  auto& console = ConsoleCommands::Current();
  EXPECT_THAT(console.Complete("perf.mode"), ElementsAre("perf.mode [on/off]"));
  EXPECT_EQ(console.Execute("localdata.reset-all"), "");
  // The answer is the part behind the last slash of the branch.
  EXPECT_EQ(console.Execute("drafts.from-branch feature/heroes/new"), "new");
}

}  // namespace
