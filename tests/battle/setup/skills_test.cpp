/*
 * Tests skills from their table rows to what they do in a battle. A test receives rows for skills
 * and effects, then UseSkill builds a battle from Setup, lets the first hero use skill 999 and
 * writes the resulting commands into Story as text, from which Changes reads the losses and gains
 * of health. Rows and Setup must be ready before the battle is made. Broken rows show up as a
 * battle that can't be made, with a complaint in the log, and descriptions are tested without any
 * battle.
 */
#include "battle/setup/skills/skills.h"

#include <gmock/gmock.h>

#include <regex>

#include "base/format.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/combat/heroes/status.h"
#include "battle/combat/skills/hero_behaviours.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/setup/records/battle_settings.h"
#include "tests/support/battle/battle_story.h"
#include "tests/support/battle/recorded_log.h"
#include "tests/support/battle_setup/setup_services.h"
#include "tests/support/tables/sample_game.h"

namespace Brannick::Setup {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A battle in which the first hero can use the test's own skill at any time.
struct SkillsTest : testing::Test, SetupServices {
  // The complaints expected below contain this number as text, so they must change with it.
  static constexpr uint16_t kSkill = 999;

  // Leaves one hero on each side, so each effect on the enemies gives one number in Changes. The
  // sample battle must have a hero on both sides, as resize would otherwise add empty entries that
  // the next lines dereference.
  SkillsTest() {
    Setup.Attackers.resize(1);
    Setup.Attackers[0]->SkillId = kSkill;
    Setup.Attackers[0]->PassiveSkillId = 0;
    Setup.Attackers[0]->Mana = 0;
    Setup.Defenders.resize(1);
    Setup.Defenders[0]->Mana = 0;
  }

  // Doubled braces become single ones, and braces within `fields` stay as they are, because it is
  // inserted as an argument: Row(7, "Turns: [3]") gives {Id: 7, Turns: [3]}.
  static std::string Row(int id, const std::string& fields) {
    return Base::Format("{{Id: {0}, {1}}}", id, fields);
  }
  // Puts `others` directly behind the first row, so it must begin with a comma.
  void ReceiveSkill(const std::string& fields, const std::string& others = "") {
    Receive<Tables::StaticSkills>("{Collection: [" + Row(kSkill, fields) + others + "]}");
  }
  // Replaces the table of skill effects. `rows` is a list such as "{ID: 1, Type: Damage}".
  void ReceiveEffects(const std::string& rows) {
    Receive<Tables::StaticSkillEffects>("{Collection: [" + rows + "]}");
  }
  // Makes a new battle for each call, so health and statuses don't carry over from an earlier one,
  // but the `times` uses within a call share one battle. Returns null, after a failed expectation,
  // if the battle can't be made; Story then keeps its old text.
  std::shared_ptr<VanticBattleGameConfig> UseSkill(int times = 1) {
    auto battle = MakeBattle(Setup);
    EXPECT_TRUE(battle);
    if (!battle) return nullptr;
    const auto heroes = battle->GameController->GameConfig().BattlePlayerHeroes().Heroes();
    Story.clear();
    for (bool isUsed = false; times > 0; --times) {
      const auto commands = battle->GameController->UseHeroSkill(*heroes[0], isUsed);
      Story += Core::Battle::BattleStory(*commands);
    }
    return battle;
  }
  // Converts between the enums of the rules engine and of the tables, which have the same numbers.
  static Tables::BattleStatusChangeHeroPropertyType PropertyOf(
      const Core::Battle::IStatus& status) {
    return static_cast<Tables::BattleStatusChangeHeroPropertyType>(
        status.StatusChangeHeroPropertyType());
  }
  // Returns all changes of health in `Story`, which tells what happened in the battle. Losses are
  // negative.
  std::vector<int> Changes() const {
    std::vector<int> changes;
    // Captures the signed number between the word and "left": "Attack -20 left" gives -20. Other
    // commands in the story are skipped.
    static const std::regex change("(?:Attack|Heal) (-?[0-9]+) left");
    for (std::sregex_iterator at(Story.begin(), Story.end(), change), end; at != end; ++at)
      changes.push_back(std::stoi((*at)[1]));
    return changes;
  }

  // Each test has its own copy and may change it freely until it makes a battle.
  Tables::Schema::BattleSetupT Setup = SampleBattle();
  std::string Story;
};

TEST_F(SkillsTest, StatusesChangeWhatTheEffectSays) {
  using enum Tables::BattleStatusChangeHeroPropertyType;
  // Effects whose names differ in Const and Pct lead to the same property. The effect row says
  // Color: Blue, which is why the properties that depend on a colour are the blue ones.
  const std::pair<std::string, Tables::BattleStatusChangeHeroPropertyType> cases[] = {
      {"ChangeAttack", BlueAttack},
      {"ChangeDefense", BlueDefense},
      {"ChangeCritChance", CriticalChance},
      {"ChangeAccuracy", Accuracy},
      {"ChangeManaGain", ManaMultiplier},
      {"CantUseSkill", BlockSkillUsage},
      {"BleedConst", Bleed},
      {"BurnConst", Burn},
      {"DeliriumConst", Delirium},
      {"FrostConst", Frost},
      {"PoisonConst", Poison},
      {"HealPerTurn", HealPerTurn},
      {"Reflect", Reflect},
      {"LifeLink", LifeLink},
      {"ColorElementChange", ColorElementChange},
      {"PoisonPct", Poison},
      {"FrostPct", Frost},
      {"BurnPct", Burn},
      {"BleedPct", Bleed},
      {"DeliriumPct", Delirium},
      {"ChangeHealAmount", ChangeHealAmount},
      {"ChangeSkillDefense", BlueSkillDefense},
      {"DebuffImmunity", DebuffImmunity},
      {"ElementalBarrier", BlueElementalBarrier},
      {"PoisonImmunity", PoisonImmunity},
      {"BurnImmunity", BurnImmunity},
      {"BleedImmunity", BleedImmunity}};
  // Stays the same for all cases, as it refers to effect 1 by id and just the effect's row is
  // replaced. Even an effect without conditions needs its {} in Conditions, or the battle is
  // refused.
  ReceiveSkill(
      "Targets: [Target], Effects: [1], Parameters: [50, 50], Turns: [3], Conditions: [{}]");
  for (const auto& [type, property] : cases) {
    ReceiveEffects("{ID: 1, Type: " + type + ", Color: Blue, IsDispellable: true}");
    const auto battle = UseSkill();
    // The skill aims at Target, so its status is looked for on the enemy and not on the hero who
    // used it.
    auto& enemy = *battle->GameController->GameConfig().EnemiesWaves().CurrentWave().Heroes()[0];
    const auto statuses = enemy.StatusesManager().GetAllStatuses();
    ASSERT_EQ(statuses.size(), 1U) << type;
    EXPECT_EQ(PropertyOf(*statuses[0]), property) << type;
    EXPECT_EQ(statuses[0]->Turns(), 3) << type;
    // The table says what can be dispelled and the status what can't, so true must arrive as
    // false.
    EXPECT_FALSE(statuses[0]->CantBeDispelled()) << type;
  }
  EXPECT_THAT(TakeWarningsAndErrors(), IsEmpty());
}

TEST_F(SkillsTest, EachStatusOfTheSampleGameIsShown) {
  // some skills change it by a percentage, which has no effect on 0
  Setup.Attackers[0]->CritChance = 10;
  for (const auto& skill : Sample<Tables::StaticSkills>().Collection()) {
    Setup.Attackers[0]->SkillId = skill.Id();
    const auto battle = UseSkill();
    const auto& config = battle->GameController->GameConfig();
    // Walks through Turns in step with the effects. An effect must be a status exactly when its
    // number of turns is above 0. The message is written after the increment, so it counts effects
    // from 1.
    size_t effect = 0;
    for (const auto& [behaviour, files] : (*battle->SkillsData.begin()).second.Effects) {
      EXPECT_EQ(behaviour->Is<Core::Battle::StatusSkillBehaviour>(), skill.Turns()[effect++] > 0)
          << skill.Name().value_or("") << ": effect " << effect;
    }
    // Looks up each status by property and type together, the key under which the table of
    // statuses must have a row. Both sides are checked, because a skill may also put statuses on
    // its own heroes.
    const auto check = [&](Core::Battle::IBattleHero& hero) {
      for (const auto& status : hero.StatusesManager().GetAllStatuses()) {
        const auto kind = static_cast<Tables::BattleStatusType>(status->StatusType());
        EXPECT_TRUE(DataRoot.BattleStatusesCache().Find({PropertyOf(*status), kind}))
            << skill.Name().value_or("") << ": " << status->Class().name;
      }
    };
    for (auto* const hero : config.BattlePlayerHeroes().Heroes())
      check(*hero);
    for (auto* const enemy : config.EnemiesWaves().CurrentWave().Heroes())
      check(*enemy);
  }
}

TEST_F(SkillsTest, ValuesGrowWithTheSkillLevel) {
  Setup.Attackers[0]->SkillLevel = 3;
  Setup.Attackers[0]->SkillLevelMax = 5;
  ReceiveEffects(
      "{ID: 1, Type: DamageConst}, {ID: 2, Type: HealConst}, {ID: 3, Type: DamageConst},"
      "{ID: 4, Type: RepeatPrevious}");
  // Effect 0 does nothing. The skill is used twice, but only heals the second time: at its first
  // use, the target had full health.
  ReceiveSkill(
      "Targets: [Target, Target, Caster, Target], Effects: [1, 2, 0, 3], Parameters: [10, 30, "
      "-7.5, -7.5, 0, 0, 7.5, 7.5], Conditions: [{}, {}, {}, {}]");
  UseSkill(2);
  EXPECT_THAT(Changes(), ElementsAre(-20, -7, -20, 8, -7));
  // Effect 4 is RepeatPrevious. It repeats effect 1 with the values of effect 1. Its own value is
  // the number of repetitions, here 2.7, which is rounded down to 2.
  ReceiveSkill(
      "Targets: [Target, Target, Target], Effects: [1, 4, 3], "
      "Parameters: [10, 30, 2.7, 2.7, 7, 7], Conditions: [{}, {}, {}]");
  UseSkill();
  // One hit of 20, its two repetitions, and then the 7 of effect 3.
  EXPECT_THAT(Changes(), ElementsAre(-20, -20, -20, -7));
  EXPECT_THAT(TakeWarningsAndErrors(), IsEmpty());

  // The first level gives the first parameter exactly, and a level above the maximum, here 2 of 1,
  // gives the second. But level 12 of 12 stays below 16, so a tidier formula that returns the
  // exact maximum there would fail.
  EXPECT_EQ(SkillBehaviourParser::GetValueForSkill(10, 30, {1, 5}), 10);
  EXPECT_EQ(SkillBehaviourParser::GetValueForSkill(10, 30, {2, 1}), 30);
  EXPECT_LT(SkillBehaviourParser::GetValueForSkill(1, 16, {12, 12}), 16)
      << "the result must match the server's";
}

TEST_F(SkillsTest, ConditionsAreTestedForTheCasterOrForEachTarget) {
  ReceiveEffects("{ID: 1, Type: DamageConst}");
  // Two effects, of 10 and of 20, so that Changes shows which of them passed its condition. The
  // text stops inside the first list of conditions, and `play` adds both lists and closes the
  // brackets.
  const std::string skill =
      "Targets: [AllEnemies, AllEnemies], Effects: [1, 1], "
      "Parameters: [10, 10, 20, 20], Conditions: [{Collection: [";
  const auto play = [&](const std::string& first, const std::string& second) {
    ReceiveSkill(skill + first + "]}, {Collection: [" + second + "]}]");
    UseSkill();
    return Changes();
  };
  const std::string isHurt = "{ConditionType: HealthBelow, Param: 100, ConditionTarget: ";
  // Nobody is hurt when the battle begins, so neither effect passes.
  EXPECT_THAT(play(isHurt + "Target}", isHurt + "Caster}"), IsEmpty());
  // The first effect has no condition and takes 10, so the target is hurt by the time the second
  // one is tested. The caster is still unhurt, and the same condition on him stops the second
  // effect.
  EXPECT_THAT(play("", isHurt + "Target}"), ElementsAre(-10, -20));
  EXPECT_THAT(play("", isHurt + "Caster}"), ElementsAre(-10));
  EXPECT_THAT(play("", isHurt + "NULL}"), ElementsAre(-10, -20))
      << "a condition without a target is ignored";
  // The second effect takes over the result of the first, which failed, so both are left out.
  EXPECT_THAT(play(isHurt + "Target}", "{ConditionType: UsePreviousResult}"), IsEmpty());
  // The enemy is blue: the first condition holds and the second doesn't.
  EXPECT_THAT(play("{ConditionType: HeroColor, HeroColor: Blue, ConditionTarget: Target}",
                   "{ConditionType: HeroColor, HeroColor: Yellow, ConditionTarget: Target}"),
              ElementsAre(-10));
  EXPECT_THAT(TakeWarningsAndErrors(), IsEmpty());
}

TEST_F(SkillsTest, BrokenSkillsPreventTheBattle) {
  const Core::Battle::RecordedLog log;
  ReceiveEffects(
      "{ID: 1, Type: Damage}, {ID: 2, Type: ItemAddOnGrid}, "
      "{ID: 3, Type: BlockManaGain_DEPRECATED}");
  // Complete but for its conditions, and ends with a comma so that a case can add them.
  const std::string sound = "Targets: [Target], Effects: [1], ";
  const auto withCondition = [&](const std::string& condition) {
    return sound + "Conditions: [{Collection: [{" + condition + "}]}]";
  };
  // Every row has one fault, and the complaint names it. UsePreviousResult fails because the first
  // effect has none before it, and one number in Parameters is too short because each effect takes
  // two.
  const std::pair<std::string, std::string> cases[] = {
      {"Targets: [Target], Effects: [7], Conditions: [{}]",
       "Can't find effect with id: 7 for skill id: 999"},
      {"Targets: [Target], Effects: [3], Conditions: [{}]",
       "Unknown type of skill: BlockManaGain_DEPRECATED"},
      {"Targets: [NULL], Effects: [1], Conditions: [{}]",
       "Unknown type of target NULL for skill with id: 999"},
      {sound, "Can't parse preConditions skillIndex: 0 for skill with id: 999"},
      {sound + "Conditions: [{}], Parameters: [1]", "The lists of skill id: 999 are too short"},
      {withCondition("ConditionType: UsePreviousResult"), "Can't find previous conditions"},
      {withCondition("ConditionType: HeroStatus, ConditionTarget: Caster"),
       "Can't convert HeroStatus, because BattleStatusType and BattleStatusChangeHeroPropertyType "
       "can't be null in the same time"},
  };
  for (const auto& [fields, complaint] : cases) {
    ReceiveSkill(fields);
    EXPECT_FALSE(MakeBattle(Setup)) << fields;
    // Looks for the complaint among all lines, because other lines may be logged with it.
    EXPECT_THAT(TakeWarningsAndErrors(), testing::Contains("Error: " + complaint));
  }
  // An unknown item code throws instead of being reported as an error, so the line begins with
  // "Exception". MakeBattle still returns nothing.
  ReceiveSkill("Targets: [Target], Effects: [2], ParametersString: [\"?\"], Conditions: [{}]");
  EXPECT_FALSE(MakeBattle(Setup));
  EXPECT_THAT(TakeWarningsAndErrors(),
              testing::Contains("Exception: Can't map itemCode: ? to grid item for skill id: 999"))
      << "the exception restarts the game";
  // A skill without any effects is valid, so empty lists alone don't prevent a battle.
  ReceiveSkill("Name: \"does nothing\"");
  EXPECT_TRUE(MakeBattle(Setup));
}

TEST_F(SkillsTest, PassiveSkillsReactToEvents) {
  constexpr int kPassive = 998;
  Setup.Attackers[0]->PassiveSkillId = kPassive;
  ReceiveEffects("{ID: 1, Type: DamageConst}");
  // Receives both skills in one table, since a second table would replace the first. The passive's
  // effects take 1, 2 and 4, so a change of health tells which trigger caused it.
  const auto receive = [&](const std::string& triggers) {
    ReceiveSkill("Targets: [Target], Effects: [1], Parameters: [10, 10], Conditions: [{}]",
                 ", " + Row(kPassive,
                            "Targets: [AllEnemies, AllEnemies, AllEnemies], Effects: [1, "
                            "1, 1], Parameters: [1, 1, 2, 2, 4, 4], Conditions: [{}, {}, "
                            "{}], PassiveSkillTriggers: [" +
                                triggers + "]"));
  };
  // The active skill only does damage, which none of these triggers answers, so its 10 stands
  // alone.
  receive("OnHeal, OnPreviousTrigger, OnDie");
  const auto battle = UseSkill();
  EXPECT_THAT(Changes(), ElementsAre(-10));
  EXPECT_EQ(battle->SkillsData.size(), 3U);
  auto& hero = *battle->GameController->GameConfig().BattlePlayerHeroes().Heroes()[0];
  const auto records = Core::Battle::CommandList::New();
  // The hero is hurt first so that the healing has something to restore.
  hero.Health().Change(-5, Core::Battle::ChangeHealthType::NormalAttack, *records, &hero);
  hero.Health().Change(5, Core::Battle::ChangeHealthType::Heal, *records, &hero);
  Story = Core::Battle::BattleStory(*records);
  // The healing sets off the first effect, and OnPreviousTrigger makes the second follow it: -1
  // and -2. The -4 for OnDie must be missing. The order is left open.
  EXPECT_THAT(Changes(), testing::UnorderedElementsAre(-5, 5, -1, -2));
  EXPECT_THAT(TakeWarningsAndErrors(), IsEmpty());

  receive("OnHeal, NULL, OnDie");
  EXPECT_FALSE(MakeBattle(Setup));
  EXPECT_EQ(TakeWarningsAndErrors()[0], "Error: Passive has invalid trigger skillId:998");
  // In the first slot there is no earlier trigger to follow.
  receive("OnPreviousTrigger, OnHeal, OnDie");
  EXPECT_FALSE(MakeBattle(Setup));
  EXPECT_EQ(TakeWarningsAndErrors()[0],
            "Error: Passive has invalid trigger type of OnPreviousTrigger on first slot in "
            "skillId:998");
}

TEST_F(SkillsTest, DescriptionsGetTheirValues) {
  ReceiveEffects("{ID: 1, Type: Damage}, {ID: 2, Type: PoisonPct}");
  // A placeholder names an effect, counted from 1, and what to show of it. With parameters 10 and
  // 30, level 4 of 5 gives 10 + 20 * 3 / 4 = 25. PoisonPct takes 50 percent of the 1234 passed in,
  // which is 617. {2.l} shows the level that the effect requires, and vanishes once level 5 is
  // reached. Placeholders that can't be filled stay as written; of the six in one text, five cause
  // a warning.
  const struct {
    std::string Text;
    uint16_t Level;
    std::string Filled;
    size_t Warnings = 0;
  } cases[] = {
      {"{1.p1}", 1, "10"},
      {"{1.p1}", 4, "25"},
      {"{1.p1}, again {1.p1}", 5, "30, again 30"},
      {"{1.t} turns{2.l}", 3, "3 turns(level 5)"},
      {"{1.t} turns{2.l}", 5, "3 turns"},
      {"{2.p1}", 1, "617"},
      {"{passive} {0.p1} {9.p1} {x.p1} {1.q} {1}", 1, "{passive} {0.p1} {9.p1} {x.p1} {1.q} {1}",
       5},
      {"a { without end", 1, "a { without end"},
  };
  for (const auto& [text, level, filled, warnings] : cases) {
    ReceiveSkill("Desc: \"" + text +
                 "\", Targets: [Target, Target], Effects: [1, 2], Parameters: [10, 30, 50, 50], "
                 "Turns: [3, 0], ReqSkillLevels: [0, 5]");
    const auto skill = DataRoot.SkillsCache().Find(kSkill);
    EXPECT_EQ(skill->GetDescription({level, 5}, 1234), filled);
    EXPECT_EQ(TakeWarningsAndErrors().size(), warnings) << text;
  }
  ReceiveSkill("Desc: \"Hits for {1.p1}\", Targets: [Target], Effects: [1], Parameters: [10, 10]");
  const auto skill = DataRoot.SkillsCache().Find(kSkill);
  // The last argument is a format put around each value, so 10 becomes [10].
  EXPECT_EQ(skill->GetDescription({1, 5}, 1, "[{0}]"), "Hits for [10]");
  // Fills a text given by the caller with the skill's values, and ignores the skill's own Desc.
  EXPECT_EQ(skill->FillDescription("only {1.p1}", {1, 5}, 1), "only 10");
}

}  // namespace
}  // namespace Brannick::Setup
