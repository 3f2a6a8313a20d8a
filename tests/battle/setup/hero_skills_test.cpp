// Tests which skills heroes have at their skill levels, and will have at higher ones.
#include <gmock/gmock.h>

#include "battle/setup/skills/skill_levels.h"
#include "battle/setup/skills/skill_utils.h"
#include "battle/setup/skills/skills.h"
#include "data/tables/static/heroes.h"
#include "model/heroes/hero_template.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Setup {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct HeroSkillsTest : testing::Test, ModelServices {
  // Receives a table whose single hero has Id 1. Each call brings a new table, so the tests finish
  // with one hero before they ask for the next.
  const Model::HeroTemplate& Hero(const std::string& fields) {
    Receive<Tables::StaticHeroes>("{Collection: [{Id: 1, " + fields + "}]}");
    return *DataRoot.HeroesTemplates().Find(1);
  }
  // Returns 0 when no skill applies, so the tests give real skills other ids.
  int SkillAt(const Model::HeroTemplate& hero, uint16_t level) {
    const auto skill = DataRoot.SkillsCache().GetSkillForHeroSkillLevel(hero, level);
    return skill ? skill->Data().Id() : 0;
  }
};

// Limits are inclusive: with [10, 20, 30], skill 7 serves levels 1 to 10, skill 8 levels 11 to 20
// and skill 9 the rest, even level 99 beyond its own limit. Level 0 has no skill.
TEST_F(HeroSkillsTest, EachSkillIsUsedUpToItsLimit) {
  Receive<Tables::StaticSkills>("{Collection: [{Id: 7}, {Id: 8}, {Id: 9}]}");
  const auto& hero = Hero("Skills: [7, 8, 9], SkillsLevelLimits: [10, 20, 30]");
  EXPECT_EQ(SkillAt(hero, 0), 0);
  EXPECT_EQ(SkillAt(hero, 1), 7);
  EXPECT_EQ(SkillAt(hero, 10), 7);
  EXPECT_EQ(SkillAt(hero, 11), 8);
  EXPECT_EQ(SkillAt(hero, 21), 9);
  EXPECT_EQ(SkillAt(hero, 99), 9);
  // Level 5 is served by skill 7, so 8 and 9 lie ahead. Each starts one level after the limit
  // before it: 10 + 1 and 20 + 1.
  const auto ahead = DataRoot.SkillsCache().GetSkillsAboveHeroSkillLevel(hero, 5);
  ASSERT_EQ(ahead->size(), 2U);
  EXPECT_EQ(ahead->at(0).Skill->Data().Id(), 8);
  EXPECT_EQ(ahead->at(0).StartLevel, 11);
  EXPECT_EQ(ahead->at(1).StartLevel, 21);
  EXPECT_THAT(Logger->TakeLines(), IsEmpty());

  // A 0 among the skills leaves a gap: level 13 has no skill, and the skills ahead are not listed
  // at all, instead of listing just 9. This logs nothing, so the one error below belongs to the
  // lists of unequal length.
  const auto& broken = Hero("Skills: [7, 0, 9], SkillsLevelLimits: [10, 20, 30]");
  EXPECT_EQ(SkillAt(broken, 3), 7);
  EXPECT_EQ(SkillAt(broken, 13), 0);
  EXPECT_FALSE(DataRoot.SkillsCache().GetSkillsAboveHeroSkillLevel(broken, 5));
  EXPECT_EQ(SkillAt(Hero("Skills: [7, 8], SkillsLevelLimits: [10]"), 1), 0);
  EXPECT_THAT(Logger->TakeLines(),
              ElementsAre("Error: Mismatch count in getting skills, skills length: 2, levels "
                          "length: 1, hero tpl: 1"));
}

TEST_F(HeroSkillsTest, StarsLimitTheSkillLevel) {
  SkillLevelsCache& levels = DataRoot.SkillLevelsCache();
  EXPECT_EQ(levels.GetMaxSkillLevel(3), 0);
  EXPECT_EQ(levels.GetThreshold(1), nullptr);
  Receive<Tables::StaticSkillLevels>(
      "{Collection: [{Level: 1, MinHeroStars: 1}, {Level: 2, MinHeroStars: 1, RequiredPoints: 10},"
      "{Level: 3, MinHeroStars: 2, RequiredPoints: 20},"
      "{Level: 4, MinHeroStars: 3, RequiredPoints: 90}, {Level: 5, MinHeroStars: 5}]}");
  const auto& four = Hero("StarsMax: 4");
  // Levels 1 to 4 need at most 3 stars, but level 5 needs 5. The second argument is a lower bound
  // for the result, so 7 stays 7.
  EXPECT_EQ(levels.GetMaxSkillLevel(four, 1), 4);
  EXPECT_EQ(levels.GetMaxSkillLevel(four, 7), 7);
  EXPECT_EQ(levels.GetMaxSkillLevel(Hero("StarsMax: 5"), 1), 5);
  EXPECT_EQ(levels.GetMaxSkillLevel(2), 3);
  EXPECT_EQ(levels.GetMaxSkillLevel(Hero("StarsMax: 2"), 0), 3);
  // Level 9 is beyond the table. The answer is level 4, the last row with RequiredPoints, and not
  // level 5, which has none.
  EXPECT_EQ(levels.GetThreshold(9)->Data().Level(), 4);
  // Levels that the new table no longer has are forgotten.
  Receive<Tables::StaticSkillLevels>("{Collection: [{Level: 1, RequiredPoints: 3}]}");
  EXPECT_EQ(levels.GetMaxThresholdLevel(), 1);
  EXPECT_EQ(levels.GetThreshold(4)->Data().Level(), 1);
}

TEST_F(HeroSkillsTest, OnlyNewLinesAreListedForEachLevel) {
  Receive<Tables::StaticSkillEffects>("{Collection: [{ID: 1, Type: Damage}]}");
  Receive<Tables::StaticSkills>(
      "{Collection: [{Id: 7, Desc: \"Hits for {1.p1}\", Targets: [Target], Effects: [1], "
      "Parameters: [10, 10]}, {Id: 8, Desc: \"Hits for {1.p1}\\n\u2022 Burns\\n\u2022 Blinds\", "
      "Targets: [Target], Effects: [1], Parameters: [10, 10]}]}");
  const auto& hero = Hero("Skills: [7, 8], SkillsLevelLimits: [10, 20]");
  auto& skills = DataRoot.SkillsCache();
  const SkillUtils::Hero shown{hero, *skills.Find(7), nullptr, 1, 20, 100};
  const auto steps = SkillUtils::GetSkillAttributesAboveLevel(skills, shown, nullptr, nullptr);
  ASSERT_EQ(steps.size(), 1U);
  EXPECT_EQ(steps[0].StartLevel, 11);
  // "Hits for" is left out because skill 7 already says it. The bullets come back with two spaces
  // after them, though the table has one.
  EXPECT_THAT(steps[0].NewLines, ElementsAre("\u2022  Burns", "\u2022  Blinds"));

  // The set works in both directions: "Burns" suppresses the bulleted line that says the same, and
  // the call adds " Blinds" to the set.
  SkillUtils::Lines seen{"Burns"};
  const auto rest = SkillUtils::GetSkillAttributesAboveLevel(skills, shown, &Texts, &seen);
  ASSERT_EQ(rest.size(), 1U);
  EXPECT_THAT(rest[0].NewLines, testing::Contains(testing::HasSubstr("Blinds (")));
  EXPECT_THAT(rest[0].NewLines, testing::Not(testing::Contains(testing::HasSubstr("Burns"))));
  EXPECT_THAT(seen, testing::Contains(" Blinds"));
}

}  // namespace
}  // namespace Brannick::Setup
