#include "battle/engine/core/commands_gatherer.h"

namespace Brannick::Core::Battle {

void CommandsGatherer::InsertCommandAfter(Ref<ICommand> commandToAdd,
                                          const ICommand* insertPointCommand) {
  if (!insertPointCommand) return AddCommand(std::move(commandToAdd));
  for (std::size_t i = 0; i < _commands->Size(); ++i) {
    if (&(*_commands)[i] == insertPointCommand) {
      return _commands->Insert(i + 1, std::move(commandToAdd));
    }
  }
}

Ref<CommandList> CommandsGatherer::GetCommands() const {
  Ref<CommandList> commands = CommandList::New();
  commands->AddAll(*_commands);
  return commands;
}

}  // namespace Brannick::Core::Battle
