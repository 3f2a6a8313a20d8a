// Passive skills, which triggers use when something happens to their hero.
#include <algorithm>

#include "base/format.h"
#include "battle/combat/heroes/hero.h"
#include "battle/combat/skills/triggers.h"
#include "battle/setup/skills/skill_effects.h"
#include "battle/setup/skills/skill_effects_parser.h"
#include "battle/setup/skills/skills.h"
#include "services/log/glog.h"

namespace Brannick::Setup {
namespace {

using Tables::PassiveSkillTrigger;

bool AreValidTriggers(const std::vector<SkillEffectDTO>& effects) {
  return std::ranges::all_of(effects, [](const SkillEffectDTO& effect) {
    return effect.PassiveSkillTrigger >= PassiveSkillTrigger::OnApplyStatus &&
           effect.PassiveSkillTrigger <= PassiveSkillTrigger::OnCancelStatus;
  });
}

// Returns the battle's list for this kind of trigger, or null if there is none.
Battle::Triggers* TriggersOf(Battle::TriggersManager& manager, PassiveSkillTrigger trigger) {
  using enum PassiveSkillTrigger;
  switch (trigger) {
    case OnApplyStatus:
      return &manager.AfterApplyStatusTrigger();
    case OnReceiveDamage:
      return &manager.OnReceiveDamage();
    case OnHeal:
      return &manager.OnHeal();
    case OnApplyDamage:
      return &manager.OnApplyDamage();
    case OnDie:
      return &manager.OnDie();
    case OnRessurect:
      return &manager.OnResurrect();
    case OnManaAdd:
      return &manager.OnManaAdd();
    case OnManaRemove:
      return &manager.OnManaRemove();
    case OnCancelStatus:
      return &manager.BeforeApplyStatusTrigger();
    default:
      return nullptr;
  }
}

// Creates a trigger that uses the skill. An OnCancelStatus trigger doesn't use the skill, but
// prevents a new status if the conditions of `first` hold.
Battle::Ref<Battle::ITrigger> MakeTrigger(Battle::IBattleHero& hero,
                                          Battle::Ref<Battle::ISkill> skill,
                                          const SkillEffectDTO& first) {
  if (first.PassiveSkillTrigger == PassiveSkillTrigger::OnCancelStatus) {
    return Battle::New<Battle::Trigger>(hero, nullptr, true, first.EffectsChain->Conditions(),
                                        true);
  }
  return Battle::New<Battle::Trigger>(hero, std::move(skill), false, nullptr, true);
}

}  // namespace

bool Skill::AddPassives(SkillGrade grade, const SkillParts& parts, SkillsDisplayData& skillsData,
                        Battle::TriggersManager& triggersManager, Battle::IBattleHero& hero) const {
  const auto effects = ParseSkillEffects(Data(), Root().SkillsEffectsCache(), grade, parts);
  if (!effects) {
    GLog::Error(Base::Format(
        "Can't parse passive because list of skill effects is null skillId:{0}", Data().Id()));
    return false;
  }
  if (!AreValidTriggers(*effects)) {
    GLog::Error(Base::Format("Passive has invalid trigger skillId:{0}", Data().Id()));
    return false;
  }
  const auto isNotFirst = [](const SkillEffectDTO& effect) {
    return effect.PassiveSkillTrigger == PassiveSkillTrigger::OnPreviousTrigger;
  };
  if (!effects->empty() && isNotFirst(effects->front())) {
    GLog::Error(Base::Format(
        "Passive has invalid trigger type of OnPreviousTrigger on first slot in skillId:{0}",
        Data().Id()));
    return false;
  }
  // All effects of one trigger are combined into one skill.
  for (auto first = effects->begin(); first != effects->end();) {
    const auto end = std::find_if_not(first + 1, effects->end(), isNotFirst);
    auto skill = MakeSkill({first, end}, 0, parts.GridController, skillsData);
    if (auto* const triggers = TriggersOf(triggersManager, first->PassiveSkillTrigger)) {
      triggers->AddTrigger(MakeTrigger(hero, std::move(skill), *first));
    }
    first = end;
  }
  return true;
}

}  // namespace Brannick::Setup
