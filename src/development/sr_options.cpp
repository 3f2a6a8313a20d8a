/*
 * Builds the table of developer options and turns every read or use of an option into a console
 * command line. No option value is stored here. Read asks the console and interprets its answer.
 * Use reads the current state where the next value depends on it, completes the command line, runs
 * it and then raises PropertyChanged.
 */
#include "development/sr_options.h"

#include <algorithm>
#include <array>
#include <vector>

#include "data/root/network_settings.h"
#include "development/console_commands.h"

namespace Brannick::Development {
namespace {

using Option = SROptions::Option;

std::vector<Option> SortedOptions() {
  using enum SROptions::Kind;
  // The options hold string views, so their texts must outlive the table; literals do. A space in
  // a command has a meaning: Read takes the text after it as the value that counts as on.
  std::vector<Option> options = {
      {"Local data", "ResetAll", Action, "localdata.reset-all"},
      {"Local data", "ResetPlayer", Action, "localdata.reset-player"},
      {"App control", "Reload", Action, "app.reload"},
      {"App control", "Shutdown", Action, "app.shutdown"},
      {"App control", "Exception", Action, "app.throw-exception"},
      {"App control", "ExceptionInBehaviour", Action, "app.throw-exception-in-behaviour"},
      {"App control", "ExceptionInThread", Action, "app.throw-exception-in-thread"},
      {"App control", "ExceptionInThreadPool", Action, "app.throw-exception-in-thread-pool"},
      {"App control", "ExceptionInInstantiate", Action, "app.throw-exception-in-instantiate"},
      {"App control", "ExceptionInNetworkResponse", Action,
       "app.throw-exception-in-network-response"},
      {"App control", "ReloadOnError", Switch, "app.reloading-enabled"},
      {"Netoworking", "OfflineMode", Switch, "net.offline_mode"},
      {"Netoworking", "Server", Choice, "net.server"},
      {"Debugging", "ShowDebugInfoOnLabels", Switch, "debug.show-info-on-labels"},
      {"Debugging", "LogVerboseMode", Switch, "debug.log-verbose-mode"},
      {"Debugging", "DevInfo", Switch, "debug.show-dev-info"},
      {"Debugging", "LocalizationTestMode", Switch, "debug.localization-test"},
      {"Debugging", "FakeBuy", Switch, "store.fake"},
      {"Debugging", "PerformanceModeEnabled", Switch, "perf.mode"},
      {"Debugging", "DebugInitialAssets", Switch, "debug.debug-init-assets"},
      {"Utilities", "ShowDrafts", Action, "drafts.show", "", 200},
      {"Utilities", "ShowAccounts", Action, "account.show", "", 200},
      {"Audio", "AudioEnabled", Switch, "audio.enabled", "", 501},
      {"Audio", "FmodOverlay", Switch, "audio.fmod-overlay", "", 502},
      {"Quality", "Quality100", Switch, "perf.quality Quality100", "100%", 801},
      {"Quality", "Quality75", Switch, "perf.quality Quality75", "75%", 802},
      {"Quality", "Quality50", Switch, "perf.quality Quality50", "50%", 803},
      {"Quality", "QualityBasedOnRam", Action, "perf.quality.reset", "Based on RAM", 805},
      {"Quality", "FakeRam", Number, "perf.ram", "RAM [MB]", 806},
      {"Quality", "ResetRam", Action, "perf.ram.reset", "Reset RAM", 807},
      {"Console", "OpenConsole", Action, "console.open", "OPEN CONSOLE", 1001},
  };
  // The sort is stable, so options with equal Sort values keep the order of this table. Options
  // without a number have 0 and come first, before ShowDrafts with 200.
  std::ranges::stable_sort(options, {}, &Option::Sort);
  return options;
}

std::string Ask(std::string_view line) {
  return ConsoleCommands::Current().Execute(std::string(line));
}

}  // namespace

SROptions& SROptions::Current() {
  static SROptions options;
  return options;
}

std::span<const Option> SROptions::All() const {
  // Built and sorted on the first call. The returned span points into this static vector, so it
  // stays valid between calls.
  static const std::vector<Option> options = SortedOptions();
  return options;
}

std::string SROptions::Read(const Option& option) const {
  // Reading a value executes its command. Without this exit, reading an option such as Shutdown
  // would carry it out.
  if (option.Is == Kind::Action) return "";
  // The quality switches share the command `perf.quality`, followed by a quality. A switch is on if
  // the command returns this quality.
  const size_t value = option.Command.find(' ');
  if (value == option.Command.npos) return Ask(option.Command);
  // For "perf.quality Quality75" the space is at index 12: the console gets "perf.quality", and
  // the switch is on if the answer is exactly "Quality75".
  return Ask(option.Command.substr(0, value)) == option.Command.substr(value + 1) ? "true"
                                                                                  : "false";
}

std::string SROptions::Use(const Option& option) {
  std::string line(option.Command);
  // The space at the end of the prefix matters: it keeps out "perf.quality.reset", which is an
  // action and has to run each time.
  const bool isQuality = option.Command.starts_with("perf.quality ");
  // Choosing the current quality again does nothing, because one quality must always be on.
  if (isQuality && Read(option) == "true") return "";
  // Quality switches already carry their argument. For the others, any answer except "true" counts
  // as off, so "net.offline_mode" is sent with " off" after "true" and with " on" otherwise.
  if (option.Is == Kind::Switch && !isQuality) {
    line += Read(option) == "true" ? " off" : " on";
  } else if (option.Is == Kind::Choice) {
    // Every Choice steps through the server types, so a Choice with other values would need its
    // own list here.
    const auto& servers = Base::kEnumEntries<Data::ServerType>;
    const auto current = std::ranges::find(servers, Read(option), &Base::EnumEntry::name);
    // Wraps around: with the entries A, B and C, B leads to C and C leads to A. An answer that
    // matches no entry also leads to A. The list must not be empty, because the result is
    // dereferenced.
    const auto next = current == servers.end() ? servers.begin() : current + 1;
    line.append(" ").append((next == servers.end() ? servers.begin() : next)->name);
  }
  std::string answer = Ask(line);
  // Comes after the command, so that a listener that calls Read gets the new value. It is raised
  // for actions too.
  OnPropertyChanged(option.Name);
  // Selecting one quality changes the state of another switch, and the RAM options are in this
  // category as well, so all three switches are announced again.
  if (option.Category == "Quality") UpdateQualities();
  return answer;
}

void SROptions::UpdateQualities() {
  for (const std::string_view name : {"Quality100", "Quality75", "Quality50"})
    OnPropertyChanged(name);
}

}  // namespace Brannick::Development
