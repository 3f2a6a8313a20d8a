#include "battle/engine/core/commands_gatherer.h"

namespace Brannick::Core::Battle {

void CommandsGatherer::InsertCommandAfter(Ref<ICommand> commandToAdd,
                                          const ICommand* insertPointCommand) {
  if (!insertPointCommand) return AddCommand(std::move(commandToAdd));
  CommandList& commands = OwnCommands();
  for (std::size_t i = 0; i < commands.Size(); ++i) {
    if (&commands[i] == insertPointCommand) {
      return commands.Insert(i + 1, std::move(commandToAdd));
    }
  }
}

void CommandsGatherer::Clear() {
  if (_commands.IsShared()) {
    _commands = CommandList::New();
  } else {
    _commands->Clear();
  }
}

void CommandsGatherer::CopyCommands() {
  const Ref<CommandList> commands = CommandList::New();
  commands->AddAll(*_commands);
  _commands = commands;
}

}  // namespace Brannick::Core::Battle
