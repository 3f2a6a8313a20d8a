/*
 * Implements statuses that work by registering triggers while they last. OnBeginStatus builds a
 * trigger, keeps it in a member and adds it to the battle's TriggersManager; OnEndStatus uses that
 * member to remove the same trigger. Immunities and barriers veto through
 * BeforeApplyStatusTrigger, which StatusesManager::AddStatus consults before it stores a status.
 * Barriers, reflection and damage sharing listen to OnReceiveDamage. The conditions given to a
 * trigger choose the events it reacts to, and its skill holds the reaction.
 */
#include <utility>

#include "battle/combat/heroes/hero.h"
#include "battle/combat/heroes/statuses.h"
#include "battle/combat/skills/conditions.h"
#include "battle/combat/skills/internal_behaviours.h"
#include "battle/combat/skills/skill.h"
#include "battle/combat/skills/skill_targets.h"
#include "battle/combat/skills/triggers.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/core/debug.h"

// The statuses that react to what happens to their hero.
namespace Brannick::Core::Battle {

namespace {

using PreConditions = ConditionsList<BattleContext>;

TriggersManager& TriggersOf(const IStatus& status) {
  return status.TargetHero().GameConfig().TriggersManager();
}

// The pre-conditions test the event. The skill may be null, as in DebuffImmunityStatus, where the
// veto is the whole reaction.
Ref<ITrigger> MakeTrigger(const IStatus& status, Ref<ISkill> skill, bool isVeto,
                          PreConditions preConditions) {
  return New<Trigger>(status.TargetHero(), std::move(skill), isVeto,
                      New<Conditions>(std::move(preConditions)), true);
}

// Creates a skill with a single effect, which can't miss.
Ref<ISkill> MakeSkill(const IStatus& status, Ref<SkillTargetsBase> targets,
                      Ref<ISkillBehaviour> behaviour,
                      ConditionsList<BattleContextTarget> forEachConditions = {}) {
  List<Ref<SkillEffect>> effects = {
      New<SkillEffect>(std::move(targets), std::move(behaviour), false)};
  // The pre-conditions are empty here because the trigger already tests the event. Only the tests
  // for each target belong to the chain.
  List<Ref<EffectsChain>> chains = {New<EffectsChain>(
      New<Conditions>(PreConditions(), std::move(forEachConditions)), std::move(effects))};
  return New<Skill>(status.TargetHero().GameConfig().GridController(), std::move(chains));
}

// Only some kinds of debuffs have a separate immunity.
StatusChangeHeroPropertyType ImmunityTo(std::optional<StatusChangeHeroPropertyType> propertyType) {
  using enum StatusChangeHeroPropertyType;
  // An empty optional equals none of these values, so it ends at DebuffImmunity like a property
  // without its own immunity.
  if (propertyType == Poison) return PoisonImmunity;
  if (propertyType == Burn) return BurnImmunity;
  if (propertyType == Bleed) return BleedImmunity;
  return DebuffImmunity;
}

}  // namespace

DebuffImmunityStatus::DebuffImmunityStatus(
    const StatusTerms& terms, std::optional<Battle::StatusChangeHeroPropertyType> propertyType)
    : Described(terms, Battle::StatusType::Buff, ImmunityTo(propertyType)) {
  const bool isGeneral =
      StatusChangeHeroPropertyType() == Battle::StatusChangeHeroPropertyType::DebuffImmunity;
  // An empty _immuneTo matches debuffs of any property. Poison gives PoisonImmunity and blocks
  // only Poison, while a property that ImmunityTo doesn't single out gives DebuffImmunity and
  // blocks all debuffs.
  if (!isGeneral) _immuneTo = propertyType;
}

void DebuffImmunityStatus::OnBeginStatus(CommandList&) {
  _trigger =
      MakeTrigger(*this, nullptr, true,
                  {New<ConditionNewStatus<BattleContext>>(Battle::StatusType::Debuff, _immuneTo)});
  TriggersOf(*this).BeforeApplyStatusTrigger().AddTrigger(_trigger);
}

void DebuffImmunityStatus::OnEndStatus() {
  TriggersOf(*this).BeforeApplyStatusTrigger().RemoveTrigger(_trigger.get());
}

ElementalBarrierStatus::ElementalBarrierStatus(const StatusTerms& terms,
                                               std::optional<ElementColor> color)
    : Described(terms, Battle::StatusType::Buff,
                Battle::StatusChangeHeroPropertyType::RedElementalBarrier),
      _color(color.value_or(ElementColor::Red)) {}

// Answers from _color, not from the red value that the constructor hands to its base. A blue
// barrier thus reports BlueElementalBarrier and doesn't compete with a red one in StatusesManager.
StatusChangeHeroPropertyType ElementalBarrierStatus::StatusChangeHeroPropertyType() const {
  using enum Battle::StatusChangeHeroPropertyType;
  switch (_color) {
    case ElementColor::Red:
      return RedElementalBarrier;
    case ElementColor::Green:
      return GreenElementalBarrier;
    case ElementColor::Yellow:
      return YellowElementalBarrier;
    case ElementColor::Blue:
      return BlueElementalBarrier;
    case ElementColor::Purple:
      return PurpleElementalBarrier;
  }
  Debug::Log("Warning: Element Color not recognized");
  return RedElementalBarrier;
}

void ElementalBarrierStatus::OnBeginStatus(CommandList&) {
  // Both triggers need the event and a caster of the barrier's color. ConditionHeroColor fails
  // without a hero as caster, so the barrier doesn't react to events that have none. Each call
  // builds a separate skill and trigger.
  const auto makeTrigger = [&](Ref<ICondition<BattleContext>> event) {
    Ref<ISkill> skill =
        MakeSkill(*this, New<GivenTarget>(TargetHero()), New<ImmuneInternalSkillBehaviour>());
    return MakeTrigger(*this, std::move(skill), true,
                       {std::move(event),
                        New<ConditionHeroColor<BattleContext>>(ConditionTarget::Caster, _color)});
  };
  using enum ChangeHealthType;
  // The empty property lets this match any debuff, so the caster's color alone decides which ones
  // are blocked.
  _statusTrigger =
      makeTrigger(New<ConditionNewStatus<BattleContext>>(Battle::StatusType::Debuff, std::nullopt));
  _damageTrigger = makeTrigger(New<ConditionHealthChange<BattleContext>>(List<ChangeHealthType>{
      WeakAttack, NormalAttack, StrongAttack, CriticalAttack, SharedDamage}));
  TriggersOf(*this).BeforeApplyStatusTrigger().AddTrigger(_statusTrigger);
  TriggersOf(*this).OnReceiveDamage().AddTrigger(_damageTrigger);
}

void ElementalBarrierStatus::OnEndStatus() {
  TriggersOf(*this).BeforeApplyStatusTrigger().RemoveTrigger(_statusTrigger.get());
  TriggersOf(*this).OnReceiveDamage().RemoveTrigger(_damageTrigger.get());
}

ReflectDamageStatus::ReflectDamageStatus(const StatusTerms& terms, double percentOfReflectedDamage)
    : Described(terms, Battle::StatusType::Buff, Battle::StatusChangeHeroPropertyType::Reflect),
      _percent(percentOfReflectedDamage) {}

void ReflectDamageStatus::OnBeginStatus(CommandList&) {
  using enum ChangeHealthType;
  // The skill acts on the caster of the damage event, who is the attacker.
  Ref<ISkill> skill =
      MakeSkill(*this, New<Battle::Caster>(), New<DamageInternalSkillBehaviour>(_percent));
  // This trigger doesn't veto, so reflecting damage doesn't itself stop the hit on this hero.
  _trigger =
      MakeTrigger(*this, std::move(skill), false,
                  {New<ConditionHealthChange<BattleContext>>(List<ChangeHealthType>{
                      WeakAttack, NormalAttack, StrongAttack, CriticalAttack, SharedDamage})});
  TriggersOf(*this).OnReceiveDamage().AddTrigger(_trigger);
}

void ReflectDamageStatus::OnEndStatus() {
  TriggersOf(*this).OnReceiveDamage().RemoveTrigger(_trigger.get());
}

SharedDamageStatus::SharedDamageStatus(const StatusTerms& terms)
    : Described(terms, Battle::StatusType::Buff,
                Battle::StatusChangeHeroPropertyType::SharedDamage) {}

// The condition for each target keeps just the heroes that have a SharedDamage status, whatever
// its status type. It reads their statuses when the skill runs, so heroes who gain or lose the
// status later are handled without rebuilding the trigger.
void SharedDamageStatus::OnBeginStatus(CommandList&) {
  using enum ChangeHealthType;
  // The targets are chosen from the attacker's point of view, so AllEnemies selects the side of
  // this hero.
  Ref<ISkill> skill = MakeSkill(*this, New<AllEnemies>(), New<ShareDamageInternalSkillBehaviour>(),
                                {New<ConditionHeroStatus<BattleContextTarget>>(
                                    ConditionTarget::Target, std::nullopt,
                                    Battle::StatusChangeHeroPropertyType::SharedDamage)});
  // Vetoes the event besides running the skill. SharedDamage is missing from this list, unlike the
  // two above, so damage of that type doesn't start another round of sharing.
  _trigger =
      MakeTrigger(*this, std::move(skill), true,
                  {New<ConditionHealthChange<BattleContext>>(List<ChangeHealthType>{
                      WeakAttack, NormalAttack, StrongAttack, CriticalAttack, HeroMissing})});
  TriggersOf(*this).OnReceiveDamage().AddTrigger(_trigger);
}

// Other heroes with this status keep their own triggers. StatusesManager has already taken this
// status off its list, so the condition for each target no longer finds it on this hero.
void SharedDamageStatus::OnEndStatus() {
  TriggersOf(*this).OnReceiveDamage().RemoveTrigger(_trigger.get());
}

}  // namespace Brannick::Core::Battle
