/*
 * Creates battle skills from table rows and finds the skill that a hero has at a skill level. A
 * hero template describes its active and its passive skills by two parallel lists each, the ids
 * and the level limits. HeroSkills bundles such a pair, so the same private methods serve both
 * kinds: one picks the current skill, the other collects those that follow. Both refuse lists of
 * different lengths before they index them.
 */
#include "battle/setup/skills/skills.h"

#include "base/format.h"
#include "base/sort.h"
#include "battle/setup/skills/skill_effects.h"
#include "battle/setup/skills/skill_effects_parser.h"
#include "data/tables/formulas.h"
#include "model/heroes/hero_interface.h"
#include "model/heroes/hero_template.h"
#include "services/log/glog.h"

namespace Brannick::Setup {
namespace {

const Data::RegisteredObject<SkillsCache> registered;

}  // namespace

Battle::Ref<Battle::ISkill> Skill::GetSkill(SkillGrade grade, const SkillParts& parts,
                                            SkillsDisplayData& skillsData) const {
  const auto effects = ParseSkillEffects(Data(), Root().SkillsEffectsCache(), grade, parts);
  if (!effects) return nullptr;
  // A missing sound is only logged; the skill is still created, with a sound id of 0.
  if (Data().SoundFile() == 0) {
    GLog::Info(Base::Format("Can't find sound with id: {0}. Loading default.", Data().SoundFile()));
  }
  return MakeSkill(*effects, Data().SoundFile(), parts.GridController, skillsData);
}

// Either the active or the passive skills of a hero.
struct SkillsCache::HeroSkills {
  Tables::Vector<uint32_t> Ids;
  Tables::Vector<uint8_t> LevelLimits;
  uint16_t HeroId;

  static HeroSkills Active(const Model::HeroTemplate& hero) {
    return {hero.Data().Skills(), hero.Data().SkillsLevelLimits(), hero.Data().Id()};
  }
  static HeroSkills Passive(const Model::HeroTemplate& hero) {
    return {hero.Data().PassiveSkills(), hero.Data().PassiveSkillsLevelLimits(), hero.Data().Id()};
  }

  bool AreListsConsistent() const {
    if (Ids.size() == LevelLimits.size()) return true;
    GLog::Error(Base::Format(
        "Mismatch count in getting skills, skills length: {0}, levels length: {1}, hero tpl: {2}",
        Ids.size(), LevelLimits.size(), HeroId));
    return false;
  }
};

std::shared_ptr<Skill> SkillsCache::GetSkillForHeroSkillLevel(const Model::IHeroInstance& hero) {
  return GetSkillForHeroSkillLevel(*hero.Template(), hero.SkillLevel());
}

std::shared_ptr<Skill> SkillsCache::GetSkillForHeroSkillLevel(const Model::HeroTemplate& hero,
                                                              uint16_t level) {
  return GetSkill(HeroSkills::Active(hero), level);
}

std::shared_ptr<Skill> SkillsCache::GetPassiveSkillForHeroSkillLevel(
    const Model::IHeroInstance& hero) {
  return GetPassiveSkillForHeroSkillLevel(*hero.Template(), hero.SkillLevel());
}

std::shared_ptr<Skill> SkillsCache::GetPassiveSkillForHeroSkillLevel(
    const Model::HeroTemplate& hero, uint16_t level) {
  return GetSkill(HeroSkills::Passive(hero), level);
}

std::shared_ptr<Skill> SkillsCache::GetSkill(const HeroSkills& skills, uint16_t level) {
  if (!skills.AreListsConsistent()) return nullptr;
  const uint32_t id = Tables::CurrentSkill(skills.Ids, skills.LevelLimits, level);
  // An id of 0 stands for no skill, so it isn't looked up.
  return id == 0 ? nullptr : Find(id);
}

std::optional<std::vector<SkillsCache::SkillAhead>> SkillsCache::GetSkillsAboveHeroSkillLevel(
    const Model::HeroTemplate& hero, uint16_t level) {
  std::vector<SkillAhead> ahead;
  // If the active skills fail, the passive ones aren't tried, and what was collected so far is
  // dropped.
  if (!GetSkillsAboveLevel(HeroSkills::Active(hero), level, ahead) ||
      !GetSkillsAboveLevel(HeroSkills::Passive(hero), level, ahead)) {
    return std::nullopt;
  }
  // Stable, so when both kinds start at the same level, the active skill stays ahead of the
  // passive one.
  Base::StableSort(ahead, [](const auto& a, const auto& b) { return a.StartLevel < b.StartLevel; });
  return ahead;
}

bool SkillsCache::GetSkillsAboveLevel(const HeroSkills& skills, uint16_t level,
                                      std::vector<SkillAhead>& ahead) {
  if (!skills.AreListsConsistent()) return false;
  const int inForce = Tables::FindSkillIndex(skills.LevelLimits, level);
  // Without a skill in force, nothing is added, but this isn't a failure.
  if (inForce < 0) return true;
  for (auto i = static_cast<std::size_t>(inForce) + 1; i < skills.Ids.size(); ++i) {
    auto skill = skills.Ids[i] == 0 ? nullptr : Find(skills.Ids[i]);
    // One later skill with an id of 0 or an unknown id fails the whole query.
    if (!skill) return false;
    // A skill starts one level after the limit of the one before it: with limits 10, 20 and 30 and
    // the first skill in force, the others start at 11 and 21.
    ahead.push_back({std::move(skill), static_cast<uint8_t>(skills.LevelLimits[i - 1] + 1)});
  }
  return true;
}

}  // namespace Brannick::Setup
