#include "battle/setup/skills/skill_behaviour_parser.h"

#include <stdexcept>

#include "base/arithmetic.h"
#include "base/format.h"
#include "base/rounding.h"
#include "battle/combat/heroes/statuses.h"
#include "battle/combat/skills/grid_behaviours.h"
#include "battle/combat/skills/hero_behaviours.h"
#include "battle/engine/grid/factory_grid_items.h"
#include "battle/engine/grid/item.h"
#include "battle/setup/skills/skill_effects.h"
#include "services/log/glog.h"

namespace Brannick::Setup {

SkillBehaviourParser::SkillBehaviourParser(const Tables::StaticSkillEntity& skill)
    : _skill(skill),
      _targets(skill.Targets()),
      _effects(skill.Effects()),
      _parameters(skill.Parameters()),
      _parameters2(skill.Parameters2()),
      _turns(skill.Turns()) {}

double SkillBehaviourParser::GetValueForSkill(double minValue, double maxValue, SkillGrade grade) {
  if (grade.Level < 2) return minValue;
  if (grade.MaxLevel < 2) return maxValue;
  return minValue + (maxValue - minValue) / (grade.MaxLevel - 1) * (grade.Level - 1);
}

bool SkillBehaviourParser::AreListsComplete() const {
  const std::size_t count = EffectsCount();
  const auto isComplete = [](std::size_t size, std::size_t needed) {
    return size == 0 || size >= needed;
  };
  return isComplete(_effects.size(), count) && isComplete(_parameters.size(), 2 * count) &&
         isComplete(_parameters2.size(), 2 * count) && isComplete(_turns.size(), count) &&
         isComplete(_skill.ParametersString().size(), count) &&
         isComplete(_skill.Conditions().size(), count) &&
         isComplete(_skill.PassiveSkillTriggers().size(), count);
}

int32_t SkillBehaviourParser::GetTilesCount(std::size_t effect) const {
  return Base::TowardZero<int32_t>(_parameters[2 * effect]);
}

Battle::Ref<Battle::ISkillBehaviour> SkillBehaviourParser::CreateGridItemBehaviour(
    std::size_t effect, const SkillParts& parts) const {
  const std::string itemCode = _skill.ParametersString()[effect].value_or("");
  if (const auto item = parts.FactoryGridItems.GetInstance(itemCode)) {
    return Battle::New<Battle::AddGridItem>(*item);
  }
  GLog::Exception(std::make_exception_ptr(std::runtime_error(Base::Format(
      "Can't map itemCode: {0} to grid item for skill id: {1}", itemCode, _skill.Id()))));
  return nullptr;
}

Battle::Ref<Battle::ISkillBehaviour> SkillBehaviourParser::GetSkillBehaviour(
    const SkillEffect& skillEffect, std::size_t effect, SkillGrade grade,
    const SkillParts& parts) const {
  using namespace Core::Battle;
  using enum Tables::SkillEffectType;

  const double value = GetParameter1Value(effect, grade);
  const int64_t whole = Base::Floor<int64_t>(value);
  const int64_t turns = GetTurns(effect);
  const bool fixed = skillEffect.CantBeDispelled();
  const auto color = [&] { return skillEffect.ElementColor(); };
  const auto damagePerTurn = [&](DamagePerTurnType type) {
    return New<DamagePerTurnSkillBehaviour>(turns, value, fixed, type);
  };
  const auto damagePerTurnConst = [&](DamagePerTurnType type) {
    return New<DamagePerTurnConstSkillBehaviour>(turns, whole, fixed, type);
  };
  const auto immunity = [&](std::optional<StatusChangeHeroPropertyType> against) {
    return New<DebuffImmunitySkillBehaviour>(turns, fixed, against);
  };

  const auto type = skillEffect.Data().Type();
  switch (type) {
    case Damage:
      return New<InstantDamageSkillBehaviour>(value, parts.SkillAttackConfig);
    case Heal:
      return New<InstantHealSkillBehaviour>(value);
    case RemoveDebuffs:
      return New<RemoveAllDebuffsSkillBehaviour>(fixed);
    case RemoveAllStatuses:
      return New<RemoveAllStatusesSkillBehaviour>(fixed);
    case ChangeAttack:
      return New<AttackChangeSkillBehaviour>(turns, fixed, value, color());
    case ChangeDefense:
      return New<DefenseChangeSkillBehaviour>(turns, fixed, value, color());
    case ChangeCritChance:
      return New<ChangeCriticalChanceSkillBehaviour>(turns, fixed, value);
    case ChangeAccuracy:
      return New<ChangeAccuracySkillBehaviour>(turns, fixed, value);
    case ChangeManaGain:
      return New<ChangeManaMultiplierSkillBehaviour>(turns, fixed, value);
    case CantUseSkill:
      return New<BlockSkillUsageBehaviour>(turns, fixed);
    case BleedConst:
      return damagePerTurnConst(DamagePerTurnType::Bleed);
    case BurnConst:
      return damagePerTurnConst(DamagePerTurnType::Burn);
    case ChangeMana:
      return New<ChangeManaSkillBehaviour>(value);
    case DelayAttackConst:
      return New<DelayAttackConstSkillBehaviour>(whole);
    case DeliriumConst:
      return damagePerTurnConst(DamagePerTurnType::Delirium);
    case FrostConst:
      return damagePerTurnConst(DamagePerTurnType::Frost);
    case HealPerTurn:
      return New<HealPerTurnSkillBehaviour>(turns, value, fixed);
    case PoisonConst:
      return damagePerTurnConst(DamagePerTurnType::Poison);
    case ReshuffleGrid:
      return New<Core::Battle::ReshuffleGrid>();
    case ReviveConst:
      return New<Core::Battle::ReviveConst>(whole);
    case DamageConst:
      return New<ChangeHealthConstSkillBehaviour>(-Base::SaturatingAbsolute(whole));
    case HealConst:
      return New<ChangeHealthConstSkillBehaviour>(Base::SaturatingAbsolute(whole));
    case RemoveOneGridItem:
      return New<Core::Battle::RemoveOneGridItem>();
    case RemoveAllBuffs:
      return New<RemoveAllBuffsSkillBehaviour>(fixed);
    case Reflect:
      return New<ReflectDamageBehaviour>(turns, fixed, value);
    case LifeLink:
      return New<SharedDamageBehaviour>(turns, fixed);
    case Vampirism:
      return New<VampirismSkillBehaviour>(value, GetParameter2Value(effect, grade),
                                          parts.SkillAttackConfig);
    case FullManaDamage:
      return New<FullManaDamageSkillBehaviour>(value, GetParameter2Value(effect, grade),
                                               parts.SkillAttackConfig);
    case ColorElementChange:
      return New<ColorElementChangeSkillBehaviour>(turns, fixed);
    case ItemAddOnGrid:
      return CreateGridItemBehaviour(effect, parts);
    case PoisonPct:
      return damagePerTurn(DamagePerTurnType::Poison);
    case FrostPct:
      return damagePerTurn(DamagePerTurnType::Frost);
    case BurnPct:
      return damagePerTurn(DamagePerTurnType::Burn);
    case BleedPct:
      return damagePerTurn(DamagePerTurnType::Bleed);
    case DeliriumPct:
      return damagePerTurn(DamagePerTurnType::Delirium);
    case ChangeHealAmount:
      return New<ChangeHealAmountSkillBehaviour>(turns, fixed, value);
    case ChangeSkillDefense:
      return New<ChangeSkillDefenseSkillBehaviour>(turns, fixed, value, color());
    case DebuffImmunity:
      return immunity(std::nullopt);
    case ElementalBarrier:
      return New<ElementalBarrierSkillBehaviour>(turns, fixed, color());
    case StealMana:
      return New<StealManaSkillBehaviour>(value);
    case StealHealth:
      return New<StealHealthSkillBehaviour>(value);
    case RemoveOneGridColumn:
      return New<Core::Battle::RemoveOneGridColumn>();
    case RemoveOneGridRow:
      return New<Core::Battle::RemoveOneGridRow>();
    case RemoveSameColorGridItems:
      return New<Core::Battle::RemoveSameColorGridItems>(GetTilesCount(effect));
    case GridColorSpread:
      return New<ColorSpread>(GetTilesCount(effect));
    case PoisonImmunity:
      return immunity(StatusChangeHeroPropertyType::Poison);
    case BurnImmunity:
      return immunity(StatusChangeHeroPropertyType::Burn);
    case BleedImmunity:
      return immunity(StatusChangeHeroPropertyType::Bleed);
    case Empty:
      return New<EmptySkillBehaviour>();
    case None:
    case BlockManaGain_DEPRECATED:
    case RepeatPrevious:
      break;
  }
  GLog::Error(Base::Format("Unknown type of skill: {0}", type));
  return nullptr;
}

}  // namespace Brannick::Setup
