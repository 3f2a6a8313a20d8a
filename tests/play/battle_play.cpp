// Plays random battles and checks that they keep to the rules. A seed decides everything in a
// battle.
//   battle_play                 the battles of every test run
//   battle_play 1000000         a million battles, from seed 1
//   battle_play 1000 5000       a thousand battles, from seed 5000
//   battle_play --seed 77       one battle, printing all that happens in it
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <iostream>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/number_text.h"
#include "tests/play/random_battle.h"
#include "tests/play/referee.h"
#include "tests/support/battle/recorded_log.h"
#include "tests/support/battle/test_grid.h"

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/common_interface_defs.h>
#endif

namespace Brannick::Core::Battle {
namespace {

constexpr std::int32_t kBattlesOfTestRun = 2000;
constexpr int kActions = 30;
// One battle in this many is played again from its recorded moves.
constexpr std::int32_t kReplayInterval = 10;

std::int32_t playedSeed = 0;

void TellSeed() {
  std::fprintf(stderr, "\nseed %d, see it again with: battle_play --seed %d\n", playedSeed,
               playedSeed);
}

void TellSeedOfCrashes() {
  for (const int signal : {SIGSEGV, SIGABRT, SIGFPE}) {
    std::signal(signal, [](int number) {
      TellSeed();
      std::signal(number, SIG_DFL);
      std::raise(number);
    });
  }
#ifdef __SANITIZE_ADDRESS__
  __sanitizer_set_death_callback(TellSeed);
#endif
}

std::string Write(const CommandList& commands) {
  std::string text;
  for (const Ref<ICommand>& command : commands)
    text += command->ToString() + '\n';
  return text;
}

// Returns whether a battle may log this line.
bool IsExpected(const std::string& line) {
  return line.starts_with("NotImplementedException ") ||
         line.starts_with("BlockingProjectiles, can't remove item") ||
         line.starts_with("Triggers keep triggering each other");
}

// Plays the recorded moves in a second battle, in which the same must happen after each move.
// Returns the first difference, or an empty string.
std::string FindDifference(RandomBattle& first, const std::map<std::size_t, std::string>& texts) {
  RandomBattle second(playedSeed);
  for (std::size_t i = 0; i < first.Moves().size(); ++i) {
    const std::string text = Write(*second.Repeat(first.Moves()[i]));
    const auto expected = texts.find(i);
    if (expected == texts.end() || expected->second == text) continue;
    return "move " + std::to_string(i) + " differs when it is played again:\n" + expected->second +
           "but then:\n" + text;
  }
  return "";
}

// Plays the battle with this seed. Returns what went wrong, or an empty string.
std::string Play(std::int32_t seed, bool isShown) {
  playedSeed = seed;
  const RecordedLog log;
  RandomBattle battle(seed);
  Referee referee(battle);
  std::map<std::size_t, std::string> texts;  // what happened in each move, by its number
  const bool isRepeated = isShown || seed % kReplayInterval == 0;
  for (int action = 0; action < kActions; ++action) {
    const std::size_t moves = battle.Moves().size();
    const Ref<CommandList> commands = battle.PlayAnything();
    if (isShown) {
      std::cout << "--- action " << action << '\n'
                << Write(*commands) << Picture(battle.grid) << std::endl;
    }
    if (isRepeated && battle.Moves().size() > moves && !commands->IsEmpty()) {
      texts[battle.Moves().size() - 1] = Write(*commands);
    }
    std::string fault = referee.FindFault(*commands);
    for (const std::string& line : log.lines) {
      if (!IsExpected(line)) fault = "logged: " + line;
    }
    if (!fault.empty()) return "action " + std::to_string(action) + ": " + fault;
  }
  return isRepeated ? FindDifference(battle, texts) : "";
}

bool PlayAndTell(std::int32_t seed, bool isShown) {
  const std::string fault = Play(seed, isShown);
  if (fault.empty()) return true;
  std::cerr << fault;
  TellSeed();
  return false;
}

int ShowOne(std::int32_t seed) {
  return PlayAndTell(seed, true) ? 0 : 1;
}

int PlayMany(std::int32_t battles, std::int32_t first) {
  for (std::int32_t i = 0; i < battles; ++i) {
    if (!PlayAndTell(first + i, false)) return 1;
  }
  std::cout << battles << " battles played by the rules\n";
  return 0;
}

int Run(const std::vector<std::string>& arguments) {
  const bool isOneShown = arguments.size() == 2 && arguments[0] == "--seed";
  std::vector<std::int32_t> numbers;
  for (std::size_t i = isOneShown ? 1 : 0; i < arguments.size(); ++i) {
    const std::optional<std::int32_t> number = Base::ParseWhole<std::int32_t>(arguments[i]);
    if (!number) {
      std::cerr << "usage: battle_play [BATTLES [FIRST SEED]] or battle_play --seed SEED\n";
      return 2;
    }
    numbers.push_back(*number);
  }
  TellSeedOfCrashes();
  if (isOneShown) return ShowOne(numbers[0]);
  return PlayMany(numbers.empty() ? kBattlesOfTestRun : numbers[0],
                  numbers.size() < 2 ? 1 : numbers[1]);
}

}  // namespace
}  // namespace Brannick::Core::Battle

int main(int count, char** arguments) {
  return Brannick::Core::Battle::Run({arguments + 1, arguments + count});
}
