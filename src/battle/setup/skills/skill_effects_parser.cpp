/*
 * Turns a row of the skill table into objects that a battle can run. ParseSkillEffects walks
 * through the slots of the row in order, builds the behaviour, targets and conditions of each
 * effect, and gives up on the whole skill if one of them fails. A slot may also repeat the effect
 * before it on other targets, so the parser carries the last ordinary effect from slot to slot.
 * MakeSkill then joins the results into one skill and stores the display data under the addresses
 * of the skill and its behaviours.
 */
#include "battle/setup/skills/skill_effects_parser.h"

#include "base/format.h"
#include "base/rounding.h"
#include "battle/combat/skills/skill_targets.h"
#include "battle/setup/skills/skill_conditions.h"
#include "battle/setup/skills/skill_effects.h"
#include "services/log/glog.h"

namespace Brannick::Setup {
namespace {

using Battle::New;

// Creates a new object on each call. A table value without a case here gives null, which makes
// ParseEffect fail and with it the whole skill.
Battle::Ref<Battle::SkillTargetsBase> GetTarget(Tables::SkillTarget target,
                                                const SkillParts& parts) {
  using enum Tables::SkillTarget;
  switch (target) {
    case Target:
      return New<Battle::MarkedEnemy>(parts.Random, parts.MarkedTarget);
    case Nearby:
      return New<Battle::Nearby>();
    case AllAllies:
      return New<Battle::AllAllies>();
    case AllEnemies:
      return New<Battle::AllEnemies>();
    case Caster:
      return New<Battle::Caster>();
    case UsePrevious:
      return New<Battle::UsePreviousTargets>();
    case ConsumablePickOneAlly:
      return New<Battle::ConsumablePickOneAlly>();
    case ConsumablePickOneEnemy:
      return New<Battle::ConsumablePickOneEnemy>();
    case RandomGridSlot:
      return New<Battle::RandomGridSlot>(parts.Random);
    case ConsumablePickOneGridSlot:
      return New<Battle::ConsumablePickOneGridSlot>();
    case RandomEnemy:
      return New<Battle::RandomEnemy>(parts.Random);
    case RandomAlly:
      return New<Battle::RandomAlly>(parts.Random);
    default:
      return nullptr;
  }
}

VanticSkillEffectData DisplayDataOf(const Tables::StaticSkillEffectEntity& effect) {
  return {.PlayerAnimationId = effect.PlayerAnimationFile(),
          .ProjectileAnimationId = effect.ProjectileAnimationFile(),
          .TargetAnimationId = effect.EnemyAnimationFile(),
          .PlayerSoundId = effect.PlayerSoundFile(),
          .ProjectileSoundId = effect.ProjectileSoundFile(),
          .TargetSoundId = effect.EnemySoundFile()};
}

// Serves for a single Parse, which moves the results out. It keeps references to the skill, the
// cache and the parts, so these must outlive it.
class Parser {
 public:
  Parser(const Tables::StaticSkillEntity& skill, SkillsEffectsCache& effects, SkillGrade grade,
         const SkillParts& parts)
      : _skill(skill), _lists(skill), _effects(effects), _grade(grade), _parts(parts) {}

  std::optional<std::vector<SkillEffectDTO>> Parse() {
    // Comes first because later steps index the lists of the row by slot, as ParseEffect does with
    // the passive triggers.
    if (!_lists.AreListsComplete()) {
      GLog::Error(Base::Format("The lists of skill id: {0} are too short", _skill.Id()));
      return std::nullopt;
    }
    for (std::size_t i = 0; i < _lists.EffectsCount(); ++i) {
      // An id of 0 marks an empty slot. Skipping it leaves the remembered effect alone, so a
      // repetition after the gap still refers to the effect before it.
      if (_lists.GetEffectId(i) != 0 && !ParseSlot(i)) return std::nullopt;
    }
    // A member isn't moved implicitly on return, so without std::move the vector would be copied.
    return std::move(_parsed);
  }

 private:
  bool ParseSlot(std::size_t slot) {
    const auto effect = _effects.Find(_lists.GetEffectId(slot));
    if (!effect) {
      GLog::Error(Base::Format("Can't find effect with id: {0} for skill id: {1}",
                               _lists.GetEffectId(slot), _skill.Id()));
      return false;
    }
    // Returns before the remembered effect is updated, so two repetitions in a row both repeat the
    // same ordinary effect.
    if (effect->Data().Type() == Tables::SkillEffectType::RepeatPrevious) {
      return RepeatPrevious(slot);
    }
    if (!ParseEffect(*effect, slot, _lists.GetTarget(slot))) return false;
    // ParseEffect has just appended this entry, so back() may be read only after it succeeded. The
    // conditions are handed on to the parsing of the next slot.
    _previousConditions = _parsed.back().EffectsChain->Conditions();
    _previousEffect = effect;
    _previousSlot = slot;
    return true;
  }

  // Repeats the previous effect with the same values, but with the kind of targets that `slot`
  // defines.
  bool RepeatPrevious(std::size_t slot) {
    // A repetition with nothing before it is only skipped: returning true lets the rest of the
    // skill be built.
    if (!_previousEffect) {
      GLog::Warning("Previous effect not found");
      return true;
    }
    // Rounds down, so 2.7 gives two repetitions, and a value below 1 gives none. If slot 0 holds
    // an effect and slot 1 repeats it twice, the result has three entries, the last two with the
    // targets of slot 1.
    const auto count = Base::Floor<int32_t>(_lists.GetParameter1Value(slot, _grade));
    for (int32_t i = 0; i < count; ++i) {
      // Parameters, conditions and passive trigger come from the slot of the repeated effect;
      // `slot` supplies only the count and the targets.
      if (!ParseEffect(*_previousEffect, _previousSlot, _lists.GetTarget(slot))) return false;
    }
    return true;
  }

  bool ParseEffect(const SkillEffect& effect, std::size_t slot, Tables::SkillTarget target) {
    auto behaviour = _lists.GetSkillBehaviour(effect, slot, _grade, _parts);
    if (!behaviour) {
      GLog::Error(
          Base::Format("Can't create skillBehaviour for effect with id: {0} for skill with id: {1}",
                       _lists.GetEffectId(slot), _skill.Id()));
      return false;
    }
    auto targets = GetTarget(target, _parts);
    if (!targets) {
      GLog::Error(
          Base::Format("Unknown type of target {0} for skill with id: {1}", target, _skill.Id()));
      return false;
    }
    auto conditions = ParseConditions(slot);
    if (!conditions) return false;
    auto chain = New<Battle::EffectsChain>(
        std::move(conditions),
        Battle::List<Battle::Ref<Battle::SkillEffect>>{
            New<Battle::SkillEffect>(std::move(targets), behaviour, effect.IsOffensive())});
    // The chain took a copy of the reference above, so it shares one behaviour with this entry.
    // MakeSkill needs that, as it finds the display data's key through the entry.
    _parsed.push_back({std::move(chain), std::move(behaviour), DisplayDataOf(effect.Data()),
                       _skill.PassiveSkillTriggers()[slot]});
    return true;
  }

  Battle::Ref<Battle::Conditions> ParseConditions(std::size_t slot) const {
    auto preConditions =
        SkillConditionsParser::GetPreConditions(_skill, slot, _parts.Random, _previousConditions);
    if (!preConditions) {
      GLog::Error(Base::Format("Can't parse preConditions skillIndex: {0} for skill with id: {1}",
                               slot, _skill.Id()));
      return nullptr;
    }
    auto forEachConditions = SkillConditionsParser::GetForEachConditions(
        _skill, slot, _parts.Random, _previousConditions);
    if (!forEachConditions) {
      GLog::Error(
          Base::Format("Can't parse forEachConditions skillIndex: {0} for skill with id: {1}", slot,
                       _skill.Id()));
      return nullptr;
    }
    return New<Battle::Conditions>(*std::move(preConditions), *std::move(forEachConditions));
  }

  const Tables::StaticSkillEntity& _skill;
  const SkillBehaviourParser _lists;
  SkillsEffectsCache& _effects;
  const SkillGrade _grade;
  const SkillParts& _parts;
  std::vector<SkillEffectDTO> _parsed;
  // This member and the next two belong to the last effect that wasn't a repetition.
  std::shared_ptr<SkillEffect> _previousEffect;
  std::size_t _previousSlot = 0;
  // Not yet set while the first effect is parsed. During a repetition, it holds the conditions of
  // the repeated effect itself.
  Battle::Ref<Battle::Conditions> _previousConditions;
};

}  // namespace

std::optional<std::vector<SkillEffectDTO>> ParseSkillEffects(const Tables::StaticSkillEntity& skill,
                                                             SkillsEffectsCache& effects,
                                                             SkillGrade grade,
                                                             const SkillParts& parts) {
  return Parser(skill, effects, grade, parts).Parse();
}

Battle::Ref<Battle::ISkill> MakeSkill(std::span<const SkillEffectDTO> effects, uint64_t soundId,
                                      Battle::GridController& gridController,
                                      SkillsDisplayData& skillsData) {
  Battle::List<Battle::Ref<Battle::EffectsChain>> chains;
  VanticSkillData data{.SoundId = soundId};
  for (const SkillEffectDTO& effect : effects) {
    chains.push_back(effect.EffectsChain);
    data.Effects.Set(effect.SkillBehaviour.get(), effect.VanticSkillEffectData);
  }
  data.Skill = New<Battle::Skill>(gridController, std::move(chains));
  // Takes its own reference before `data` is moved away in the next call; the caller gets the same
  // skill that `skillsData` holds.
  const Battle::Ref<Battle::ISkill> skill = data.Skill;
  skillsData.Set(skill.get(), std::move(data));
  return skill;
}

}  // namespace Brannick::Setup
