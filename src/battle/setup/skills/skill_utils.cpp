/*
 * Works out which description lines a hero gains at higher skill levels. It fills in the
 * description of the current skill, then goes through the later skills by start level and takes
 * from each text what the one before already said. The optional list `notAppend` is shared by all
 * these steps and grows as lines are seen.
 */
#include "battle/setup/skills/skill_utils.h"

#include <algorithm>

#include "base/text.h"
#include "battle/setup/skills/skills.h"
#include "model/texts/localization.h"

namespace Brannick::Setup {
namespace {

constexpr std::string_view kBullet = "\u2022";

std::string NewDescription(const Skill& skill, SkillGrade grade, uint32_t attack,
                           SkillUtils::Lines* notAppend) {
  // Duplicates go before the values are filled in, so lines are compared with their placeholders,
  // and a line that differs only in its numbers counts as known.
  return skill.FillDescription(SkillUtils::RemoveDuplicates(skill.Description(), notAppend), grade,
                               attack);
}

}  // namespace

std::vector<std::string_view> SkillUtils::SplitDescription(std::string_view description) {
  std::vector<std::string_view> parts;
  for (const std::string_view line : Base::Split(description, "\n")) {
    for (const std::string_view piece : Base::Split(line, "\r")) {
      for (const std::string_view part : Base::Split(piece, kBullet))
        parts.push_back(part);
    }
  }
  return parts;
}

std::string SkillUtils::RemoveDuplicates(std::string description, Lines* notAppend) {
  if (!notAppend) return description;
  for (const std::string& line : *notAppend) {
    // An empty entry is skipped, as there is nothing to search for.
    if (!line.empty()) description = Base::ReplaceAll(description, line, "");
  }
  for (const std::string_view part : SplitDescription(description)) {
    if (!part.empty() && std::ranges::find(*notAppend, part) == notAppend->end()) {
      notAppend->emplace_back(part);
    }
  }
  return description;
}

std::vector<SkillUtils::Step> SkillUtils::GetSkillAttributesAboveLevel(
    SkillsCache& skills, const Hero& hero, Model::Localization* levelTexts, Lines* notAppend) {
  const auto ahead = skills.GetSkillsAboveHeroSkillLevel(hero.Template, hero.SkillLevel);
  if (!ahead || ahead->empty()) return {};
  const SkillGrade now{hero.SkillLevel, hero.MaxSkillLevel};
  std::string previous = NewDescription(hero.Skill, now, hero.Attack, notAppend);
  if (hero.PassiveSkill) {
    previous += NewDescription(*hero.PassiveSkill, now, hero.Attack, notAppend);
  }
  std::vector<Step> steps;
  for (const auto& [skill, startLevel] : *ahead) {
    std::string description =
        NewDescription(*skill, {startLevel, hero.MaxSkillLevel}, hero.Attack, notAppend);
    // Removes the former text only where it occurs as a whole: after "A", the text "A\nB" leaves
    // "\nB", which gives the single line B. Each step is compared with the one before it, not with
    // the current skill.
    const std::string added =
        previous.empty() ? description : Base::ReplaceAll(description, previous, "");
    Step step{startLevel, {}};
    for (const std::string_view part : SplitDescription(added)) {
      if (part.empty()) continue;
      std::string line = std::string(kBullet) + " " + std::string(part);
      if (levelTexts) line += " (" + levelTexts->Translate(LEVEL_TAG, {startLevel}) + ")";
      step.NewLines.push_back(std::move(line));
    }
    steps.push_back(std::move(step));
    previous = std::move(description);
  }
  return steps;
}

}  // namespace Brannick::Setup
