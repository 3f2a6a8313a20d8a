/*
 * Runs a skill in two phases. GetTargets first lets each effect of each chain choose its targets,
 * and ApplySkill later applies the effects to these cached lists, which must come from the same
 * skill because they are matched by index. The effects write their commands into separate lists,
 * which end up together in one CommandUseSkill. Afterwards the grid is settled, so that gaps are
 * filled before the grid actions end.
 */
#include "battle/combat/skills/skill.h"

#include <algorithm>
#include <cstddef>

#include "battle/combat/heroes/hero.h"
#include "battle/engine/bombs/bombs_controller.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_controller.h"

namespace Brannick::Core::Battle {

namespace {

// An effect without a behaviour loses all its targets.
void KeepValidTargets(TargetsDTO& targets, const ISkillBehaviour* behaviour, ISkillCaster* caster) {
  std::erase_if(targets.Targets, [&](ISkillTarget* target) {
    return !behaviour || !behaviour->IsValidTarget(caster, target);
  });
  // The maximum can't exceed the number of targets left: 3 with two valid targets becomes 2, while
  // 1 stays 1.
  targets.MaxTargets =
      std::min(targets.MaxTargets, static_cast<std::int32_t>(targets.Targets.size()));
}

void ApplyToTarget(const SkillEffect& effect, const BattleContextTarget& context,
                   const OffensiveMisses& misses, CommandList& commands) {
  // A miss matters only for offensive effects. It is reported by a change of 0, and a missed
  // target that isn't a hero gets no command.
  if (effect.IsOffensiveSkill() && misses.IsMissed(context.Target())) {
    if (IBattleHero* const hero = context.Target()->AsHero()) {
      hero->Health().Change(0, ChangeHealthType::Miss, commands, context.Caster());
    }
  } else if (effect.SkillBehaviour()) {
    effect.SkillBehaviour()->ApplySkill(context, commands);
  }
}

// Applies an effect to the targets that fulfil the conditions, and removes the others from
// `targets`.
void ApplyEffect(const SkillEffect& effect, Conditions& conditions, const BattleContext& context,
                 TargetsDTO& targets, List<CommandUseSkill::SkillData>& skillsData,
                 const OffensiveMisses& misses) {
  // All targets of this effect share one list of commands.
  const Ref<CommandList> commands = CommandList::New();
  bool isApplied = false;
  // Runs backwards, because erasing an entry moves the later ones, which have been visited
  // already. The commands are therefore created in reverse order of the targets.
  for (std::size_t i = targets.Targets.size(); i-- > 0;) {
    const BattleContextTarget targetContext(context, targets.Targets[i]);
    if (conditions.CanTriggerForEach(targetContext)) {
      isApplied = true;
      ApplyToTarget(effect, targetContext, misses, *commands);
    } else {
      targets.Targets.erase(targets.Targets.begin() + static_cast<std::ptrdiff_t>(i));
      // Lowered together with the list, so that both still fit each other.
      --targets.MaxTargets;
    }
  }
  // Stored after the loop, when the list contains only the targets that met the conditions. An
  // effect without such targets leaves no entry.
  if (isApplied) skillsData.push_back({effect.SkillBehaviour(), targets.Targets, commands});
}

// Draws one random number for each target, even for targets of effects that can't miss.
OffensiveMisses GetSkillMisses(ISkillCaster* caster, const SkillTargetsList& cachedTargets) {
  OffensiveMisses misses;
  IBattleHero* const hero = caster ? caster->AsHero() : nullptr;
  // Accuracy belongs to heroes, so nothing is rolled for other casters.
  if (!hero) return misses;
  for (const List<TargetsDTO>& chain : cachedTargets) {
    for (const TargetsDTO& targets : chain) {
      for (const ISkillTarget* const target : targets.Targets) {
        // A target in several effects is rolled once. The offensive effects of the skill therefore
        // either all miss it or all hit it.
        if (!misses.IsRolled(target)) misses.Add(target, hero->Accuracy().IsMiss());
      }
    }
  }
  return misses;
}

}  // namespace

EffectsChain::EffectsChain(Ref<Battle::Conditions> conditions, List<Ref<SkillEffect>> effects)
    : _conditions(std::move(conditions)), _effects(std::move(effects)) {}

List<TargetsDTO> EffectsChain::GetTargets(ISkillCaster* caster, HeroSpan playerHeroes,
                                          EnemySpan enemyHeroes, BattleGrid& grid,
                                          const TargetsDTO& previousTargets) {
  List<TargetsDTO> result;
  result.reserve(_effects.size());
  const TargetsDTO* previous = &previousTargets;
  for (const Ref<SkillEffect>& effect : _effects) {
    result.push_back(
        effect->Targets().GetTargets(caster, playerHeroes, enemyHeroes, grid, previous->Targets));
    // The next effect sees the targets before the invalid ones are removed.
    previous = &result.back();
  }
  // Invalid targets are only removed now, after all effects have chosen their targets. A target
  // that is invalid for one effect may be valid for the next effect, which can reuse it.
  for (std::size_t i = 0; i < _effects.size(); ++i)
    KeepValidTargets(result[i], _effects[i]->SkillBehaviour(), caster);
  return result;
}

bool EffectsChain::Apply(const BattleContext& context, List<TargetsDTO>& targets,
                         List<CommandUseSkill::SkillData>& skillsData,
                         const OffensiveMisses& misses) {
  // If the preconditions fail, the whole chain is skipped. Otherwise the chain counts as used,
  // even if no target meets the conditions for each target.
  if (!_conditions->CanTriggerPreConditions(context)) return false;
  for (std::size_t i = 0; i < _effects.size(); ++i)
    ApplyEffect(*_effects[i], *_conditions, context, targets[i], skillsData, misses);
  return true;
}

Skill::Skill(GridController& gridController, List<Ref<EffectsChain>> effectsChains)
    : _gridController(gridController),
      _commandsGatherer(gridController.Grid().CommandsGatherer()),
      _effectsChains(std::move(effectsChains)) {}

SkillTargetsList Skill::GetTargets(ISkillCaster* caster, HeroSpan playerHeroes,
                                   EnemySpan enemyHeroes, BattleGrid& grid) {
  // An effect can reuse the targets of the previous effect. The first effect has no previous one,
  // so it gets this empty list.
  const TargetsDTO none;
  // Carries the targets of the last effect from one chain to the next. Unlike within a chain, the
  // invalid ones have already been removed by then.
  const TargetsDTO* previous = &none;
  SkillTargetsList result;
  // Reserving the full size keeps the entries in place while `previous` points into one of them.
  result.reserve(_effectsChains.size());
  for (const Ref<EffectsChain>& chain : _effectsChains) {
    result.push_back(chain->GetTargets(caster, playerHeroes, enemyHeroes, grid, *previous));
    // A chain without effects has no last entry, so the next chain gets the targets from before
    // it.
    if (!result.back().empty()) previous = &result.back().back();
  }
  return result;
}

bool Skill::ApplySkill(const BattleContext& context, SkillTargetsList& cachedTargets, bool isSilent,
                       CommandList* chainedCommands) {
  // Opens the grid actions, which SettleGrid closes with CommandEndGridActions.
  _commandsGatherer.Record<CommandStartGridActions>();

  List<CommandUseSkill::SkillData> skillsData;
  // Rolled before the first chain is applied, so that all chains use the same results.
  const OffensiveMisses misses = GetSkillMisses(context.Caster(), cachedTargets);
  bool isUsed = false;
  // The operator |= doesn't stop early, so every chain is applied even after one has been used.
  for (std::size_t i = 0; i < _effectsChains.size(); ++i)
    isUsed |= _effectsChains[i]->Apply(context, cachedTargets[i], skillsData, misses);

  // Created after the chains, because it takes over the data that they have collected.
  Ref<ICommand> useSkill = _commandsGatherer.Create<CommandUseSkill>(
      this, context.Caster(), isSilent, std::move(skillsData));
  // A caller with its own list gets the skill command there. The commands for the grid go to the
  // gatherer in both cases.
  if (chainedCommands) {
    chainedCommands->Add(std::move(useSkill));
  } else {
    _commandsGatherer.AddCommand(std::move(useSkill));
  }

  SettleGrid();
  return isUsed;
}

// The order matters: the items fall and new ones are created first, since the bomb icons and the
// hint are then worked out from the items of the settled grid.
void Skill::SettleGrid() {
  _commandsGatherer.Record<CommandGridGravity>();
  const BattleGrid& grid = _gridController.Grid();
  const Ref<CommandList> commands = CommandList::New();
  _gridController.ApplyGravityAndGenerateItems(*commands);
  _gridController.BombsController().Config().RebuildBombIconsCache(grid.GetItems<ColorItem>(),
                                                                   *commands, _commandsGatherer);
  // Added before the hint is refreshed, so that the commands for moved and new items come first.
  _commandsGatherer.AddCommands(*commands);
  _commandsGatherer.Record<CommandRefreshHint>(grid.GetItems<ItemBase>());
  _commandsGatherer.Record<CommandEndGridActions>();
}

}  // namespace Brannick::Core::Battle
