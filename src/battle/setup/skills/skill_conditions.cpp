#include "battle/setup/skills/skill_conditions.h"

#include "base/format.h"
#include "base/type_name.h"
#include "battle/setup/records/conversions.h"
#include "services/log/glog.h"

namespace Brannick::Setup {
namespace {

using Battle::ConditionTarget;
using Battle::New;
using Battle::Ref;
using Row = Tables::SkillEffectCondition;
using Type = Tables::SkillEffectConditionType;

// Returns whether the condition in `row` belongs to this list. Caster stands for the list of
// pre-conditions, and Target for the list of conditions that each target must fulfil.
bool IsValidConditionTarget(ConditionTarget list, const Row& row) {
  switch (row.ConditionType()) {
    case Type::Chance:
    case Type::OncePerBattle:
      return list == ConditionTarget::Caster;
    case Type::UsePreviousResult:
      return list == ConditionTarget::Target;
    default:
      return row.ConditionTarget() == (list == ConditionTarget::Caster
                                           ? Tables::SkillEffectConditionTarget::Caster
                                           : Tables::SkillEffectConditionTarget::Target);
  }
}

// Creates either the pre-conditions or the conditions for targets.
template <class Input>
class Parser {
 public:
  using Condition = Ref<Battle::ICondition<Input>>;

  Parser(ConditionTarget target, Battle::IRandom& random, const Ref<Battle::Conditions>& previous)
      : _target(target), _random(random), _previous(previous) {}

  SkillConditionsParser::Conditions<Input> ParseConditionsSet(
      const Tables::StaticSkillEntity& skill, std::size_t effect) const {
    const auto set = skill.Conditions()[effect];
    if (!set) return std::nullopt;
    Battle::ConditionsList<Input> conditions;
    const auto rows = set->Collection();
    for (const Row& row : rows) {
      if (!IsValidConditionTarget(_target, row)) continue;
      Condition condition = ParseCondition(row);
      if (!condition) return std::nullopt;
      conditions.push_back(std::move(condition));
    }
    return conditions;
  }

 private:
  Condition ParseCondition(const Row& row) const {
    using enum Battle::Comparator;
    using enum Battle::ParameterType;
    switch (row.ConditionType()) {
      case Type::Chance:
        return New<Battle::ConditionChance<Input>>(_random, row.Param());
      case Type::HeroStatus:
        return ParseHeroStatus(row);
      case Type::NewHeroStatus:
        return ParseNewHeroStatus(row);
      case Type::HeroColor:
        return ParseHeroColor(row);
      case Type::HeroClass:
        return ParseHeroClass(row);
      case Type::HealthAbove:
        return CompareHero(row, Above, Health);
      case Type::HealthBelow:
        return CompareHero(row, Below, Health);
      case Type::ManaBelow:
        return CompareHero(row, Below, Mana);
      case Type::ManaAbove:
        return CompareHero(row, Above, Mana);
      case Type::UsePreviousResult:
        return ParseUsePreviousResult();
      case Type::OncePerBattle:
        return New<Battle::ConditionOncePerBattle<Input>>();
      default:
        GLog::Error(Base::Format("Can't parse condition type {0}", row.ConditionType()));
        return nullptr;
    }
  }

  Condition CompareHero(const Row& row, Battle::Comparator comparator,
                        Battle::ParameterType parameter) const {
    return New<Battle::ConditionHeroParameterValue<Input>>(_target, row.Param(), comparator,
                                                           parameter);
  }

  struct Status {
    std::optional<Battle::StatusType> Type;
    std::optional<Battle::StatusChangeHeroPropertyType> Property;
  };

  // The enums for statuses can be cast, because they have the same numbers in the tables and in the
  // battle.
  static std::optional<Status> ReadStatus(const Row& row) {
    Status status;
    if (row.BattleStatusType() != Tables::BattleStatusType::None) {
      status.Type = static_cast<Battle::StatusType>(row.BattleStatusType());
    }
    if (row.BattleStatusChangeHeroPropertyType() !=
        Tables::BattleStatusChangeHeroPropertyType::None) {
      status.Property = static_cast<Battle::StatusChangeHeroPropertyType>(
          row.BattleStatusChangeHeroPropertyType());
    }
    if (status.Type || status.Property) return status;
    GLog::Error(
        Base::Format("Can't convert {0}, because BattleStatusType and "
                     "BattleStatusChangeHeroPropertyType can't be null in the same time",
                     row.ConditionType()));
    return std::nullopt;
  }

  Condition ParseHeroStatus(const Row& row) const {
    const auto status = ReadStatus(row);
    if (!status) return nullptr;
    return New<Battle::ConditionHeroStatus<Input>>(_target, status->Type, status->Property);
  }

  Condition ParseNewHeroStatus(const Row& row) const {
    const auto status = ReadStatus(row);
    if (!status) return nullptr;
    return New<Battle::ConditionNewStatus<Input>>(status->Type, status->Property);
  }

  Condition ParseHeroColor(const Row& row) const {
    if (const auto color = ColorConverter::ConvertToElementColor(row.HeroColor())) {
      return New<Battle::ConditionHeroColor<Input>>(_target, *color);
    }
    return Refuse<Tables::HeroColor, Battle::ElementColor>(row);
  }

  Condition ParseHeroClass(const Row& row) const {
    if (const auto heroClass = HeroClassExtensions::TranslateClassFrom(row.HeroClass())) {
      return New<Battle::ConditionHeroClass<Input>>(_target, *heroClass);
    }
    return Refuse<Tables::HeroClass, Battle::HeroClass>(row);
  }

  Condition ParseUsePreviousResult() const {
    if (_previous) return New<Battle::ConditionUsePreviousResult<Input>>(_previous);
    GLog::Error("Can't find previous conditions");
    return nullptr;
  }

  template <class From, class To>
  static Condition Refuse(const Row& row) {
    GLog::Error(Base::Format("Can't convert {0} to {1} in {2}", Base::TypeName<From>(),
                             Base::TypeName<To>(), row.ConditionType()));
    return nullptr;
  }

  const ConditionTarget _target;
  Battle::IRandom& _random;
  const Ref<Battle::Conditions>& _previous;
};

}  // namespace

SkillConditionsParser::Conditions<Battle::BattleContext> SkillConditionsParser::GetPreConditions(
    const Tables::StaticSkillEntity& skill, std::size_t effect, Battle::IRandom& random,
    const Ref<Battle::Conditions>& previous) {
  return Parser<Battle::BattleContext>(ConditionTarget::Caster, random, previous)
      .ParseConditionsSet(skill, effect);
}

SkillConditionsParser::Conditions<Battle::BattleContextTarget>
SkillConditionsParser::GetForEachConditions(const Tables::StaticSkillEntity& skill,
                                            std::size_t effect, Battle::IRandom& random,
                                            const Ref<Battle::Conditions>& previous) {
  return Parser<Battle::BattleContextTarget>(ConditionTarget::Target, random, previous)
      .ParseConditionsSet(skill, effect);
}

}  // namespace Brannick::Setup
