#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "battle/setup/forward.h"
#include "battle/setup/records/skill_data.h"
#include "battle/setup/skills/skill_behaviour_parser.h"
#include "data/root/data_cache.h"
#include "data/tables/static/skills.h"
#include "model/records/row_wrapper.h"

namespace Brannick::Model {
class HeroTemplate;
class IHeroInstance;
}  // namespace Brannick::Model

namespace Brannick::Setup {

// A skill as the game's tables have it: several effects, one after the other. The battle's own
// skills are made from it.
class Skill final : public Model::RowWrapper<Skill, Tables::StaticSkillEntity> {
 public:
  // Other tables name skills by wider numbers.
  static uint32_t KeyOf(const Tables::StaticSkillEntity& skill) { return skill.Id(); }

  std::string GetName() const;
  // With placeholders such as "{1.p1}", the first number of the first effect.
  std::string Description() const;
  uint64_t ImageId() const { return Data().ImageFile(); }

  // For a hero or an item that uses it. None, and the reason in the log, when the row is broken.
  Battle::Ref<Battle::ISkill> GetSkill(SkillGrade grade, const SkillParts& parts,
                                       SkillsDisplayData& skillsData) const;
  // For a hero for whom it works by itself when something happens.
  bool AddPassives(SkillGrade grade, const SkillParts& parts, SkillsDisplayData& skillsData,
                   Battle::TriggersManager& triggersManager, Battle::IBattleHero& hero) const;

  // The description with its values in place. A format may decorate them: "<b>{0}</b>".
  std::string GetDescription(SkillGrade grade, uint32_t heroAtk,
                             std::string_view customFormat = {}) const;
  // The same for a part of the description.
  std::string FillDescription(std::string text, SkillGrade grade, uint32_t heroAtk,
                              std::string_view customFormat = {}) const;

 private:
  std::string Fill(std::string text, std::string_view description, SkillGrade grade,
                   uint32_t heroAtk, std::string_view customFormat) const;
};

// Heroes have several skills: each is used up to its level limit, then the next one.
class SkillsCache final : public Data::ArrayDataCache<Tables::StaticSkills, Skill, &Skill::KeyOf> {
 public:
  struct SkillAhead {
    std::shared_ptr<Setup::Skill> Skill;
    uint8_t StartLevel = 0;
  };

  explicit SkillsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // What a hero has at a skill level; null when there is none.
  std::shared_ptr<Skill> GetSkillForHeroSkillLevel(const Model::IHeroInstance& hero);
  std::shared_ptr<Skill> GetSkillForHeroSkillLevel(const Model::HeroTemplate& hero, uint16_t level);
  std::shared_ptr<Skill> GetPassiveSkillForHeroSkillLevel(const Model::IHeroInstance& hero);
  std::shared_ptr<Skill> GetPassiveSkillForHeroSkillLevel(const Model::HeroTemplate& hero,
                                                          uint16_t level);
  // What he will have, active and passive skills together; nothing when one of them is unknown.
  std::optional<std::vector<SkillAhead>> GetSkillsAboveHeroSkillLevel(
      const Model::HeroTemplate& hero, uint16_t level);

 private:
  struct HeroSkills;

  std::shared_ptr<Skill> GetSkill(const HeroSkills& skills, uint16_t level);
  bool GetSkillsAboveLevel(const HeroSkills& skills, uint16_t level,
                           std::vector<SkillAhead>& ahead);
};

}  // namespace Brannick::Setup
