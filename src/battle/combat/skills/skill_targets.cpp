#include "battle/combat/skills/skill_targets.h"

#include <algorithm>
#include <utility>

#include "battle/combat/heroes/hero.h"
#include "battle/engine/core/random.h"
#include "battle/engine/grid/battle_grid.h"

namespace Brannick::Core::Battle {

namespace {

bool Contains(HeroSpan heroes, const IBattleHero* hero) {
  return std::ranges::find(heroes, hero) != heroes.end();
}

TargetsDTO TakeAll(List<ISkillTarget*> targets) {
  const auto count = static_cast<std::int32_t>(targets.size());
  return {std::move(targets), count};
}

TargetsDTO TakeAll(HeroSpan heroes) {
  return TakeAll(List<ISkillTarget*>(heroes.begin(), heroes.end()));
}

TargetsDTO TakeOne(ISkillTarget* target) {
  return TakeAll(target ? List<ISkillTarget*>{target} : List<ISkillTarget*>{});
}

// Returns all candidates, of which the player picks one.
template <typename Candidates>
TargetsDTO PickOneOf(const Candidates& candidates) {
  return {List<ISkillTarget*>(candidates.begin(), candidates.end()), 1};
}

// Draws no random number if there are no candidates.
template <typename Candidates>
TargetsDTO TakeRandom(const Candidates& candidates, IRandom& random) {
  if (candidates.empty()) return {};
  const std::int32_t index = random.RangeInt(0, static_cast<std::int32_t>(candidates.size()));
  return TakeOne(candidates[static_cast<std::size_t>(index)]);
}

}  // namespace

TargetsDTO SkillTargetsBase::GetTargets(ISkillCaster* caster, HeroSpan playerHeroes,
                                        EnemySpan enemyHeroes, BattleGrid& grid,
                                        const List<ISkillTarget*>& previousTargets) {
  const HeroList wave(enemyHeroes.begin(), enemyHeroes.end());
  HeroSpan allies = playerHeroes;
  HeroSpan enemies = wave;
  // Casters that aren't heroes, such as consumables, are on the player's side.
  const IBattleHero* const hero = caster ? caster->AsHero() : nullptr;
  if (hero && !Contains(playerHeroes, hero)) std::swap(allies, enemies);
  return GetTargetsInternal({caster, allies, enemies, grid, previousTargets});
}

HeroList SkillTargetsBase::GetOnlyAliveHeroes(HeroSpan heroes) {
  HeroList alive;
  std::ranges::copy_if(heroes, std::back_inserter(alive),
                       [](const IBattleHero* hero) { return !hero->IsDied(); });
  return alive;
}

TargetsDTO Caster::GetTargetsInternal(const Candidates& candidates) {
  return TakeOne(candidates.Caster ? candidates.Caster->AsHero() : nullptr);
}

TargetsDTO AllAllies::GetTargetsInternal(const Candidates& candidates) {
  return TakeAll(candidates.Allies);
}

TargetsDTO AllEnemies::GetTargetsInternal(const Candidates& candidates) {
  return TakeAll(candidates.Enemies);
}

TargetsDTO AllHeroes::GetTargetsInternal(const Candidates& candidates) {
  List<ISkillTarget*> targets(candidates.Allies.begin(), candidates.Allies.end());
  targets.insert(targets.end(), candidates.Enemies.begin(), candidates.Enemies.end());
  return TakeAll(std::move(targets));
}

TargetsDTO RandomAlly::GetTargetsInternal(const Candidates& candidates) {
  return TakeRandom(GetOnlyAliveHeroes(candidates.Allies), _random);
}

TargetsDTO RandomEnemy::GetTargetsInternal(const Candidates& candidates) {
  return TakeRandom(GetOnlyAliveHeroes(candidates.Enemies), _random);
}

TargetsDTO MarkedEnemy::GetTargetsInternal(const Candidates& candidates) {
  IBattleHero* const marked = _markedTarget.GetTarget();
  if (marked && Contains(candidates.Enemies, marked) && !marked->IsDied()) return TakeOne(marked);
  return TakeRandom(GetOnlyAliveHeroes(candidates.Enemies), _random);
}

TargetsDTO Nearby::GetTargetsInternal(const Candidates& candidates) {
  // Includes diagonal neighbours, but no heroes two places away.
  constexpr float reach = 2.0f;
  List<ISkillTarget*> targets;
  for (ISkillTarget* const previous : candidates.PreviousTargets) {
    const IBattleHero* const hero = previous->AsHero();
    if (!hero) continue;
    HeroSpan side;
    if (Contains(candidates.Allies, hero)) {
      side = candidates.Allies;
    } else if (Contains(candidates.Enemies, hero)) {
      side = candidates.Enemies;
    }
    for (IBattleHero* const other : side) {
      if (other != hero &&
          Point2Int::Distance(hero->PositionForSkills(), other->PositionForSkills()) < reach) {
        targets.push_back(other);
      }
    }
  }
  return TakeAll(std::move(targets));
}

TargetsDTO GivenTarget::GetTargetsInternal(const Candidates& candidates) {
  IBattleHero* const hero = _target.AsHero();
  const bool isAvailable =
      hero && !hero->IsDied() &&
      (Contains(candidates.Allies, hero) || Contains(candidates.Enemies, hero));
  return TakeOne(isAvailable ? hero : nullptr);
}

TargetsDTO UsePreviousTargets::GetTargetsInternal(const Candidates& candidates) {
  return TakeAll(candidates.PreviousTargets);
}

TargetsDTO RandomGridSlot::GetTargetsInternal(const Candidates& candidates) {
  SlotsList enabled;
  std::ranges::copy_if(candidates.Grid.GetAllSlots(), std::back_inserter(enabled),
                       [](const Slot* slot) { return slot->SlotState() == SlotState::Enabled; });
  return TakeRandom(enabled, _random);
}

TargetsDTO ConsumablePickOneAlly::GetTargetsInternal(const Candidates& candidates) {
  return PickOneOf(candidates.Allies);
}

TargetsDTO ConsumablePickOneEnemy::GetTargetsInternal(const Candidates& candidates) {
  return PickOneOf(candidates.Enemies);
}

TargetsDTO ConsumablePickOneGridSlot::GetTargetsInternal(const Candidates& candidates) {
  return PickOneOf(candidates.Grid.GetAllSlots());
}

}  // namespace Brannick::Core::Battle
