/*
 * Makes the skills, passive triggers and resists of a random battle. Make builds a skill from
 * chains; each chain has conditions and a few effects, and each effect joins targets with a
 * behaviour from one of two tables, for heroes or for the grid. AddPassive hangs such a skill on
 * an event of the battle. The contents are rolled with _dice during the setup, while chances that
 * are decided during play get the random source of the grid. A change to a table or to the number
 * of rolls therefore changes the battle that belongs to a seed.
 */
#include "tests/play/random_skills.h"

#include "battle/combat/skills/grid_behaviours.h"
#include "battle/combat/skills/hero_behaviours.h"
#include "battle/combat/skills/skill.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/factory_grid_items.h"

namespace Brannick::Core::Battle {

namespace {

// The dice include the last value, so a color placed after this one in the enum would never be
// rolled.
constexpr auto kLastColor = ElementColor::Purple;
// Given to the dice as the first value, as they would start from 0 without it.
constexpr auto kFirstProperty = StatusChangeHeroPropertyType::RawAttack;
constexpr auto kLastProperty = StatusChangeHeroPropertyType::BleedImmunity;

using MakeBehaviourFunction = Ref<ISkillBehaviour> (*)(Dice& dice, const SkillAttackConfig& attack);

// For behaviours whose constructor takes the turns, a flag and then the rest. The caller's
// arguments are rolled before the call, then the turns and at last the flag. Zero turns are
// possible.
template <typename Behaviour, typename... Arguments>
Ref<ISkillBehaviour> Status(Dice& dice, Arguments... arguments) {
  const std::int32_t turns = dice.From(0, 4);
  return New<Behaviour>(turns, dice.Chance(20), arguments...);
}

// Every entry is equally likely. The lambdas capture nothing, so they can be stored as plain
// function pointers, but only with the exact return type. That is why entries that call New name
// it, while Status already returns it.
constexpr MakeBehaviourFunction kHeroBehaviours[] = {
    [](Dice& dice, const SkillAttackConfig&) {
      return Status<AttackChangeSkillBehaviour>(dice, dice.From(-120, 200), dice.Maybe(kLastColor));
    },
    [](Dice& dice, const SkillAttackConfig&) {
      return Status<DefenseChangeSkillBehaviour>(dice, dice.From(-80, 200), dice.Maybe(kLastColor));
    },
    [](Dice& dice, const SkillAttackConfig&) {
      return Status<ChangeSkillDefenseSkillBehaviour>(dice, dice.From(-80, 200),
                                                      dice.Maybe(kLastColor));
    },
    [](Dice& dice, const SkillAttackConfig&) {
      return Status<ChangeAccuracySkillBehaviour>(dice, dice.From(-100, 100));
    },
    [](Dice& dice, const SkillAttackConfig&) {
      return Status<ChangeCriticalChanceSkillBehaviour>(dice, dice.From(-100, 100));
    },
    [](Dice& dice, const SkillAttackConfig&) {
      return Status<ChangeHealAmountSkillBehaviour>(dice, dice.From(-100, 100));
    },
    [](Dice& dice, const SkillAttackConfig&) {
      return Status<ChangeManaMultiplierSkillBehaviour>(dice, dice.From(-100, 100));
    },
    [](Dice& dice, const SkillAttackConfig&) { return Status<BlockSkillUsageBehaviour>(dice); },
    [](Dice& dice, const SkillAttackConfig&) {
      return Status<ColorElementChangeSkillBehaviour>(dice);
    },
    [](Dice& dice, const SkillAttackConfig&) {
      // Maybe takes the last value before the first. In half of the cases it gives no property at
      // all.
      return Status<DebuffImmunitySkillBehaviour>(dice, dice.Maybe(kLastProperty, kFirstProperty));
    },
    [](Dice& dice, const SkillAttackConfig&) {
      return Status<ElementalBarrierSkillBehaviour>(dice, dice.Maybe(kLastColor));
    },
    [](Dice& dice, const SkillAttackConfig&) {
      return Status<ReflectDamageBehaviour>(dice, dice.From(0, 150));
    },
    [](Dice& dice, const SkillAttackConfig&) { return Status<SharedDamageBehaviour>(dice); },
    [](Dice& dice, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      // This constructor takes an amount where Status would pass its flag, so the entry calls New
      // itself.
      return New<HealPerTurnSkillBehaviour>(dice.From(0, 4), dice.From(1, 30), false);
    },
    [](Dice& dice, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      return New<ChangeHealthConstSkillBehaviour>(dice.From(-300, 300));
    },
    [](Dice& dice, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      return New<InstantHealSkillBehaviour>(dice.From(1, 100));
    },
    [](Dice& dice, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      return New<ReviveConst>(dice.From(0, 500));
    },
    [](Dice& dice, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      return New<ChangeManaSkillBehaviour>(dice.From(-100, 100));
    },
    [](Dice& dice, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      return New<DelayAttackConstSkillBehaviour>(dice.From(0, 3));
    },
    [](Dice& dice, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      return New<RemoveAllBuffsSkillBehaviour>(dice.Chance(50));
    },
    [](Dice& dice, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      return New<RemoveAllDebuffsSkillBehaviour>(dice.Chance(50));
    },
    [](Dice& dice, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      return New<RemoveAllStatusesSkillBehaviour>(dice.Chance(50));
    },
    [](Dice& dice, const SkillAttackConfig& attack) -> Ref<ISkillBehaviour> {
      // The attack settings are the same for all skills of the battle. Only entries that do damage
      // in this way pass them on.
      return New<InstantDamageSkillBehaviour>(dice.From(1, 300), attack);
    },
    [](Dice& dice, const SkillAttackConfig& attack) -> Ref<ISkillBehaviour> {
      return New<VampirismSkillBehaviour>(dice.From(1, 300), dice.From(0, 100), attack);
    },
    [](Dice& dice, const SkillAttackConfig& attack) -> Ref<ISkillBehaviour> {
      return New<FullManaDamageSkillBehaviour>(dice.From(1, 100), dice.From(100, 400), attack);
    },
    [](Dice& dice, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      return New<DamagePerTurnConstSkillBehaviour>(dice.From(0, 4), dice.From(0, 400), false,
                                                   dice.Any(DamagePerTurnType::Bleed));
    },
    [](Dice& dice, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      return New<DamagePerTurnSkillBehaviour>(dice.From(0, 4), dice.From(0, 200), false,
                                              dice.Any(DamagePerTurnType::Bleed));
    },
    [](Dice& dice, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      return New<StealHealthSkillBehaviour>(dice.From(0, 60));
    },
    [](Dice& dice, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      return New<StealManaSkillBehaviour>(dice.From(0, 100));
    }};

constexpr MakeBehaviourFunction kGridBehaviours[] = {
    [](Dice& dice, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      constexpr std::string_view codes[] = {"HB", "VB", "RB", "CB;Green", "P", "C;1", "S;2", "IS"};
      // The behaviour is given a finished item, so the code is turned into one during the setup
      // and not when the skill is used.
      return New<AddGridItem>(*FactoryGridItems().GetInstance(dice.Pick(codes)));
    },
    [](Dice& dice, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      return New<ColorSpread>(dice.From(0, 6));
    },
    [](Dice&, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      return New<RemoveOneGridColumn>();
    },
    [](Dice&, const SkillAttackConfig&) -> Ref<ISkillBehaviour> { return New<RemoveOneGridRow>(); },
    [](Dice&, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      return New<RemoveOneGridItem>();
    },
    [](Dice& dice, const SkillAttackConfig&) -> Ref<ISkillBehaviour> {
      return New<RemoveSameColorGridItems>(dice.From(0, 6));
    },
    [](Dice&, const SkillAttackConfig&) -> Ref<ISkillBehaviour> { return New<ReshuffleGrid>(); }};

// Input tells what the condition looks at: the context alone, or the context with one target.
// Previous holds the conditions of the chain before this one and is null in the first chain.
template <typename Input>
Ref<ICondition<Input>> MakeCondition(Dice& dice, IRandom& random, const Ref<Conditions>& previous) {
  // Rolled even for the cases that don't use it.
  const auto who = dice.Any(ConditionTarget::Target);
  switch (dice.Below(9)) {
    case 0:
      return New<ConditionOncePerBattle<Input>>();
    case 1:
      return New<ConditionHeroClass<Input>>(who, dice.Any(HeroClass::Mage));
    case 2:
      return New<ConditionHeroColor<Input>>(who, dice.Any(kLastColor));
    case 3:
      return New<ConditionHeroParameterValue<Input>>(
          who, dice.From(0, 100), dice.Any(Comparator::Above), dice.Any(ParameterType::Mana));
    case 4:
      return New<ConditionHeroStatus<Input>>(who, dice.Maybe(StatusType::Debuff),
                                             dice.Maybe(kLastProperty, kFirstProperty));
    case 5:
      return New<ConditionNewStatus<Input>>(dice.Maybe(StatusType::Debuff), std::nullopt);
    case 6:
      return New<ConditionHealthChange<Input>>(
          List<ChangeHealthType>{dice.Any(ChangeHealthType::Immune)});
    case 7:
      // Without a previous chain there is no result to use, so this becomes a chance. Chances then
      // make up 2 of 9 cases instead of 1.
      if (previous) return New<ConditionUsePreviousResult<Input>>(previous);
      [[fallthrough]];
    default:
      // The percentage is rolled now, but whether it succeeds is decided during play, so this
      // takes the battle's random source.
      return New<ConditionChance<Input>>(random, dice.From(0, 100));
  }
}

}  // namespace

// Reads the color rules of the battle, so the battle must be complete by now. The limits 0.6 and
// 1.6 are the same as in the rules that RandomBattle makes.
RandomSkills::RandomSkills(Dice& dice, WholeBattle& battle)
    : _dice(dice), _battle(battle), _attack{0.6, 1.6, 50, 1.35, battle.colorRules} {}

Ref<SkillTargetsBase> RandomSkills::MakeTargets(bool isConsumable, bool isForGrid) {
  IRandom& random = _battle.Grid().Random();
  // Comes before the look at isForGrid, so an effect for the grid may be given heroes and the
  // other way round. It can also fall on the first effect, which has none before it.
  if (_dice.Chance(15)) return New<UsePreviousTargets>();
  if (isForGrid) {
    if (isConsumable) return New<ConsumablePickOneGridSlot>();
    return New<RandomGridSlot>(random);
  }
  // Half of the remaining consumables let the player choose a hero. That is 0.85 * 0.5 = 42.5% of
  // all consumable effects for heroes, split evenly between allies and enemies.
  if (isConsumable && _dice.Chance(50)) {
    if (_dice.Chance(50)) return New<ConsumablePickOneAlly>();
    return New<ConsumablePickOneEnemy>();
  }
  switch (_dice.Below(8)) {
    case 0:
      return New<Caster>();
    case 1:
      return New<AllAllies>();
    case 2:
      return New<AllEnemies>();
    case 3:
      return New<AllHeroes>();
    case 4:
      return New<RandomAlly>(random);
    case 5:
      return New<RandomEnemy>(random);
    case 6:
      return New<Nearby>();
    default:
      // Uses the mark that RandomBattle sets before each use of a hero's skill.
      return New<MarkedEnemy>(random, _battle.markedTarget);
  }
}

Ref<ISkillBehaviour> RandomSkills::MakeBehaviour(bool isForGrid) {
  return isForGrid ? _dice.Pick(kGridBehaviours)(_dice, _attack)
                   : _dice.Pick(kHeroBehaviours)(_dice, _attack);
}

// The two lists are rolled apart, so 0.75 * 0.75, or about 56%, of the chains have no condition at
// all.
Ref<Conditions> RandomSkills::MakeConditions(const Ref<Conditions>& previous) {
  IRandom& random = _battle.Grid().Random();
  ConditionsList<BattleContext> preConditions;
  ConditionsList<BattleContextTarget> forEachConditions;
  if (_dice.Chance(25)) {
    preConditions.push_back(MakeCondition<BattleContext>(_dice, random, previous));
  }
  if (_dice.Chance(25)) {
    forEachConditions.push_back(MakeCondition<BattleContextTarget>(_dice, random, previous));
  }
  return New<Conditions>(preConditions, forEachConditions);
}

Ref<ISkill> RandomSkills::Make(bool isConsumable) {
  List<Ref<EffectsChain>> chains;
  // Lives outside the loop so that each chain can refer to the conditions of the one before. It is
  // null for the first chain.
  Ref<Conditions> conditions;
  for (std::int32_t chain = _dice.From(1, 3); chain > 0; --chain) {
    conditions = MakeConditions(conditions);
    List<Ref<SkillEffect>> effects;
    for (std::int32_t effect = _dice.From(1, 2); effect > 0; --effect) {
      // Targets and behaviour must get the same answer, or slots would regularly be paired with
      // behaviours for heroes.
      const bool isForGrid = _dice.Chance(25);
      // Statements of their own keep the rolls in this order. As arguments of one call they could
      // be evaluated in any order.
      const Ref<SkillTargetsBase> targets = MakeTargets(isConsumable, isForGrid);
      const Ref<ISkillBehaviour> behaviour = MakeBehaviour(isForGrid);
      effects.push_back(New<SkillEffect>(targets, behaviour, _dice.Chance(50)));
    }
    chains.push_back(New<EffectsChain>(conditions, effects));
  }
  return New<Skill>(_battle.GridController(), chains);
}

void RandomSkills::AddPassive(IBattleHero& hero) {
  using Event = Triggers& (TriggersManager::*)();
  // Each entry is a member function that returns the triggers of one event. It is only called
  // below, on the triggers of this battle.
  constexpr Event events[] = {&TriggersManager::BeforeApplyStatusTrigger,
                              &TriggersManager::AfterApplyStatusTrigger,
                              &TriggersManager::OnReceiveDamage,
                              &TriggersManager::OnHeal,
                              &TriggersManager::OnDie,
                              &TriggersManager::OnResurrect,
                              &TriggersManager::OnManaAdd,
                              &TriggersManager::OnManaRemove,
                              &TriggersManager::OnApplyDamage};
  const Event event = _dice.Pick(events);
  // Most triggers react rarely, or they would do nothing but set each other off.
  ConditionsList<BattleContext> preConditions;
  // With 20 percent, a trigger reacts to about one event in five. The few without this condition
  // react every time.
  if (_dice.Chance(95)) {
    preConditions.push_back(New<ConditionChance<BattleContext>>(_battle.Grid().Random(), 20));
  }
  // A trigger may also come without a skill, so that case is played as well.
  const Ref<ISkill> skill = _dice.Chance(85) ? Make() : nullptr;
  (_battle.triggers.*event)().AddTrigger(New<Trigger>(
      hero, skill, _dice.Chance(15), New<Conditions>(preConditions), _dice.Chance(30)));
}

// Returns a reference, so the resists are made among the battle's objects and not as a local
// value. The list owns its entries through unique pointers and therefore has to be moved.
const IResists<ISkillBehaviour>& RandomSkills::MakeResists() {
  Resists<ISkillBehaviour>::ResistsList resists;
  resists.push_back(std::make_unique<ResistAllTypes<ISkillBehaviour>>(_battle.Grid().Random(),
                                                                      _dice.From(0, 50)));
  return _battle.objects.Make<Resists<ISkillBehaviour>>(std::move(resists));
}

}  // namespace Brannick::Core::Battle
