/*
 * Feeds small table texts into a fake game and checks what the hero models make of them, from
 * stats and levels to teams, ascension, voices and class names. Batches of records go in with
 * Store followed by Notify, and Receive is used where one table should take effect at once. The
 * models under DataRoot are then asked for their results. Requests wait for Server.AnswerAll, so a
 * test can look at the state before and after an answer. Many expected numbers depend on the
 * constants below and on the team level given to LogIn.
 */
#include <gmock/gmock.h>

#include "data/tables/player/player.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/enemies.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/levels.h"
#include "data/tables/static/texts.h"
#include "model/heroes/ascend_auto_fill.h"
#include "model/heroes/hero_ascend_rules.h"
#include "model/heroes/hero_class_names.h"
#include "model/heroes/hero_sounds.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_exps.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/player/current_player.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Model {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Attack and health grow by different coefficients, so a mix-up shows: one extra star turns Ada's
// attack of 101 into 151.5 and her health of 50 into 100. Her speed of 21 lies just above the
// second threshold.
constexpr auto _settings =
    "{HeroStarsDifferenceBonusCoeffAtkDef: 1.5, HeroStarsDifferenceBonusCoeffHp: 2, "
    "PowerFormulaAttackCoeff: 0.5, SkillChargingSpeedThreshold1: 10, "
    "SkillChargingSpeedThreshold2: 20, SkillChargingSpeedThreshold3: 30, "
    "SkillChargingSpeedThreshold4: 40, SkillChargingSpeedThreshold5: 50}";
// Ada's odd attack leaves fractions to round, and her negative DefenceIncrement takes her defence
// below zero after a single level. Bo shares her colour but not her template, which the ascension
// tests need.
constexpr auto _heroes = R"({Collection: [
    {Id: 1, Name: "Ada", Color: Red, Class: Tank, StarsMin: 3, StarsMax: 6, Attack: 101,
     AttackIncrement: 10, Defence: 5, DefenceIncrement: -10, Health: 50, HealthIncrement: 1,
     Speed: 21, HitSoundFile: 7, HeroCardSoundFile: 8, TranslatedName: 4},
    {Id: 2, Name: "Bo", Color: Red, StarsMin: 3, StarsMax: 6},
    {Id: 3, Name: "Coach", Color: Blue, StarsMin: 3, StarsMax: 6, IsTrainer: true}]})";
// 3, 4 and 5 stars allow levels up to 2, 4 and 6.
constexpr auto _levels = R"({Collection: [
    {Level: 5, Stars: 5, PromoteElixirCost: 20}, {Level: 1, Stars: 3}, {Level: 2, Stars: 3},
    {Level: 3, Stars: 4, PromoteElixirCost: 10}, {Level: 4, Stars: 4}, {Level: 6, Stars: 5}]})";

// The team level equals the highest level in the table, so in these tests the stars, not the
// player, limit a hero's level. A test that needs the team level as the limit has to log in again.
struct HeroesTest : testing::Test, ModelServices {
  HeroesTest() {
    Store<Tables::GameSettings>(_settings);
    Store<Tables::StaticHeroes>(_heroes);
    Store<Tables::StaticHeroExps>(_levels);
    LogIn("{Id: 1, TeamLevel: 6}");
  }
  // Looks the hero up anew on each call, so the result is null once the hero's record is deleted.
  // A test that needs the old object must keep the pointer.
  std::shared_ptr<HeroInstance> Hero(uint64_t id) { return DataRoot.HeroesInventory().Find(id); }
};

// Starts without the fixture, because the tables have to arrive one after another while the same
// hero object is held. Each step shows that the stats are recalculated when one of their sources
// changes.
TEST(HeroInstance, ItsStatsFollowAllTheirSources) {
  ModelServices game;
  game.LogIn("{Id: 1, TeamLevel: 4}");
  game.Receive<Tables::PlayerHeroRef>("{Id: 9, HeroTpl: 1, Stars: 4, SkillLevel: 2}");
  const auto hero = game.DataRoot.HeroesInventory().Find(9);
  EXPECT_EQ(hero->Power(), 10U);  // the hero's template hasn't arrived yet
  game.Receive<Tables::StaticHeroExps>(_levels);
  game.Receive<Tables::StaticHeroes>(_heroes);
  // Without game settings the star coefficient is zero, so the base attack vanishes and only the
  // levels count: 3 * 10 = 30.
  EXPECT_EQ(hero->Atk(), 30U);
  game.Receive<Tables::GameSettings>(_settings);
  EXPECT_EQ(hero->Atk(), 181U);  // 101 * 1.5 for the extra star, and 10 for each of 3 levels
  EXPECT_EQ(hero->Def(), 0U);    // never negative
  // Health uses its own coefficient: 50 * 2 for the extra star, and 1 for each of 3 levels.
  EXPECT_EQ(hero->Hp(), 103U);
  // The attack is cut to 181 first and then gives 181 * 0.5 = 90.5. The other 10 are what the hero
  // had before the template came.
  EXPECT_EQ(hero->Power(), 100U);  // 100.5 is rounded to even
  // Four stars would still allow level 4, but the team level now stops the hero at 3: 151.5 + 2 *
  // 10 = 171.5, cut to 171.
  game.LogIn("{Id: 1, TeamLevel: 3}");
  EXPECT_EQ(hero->Atk(), 171U);
  game.Receive<Tables::PlayerHeroRef>("{Id: 9, HeroTpl: 1, Stars: 5, SkillLevel: 2}");
  // The coefficient is applied once per extra star and so compounds: 101 * 1.5 * 1.5 = 227.25,
  // plus 20 for two levels. Adding the bonuses up instead would give a lower number.
  EXPECT_EQ(hero->Atk(), 247U);
}

// The three heroes differ only in stars, so the different levels come from the level table alone.
TEST_F(HeroesTest, StarsLimitTheLevelThatAllHeroesShare) {
  Store<Tables::PlayerHeroRef>("{Id: 3, HeroTpl: 1, Stars: 3}");
  Store<Tables::PlayerHeroRef>("{Id: 4, HeroTpl: 1, Stars: 4}");
  Store<Tables::PlayerHeroRef>("{Id: 5, HeroTpl: 1, Stars: 5}");
  Notify();
  EXPECT_EQ(Hero(3)->Level(), 2);
  EXPECT_EQ(Hero(4)->Level(), 4);
  EXPECT_EQ(Hero(5)->Level(), 6);
  EXPECT_TRUE(Hero(4)->IsMaxLevel());
  EXPECT_FALSE(Hero(4)->IsMaxPromote());  // level 5 needs another star
  EXPECT_TRUE(Hero(4)->IsMaxAscend());
  EXPECT_TRUE(Hero(5)->IsMaxPromote());
  EXPECT_EQ(Hero(3)->GetAtkForLevel(5), 141U);                    // accepts any level
  EXPECT_EQ(Hero(3)->GetHeroPowerForLevel(5), Hero(3)->Power());  // the stars limit the level
  EXPECT_TRUE(DataRoot.CurrentPlayer().IsMaxTeamLevelReached());

  HeroesExpsCache& levels = DataRoot.HeroesExpsCache();
  // Level 5 is the next one after 3 that has a PromoteElixirCost. With 4 as the second argument
  // nothing is found, as level 5 belongs to 5 stars.
  EXPECT_EQ(levels.GetNextAscendLevel(3, 0)->Data().Level(), 5);
  EXPECT_EQ(levels.GetNextAscendLevel(3, 4), nullptr);
  // An empty table replaces the old one, and heroes already loaded must cope: their level drops to
  // 0 instead of staying at 6.
  Receive<Tables::StaticHeroExps>("{}");
  EXPECT_EQ(levels.HighestLevelDefined(), 0);
  EXPECT_EQ(Hero(5)->Level(), 0);
}

TEST_F(HeroesTest, TemplatesPreviewHeroes) {
  const auto ada = DataRoot.HeroesTemplates().GetOrDefault(1, true);
  // The preview must agree with a real hero of the same stars, level and skill level. These are
  // the numbers of the owned hero in the first test, though no hero is owned here.
  EXPECT_EQ(ada->TryGetHeroStats({.Stars = 4, .Level = 4}, 2),
            (HeroStats{.Power = 100, .Attack = 181, .Defence = 0, .Health = 103, .MaxLevel = 4}));
  EXPECT_EQ(ada->SkillSpeed(), SkillSpeed::Average);
  EXPECT_THAT(ada->GetAllSoundFiles(), ElementsAre(7, 8));
  EXPECT_EQ(ada->Name(), "Ada");
  // The string is matched by its Id, which equals Ada's TranslatedName of 4. Until it arrives, the
  // plain Name from the template is shown.
  Receive<Tables::StaticClientStrings>(R"({Collection: [{Key: "T_ADA", Id: 4, Value: "Ada I."}]})");
  EXPECT_EQ(ada->Name(), "Ada I.");

  // Id 0 stands for no hero, so it gives a blank template without a warning. An unknown id such as
  // 8 does warn, but only at the first of the two requests.
  EXPECT_EQ(DataRoot.HeroesTemplates().GetOrDefault(0, true)->Name(), "");
  EXPECT_THAT(Logger->TakeLines(), IsEmpty());
  for (int time = 0; time < 2; ++time)
    DataRoot.HeroesTemplates().GetOrDefault(8, true);
  EXPECT_THAT(Logger->TakeLines(),
              ElementsAre("Warning: Could not find hero template | Hero template ID: 8"));
}

TEST_F(HeroesTest, LocksTakeEffectAtOnceAndFollowTheServer) {
  // TeamPositions has one entry per team, and a position of 0 means that the hero isn't in that
  // team. TryGetPositionInTeam counts teams from 0, so index 1 reads the 5. An index outside the
  // list gives nullopt.
  Receive<Tables::PlayerHeroRef>("{Id: 9, HeroTpl: 1, Stars: 3, TeamPositions: [0, 5]}");
  Server.On("api/heroes/lock");
  const auto hero = Hero(9);
  hero->SetIsLocked(true, Services);
  // The server hasn't answered yet, so this is the local state, which the player sees without
  // waiting.
  EXPECT_TRUE(hero->IsLocked());
  EXPECT_EQ(hero->TryGetPositionInTeam(1), 5);
  EXPECT_EQ(hero->TryGetPositionInTeam(2), std::nullopt);
  EXPECT_EQ(hero->TryGetPositionInTeam(-1), std::nullopt);
  Server.AnswerAll();
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/heroes/lock hero_id=9&state=1"));

  // The new record doesn't mention the lock, so the server's word replaces the local one. The
  // object itself is kept and updated, which lets screens hold on to their pointer.
  Receive<Tables::PlayerHeroRef>("{Id: 9, HeroTpl: 1, Stars: 3}");
  Receive<Tables::PlayerHeroRef>("{Id: 10, HeroTpl: 3, Stars: 5}");
  EXPECT_FALSE(Hero(9)->IsLocked());
  EXPECT_EQ(Hero(9), hero);
  EXPECT_TRUE(Hero(10)->IsRecommendedToSacrifice());
  Receive<Tables::PlayerHeroRef>("{Id: 9, IsDeleted: true}");
  EXPECT_EQ(Hero(9), nullptr);
  EXPECT_EQ(hero->Data().HeroTpl(), 1);  // screens can still show the deleted hero
}

// Records each use or release of a hero as text, such as "7+" or "7-", so that tests can check the
// order of events as well as their number. The handler keeps running after its first event: a
// single Notify below yields two entries.
struct TeamsTest : HeroesTest {
  TeamsTest() {
    DataRoot.HeroesTeams().HeroIsInUseStateChangedEvent.SubscribeOnceAsWeak(
        {&_events, [this](const HeroIsInUseStateChangedEventArgs& args) {
           Changes.push_back(std::to_string(*args.Hero->InstanceId()) + (args.IsInUse ? "+" : "-"));
         }});
  }
  std::vector<std::string> Changes;

 private:
  // Owner of the weak subscription above. It is a member, so it lives as long as the fixture that
  // the handler writes to.
  struct Events : Base::Living {
  } _events;
};

TEST_F(TeamsTest, FollowTheHeroesRecords) {
  Store<Tables::StaticSettingsLevelTypes>("{Collection: [{Type: Campaign, HeroTeamNo: 2}]}");
  // Positions count from 1, while Slots() counts from 0. Hero 7 asks for the first slot of teams 1
  // and 2, and for position 6 in team 3, which is ignored because a team has five slots.
  Store<Tables::PlayerHeroRef>("{Id: 7, HeroTpl: 1, Stars: 3, TeamPositions: [1, 1, 6]}");
  Store<Tables::PlayerHeroRef>("{Id: 8, HeroTpl: 1, Stars: 4, TeamPositions: [0, 1]}");
  Notify();
  HeroesTeams& teams = DataRoot.HeroesTeams();
  EXPECT_THAT(Changes, ElementsAre("7+", "8+"));
  EXPECT_EQ(teams.GetTeam(1).Slots()[0].Hero(), Hero(7));
  // If two heroes claim the same slot, the later one gets it.
  EXPECT_EQ(teams.GetTeam(2).Slots()[0].Hero(), Hero(8));
  EXPECT_EQ(teams.GetTeam(3).GetHeroesCountInTeam(), 0);
  // A team number beyond the last one falls back to the first team.
  EXPECT_EQ(&teams.GetTeam(11), &teams.GetTeam(1));
  // The settings send campaign battles to team 2, where hero 8 stands alone.
  EXPECT_EQ(teams.GetTeamPowerForLevelType(Tables::LevelType::Campaign), Hero(8)->Power());
  EXPECT_EQ(DataRoot.HeroesInventory().MaxPossibleMight(5), Hero(7)->Power() + Hero(8)->Power());

  PlayerHeroesTeam& team = teams.GetTeam(1);
  // A hero can't stand twice in one team, and hero 7 is already in slot 0. Being in another team
  // is no obstacle for hero 8.
  EXPECT_FALSE(team.CanInsertHero(Hero(7), 1));
  EXPECT_TRUE(team.CanInsertHero(Hero(8), 1));
  Changes.clear();
  team.Slots()[0].SetHero(Hero(8));
  // Setting the same hero again must raise no event, so the list below has one pair and not two.
  team.Slots()[0].SetHero(Hero(8));
  EXPECT_THAT(Changes, ElementsAre("7-", "8+"));
  const std::vector<uint64_t> saved = {7, 0, 0, 0, 0};
  // The ids are compared with the server's records and not with the slots, where hero 8 has just
  // replaced hero 7. A list of a different length counts as changed.
  EXPECT_FALSE(teams.HasTeamChanged(saved, 1));
  EXPECT_TRUE(teams.HasTeamChanged(saved, 2));
  EXPECT_TRUE(teams.HasTeamChanged(std::span(saved).first(4), 1));

  // The next answer restores the server's team.
  Receive<Tables::PlayerHeroRef>("{Id: 8, IsDeleted: true, TeamPositions: [0, 1]}");
  EXPECT_EQ(team.Slots()[0].Hero(), Hero(7));
  // Hero 7 claimed this slot from the start and gets it now that hero 8 is gone.
  EXPECT_EQ(teams.GetTeam(2).Slots()[0].Hero(), Hero(7));
}

// Team 1 defends while the player's record names no other team. Records and requests count teams
// from 1, but the index passed to the setter counts from 0, so index 4 is sent as team_no=5.
TEST_F(TeamsTest, OneTeamIsTheDefenceTeam) {
  HeroesTeams& teams = DataRoot.HeroesTeams();
  EXPECT_TRUE(teams.GetTeam(1).IsDefenceTeam());
  LogIn("{Id: 1, DefenceTeamNo: 3}");
  EXPECT_TRUE(teams.GetTeam(3).IsDefenceTeam());
  Server.On("api/heroes/teamdefenceset");
  teams.SetTeamAsDefenceTeamAndUpdateOnServer(Services, 4);
  EXPECT_EQ(teams.CurrentDefenceTeamIndex(), 4);
  Server.AnswerAll();
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/heroes/teamdefenceset team_no=5"));
}

// The rules cover results of 4 and 5 stars. The hero to ascend has one star less than the result,
// and the second rule asks for two other heroes.
struct AscensionTest : HeroesTest {
  AscensionTest() {
    Receive<Tables::StaticHeroAscendRules>(R"({Collection: [
        {ResultQuality: 4, RequiredQuality1: 3},
        {ResultQuality: 5, RequiredQuality1: 3, RequiredQuality2: 4, IsRequiredColor2: true}]})");
  }
  // "3:1*2" is a hero with id 3 and 2 stars from template 1. Locked heroes end with "!".
  void Own(const std::vector<std::string>& heroes) {
    for (const std::string& hero : heroes) {
      Store<Tables::PlayerHeroRef>("{Id: " + hero.substr(0, 1) + ", HeroTpl: " + hero.substr(2, 1) +
                                   ", Stars: " + hero.substr(4, 1) +
                                   ", SkillLevel: " + hero.substr(0, 1) +
                                   (hero.ends_with("!") ? ", IsLocked: true}" : "}"));
    }
    Notify();
  }
  // Writes the hero to ascend first and then the heroes used up, as in "4+1+5".
  std::vector<std::string> Possibilities() {
    std::vector<std::string> texts;
    for (const auto& each : DataRoot.AscendAutoFill().GetPossibilities()) {
      std::string text = std::to_string(*each.MainHero->InstanceId());
      for (const auto& slot : each.Slots)
        text += "+" + std::to_string(*slot->InstanceId());
      texts.push_back(text);
    }
    return texts;
  }
};

TEST_F(AscensionTest, NeedsOtherHeroesWithTheRightStars) {
  AscendAutoFill& fill = DataRoot.AscendAutoFill();
  Own({"1:1*3"});
  EXPECT_FALSE(Hero(1)->CanBeAscended());
  // Slot 0 is for the hero being ascended, so it can be filled even when he is alone. The count of
  // 2 further down includes it.
  EXPECT_TRUE(fill.CanSlotBeFilled(*Hero(1), 0));
  EXPECT_FALSE(fill.CanSlotBeFilled(*Hero(1), 1));
  Own({"2:1*3!"});
  EXPECT_FALSE(Hero(1)->CanBeAscended());
  EXPECT_TRUE(Hero(2)->CanBeAscended())
      << "locked heroes and heroes on a mission can still be ascended";
  Own({"2:1*3"});
  EXPECT_TRUE(Hero(1)->CanBeAscended());
  EXPECT_TRUE(Hero(2)->CanBeAscended());
  // Each of these heroes has a twin with the same stars, so a missing copy can't be the reason for
  // the refusal.
  Own({"3:3*3", "4:3*3", "5:1*2", "6:1*2"});
  for (const uint64_t id : {3, 5})
    EXPECT_FALSE(Hero(id)->CanBeAscended());  // hero 3 is a trainer, and hero 5 has too few stars

  HeroAscendRulesCache& rules = DataRoot.HeroAscendRulesCache();
  EXPECT_EQ(rules.GetSlotsCount(Hero(1).get()), 2);
  EXPECT_TRUE(rules.CanBeUsed(Hero(1).get(), Hero(2).get()));
  EXPECT_FALSE(rules.CanBeUsed(Hero(1).get(), Hero(3).get()));
  EXPECT_FALSE(rules.CanBeUsed(Hero(1).get(), nullptr));
}

// One Notify puts hero 1 into a team and deletes his only copy. The handler asks during that
// update, when an answer remembered from before would be wrong. The card starts with true, so
// false can only come from the handler.
TEST_F(AscensionTest, IsUpToDateForTheFirstSubscriberOfAChange) {
  struct Card : Base::Living {
    bool CanBeAscended = true;
  } card;
  Own({"1:1*3", "2:1*3"});
  EXPECT_TRUE(Hero(1)->CanBeAscended());
  DataRoot.HeroesTeams().GetTeam(1).Slots()[0].HeroInstanceChangedEvent.SubscribeOnceAsWeak(
      {&card, [&](const auto&) { card.CanBeAscended = Hero(1)->CanBeAscended(); }});
  Store<Tables::PlayerHeroRef>("{Id: 1, HeroTpl: 1, Stars: 3, TeamPositions: [1]}");
  Store<Tables::PlayerHeroRef>("{Id: 2, IsDeleted: true}");
  Notify();
  EXPECT_FALSE(card.CanBeAscended);

  // The copy now has too many stars for a rule that asks for 3. Once the rule asks for 4, the same
  // heroes are enough.
  Own({"2:1*4"});
  EXPECT_FALSE(Hero(1)->CanBeAscended());
  Receive<Tables::StaticHeroAscendRules>("{Collection: [{ResultQuality: 4, RequiredQuality1: 4}]}");
  EXPECT_TRUE(Hero(1)->CanBeAscended());
}

TEST_F(AscensionTest, AscendsTheStrongestWithTheWeakest) {
  Own({"1:1*3", "2:1*3", "3:1*3"});
  EXPECT_THAT(Possibilities(), ElementsAre("3+1"));
  // Hero 4 needs a copy of himself and any red hero, who is missing at first.
  Own({"4:1*4"});
  EXPECT_THAT(Possibilities(), ElementsAre("3+1"));
  Own({"5:2*4"});
  // Hero 4 is served first and takes the weakest copy, hero 1. That leaves hero 2 for hero 3, who
  // was paired with hero 1 before.
  EXPECT_THAT(Possibilities(), ElementsAre("4+1+5", "3+2"));
  // Heroes with two stars aren't ascended automatically, but left to the player.
  Receive<Tables::StaticHeroAscendRules>(R"({Collection: [
      {ResultQuality: 3, RequiredQuality1: 2}, {ResultQuality: 6, RequiredQuality1: 5}]})");
  Own({"1:1*2", "2:1*2", "3:1*5", "4:1*5"});
  EXPECT_THAT(Possibilities(), ElementsAre("4+3"));
}

// Hero 1 is in the stored collection and hero 3 doesn't belong in it, so only hero 2 is ever new.
// He stops being new with the next record, though he stays in the collection.
TEST_F(HeroesTest, AreNewUntilTheNextChange) {
  Receive<Tables::StaticHeroes>(
      "{Collection: [{Id: 1, InCollection: true}, {Id: 2, InCollection: true}, {Id: 3}]}");
  Receive<Tables::PlayerHeroCollection>("{Collection: [1]}");
  CollectionManager& collection = Player.CollectionManager();
  collection.Initialize();
  const auto own = [&](int id, int kind) {
    Receive<Tables::PlayerHeroRef>("{Id: " + std::to_string(id) +
                                   ", HeroTpl: " + std::to_string(kind) + "}");
    std::vector<int> kinds;
    for (int each = 1; each <= 3; ++each) {
      if (collection.IsNewHero(static_cast<uint16_t>(each))) kinds.push_back(each);
    }
    return kinds;
  };
  EXPECT_THAT(own(1, 1), IsEmpty());
  EXPECT_THAT(own(2, 2), ElementsAre(2));
  EXPECT_THAT(own(3, 3), IsEmpty());
  EXPECT_TRUE(collection.IsInCollection(2));
  EXPECT_FALSE(collection.IsInCollection(3));
}

TEST_F(HeroesTest, VoicesComeFromTheTemplate) {
  Receive<Tables::StaticEnemies>("{Collection: [{Id: 1, HitSoundFile: 20, AttackSoundFile: 21}]}");
  // The ids are those of a hero and an enemy. The hero is used when both are given, and the enemy
  // when the hero's id is 0. A voice without a file is passed on as 0.
  const HeroSounds hero(DataRoot, 1, 1);
  hero.PlayHitVoiceOver(Audio);
  hero.StopHeroCardVoiceOver(Audio);
  const HeroSounds enemy(DataRoot, 0, 1);
  enemy.StopHitVoiceOver(Audio);
  enemy.PlayAttackVoiceOver(Audio);
  enemy.PlaySkillReadyVoiceOver(Audio);
  EXPECT_THAT(Audio.Take(), ElementsAre("Play 7", "Stop 8", "Stop 20", "Play 21", "Play 0"));
}

// A class without a record gets an empty name. The explanation is found through a text key that
// ends with the class name in capitals.
TEST_F(HeroesTest, ClassesHaveNamesAndOptionalExplanations) {
  Store<Tables::StaticSettingsClassNames>(R"({Collection: [{Class: Tank, Name: "Wall"}]})");
  Store<Tables::StaticClientStrings>(
      R"({Collection: [{Key: "T_CLASS_TOOLTIP_TEXT_TANK", Value: "Stands"}]})");
  Notify();
  HeroesClassesNamesCache& names = DataRoot.HeroesClassesNamesCache();
  EXPECT_EQ(names.GetTranslatedHeroClassName(Tables::HeroClass::Tank), "Wall");
  EXPECT_EQ(names.GetTranslatedHeroClassName(Tables::HeroClass::Mage), "");
  EXPECT_EQ(names.Find(Tables::HeroClass::Tank)->TryGetClassTooltipText(Texts), "Stands");
}

}  // namespace
}  // namespace Brannick::Model
