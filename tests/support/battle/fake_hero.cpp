#include "tests/support/battle/fake_hero.h"

#include <algorithm>
#include <sstream>

#include "battle/combat/skills/battle_context.h"
#include "battle/engine/core/hero_commands.h"

namespace Brannick::Core::Battle {

bool FakeHealth::Change(std::int64_t value, ChangeHealthType type, const Invoker& invoker) {
  const Ref<CommandList> commands = CommandList::New();
  const bool isChanged = Change(value, type, *commands, invoker);
  _hero.CommandsGatherer().AddCommands(*commands);
  return isChanged;
}

bool FakeHealth::Change(std::int64_t value, ChangeHealthType type, CommandList& commands,
                        const Invoker& invoker) {
  if (isVetoed) return false;
  current += value;
  _hero.CommandsGatherer().RecordInto<CommandChangeHealth>(commands, &_hero, type, value, current,
                                                           invoker);
  _onChange.Raise();
  return true;
}

void FakeMana::ChangeManaValue(double value, CommandList& commands, const Invoker&,
                               bool changedByUseSkill) {
  current += value;
  _hero.CommandsGatherer().RecordInto<CommandChangeMana>(commands, &_hero, value, current,
                                                         changedByUseSkill);
}

void FakeStatusesManager::AddStatus(const BattleContext& context, CommandList&) {
  statuses.push_back(context.Get<StatusData>()->Status);
}

void FakeStatusesManager::RemoveStatus(IStatus& status) {
  std::erase_if(statuses, [&](const Ref<IStatus>& each) { return each.get() == &status; });
}

Ref<IStatus> FakeStatusesManager::FindStatus(const ClassDescription& statusClass) const {
  const auto found = std::ranges::find_if(
      statuses, [&](const Ref<IStatus>& status) { return status->Class().Is(statusClass); });
  return found == statuses.end() ? nullptr : *found;
}

std::vector<std::string> Deeds(const CommandList& commands) {
  std::vector<std::string> deeds;
  for (const Ref<ICommand>& command : commands) {
    std::ostringstream deed;
    if (const auto* const health = command->As<CommandChangeHealth>()) {
      deed << health->Hero->ToString() << ' ' << Base::EnumText(health->ChangeHealthType) << ' '
           << std::showpos << health->ChangeValue;
    } else if (const auto* const mana = command->As<CommandChangeMana>()) {
      deed << mana->Hero->ToString() << " mana " << std::showpos << mana->ChangeValue;
    } else {
      deed << command->Class().name;
    }
    deeds.push_back(deed.str());
  }
  return deeds;
}

}  // namespace Brannick::Core::Battle
