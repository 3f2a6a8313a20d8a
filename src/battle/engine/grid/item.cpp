/*
 * Implements how grid items are tied to their slots and how they take hits. Destroy is the entry
 * point for a hit: it notifies the grid, records the hit and takes the item off. Each of these
 * steps reaches the grid through the first covered slot, so they do nothing once the item has no
 * slots.
 */
#include "battle/engine/grid/item.h"

#include <algorithm>

#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

void ItemBase::AddSlot(Slot& slot) {
  _slots.push_back(&slot);
}

void ItemBase::RemoveSlot(Slot& slot) {
  const auto found = std::ranges::find(_slots, &slot);
  if (found != _slots.end()) _slots.erase(found);
}

void ItemBase::RemoveItem() {
  if (_slots.empty()) return;
  Slot& first = *_slots.front();
  first.Grid().RemoveItem(first.Position(), *this);
}

void ItemBase::NotifyItemRemoved() {
  if (!_slots.empty()) _slots.front()->Grid().NotifyItemRemoved(*this);
}

// Without the trait IMatchColor the result is empty, so no colour of a neighbouring match applies.
std::span<const ElementColor> ItemBase::GetMatchReactionColors() const {
  if (!Is<IMatchColor>()) return {};
  return ElementColorExtensions::AllColors;
}

void ItemBase::RecordDestroy(CommandList* commands) {
  if (_slots.empty()) return;
  const Slot& first = *_slots.front();
  CommandsGatherer& gatherer = first.Grid().CommandsGatherer();
  Ref<ICommand> command = gatherer.Create<CommandDestroyItem>(this, first.Position());
  if (commands) {
    commands->Add(std::move(command));
  } else {
    gatherer.AddCommand(std::move(command));
  }
}

bool ItemBase::Destroy(bool addCommand, CommandList* commands) {
  if (_isDestroyed) return false;
  const Ref<ItemBase> keepAlive(this);  // the grid may hold the only reference
  NotifyItemRemoved();
  SetDestroyed();
  // Has to come before RemoveItem, because the record needs the position of the first slot.
  if (addCommand) RecordDestroy(commands);
  RemoveItem();
  return true;
}

std::string ItemBaseWithStatesBase::GetItemStateAsString() const {
  return ItemBase::GetItemStateAsString() + std::to_string(_currentState);
}

// Chains with state 2 go to 1 at the first hit, which is recorded but returns false. The second
// hit brings 0, takes them off the grid and returns true.
bool ItemBaseWithStatesBase::Destroy(bool addCommand, CommandList* commands) {
  if (IsDestroyed()) return false;
  const Ref<ItemBase> keepAlive(this);
  NotifyItemRemoved();
  UpdateState();
  if (addCommand) RecordDestroy(commands);
  if (_currentState != 0) return false;
  SetDestroyed();
  RemoveItem();
  return true;
}

}  // namespace Brannick::Core::Battle
