/*
 * Uses a consumable in two steps. GetTargets asks the skill for the possible targets and caches
 * them, and UseConsumable later applies the skill only to a selection that fits this cache.
 * BattleConsumableInfo adds the limit on uses and records each successful use as a command.
 */
#include "battle/engine/controllers/consumables.h"

#include <algorithm>

#include "battle/combat/skills/battle_context.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/commands_gatherer.h"

namespace Brannick::Core::Battle {

BattleConsumableItem::BattleConsumableItem(Ref<ISkill> skill) : _skill(std::move(skill)) {}

const SkillTargetsList& BattleConsumableItem::GetTargets(HeroSpan playerHeroes,
                                                         EnemySpan enemyHeroes, BattleGrid& grid) {
  _cachedTargets = _skill->GetTargets(this, playerHeroes, enemyHeroes, grid);
  return _cachedTargets;
}

std::int32_t BattleConsumableItem::GetValidTargetsCount() const {
  std::int32_t total = 0;
  for (const List<TargetsDTO>& chain : _cachedTargets) {
    for (const TargetsDTO& targets : chain) {
      const auto candidates = static_cast<std::int32_t>(targets.Targets.size());
      // The first entry with a choice decides the result. One entry with 3 candidates and
      // MaxTargets 1 returns 1, while two entries with 2 of 2 and 3 of 3 add up to 5.
      if (candidates != targets.MaxTargets) return targets.MaxTargets;
      total += candidates;
    }
  }
  return total;
}

bool BattleConsumableItem::UseConsumable(SkillTargetsList& targets, HeroSpan playerHeroes,
                                         EnemySpan enemyHeroes, BattleGrid& grid) {
  if (!AreTargetsValid(targets)) return false;
  const BattleContext context(this, playerHeroes, enemyHeroes, grid);
  _skill->ApplySkill(context, targets, false, nullptr);
  return true;
}

bool BattleConsumableItem::AreTargetsValid(const SkillTargetsList& targets) const {
  const auto areCandidates = [](const TargetsDTO& chosen, const TargetsDTO& cached) {
    // Targets are compared by address, and their order within an entry doesn't matter.
    return std::ranges::all_of(chosen.Targets, [&](const ISkillTarget* target) {
      return std::ranges::find(cached.Targets, target) != cached.Targets.end();
    });
  };
  // Chains and their entries are compared by position, so the selection needs as many of both as
  // the cache, even where an entry has no chosen targets.
  const auto isChainValid = [&](const List<TargetsDTO>& chosen, const List<TargetsDTO>& cached) {
    return std::ranges::equal(chosen, cached, areCandidates);
  };
  // The cache is empty until GetTargets has been called.
  return !_cachedTargets.empty() && std::ranges::equal(targets, _cachedTargets, isChainValid);
}

bool BattleConsumableInfo::UseConsumable(SkillTargetsList& targets, HeroSpan playerHeroes,
                                         EnemySpan enemyHeroes, BattleGrid& grid) {
  // The count is checked before the item is used, so nothing is applied at 0 and the unsigned
  // count can't wrap around below. A rejected selection costs no use.
  if (_count == 0 || !_item.UseConsumable(targets, playerHeroes, enemyHeroes, grid)) return false;
  --_count;
  // The command gets the count after this use, so the first of 3 uses reports 2.
  _commandsGatherer.Record<CommandUsedBattleConsumable>(&_item, _count);
  return true;
}

BattleConsumableInfo* BattleConsumablesInfo::GetInfo(const BattleConsumableItem* item) const {
  const auto found = std::ranges::find_if(
      _items, [&](const BattleConsumableInfo* info) { return &info->Item() == item; });
  return found == _items.end() ? nullptr : *found;
}

}  // namespace Brannick::Core::Battle
