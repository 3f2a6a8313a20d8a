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

// A skill as defined in the game's tables. It has several effects, one after another. The skills in
// a battle are created from it.
class Skill final : public Model::RowWrapper<Skill, Tables::StaticSkillEntity> {
 public:
  // 32 bits wide, like the ids by which other tables refer to skills.
  static uint32_t KeyOf(const Tables::StaticSkillEntity& skill) { return skill.Id(); }

  std::string GetName() const;
  // Contains placeholders, such as "{1.p1}" for the first parameter of the first effect.
  std::string Description() const;
  uint64_t ImageId() const { return Data().ImageFile(); }

  // Creates the skill for a hero or an item that uses it. If the row is broken, logs the reason and
  // returns null.
  Battle::Ref<Battle::ISkill> GetSkill(SkillGrade grade, const SkillParts& parts,
                                       SkillsDisplayData& skillsData) const;
  // Adds the skill to a hero as a passive skill, which triggers use when something happens to him.
  // If the row is broken, logs the reason and returns false.
  bool AddPassives(SkillGrade grade, const SkillParts& parts, SkillsDisplayData& skillsData,
                   Battle::TriggersManager& triggersManager, Battle::IBattleHero& hero) const;

  // Returns the description with its placeholders replaced by values. `customFormat` can decorate
  // the values, as "<b>{0}</b>" does.
  std::string GetDescription(SkillGrade grade, uint32_t heroAtk,
                             std::string_view customFormat = {}) const;
  // Fills in the values in `text`, which is a part of the description.
  std::string FillDescription(std::string text, SkillGrade grade, uint32_t heroAtk,
                              std::string_view customFormat = {}) const;

 private:
  std::string Fill(std::string text, std::string_view description, SkillGrade grade,
                   uint32_t heroAtk, std::string_view customFormat) const;
};

// Heroes have several skills. Each is used up to its level limit, and then the next one replaces
// it.
class SkillsCache final : public Data::ArrayDataCache<Tables::StaticSkills, Skill, &Skill::KeyOf> {
 public:
  struct SkillAhead {
    std::shared_ptr<Setup::Skill> Skill;
    uint8_t StartLevel = 0;
  };

  explicit SkillsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // The next four functions return the skill that a hero has at a skill level, or null.
  std::shared_ptr<Skill> GetSkillForHeroSkillLevel(const Model::IHeroInstance& hero);
  std::shared_ptr<Skill> GetSkillForHeroSkillLevel(const Model::HeroTemplate& hero, uint16_t level);
  std::shared_ptr<Skill> GetPassiveSkillForHeroSkillLevel(const Model::IHeroInstance& hero);
  std::shared_ptr<Skill> GetPassiveSkillForHeroSkillLevel(const Model::HeroTemplate& hero,
                                                          uint16_t level);
  // Returns the active and passive skills that the hero will get at higher levels, or nullopt if
  // one of them is unknown.
  std::optional<std::vector<SkillAhead>> GetSkillsAboveHeroSkillLevel(
      const Model::HeroTemplate& hero, uint16_t level);

 private:
  struct HeroSkills;

  std::shared_ptr<Skill> GetSkill(const HeroSkills& skills, uint16_t level);
  bool GetSkillsAboveLevel(const HeroSkills& skills, uint16_t level,
                           std::vector<SkillAhead>& ahead);
};

}  // namespace Brannick::Setup
