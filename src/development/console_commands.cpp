#include "development/console_commands.h"

#include <algorithm>

#include "app/contract/game_master.h"
#include "app/contract/service_locator.h"
#include "base/text.h"

namespace Brannick::Development {
namespace {

std::vector<std::string> SplitWords(std::string_view line) {
  std::vector<std::string> words;
  bool isQuoted = false;
  bool isInWord = false;
  for (const char letter : line) {
    if (letter == '"') {
      isQuoted = !isQuoted;
    } else if (letter == ' ' && !isQuoted) {
      isInWord = false;
      continue;
    }
    if (!isInWord) words.emplace_back();
    isInWord = true;
    if (letter != '"') words.back() += letter;
  }
  if (isQuoted) throw CommandError("A quotation mark is missing");
  return words;
}

}  // namespace

ServiceLocator* Command::FindServices() {
  const IGameMaster* const game = IGameMaster::FindGameMaster();
  return game ? game->ServiceLocator() : nullptr;
}

std::string Command::Join(std::initializer_list<std::string> names) {
  return Base::Join(std::span(names.begin(), names.size()), "");
}

// Optional arguments are shown in square brackets: " <number>" becomes " [number]".
std::string Command::InBrackets(const std::string& name) {
  return " [" + name.substr(2, name.size() - 3) + "]";
}

bool Command::ReadFlag(const std::string& word) {
  for (const std::string_view yes : {"on", "true", "1", "yes"}) {
    if (Base::EqualIgnoringCase(word, yes)) return true;
  }
  for (const std::string_view no : {"off", "false", "0", "no"}) {
    if (Base::EqualIgnoringCase(word, no)) return false;
  }
  throw CommandError("'" + word + "' is neither on nor off");
}

ConsoleCommands& ConsoleCommands::Current() {
  static ConsoleCommands commands;
  return commands;
}

void ConsoleCommands::Add(std::string_view prefix, std::initializer_list<Command> commands) {
  for (Command command : commands) {
    command._name.insert(0, prefix);
    const auto place = std::ranges::lower_bound(_commands, command._name, {}, &Command::_name);
    _commands.insert(place, std::move(command));
  }
}

std::string ConsoleCommands::Execute(const std::string& line) const {
  try {
    if (_handler && _handler(line)) return "";
    const std::vector<std::string> words = SplitWords(line);
    if (words.empty()) return "";
    const auto command = std::ranges::find_if(_commands, [&](const Command& each) {
      return Base::EqualIgnoringCase(each._name, words.front());
    });
    if (command == _commands.end()) throw CommandError("There is no command " + words.front());
    return command->_run(std::span(words).subspan(1));
  } catch (const CommandError& error) {
    return error.what();
  }
}

std::vector<std::string> ConsoleCommands::Complete(std::string_view beginning) const {
  const std::string wanted = Base::ToLower(beginning);
  std::vector<std::string> found;
  for (const Command& command : _commands) {
    if (command._name.starts_with(wanted)) found.push_back(command._name + command._arguments);
  }
  for (const std::string& name : _otherNames) {
    if (name.starts_with(wanted)) found.push_back(name);
  }
  return found;
}

}  // namespace Brannick::Development
