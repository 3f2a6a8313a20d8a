/*
 * Applies, ticks and removes the statuses of one hero. AddStatus lets triggers veto the new
 * status, ends one that competes for the same property, then stores the new one, starts it and
 * records a refresh. Replacement, removal and expiry go through End, which takes a status off the
 * list before its OnEndStatus runs.
 */
#include "battle/combat/heroes/statuses_manager.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "base/sort.h"
#include "battle/combat/heroes/hero.h"
#include "battle/combat/skills/battle_context.h"
#include "battle/combat/skills/triggers.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/hero_commands.h"

namespace Brannick::Core::Battle {

namespace {

// A global status yields only to its own caster. One that can't be dispelled yields only to
// another such status from the same caster; the rest yield to anything.
bool CanOverride(const IStatus& present, const IStatus& added) {
  const bool haveSameCaster = present.Caster() == added.Caster();
  if (present.IsGlobalStatus()) return haveSameCaster;
  if (!present.CantBeDispelled()) return true;
  return added.CantBeDispelled() && haveSameCaster;
}

}  // namespace

void StatusesManager::AddStatus(const BattleContext& context, CommandList& commands) {
  const StatusData* const data = context.Get<StatusData>();
  if (!data) return;
  const Ref<IStatus> status = data->Status;
  TriggersManager& triggers = _hero.GameConfig().TriggersManager();
  // The veto comes before any change, so a blocked status leaves the competing one in place.
  if (triggers.BeforeApplyStatusTrigger().InvokeTrigger(&_hero, context, commands).IsVetoed) return;

  if (const Ref<IStatus> competing = FindCompeting(status->StatusChangeHeroPropertyType())) {
    if (!CanOverride(*competing, *status)) return;
    End(competing);
  }
  _statuses.push_back(status);
  status->OnBeginStatus(commands);
  _hero.CommandsGatherer().RecordInto<CommandRefreshStatuses>(commands, &_hero, _statuses);
  triggers.AfterApplyStatusTrigger().InvokeTrigger(&_hero, context, commands);
}

void StatusesManager::RemoveStatus(IStatus& status) {
  if (!End(&status)) return;
  _hero.CommandsGatherer().Record<CommandRefreshStatuses>(&_hero, _statuses);
}

void StatusesManager::Reset() {
  // The list is emptied before the first OnEndStatus, so changes that those calls make to
  // _statuses can't disturb this loop.
  for (const Ref<IStatus>& status : std::exchange(_statuses, {}))
    status->OnEndStatus();
}

Ref<IStatus> StatusesManager::FindStatus(const ClassDescription& statusClass) const {
  for (const Ref<IStatus>& status : _statuses) {
    if (status->Class().Is(statusClass)) return status;
  }
  return nullptr;
}

void StatusesManager::OnTurn(StatusResolveMode mode) {
  if (_statuses.empty()) return;
  // RemoveStatus erases from _statuses, so the loop walks a copy. The stable sort keeps older
  // statuses first among equal priorities.
  List<Ref<IStatus>> statuses = _statuses;
  Base::StableSort(statuses, [](const Ref<IStatus>& a, const Ref<IStatus>& b) {
    return a->Priority() > b->Priority();
  });
  for (const Ref<IStatus>& status : statuses) {
    if (status->StatusResolveMode() == mode) {
      status->DecreaseTurns();
      status->OnTurnStatus();
    }
    if (status->Turns() < 1) RemoveStatus(*status);
  }
}

Ref<IStatus> StatusesManager::FindCompeting(StatusChangeHeroPropertyType propertyType) const {
  for (const Ref<IStatus>& status : std::views::reverse(_statuses)) {
    if (status->StatusChangeHeroPropertyType() == propertyType) return status;
  }
  return nullptr;
}

// The caller's Ref keeps the status alive after the erase, so it must not be an element of
// _statuses itself.
bool StatusesManager::End(const Ref<IStatus>& status) {
  const auto found = std::ranges::find(_statuses, status);
  if (found == _statuses.end()) return false;
  _statuses.erase(found);
  status->OnEndStatus();
  return true;
}

}  // namespace Brannick::Core::Battle
