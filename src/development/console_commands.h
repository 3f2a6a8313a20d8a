#pragma once

#include <concepts>
#include <functional>
#include <initializer_list>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "app/contract/forward.h"
#include "base/callback.h"
#include "base/enum_names.h"
#include "base/number_text.h"
#include "base/text.h"

namespace Brannick::Development {

template <class T>
inline constexpr bool kIsOptional = false;
template <class T>
inline constexpr bool kIsOptional<std::optional<T>> = true;

// An error message that the developer sees instead of a result.
class CommandError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// A command of the console. The parameters of its operation determine which arguments it takes:
// flags, numbers, strings and enumerators. Arguments that can be left out are std::optional. If the
// first parameter is the ServiceLocator, the command does nothing while there are no services. The
// result of the operation is shown.
class Command {
 public:
  template <class Operation>
  Command(std::string name, Operation operation)
      : Command(std::move(name), std::function(std::move(operation))) {}

  template <class Result, class... Values>
  Command(std::string name, std::function<Result(Values...)> operation)
      : _name(std::move(name)), _arguments(Join({ArgumentName<std::remove_cvref_t<Values>>()...})) {
    _run = [operation = std::move(operation)](Words words) -> std::string {
      if constexpr ((std::same_as<Values, ServiceLocator&> || ...)) {
        if (!FindServices()) return "";
      }
      // Inside braces, arguments are evaluated from left to right.
      std::tuple<Values...> values{Take<Values>(words)...};
      if (!words.empty()) throw CommandError("Too many arguments: " + std::string(words.front()));
      if constexpr (std::same_as<Result, void>) {
        std::apply(operation, std::move(values));
        return "";
      } else {
        return ToText(std::apply(operation, std::move(values)));
      }
    };
  }

  const std::string& Name() const { return _name; }
  // For example " <number> [on/off]".
  const std::string& Arguments() const { return _arguments; }

 private:
  friend class ConsoleCommands;
  using Words = std::span<const std::string>;

  static ServiceLocator* FindServices();
  static std::string Join(std::initializer_list<std::string> names);
  static std::string InBrackets(const std::string& name);
  static bool ReadFlag(const std::string& word);

  template <class T>
  static std::string ArgumentName() {
    if constexpr (std::same_as<T, ServiceLocator>) {
      return "";
    } else if constexpr (kIsOptional<T>) {
      return InBrackets(ArgumentName<typename T::value_type>());
    } else if constexpr (std::same_as<T, bool>) {
      return " <on/off>";
    } else if constexpr (Base::NamedEnum<T>) {
      std::string names;
      for (const auto& entry : Base::kEnumEntries<T>)
        names.append(names.empty() ? "" : "/").append(entry.name);
      return " <" + names + ">";
    } else {
      return std::same_as<T, std::string> ? " <text>" : " <number>";
    }
  }

  template <class T>
  static T Take(Words& words) {
    if constexpr (std::same_as<T, ServiceLocator&>) {
      return *FindServices();
    } else if constexpr (kIsOptional<T>) {
      if (words.empty()) return std::nullopt;
      return Take<typename T::value_type>(words);
    } else {
      if (words.empty()) throw CommandError("Missing:" + ArgumentName<T>());
      const std::string& word = words.front();
      words = words.subspan(1);
      return Read<T>(word);
    }
  }

  template <class T>
  static T Read(const std::string& word) {
    if constexpr (std::same_as<T, std::string>) {
      return word;
    } else if constexpr (std::same_as<T, bool>) {
      return ReadFlag(word);
    } else if constexpr (Base::NamedEnum<T>) {
      for (const auto& entry : Base::kEnumEntries<T>) {
        if (Base::EqualIgnoringCase(entry.name, word)) return static_cast<T>(entry.number);
      }
      throw CommandError("'" + word + "' must be one of" + ArgumentName<T>());
    } else {
      const std::optional<T> number = Base::ParseWhole<T>(word);
      if (!number) throw CommandError("'" + word + "' isn't a valid number here");
      return *number;
    }
  }

  template <class T>
  static std::string ToText(const T& value) {
    if constexpr (std::same_as<T, bool>) {
      return value ? "true" : "false";
    } else if constexpr (Base::NamedEnum<T>) {
      return std::string(Base::EnumText(value));
    } else if constexpr (std::integral<T>) {
      return std::to_string(value);
    } else {
      return std::string(value);
    }
  }

  std::string _name;
  std::string _arguments;
  std::function<std::string(Words)> _run;
};

// All commands by their names.
class ConsoleCommands {
 public:
  // Receives each line first. If it returns true, the line isn't run as a command.
  using Handler = Base::Callback<bool(const std::string& line)>;

  static ConsoleCommands& Current();

  void Add(std::string_view prefix, std::initializer_list<Command> commands);
  void SetHandler(Handler handler) { _handler = std::move(handler); }
  // Sets further names for `Complete`, such as those of the server's commands.
  void SetOtherNames(std::vector<std::string> names) { _otherNames = std::move(names); }

  // Runs a command and returns its result, or an error message. Arguments with spaces must be in
  // quotes.
  std::string Execute(const std::string& line) const;
  // Returns the commands that begin with this text, with their arguments.
  std::vector<std::string> Complete(std::string_view beginning) const;

 private:
  std::vector<Command> _commands;  // by name
  std::vector<std::string> _otherNames;
  Handler _handler;
};

// Registers a group of commands. Used once for each group:
//
//   const CommandGroup app("app.", {{"reload", [] { ... }}});
struct CommandGroup {
  CommandGroup(std::string_view prefix, std::initializer_list<Command> commands) {
    ConsoleCommands::Current().Add(prefix, commands);
  }
};

}  // namespace Brannick::Development
