#pragma once

#include <cstdint>
#include <utility>

#include "battle/engine/core/command.h"

namespace Brannick::Core::Battle {

// The one list into which a battle writes the records of an action, and the source of their ids.
class CommandsGatherer final {
 public:
  CommandsGatherer() = default;
  CommandsGatherer(const CommandsGatherer&) = delete;
  CommandsGatherer& operator=(const CommandsGatherer&) = delete;

  // A new record with the next id. The arguments are made first, with the ids that they take.
  template <typename Command, typename... Arguments>
  Ref<Command> Create(Arguments&&... arguments) {
    return NewCommand<Command>(GetNextCommandId(), std::forward<Arguments>(arguments)...);
  }
  // The same, added to a list, or to the gatherer's own.
  template <typename Command, typename... Arguments>
  Command& RecordInto(CommandList& commands, Arguments&&... arguments) {
    const Ref<Command> command = Create<Command>(std::forward<Arguments>(arguments)...);
    commands.Add(command);
    return *command;
  }
  template <typename Command, typename... Arguments>
  Command& Record(Arguments&&... arguments) {
    return RecordInto<Command>(OwnCommands(), std::forward<Arguments>(arguments)...);
  }

  void AddCommand(Ref<ICommand> command) { OwnCommands().Add(std::move(command)); }
  // At the end without an insert point; a record whose insert point is not in the list is dropped.
  void InsertCommandAfter(Ref<ICommand> commandToAdd, const ICommand* insertPointCommand);
  void AddCommands(const CommandList& commands) { OwnCommands().AddAll(commands); }
  // The ids go on.
  void Clear();

  // The records of the moment, in a list that stays as it is. It is only for reading.
  Ref<CommandList> GetCommands() const { return _commands; }
  template <typename Command>
  List<Ref<Command>> GetCommands() const {
    List<Ref<Command>> found;
    for (const Ref<ICommand>& command : *_commands) {
      if (Command* const match = command->template As<Command>()) found.push_back(match);
    }
    return found;
  }
  // The gatherer's own list.
  const CommandList& Commands() const { return *_commands; }

  std::uint64_t GetNextCommandId() { return ++_nextCommandId; }

 private:
  // The list to change: a new one when somebody keeps the present one.
  CommandList& OwnCommands() {
    if (_commands.IsShared()) CopyCommands();
    return *_commands;
  }
  void CopyCommands();

  Ref<CommandList> _commands = CommandList::New();
  std::uint64_t _nextCommandId = 0;
};

}  // namespace Brannick::Core::Battle
