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

// All of them are candidates for one place.
template <typename Candidates>
TargetsDTO PickOneOf(const Candidates& candidates) {
  return {List<ISkillTarget*>(candidates.begin(), candidates.end()), 1};
}

// Draws nothing when there is nothing to choose from.
template <typename Candidates>
TargetsDTO TakeRandom(const Candidates& candidates, IRandom& random) {
  if (candidates.empty()) return {};
  const std::int32_t index = random.RangeInt(0, static_cast<std::int32_t>(candidates.size()));
  return TakeOne(candidates[static_cast<std::size_t>(index)]);
}

}  // namespace

TargetsDTO SkillTargetsBase::GetTargets(ISkillCaster* caster, HeroSpan playerHeroes,
                                        EnemySpan enemyHeroes, IGrid& grid,
                                        const List<ISkillTarget*>& previousTargets) {
  const HeroList wave(enemyHeroes.begin(), enemyHeroes.end());
  const IBattleHero* const hero = caster ? caster->AsHero() : nullptr;
  // What is no hero, like a consumable, stands on the player's side.
  const bool isEnemyCasting = hero && !Contains(playerHeroes, hero);
  return isEnemyCasting ? GetTargetsInternal(caster, wave, playerHeroes, grid, previousTargets)
                        : GetTargetsInternal(caster, playerHeroes, wave, grid, previousTargets);
}

HeroList SkillTargetsBase::GetOnlyAliveHeroes(HeroSpan heroes) {
  HeroList alive;
  std::ranges::copy_if(heroes, std::back_inserter(alive),
                       [](const IBattleHero* hero) { return !hero->IsDied(); });
  return alive;
}

TargetsDTO Caster::GetTargetsInternal(ISkillCaster* caster, HeroSpan, HeroSpan, IGrid&,
                                      const List<ISkillTarget*>&) {
  return TakeOne(caster ? caster->AsHero() : nullptr);
}

TargetsDTO AllAllies::GetTargetsInternal(ISkillCaster*, HeroSpan allies, HeroSpan, IGrid&,
                                         const List<ISkillTarget*>&) {
  return TakeAll(allies);
}

TargetsDTO AllEnemies::GetTargetsInternal(ISkillCaster*, HeroSpan, HeroSpan enemies, IGrid&,
                                          const List<ISkillTarget*>&) {
  return TakeAll(enemies);
}

TargetsDTO AllHeroes::GetTargetsInternal(ISkillCaster*, HeroSpan allies, HeroSpan enemies, IGrid&,
                                         const List<ISkillTarget*>&) {
  List<ISkillTarget*> targets(allies.begin(), allies.end());
  targets.insert(targets.end(), enemies.begin(), enemies.end());
  return TakeAll(std::move(targets));
}

TargetsDTO RandomAlly::GetTargetsInternal(ISkillCaster*, HeroSpan allies, HeroSpan, IGrid&,
                                          const List<ISkillTarget*>&) {
  return TakeRandom(GetOnlyAliveHeroes(allies), _random);
}

TargetsDTO RandomEnemy::GetTargetsInternal(ISkillCaster*, HeroSpan, HeroSpan enemies, IGrid&,
                                           const List<ISkillTarget*>&) {
  return TakeRandom(GetOnlyAliveHeroes(enemies), _random);
}

TargetsDTO MarkedEnemy::GetTargetsInternal(ISkillCaster*, HeroSpan, HeroSpan enemies, IGrid&,
                                           const List<ISkillTarget*>&) {
  IBattleHero* const marked = _markedTarget.GetTarget();
  if (marked && Contains(enemies, marked) && !marked->IsDied()) return TakeOne(marked);
  return TakeRandom(GetOnlyAliveHeroes(enemies), _random);
}

TargetsDTO Nearby::GetTargetsInternal(ISkillCaster*, HeroSpan allies, HeroSpan enemies, IGrid&,
                                      const List<ISkillTarget*>& previousTargets) {
  // Straight and diagonal neighbours, but nobody two places away.
  constexpr float reach = 2.0f;
  List<ISkillTarget*> targets;
  for (ISkillTarget* const previous : previousTargets) {
    const IBattleHero* const hero = previous->AsHero();
    if (!hero) continue;
    HeroSpan side;
    if (Contains(allies, hero)) {
      side = allies;
    } else if (Contains(enemies, hero)) {
      side = enemies;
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

TargetsDTO GivenTarget::GetTargetsInternal(ISkillCaster*, HeroSpan allies, HeroSpan enemies, IGrid&,
                                           const List<ISkillTarget*>&) {
  IBattleHero* const hero = _target.AsHero();
  const bool isAvailable =
      hero && !hero->IsDied() && (Contains(allies, hero) || Contains(enemies, hero));
  return TakeOne(isAvailable ? hero : nullptr);
}

TargetsDTO UsePreviousTargets::GetTargetsInternal(ISkillCaster*, HeroSpan, HeroSpan, IGrid&,
                                                  const List<ISkillTarget*>& previousTargets) {
  return TakeAll(previousTargets);
}

TargetsDTO RandomGridSlot::GetTargetsInternal(ISkillCaster*, HeroSpan, HeroSpan, IGrid& grid,
                                              const List<ISkillTarget*>&) {
  SlotsList enabled;
  std::ranges::copy_if(grid.GetAllSlots(), std::back_inserter(enabled),
                       [](const ISlot* slot) { return slot->SlotState() == SlotState::Enabled; });
  return TakeRandom(enabled, _random);
}

TargetsDTO ConsumablePickOneAlly::GetTargetsInternal(ISkillCaster*, HeroSpan allies, HeroSpan,
                                                     IGrid&, const List<ISkillTarget*>&) {
  return PickOneOf(allies);
}

TargetsDTO ConsumablePickOneEnemy::GetTargetsInternal(ISkillCaster*, HeroSpan, HeroSpan enemies,
                                                      IGrid&, const List<ISkillTarget*>&) {
  return PickOneOf(enemies);
}

TargetsDTO ConsumablePickOneGridSlot::GetTargetsInternal(ISkillCaster*, HeroSpan, HeroSpan,
                                                         IGrid& grid, const List<ISkillTarget*>&) {
  return PickOneOf(grid.GetAllSlots());
}

}  // namespace Brannick::Core::Battle
