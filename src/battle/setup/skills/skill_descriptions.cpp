// Fills the descriptions of skills, such as "Deals {1.p1} damage for {1.t} turns {2.l}", with the
// values of the skill's effects.

#include "base/format.h"
#include "base/number_text.h"
#include "base/rounding.h"
#include "base/text.h"
#include "battle/setup/skills/skill_effects.h"
#include "battle/setup/skills/skills.h"
#include "model/texts/localization.h"
#include "services/log/glog.h"

namespace Brannick::Setup {
namespace {

constexpr std::string_view kPassivePlace = "{passive}";  // the screens replace this placeholder

// Collects each stretch from a '{' to the next '}' on the same line, in text order and with
// repeats. A '{' whose line ends first is skipped, and the search goes on after the line break.
// The results are views into `text`, so they hold only while it lives unchanged.
std::vector<std::string_view> FindPlaceholders(std::string_view text) {
  std::vector<std::string_view> found;
  for (std::size_t at = text.find('{'); at != text.npos; at = text.find('{', at)) {
    const std::size_t end = text.find_first_of("}\n", at);
    if (end == text.npos) break;
    if (text[end] == '}') found.push_back(text.substr(at, end + 1 - at));
    at = end + 1;
  }
  return found;
}

// Strips the braces at both ends, so "{1.p1}" becomes "1.p1". For "{}", the last search gives
// npos, and npos + 1 wraps to 0, which yields an empty view.
std::string_view WithoutBraces(std::string_view placeholder) {
  const std::size_t begin = std::min(placeholder.find_first_not_of('{'), placeholder.size());
  placeholder.remove_prefix(begin);
  return placeholder.substr(0, placeholder.find_last_not_of('}') + 1);
}

// Returns the factor for the parameters of an effect. For damage over time, the factor turns a
// percentage of the hero's attack into damage.
double MultiplierOf(Tables::SkillEffectType type, uint32_t heroAtk) {
  // Relies on the order of the enumerators: a type placed between these two is scaled by attack as
  // well. With an attack of 250 and a parameter of 40, the factor 2.5 gives 100 damage.
  const bool isOfAttack =
      type >= Tables::SkillEffectType::PoisonPct && type <= Tables::SkillEffectType::DeliriumPct;
  return isOfAttack ? static_cast<float>(heroAtk) / 100.0F : 1;
}

// Provides the texts that replace the placeholders of one skill.
class PlaceholderReader {
 public:
  PlaceholderReader(const Tables::StaticSkillEntity& skill, Data::DataRoot& dataRoot,
                    SkillGrade grade, uint32_t heroAtk)
      : _skill(skill),
        _lists(skill),
        _effects(dataRoot.SkillsEffectsCache()),
        _grade(grade),
        _heroAtk(heroAtk) {}

  // Returns nullopt and logs a warning if the placeholder can't be read.
  std::optional<std::string> Read(std::string_view placeholder) const {
    const auto parts = Base::Split(WithoutBraces(placeholder), ".");
    const auto refuse = [&](const std::string& why) -> std::optional<std::string> {
      std::vector<std::string> lines(parts.begin(), parts.end());
      GLog::Warning(why, {"skill name: " + _skill.Name().value_or(""),
                          "parameters: " + Base::Join(lines, "\n")});
      return std::nullopt;
    };
    const uint16_t id = _skill.Id();
    if (parts.size() < 2) {
      return refuse(Base::Format("Can't parse match: {0} need two parameters. Skill id: {1}",
                                 placeholder, id));
    }
    const auto number = Base::ParseWhole<int32_t>(parts[0]);
    if (!number) {
      return refuse(Base::Format("Can't parse match[0]: {0} to int. Skill id: {1}", parts[0], id));
    }
    if (*number < 1) {
      return refuse(
          Base::Format("Can't parse match[0] because index is 0 or less. Skill id: {0}", id));
    }
    // Texts count effects from 1, lists from 0, so "{2.t}" reads slot 1. The check above must come
    // first, because 0 - 1 would wrap to the largest size_t and be reported as too large an index.
    const auto slot = static_cast<std::size_t>(*number) - 1;
    if (slot >= _lists.EffectsCount()) {
      return refuse(Base::Format(
          "Can't parse match[0] because index is grater than skills array. Skill id: {0}", id));
    }
    // The type of the effect decides how parameters are scaled. The lookup comes before the keys
    // are told apart, so a missing effect also refuses "l" and "t", which don't use the type.
    const auto effect = _effects.Find(_lists.GetEffectId(slot));
    if (!effect) {
      return refuse(
          Base::Format("Can't parse match[0] because skillEffectId: {0} doesn't exists. "
                       "Skill id: {1}, skillEffectIdx: {2}",
                       _lists.GetEffectId(slot), id, slot));
    }
    if (parts[1] == "l") return LevelText(slot);
    const auto value = Value(parts[1], slot, effect->Data().Type());
    if (!value) return refuse(Base::Format("Unknown type match[0]. Skill id: {0}", id));
    // Rounds down, so 12.9 is shown as 12.
    return Base::ToText(Base::Floor<int64_t>(*value));
  }

 private:
  // Returns the skill level that the effect needs, or an empty string if the hero has reached it.
  std::string LevelText(std::size_t slot) const {
    // With a required level of 5, a hero at level 4 gets "(level 5)" and one at level 5 an empty
    // string. That still counts as a value, so Fill removes the placeholder.
    const uint8_t level = _skill.ReqSkillLevels()[slot];
    return _grade.Level >= level ? "" : Base::Format("(level {0})", level);
  }

  std::optional<double> Value(std::string_view key, std::size_t slot,
                              Tables::SkillEffectType type) const {
    if (key == "p1") return MultiplierOf(type, _heroAtk) * _lists.GetParameter1Value(slot, _grade);
    if (key == "p2") return MultiplierOf(type, _heroAtk) * _lists.GetParameter2Value(slot, _grade);
    if (key == "t") return _lists.GetTurns(slot);
    return std::nullopt;
  }

  const Tables::StaticSkillEntity& _skill;
  const SkillBehaviourParser _lists;
  SkillsEffectsCache& _effects;
  const SkillGrade _grade;
  const uint32_t _heroAtk;
};

}  // namespace

std::string Skill::GetName() const {
  return Model::TranslatedText(Root(), Data().TranslatedName(), Data().Name());
}

std::string Skill::Description() const {
  return Model::TranslatedText(Root(), Data().TranslatedDesc(), Data().Desc());
}

std::string Skill::GetDescription(SkillGrade grade, uint32_t heroAtk,
                                  std::string_view customFormat) const {
  // Goes to Fill twice: as a copy to change, and as the original, which must stay untouched
  // because the placeholders are views into it.
  const std::string description = Description();
  return Fill(description, description, grade, heroAtk, customFormat);
}

std::string Skill::FillDescription(std::string text, SkillGrade grade, uint32_t heroAtk,
                                   std::string_view customFormat) const {
  // The placeholders come from the full description, so one that occurs only in `text` is left as
  // it is.
  return Fill(std::move(text), Description(), grade, heroAtk, customFormat);
}

std::string Skill::Fill(std::string text, std::string_view description, SkillGrade grade,
                        uint32_t heroAtk, std::string_view customFormat) const {
  const auto placeholders = FindPlaceholders(description);
  if (placeholders.empty()) return text;
  const PlaceholderReader reader(Data(), Root(), grade, heroAtk);
  for (const std::string_view placeholder : placeholders) {
    // It has no second part, so Read would refuse it and log a warning.
    if (placeholder == kPassivePlace) continue;
    const auto value = reader.Read(placeholder);
    // Decorates before the value goes in, while the placeholder still marks the place: with the
    // format "[{0}]", "{1.p1}" first becomes "[{1.p1}]" and then "[120]". If the format can't be
    // applied, the text stays plain.
    if (!customFormat.empty()) {
      const Base::FormatArgument argument(placeholder);
      const auto decorated = Base::TryFormat(customFormat, {&argument, 1});
      if (decorated) text = Base::ReplaceAll(text, placeholder, decorated.text);
    }
    // A placeholder that can't be read stays visible in the text.
    if (value) text = Base::ReplaceAll(text, placeholder, *value);
  }
  return text;
}

}  // namespace Brannick::Setup
