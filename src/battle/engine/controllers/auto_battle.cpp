#include "battle/engine/controllers/auto_battle.h"

#include <algorithm>

#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items.h"

namespace Brannick::Core::Battle {

namespace {

// Uses the first skill that is ready. Returns what this caused, or null if no skill is ready.
Ref<CommandList> TryUseSkill(BattlePlayerHeroes& playerHeroes, GameControllerBase& gameController) {
  for (IBattleHero* const hero : playerHeroes.GetAliveHeroes()) {
    // A hero without mana can always use his skill, so auto battle would never end.
    if (!hero->Mana().HasMana()) continue;
    bool isUsed = false;
    const Ref<CommandList> commands = gameController.UseHeroSkill(*hero, isUsed);
    // Even if the hero couldn't use his skill, the battle or the wave may have ended. In that case,
    // `commands` contains more than the final CommandLast.
    if (isUsed || commands->Size() > 1) return commands;
  }
  return nullptr;
}

}  // namespace

Ref<CommandList> AutoBattleController::PlayAutoAttack(GameControllerBase& gameController) {
  const Ref<CommandList> commands = TryUseSkill(_playerHeroes, gameController);
  return commands ? commands : UseGridAttack(gameController);
}

Ref<CommandList> AutoBattleController::UseGridAttack(GameControllerBase& gameController) const {
  const Slot* slot = FindBestBomb();
  if (!slot) slot = FindLargestGroup();
  return slot ? gameController.ApplyPlayerMoveOnGrid(slot->Position()) : CommandList::New();
}

const Slot* AutoBattleController::FindBestBomb() const {
  const Slot* best = nullptr;
  std::int32_t highest = 0;
  _grid.ForEachItem<BombBase>([&](const Slot* slot, const BombBase* bomb) {
    if (slot->Has<IBlockClick>()) return;
    const std::int32_t priority = bomb->GetPriorityWhenMerge();
    if (best && priority <= highest) return;
    best = slot;
    highest = priority;
  });
  return best;
}

const Slot* AutoBattleController::FindLargestGroup() const {
  SlotsList largest;
  _grid.ForEachItem<ColorItem>([&](const Slot*, const ColorItem* tile) {
    SlotsList group = BattleGrid::GetColorGroup(*tile);
    if (group.size() > largest.size()) largest = std::move(group);
  });
  // A pinned tile can't be tapped.
  const auto found =
      std::ranges::find_if_not(largest, [](const Slot* slot) { return slot->Has<IBlockClick>(); });
  return found == largest.end() ? nullptr : *found;
}

Ref<CommandList> AutoUseSkillsController::PlayAutoAttack(GameControllerBase& gameController) {
  const Ref<CommandList> commands = TryUseSkill(_playerHeroes, gameController);
  return commands ? commands : CommandList::New();
}

Ref<CommandList> AutoBattleManager::Disable() {
  const Ref<CommandList> commands = CommandList::New();
  if (_currentAutoBattleController) {
    _commandsGatherer.RecordInto<CommandSetAutoBattle>(
        *commands, _currentAutoBattleController->UniqueId(), false);
    _currentAutoBattleController = nullptr;
  }
  return commands;
}

Ref<CommandList> AutoBattleManager::Enable(std::int32_t uniqueId) {
  const auto found =
      std::ranges::find(_autoBattleControllers, uniqueId, &IAutoBattleController::UniqueId);
  if (found == _autoBattleControllers.end()) return CommandList::New();
  const Ref<CommandList> commands = Disable();
  _currentAutoBattleController = *found;
  _commandsGatherer.RecordInto<CommandSetAutoBattle>(*commands, uniqueId, true);
  return commands;
}

}  // namespace Brannick::Core::Battle
