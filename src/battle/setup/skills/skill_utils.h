#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "battle/setup/forward.h"

namespace Brannick::Model {
class HeroTemplate;
class Localization;
}  // namespace Brannick::Model

namespace Brannick::Setup {

class Skill;
class SkillsCache;

// What the skills of a hero say, line by line.
struct SkillUtils {
  static constexpr std::string_view LEVEL_TAG = "T_LEVEL";

  // Lines that were shown already.
  using Lines = std::vector<std::string>;

  struct Hero {
    const Model::HeroTemplate& Template;
    const Setup::Skill& Skill;
    const Setup::Skill* PassiveSkill;  // null for none
    uint16_t SkillLevel;
    uint16_t MaxSkillLevel;
    uint32_t Attack;
  };

  // What comes at one skill level.
  struct Step {
    uint8_t StartLevel;
    Lines NewLines;
  };

  // At line ends and bullets; there may be empty parts.
  static std::vector<std::string_view> SplitDescription(std::string_view description);
  // Without the lines that are in the list; its own ones are added there.
  static std::string RemoveDuplicates(std::string description, Lines* notAppend);

  // What the hero will gain, step by step, each line with a bullet. Given texts, each line says at
  // which level. The list may be null.
  static std::vector<Step> GetSkillAttributesAboveLevel(SkillsCache& skills, const Hero& hero,
                                                        Model::Localization* levelTexts,
                                                        Lines* notAppend);
};

}  // namespace Brannick::Setup
