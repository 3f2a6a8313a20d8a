#include "battle/combat/skills/grid_behaviours.h"

#include <algorithm>
#include <utility>

#include "battle/combat/heroes/hero.h"
#include "battle/combat/heroes/statuses.h"
#include "battle/combat/skills/battle_context.h"
#include "battle/combat/skills/hero_behaviours.h"
#include "battle/engine/bombs/bomb_destroy_behaviour.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/core/list_extensions.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_controller.h"

namespace Brannick::Core::Battle {

namespace {

ItemBase* GetTopItem(const Slot& slot) {
  return slot.GetTopItem({&ItemsGenerator::kClass});
}

// Returns the target if it is an enabled slot, else null.
Slot* GetEnabledSlot(ISkillTarget* target) {
  Slot* const slot = target ? target->AsSlot() : nullptr;
  return slot && slot->SlotState() == SlotState::Enabled ? slot : nullptr;
}

// Returns the top item of the slot if it is a colour tile, else null.
ColorItem* GetTopTile(const Slot& slot) {
  ItemBase* const top = GetTopItem(slot);
  return top ? top->As<ColorItem>() : nullptr;
}

bool HasTopTile(ISkillTarget* target) {
  const Slot* const slot = GetEnabledSlot(target);
  return slot && GetTopTile(*slot);
}

// Sets off a bomb as a tap would, but without merging it with other bombs.
void DestroyBomb(Slot& slot, CommandList& commands) {
  GridController& gridController = slot.Grid().GameConfig()->GridController();
  gridController.BombsController().ParseClickOnBomb(gridController, slot, {}, commands);
}

void RotateAndDestroyBomb(DiodeBomb& bomb, CommandList& commands) {
  Slot& slot = *bomb.Slots().front();
  const Ref<CommandList> rotation = CommandList::New();
  BombDestroyBehaviourHelper::RotateBomb(bomb, *rotation);
  DestroyBomb(slot, *rotation);
  slot.Grid().CommandsGatherer().RecordInto<CommandRotateDiodeBomb>(
      commands, &bomb, slot.Position(), true, rotation);
}

// Sets off the bombs that a skill removes, line bombs first.
void DestroyBombs(const ISkillBehaviour& skill, List<Ref<BombBase>>& bombs, CommandList& commands) {
  std::ranges::stable_partition(bombs,
                                [](const Ref<BombBase>& bomb) { return bomb->Is<DiodeBomb>(); });
  for (const Ref<BombBase>& bomb : bombs) {
    if (bomb->IsDestroyed() || bomb->Slots().empty()) continue;
    DiodeBomb* const lineBomb = bomb->As<DiodeBomb>();
    if (lineBomb && BombDestroyBehaviourHelper::NeedToRotate(&skill, *lineBomb)) {
      RotateAndDestroyBomb(*lineBomb, commands);
    } else {
      DestroyBomb(*bomb->Slots().front(), commands);
    }
  }
}

// Destroys the items in their order, except for bombs, which are returned.
List<Ref<BombBase>> DestroyItems(const ItemList& items, BattleGrid& grid, CommandList& commands) {
  CommandsGatherer& gatherer = grid.CommandsGatherer();
  List<Ref<BombBase>> bombs;
  for (const Ref<ItemBase>& item : items) {
    BombBase* const bomb = item->As<BombBase>();
    if (bomb) bombs.push_back(bomb);
    if (bomb || item->IsDestroyed()) {
      gatherer.RecordInto<CommandNone>(commands);
      continue;
    }
    gatherer.RecordInto<CommandDestroyItem>(commands, item, item->Slots().front()->Position());
    item->Destroy(false, nullptr);
  }
  return bombs;
}

// Visits the slots on the outline of a square, `distance` slots away from the centre. Their order
// must not change, because the random choice in FindNextSlot depends on it.
template <typename Function>
void ForEachSlotOfRing(const Slot& center, std::int32_t distance, Function function) {
  const Point2Int at = center.Position();
  const auto visit = [&](std::int32_t x, std::int32_t y) {
    if (Slot* const slot = center.Grid().GetSlot({x, y})) function(*slot);
  };
  for (std::int32_t j = -distance; j < distance; ++j) {
    visit(at.X - distance, at.Y - j);
    visit(at.X + distance, at.Y + j);
    visit(at.X + j, at.Y - distance);
    visit(at.X - j, at.Y + distance);
  }
}

// `trail` contains the slots that were chosen so far. Returns the next one, chosen at random among
// the nearest slots with a tile of the colour, or null if there is none.
Slot* FindNextSlot(const SlotsList& trail, ElementColor color) {
  const BattleGrid& grid = trail.back()->Grid();
  const std::int32_t farthest = std::max(grid.Size().X, grid.Size().Y);
  SlotsList nearest;
  for (std::int32_t distance = 1; distance <= farthest; ++distance) {
    ForEachSlotOfRing(*trail.back(), distance, [&](Slot& slot) {
      const ColorItem* const tile = GetTopTile(slot);
      if (!tile || tile->Color() != color) return;
      if (std::ranges::find(trail, &slot) == trail.end()) nearest.push_back(&slot);
    });
    if (nearest.empty()) continue;
    const std::int32_t chosen =
        grid.Random().RangeInt(0, static_cast<std::int32_t>(nearest.size()));
    return nearest[static_cast<std::size_t>(chosen)];
  }
  return nullptr;
}

}  // namespace

AddGridItem::AddGridItem(const ItemBase& item)
    : _itemClass(item.Class()), _constructorData(item.GetConstructorData()) {}

bool AddGridItem::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  return GetEnabledSlot(target);
}

void AddGridItem::ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) {
  const Slot& slot = *context.Target()->AsSlot();
  BattleGrid& grid = slot.Grid();
  CommandsGatherer& gatherer = grid.CommandsGatherer();
  if (const Ref<ItemBase> old = slot.GetItem(_itemClass.layer)) {
    // An item that covers several slots is removed from its first slot, whichever slot is the
    // target.
    const Point2Int position = old->Slots().front()->Position();
    grid.RemoveItem(position, *old);
    gatherer.RecordInto<CommandRemoveItem>(commands, old, position);
  }
  const Ref<ItemBase> item = _itemClass.Create(_constructorData);
  if (!item || !grid.AddItem(slot.Position(), *item)) return;
  gatherer.RecordInto<CommandCreateItem>(commands, item, slot.Position(), false, false);
}

bool ColorSpread::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  return HasTopTile(target);
}

void ColorSpread::ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) {
  const Slot& target = *context.Target()->AsSlot();
  const ElementColor color = GetTopTile(target)->Color();
  const BattleGrid& grid = target.Grid();
  List<ColorItem*> items = grid.GetItems<ColorItem>();
  std::erase_if(items, [&](const ColorItem* item) { return item->Color() == color; });
  ListExtensions::ShuffleList(items, grid.Random());

  CommandsGatherer& gatherer = grid.CommandsGatherer();
  std::int32_t left = _tilesToChange;
  for (const Ref<ColorItem> old : items) {
    if (left-- <= 0) break;
    Slot& slot = *old->Slots().front();
    const Ref<ColorItem> item = New<ColorItem>(color);
    slot.RemoveItem(*old);
    slot.AddItem(*item);
    gatherer.RecordInto<CommandRemoveItem>(commands, old, slot.Position());
    gatherer.RecordInto<CommandCreateItem>(commands, item, slot.Position(), false, true);
  }
}

bool RemoveGridItemsBase::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  const Slot* const slot = GetEnabledSlot(target);
  if (!slot) return false;
  const ItemBase* const top = GetTopItem(*slot);
  return !top || (!top->Is<Key>() && !top->Is<NonDestroyableWall>());
}

void RemoveGridItemsBase::ApplySkillInternal(const BattleContextTarget& context,
                                             CommandList& commands) {
  // This list contains a wide item once for each of its slots.
  ItemList items;
  for (const Slot* const slot : GetAffectedSlots(context)) {
    ItemBase* const top = GetTopItem(*slot);
    if (top && top->Is<IBombReaction>() && !top->IsDestroyed()) items.push_back(top);
  }
  List<Ref<BombBase>> bombs = DestroyItems(items, context.Target()->AsSlot()->Grid(), commands);
  DestroyBombs(*this, bombs, commands);
}

SlotsList RemoveOneGridColumn::GetAffectedSlots(const BattleContextTarget& context) {
  const Slot& target = *context.Target()->AsSlot();
  SlotsList slots;
  for (std::int32_t y = 0; y < target.Grid().Size().Y; ++y)
    slots.push_back(target.Grid().GetSlot({target.Position().X, y}));
  return slots;
}

SlotsList RemoveOneGridRow::GetAffectedSlots(const BattleContextTarget& context) {
  const Slot& target = *context.Target()->AsSlot();
  SlotsList slots;
  for (std::int32_t x = 0; x < target.Grid().Size().X; ++x)
    slots.push_back(target.Grid().GetSlot({x, target.Position().Y}));
  return slots;
}

SlotsList RemoveOneGridItem::GetAffectedSlots(const BattleContextTarget& context) {
  return {context.Target()->AsSlot()};
}

bool RemoveSameColorGridItems::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  return HasTopTile(target);
}

SlotsList RemoveSameColorGridItems::GetAffectedSlots(const BattleContextTarget& context) {
  Slot* const target = context.Target()->AsSlot();
  const ColorItem* const tile = GetTopTile(*target);
  if (!tile) return {};
  SlotsList trail = {target};
  while (std::cmp_less(trail.size(), _tilesToRemove)) {
    Slot* const next = FindNextSlot(trail, tile->Color());
    if (!next) break;
    trail.push_back(next);
  }
  return trail;
}

bool ReshuffleGrid::IsValidTarget(ISkillCaster*, ISkillTarget* target) const {
  return GetEnabledSlot(target);
}

void ReshuffleGrid::ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) {
  context.Target()->AsSlot()->Grid().ReshuffleColorItems(commands);
}

bool EmptySkillBehaviour::IsValidTarget(ISkillCaster*, ISkillTarget*) const {
  return true;
}

void EmptySkillBehaviour::ApplySkillInternal(const BattleContextTarget&, CommandList&) {}

bool StartSuddenDeathBehaviour::IsValidTarget(ISkillCaster* caster, ISkillTarget* target) const {
  return caster && caster->IsSuddenDeathController() && IsAliveHero(target);
}

void StartSuddenDeathBehaviour::ApplySkill(const BattleContextTarget& context,
                                           CommandList& commands) {
  if (!IsValidTarget(context.Caster(), context.Target())) return;
  IBattleHero& hero = *context.Target()->AsHero();
  const Ref<IStatus> status = New<SuddenDeathStatus>(
      context.Caster(), hero, _attackChangePercentBase, _attackChangePercentPerTurn);
  hero.StatusesManager().AddStatus(BattleContext(context, StatusData{status}), commands);
}

}  // namespace Brannick::Core::Battle
