#include "data/tables/formulas.h"

#include <cmath>
#include <map>

#include "base/digest.h"
#include "base/rounding.h"

namespace Brannick::Tables {
namespace {

struct Stat {
  std::uint32_t Base = 0;
  float Increment = 0;
  float CoefficientOfStars = 0;
};

// In single precision, as it always was: players see these numbers.
std::uint32_t StatOf(const StaticHeroEntity& hero, HeroGrade grade, const Stat& stat) {
  const int moreStars = grade.Stars - hero.StarsMin();
  const float multiplier =
      moreStars > 0 ? std::pow(stat.CoefficientOfStars, static_cast<float>(moreStars)) : 1.0f;
  const float ofStars = multiplier * static_cast<float>(stat.Base);
  return Base::TowardZero<std::uint32_t>(ofStars +
                                         stat.Increment * static_cast<float>(grade.Level - 1));
}

float ExactPower(const HeroStrength& hero, const GameSettings& settings) {
  const float ofAttack = settings.PowerFormulaAttackCoeff() * static_cast<float>(hero.Attack);
  const float ofDefence = settings.PowerFormulaDefenceCoeff() * static_cast<float>(hero.Defence);
  const float ofHealth = settings.PowerFormulaHealth() * static_cast<float>(hero.Health);
  return ofAttack + ofDefence + ofHealth + 5.0f * static_cast<float>(hero.SkillLevel);
}

std::string Digest(std::int32_t seed, std::string_view use, std::string_view text) {
  return Base::Sha1(std::to_string(seed).append(use).append(text));
}

}  // namespace

std::uint32_t HeroAttack(const StaticHeroEntity& hero, const GameSettings& settings,
                         HeroGrade grade) {
  return StatOf(
      hero, grade,
      {hero.Attack(), hero.AttackIncrement(), settings.HeroStarsDifferenceBonusCoeffAtkDef()});
}

std::uint32_t HeroDefence(const StaticHeroEntity& hero, const GameSettings& settings,
                          HeroGrade grade) {
  return StatOf(
      hero, grade,
      {hero.Defence(), hero.DefenceIncrement(), settings.HeroStarsDifferenceBonusCoeffAtkDef()});
}

std::uint32_t HeroHealth(const StaticHeroEntity& hero, const GameSettings& settings,
                         HeroGrade grade) {
  return StatOf(
      hero, grade,
      {hero.Health(), hero.HealthIncrement(), settings.HeroStarsDifferenceBonusCoeffHp()});
}

std::uint32_t HeroPower(const HeroStrength& hero, const GameSettings& settings) {
  return Base::HalfToEven<std::uint32_t>(ExactPower(hero, settings));
}

std::uint32_t PreviewedHeroPower(const HeroStrength& hero, const GameSettings& settings) {
  return Base::TowardZero<std::uint32_t>(ExactPower(hero, settings));
}

std::uint16_t MaxHeroLevel(const StaticHeroExps& levels, int stars) {
  std::map<std::uint16_t, std::uint8_t> starsOfLevels;
  for (const auto& row : levels.Collection())
    starsOfLevels[row.Level()] = row.Stars();
  // Levels where the stars don't rise ask for no more of them.
  for (const auto& [level, needed] : starsOfLevels) {
    const auto before = starsOfLevels.find(static_cast<std::uint16_t>(level - 1));
    if (level > 1 && before != starsOfLevels.end() && before->second < needed && needed > stars) {
      return before->first;
    }
  }
  return starsOfLevels.empty() ? 0 : starsOfLevels.rbegin()->first;
}

int FindSkillIndex(const Vector<std::uint8_t>& levelLimits, int skillLevel) {
  int found = -1;
  for (std::size_t i = 0; i < levelLimits.size(); ++i) {
    const int usedAbove = i == 0 ? 0 : levelLimits[i - 1];
    if (usedAbove < skillLevel) found = static_cast<int>(i);
  }
  return found;
}

std::uint32_t SkillInForce(const Vector<std::uint32_t>& skills,
                           const Vector<std::uint8_t>& levelLimits, int skillLevel) {
  const int index = FindSkillIndex(levelLimits, skillLevel);
  if (index < 0 || skills.size() != levelLimits.size()) return 0;
  return skills[static_cast<std::size_t>(index)];
}

std::string GetWinSeed(std::int32_t battleSeed) {
  return Digest(battleSeed, " won", "").substr(0, 8);
}

std::string HashParam(std::int32_t battleSeed, std::string_view text) {
  return Digest(battleSeed, " reports ", text).substr(0, 16);
}

}  // namespace Brannick::Tables
