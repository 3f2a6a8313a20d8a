#pragma once

#include <cstdint>
#include <utility>

#include "battle/engine/core/command.h"

namespace Brannick::Core::Battle {

// Collects the records of what happened in an action, and assigns the ids of all records of a
// battle.
class CommandsGatherer final {
 public:
  CommandsGatherer() = default;
  CommandsGatherer(const CommandsGatherer&) = delete;
  CommandsGatherer& operator=(const CommandsGatherer&) = delete;

  // Creates a record with the next id. If an argument creates a record, too, that one has a lower
  // id.
  template <typename Command, typename... Arguments>
  Ref<Command> Create(Arguments&&... arguments) {
    return NewCommand<Command>(GetNextCommandId(), std::forward<Arguments>(arguments)...);
  }
  // Creates a record and adds it to `commands`.
  template <typename Command, typename... Arguments>
  Command& RecordInto(CommandList& commands, Arguments&&... arguments) {
    const Ref<Command> command = Create<Command>(std::forward<Arguments>(arguments)...);
    commands.Add(command);
    return *command;
  }
  // Creates a record and adds it to the gatherer's own list.
  template <typename Command, typename... Arguments>
  Command& Record(Arguments&&... arguments) {
    return RecordInto<Command>(OwnCommands(), std::forward<Arguments>(arguments)...);
  }

  void AddCommand(Ref<ICommand> command) { OwnCommands().Add(std::move(command)); }
  // If `insertPointCommand` is null, `commandToAdd` is added at the end. If `insertPointCommand`
  // isn't in the list, `commandToAdd` is dropped.
  void InsertCommandAfter(Ref<ICommand> commandToAdd, const ICommand* insertPointCommand);
  void AddCommands(const CommandList& commands) { OwnCommands().AddAll(commands); }
  // Empties the list, but doesn't reset the ids.
  void Clear();

  // Returns the current records. Later changes don't affect the returned list, which must not be
  // modified.
  Ref<CommandList> GetCommands() const { return _commands; }
  template <typename Command>
  List<Ref<Command>> GetCommands() const {
    List<Ref<Command>> found;
    for (const Ref<ICommand>& command : *_commands) {
      if (Command* const match = command->template As<Command>()) found.push_back(match);
    }
    return found;
  }
  // Returns the current records. Don't keep the reference, because the next record may change or
  // replace the list.
  const CommandList& Commands() const { return *_commands; }

  std::uint64_t GetNextCommandId() { return ++_nextCommandId; }

 private:
  // Returns the list to which new records are added. If a caller of GetCommands still holds the
  // current list, the gatherer continues with a copy.
  CommandList& OwnCommands() {
    if (_commands.IsShared()) CopyCommands();
    return *_commands;
  }
  void CopyCommands();

  Ref<CommandList> _commands = CommandList::New();
  std::uint64_t _nextCommandId = 0;
};

}  // namespace Brannick::Core::Battle
