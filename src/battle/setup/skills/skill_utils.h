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

// Splits the descriptions of a hero's skills into lines, and finds the new ones.
struct SkillUtils {
  static constexpr std::string_view LEVEL_TAG = "T_LEVEL";

  using Lines = std::vector<std::string>;

  struct Hero {
    const Model::HeroTemplate& Template;
    const Setup::Skill& Skill;
    const Setup::Skill* PassiveSkill;  // null for none
    uint16_t SkillLevel;
    uint16_t MaxSkillLevel;
    uint32_t Attack;
  };

  // The lines that are new at one skill level.
  struct Step {
    uint8_t StartLevel;
    Lines NewLines;
  };

  // Splits at line ends and bullets. Parts may be empty.
  static std::vector<std::string_view> SplitDescription(std::string_view description);
  // Removes the lines that are in `notAppend`, because they were already shown, and adds the
  // remaining lines to `notAppend`.
  static std::string RemoveDuplicates(std::string description, Lines* notAppend);

  // Returns what the hero will gain at each higher skill level. Every line begins with a bullet,
  // and ends with its level if `levelTexts` is given. `notAppend` may be null.
  static std::vector<Step> GetSkillAttributesAboveLevel(SkillsCache& skills, const Hero& hero,
                                                        Model::Localization* levelTexts,
                                                        Lines* notAppend);
};

}  // namespace Brannick::Setup
