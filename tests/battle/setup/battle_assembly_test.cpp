// Tests which battles are created from the server's answers.
#include <gmock/gmock.h>

#include <functional>
#include <optional>
#include <set>

#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/combat/heroes/resists.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/setup/rules/attack_rules.h"
#include "data/tables/player/inventory.h"
#include "model/items/item_template.h"
#include "tests/support/battle_setup/setup_services.h"

namespace Brannick::Setup {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Fighter = Tables::Schema::BattleCharacterT;

// Every test gets a new fixture object, so a test can change Setup freely before it hands it to
// MakeBattle.
struct BattleAssemblyTest : testing::Test, SetupServices {
  // Keeps the order of the heroes, so that tests can check the order too. The names are kept in
  // the battle's BattleHeroesData, with the hero as the key.
  std::vector<std::string> NamesOf(const auto& heroes, const VanticBattleGameConfig& battle) {
    std::vector<std::string> names;
    for (Core::Battle::IBattleHero* const hero : heroes)
      names.push_back(battle.BattleHeroesData.Get(hero).Name);
    return names;
  }

  Tables::Schema::BattleSetupT Setup = SampleBattle();
};

TEST_F(BattleAssemblyTest, FightersTakeTheirPlaces) {
  // Subtracting from 9 turns the order of the positions around. The attacker listed last is then
  // expected in front, which shows that the heroes are ordered by PosX and not by their index in
  // the list.
  for (auto& fighter : Setup.Attackers)
    fighter->PosX = static_cast<uint8_t>(9 - fighter->PosX);
  const std::string names = "abcdefghi";
  // After the resize below, five defenders are left: a and b in wave 2, c in wave 1, d and e in
  // wave 0.
  const int waves[] = {2, 2, 1, 0, 0, 0, 0, 0, 0};
  for (size_t i = 0; i < 9; ++i) {
    Setup.Defenders[i]->Name = names.substr(i, 1);
    Setup.Defenders[i]->Wave = static_cast<uint8_t>(waves[i]);
  }
  Setup.Defenders.resize(5);
  // Three defenders get something special: a becomes an obstacle, b has no mana, and e gets
  // another PosY and a hero id. They are looked up again below by their place in the waves.
  Setup.Defenders[0]->IsObstacle = true;
  Setup.Defenders[1]->Mana = 0;
  Setup.Defenders[4]->PosY = 1;
  Setup.Defenders[4]->HeroId = 103;
  const auto battle = MakeBattle(Setup);
  ASSERT_TRUE(battle);
  const auto& config = battle->GameController->GameConfig();
  EXPECT_EQ(NamesOf(config.BattlePlayerHeroes().Heroes(), *battle).front(),
            Setup.Attackers.back()->Name);
  const auto made = config.EnemiesWaves().Waves();
  ASSERT_EQ(made.size(), 3U);
  // The waves come in the order of their numbers. Within a wave the order of the list is reversed,
  // so e (index 4) comes before d (index 3). This makes made[0]->Heroes()[0] e,
  // made[2]->Heroes()[0] b and made[2]->Heroes()[1] a.
  EXPECT_THAT(NamesOf(made[0]->Heroes(), *battle), ElementsAre("e", "d"));
  EXPECT_THAT(NamesOf(made[1]->Heroes(), *battle), ElementsAre("c"));
  EXPECT_THAT(NamesOf(made[2]->Heroes(), *battle), ElementsAre("b", "a"));

  // This is a, the defender with index 0, which comes last in wave 2 because of the reversed
  // order.
  auto& obstacle = *made[2]->Heroes()[1];
  EXPECT_EQ(obstacle.AttackRate().CurrentValue(), std::numeric_limits<int64_t>::max());
  EXPECT_TRUE(obstacle.SkillsResists());
  EXPECT_THAT(obstacle.HitSlotXPositions(), ElementsAre(0, 1));
  // The Y of 1 is the PosY that was given to e above.
  EXPECT_EQ(made[0]->Heroes()[0]->PositionForSkills(), (Core::Battle::Point2Int{1, 1}));
  EXPECT_EQ(battle->BattleHeroesData.Get(made[0]->Heroes()[0]).HeroId, 0)
      << "the hero's id only counts in the arena";
  // This is b. A defender without mana gets no skill texts, and its skill speed is the fastest
  // one. The two texts are joined, so one comparison shows that both are empty.
  const auto& quiet = battle->BattleHeroesData.Get(made[2]->Heroes()[0]);
  EXPECT_EQ(quiet.SkillName + quiet.SkillDescription, "");
  EXPECT_EQ(quiet.SkillSpeed, Model::SkillSpeed::VeryFast);
  EXPECT_THAT(TakeWarningsAndErrors(), IsEmpty());
}

TEST_F(BattleAssemblyTest, TheServerSetsWhatTheScreenShows) {
  Setup.Defenders.resize(2);
  // The powers add up to 100 + 250 = 350. This test has not set a recommended power yet, so the
  // same sum is expected there as well.
  Setup.Defenders[0]->Power = 100;
  Setup.Defenders[1]->Power = 250;
  // MakeBattle uses level 1 if no level is given. That is below 2, so auto battle is hidden in the
  // first battle and visible in the second, which is created for level 2.
  Setup.Params->AutoBattleLevelAvailable = 2;
  // If neither team is made stronger, the battle has no sudden death at all, and SuddenDeathData
  // returns null.
  Setup.Params->SuddenDeathEmpowerPlayerTeam = Setup.Params->SuddenDeathEmpowerEnemyTeam = false;
  auto battle = MakeBattle(Setup);
  EXPECT_EQ(battle->DefendersPower, 350);
  EXPECT_EQ(battle->RecommendedTeamPower, 350);
  EXPECT_FALSE(battle->AutoBattleVisible);
  EXPECT_TRUE(battle->AutoSkillVisible && battle->ConsumablesVisible && battle->HighlightWaves &&
              battle->CanUseReviveAfterDefeat);
  EXPECT_FALSE(battle->GameController->GameConfig().SuddenDeathData());

  // A recommended power from the server takes the place of the sum, which would still be 350.
  Setup.RecommendedTeamPower = 900;
  Setup.Params->DisallowBattleItems = Setup.Params->DisableRevive = true;
  // One of the two flags is enough for sudden death. The flag of the player's team stays false, so
  // the enemies are the only target.
  Setup.Params->SuddenDeathEmpowerEnemyTeam = true;
  Setup.Params->SuddenDeathMovesCount = 8;
  battle = MakeBattle(Setup, Tables::LevelType::Campaign, 2);
  EXPECT_EQ(battle->RecommendedTeamPower, 900);
  EXPECT_TRUE(battle->AutoBattleVisible);
  EXPECT_FALSE(battle->ConsumablesVisible || battle->CanUseReviveAfterDefeat);
  const auto* const suddenDeath = battle->GameController->GameConfig().SuddenDeathData();
  ASSERT_TRUE(suddenDeath);
  EXPECT_TRUE(suddenDeath->TargetEnemies && !suddenDeath->TargetAllies);
  EXPECT_EQ(suddenDeath->TurnsToWait, 8);
}

// Each battle is played before the next one is created, because all battles share the random number
// generator.
TEST_F(BattleAssemblyTest, TheSameAnswerGivesTheSameBattle) {
  // With the reshuffle at the start switched on, its result has to be repeatable as well.
  Setup.Params->StartGridReshuffleAmount = 20;
  // Two statements fix the order of the two battles. As arguments of one call, they could be
  // evaluated in either order.
  const std::string first = PlayByItself(*MakeBattle(Setup), 15);
  const std::string second = PlayByItself(*MakeBattle(Setup), 15);
  // Without this check, two empty records would be equal and the comparison below would prove
  // nothing.
  EXPECT_GT(first.size(), 1000U);
  EXPECT_EQ(first, second);
  // A change of the seed alone has to lead to another course. Otherwise the equal records above
  // could come from moves that don't depend on the random numbers.
  ++Setup.Seed;
  EXPECT_NE(PlayByItself(*MakeBattle(Setup), 15), first);
}

TEST_F(BattleAssemblyTest, EnemiesPreferTheHeroesThatTheServerNames) {
  using Params = Tables::Schema::BattleParamsT;
  // All heroes start with the same color, and then three of them are changed so that each
  // preference has a single match: hero 0 has the lowest health, hero 1 is the blue one and hero 2
  // is the tank.
  for (auto& hero : Setup.Attackers)
    hero->Color = Tables::Schema::HeroColor_Red;
  Setup.Attackers[0]->Hp = 1;
  Setup.Attackers[1]->Color = Tables::Schema::HeroColor_Blue;
  Setup.Attackers[2]->Class = Tables::Schema::HeroClass_Tank;
  const struct {
    std::function<void(Params&)> Prefer;
    // An index into the player's heroes as the battle lists them, which starts at 0.
    std::optional<size_t> Attacked;  // a hero's index, or nullopt if all heroes are attacked
  } cases[] = {
      {[](Params& params) {
         params.StrategyHeroStatusToAttack = Tables::Schema::BattleStrategyAttackableStatus_Health;
         params.StrategyMinMax = Tables::Schema::BattleStrategyMinMax_Min;
         // A probability of 1 means that the preference is followed in every draw, so the set of
         // targets must hold a single hero.
         params.StrategyAttackStatusProbability = 1;
       },
       0},
      {[](Params& params) {
         params.StrategyColorToAttack = Tables::Schema::HeroColor_Blue;
         params.StrategyAttackColorProbability = 1;
       },
       1},
      {[](Params& params) {
         params.StrategyClassToAttack = Tables::Schema::HeroClass_Tank;
         params.StrategyAttackClassProbability = 1;
       },
       2},
      {[](Params& params) {
         // Slots are counted from 1, so slot 5 is the hero with index 4.
         params.StrategySlotToAttack = 5;
         params.StrategyAttackSlotProbability = 1;
       },
       4},
      {[](Params& params) {
         params.StrategySlotToAttack = 5;
         // A probability above 1 isn't treated as certain. The slot is the same as in the case
         // before, but now the preference has no effect and all heroes are attacked.
         params.StrategyAttackSlotProbability = 1.5F;
       },
       std::nullopt},
      {[](Params&) {}, std::nullopt},
  };
  for (const auto& [prefer, attacked] : cases) {
    // The copy keeps the preference of one case out of the next one. Without it, the last case,
    // which sets nothing, would still have the values of the cases before it.
    auto setup = Setup;
    prefer(*setup.Params);
    const auto battle = MakeBattle(setup);
    ASSERT_TRUE(battle);
    const auto& config = battle->GameController->GameConfig();
    const auto heroes = config.BattlePlayerHeroes().Heroes();
    // The parameters are taken from DataRoot and not from setup, so MakeBattle must have run for
    // this case before the selector is requested.
    auto& selector = BattleTargetSelectorFactory::GetTargetSelector(
        battle->Objects, config.GridController().Grid().Random(), *DataRoot.BattleSetup().Params());
    std::set<Core::Battle::IBattleHero*> targets;
    // A single draw can't tell a preference from luck. After 100 draws the set holds one hero if
    // the preference is followed, and every hero if the choice is free.
    for (int i = 0; i < 100; ++i)
      targets.insert(selector.SelectTarget(heroes));
    if (attacked) {
      EXPECT_THAT(targets, ElementsAre(heroes[*attacked]));
    } else {
      EXPECT_EQ(targets.size(), heroes.size());
    }
  }
}

TEST_F(BattleAssemblyTest, MissingItemsAreLeftOut) {
  uint16_t itemId = 0;
  // Looks for an item that has a skill and can be stacked. If several items match, the last one is
  // taken. A stack size of 1 would be useless here, because the limited amount could not be told
  // from the single item.
  for (const auto& [id, item] : DataRoot.ItemsTemplates().Data())
    if (item->Data().SkillId() != 0 && item->Data().BatleStackSize() > 1) itemId = id;
  // The inventory gets the entries 1 and 3, and entry 2 stays missing. Entry 1 holds 1000 items,
  // to exceed the stack size, and entry 3 holds one.
  for (const int id : {1, 3})
    Receive<Tables::PlayerItemRef>(
        Base::Format("{{Id: {0}, ItemTpl: {1}, Amount: {2}}}", id, itemId, id == 1 ? 1000 : 1));
  // The battle keeps this order and leaves out entry 2, so items[0] is entry 3 and items[1] is
  // entry 1.
  Setup.AttackersItems = {3, 2, 1};
  const auto battle = MakeBattle(Setup);
  ASSERT_TRUE(battle);
  const auto items = battle->GameController->GameConfig().BattleConsumablesInfo().Items();
  ASSERT_EQ(items.size(), 2U);
  EXPECT_EQ(items[0]->Count(), 1U);
  EXPECT_EQ(battle->ConsumablesData.Get(items[0]).ReferenceId(), 3U);
  // The 1000 items are limited to one stack, while the single item above is taken as it is.
  EXPECT_EQ(items[1]->Count(), DataRoot.ItemsTemplates().Find(itemId)->Data().BatleStackSize());
  // A missing item costs two warnings but doesn't prevent the battle, unlike the errors in the
  // next test.
  EXPECT_THAT(
      TakeWarningsAndErrors(),
      ElementsAre("Warning: Can't find item reference in player inventory with id: 2",
                  "Warning: Can't parse consumable in player inventory with reference item id: 2"));
}

TEST_F(BattleAssemblyTest, UnplayableBattlesAreRefused) {
  using Change = std::function<void(Tables::Schema::BattleSetupT&)>;
  // Each case breaks one thing and lists the complaints in the order they are made, with the exact
  // cause first and the part that failed because of it after that. In the last case defenders 7
  // and 8 are both broken but only 8 is named, because the list is read from its end and reading
  // stops at the first failure.
  const struct {
    Change Break;
    std::vector<std::string> Complaints;
  } cases[] = {
      {[](auto& setup) { setup.Params = nullptr; },
       {"Error: BattleSetup params are null in LEVEL_TYPE: Campaign in LEVEL_NO: 1"}},
      {[](auto& setup) { setup.Params->Gravity = 2; },
       {"Error: Gravity controller type: 2 is not supported", "Error: Gravity is null"}},
      {[](auto& setup) { setup.Params->BombsController = 9; },
       {"Error: Unknown type of bombs controller id: 9", "Error: Bombs controller is null"}},
      {[](auto& setup) { setup.Params->BombsDestroyBehaviour = 2; },
       {"Error: Wrong BombsDestroyBehaviour type: 2", "Error: Bombs controller is null"}},
      {[](auto& setup) { setup.Params->ProjectilesController = 2; },
       {"Error: Unknown type of projectiles controller id: 2",
        "Error: Projectiles controller is null"}},
      {[](auto& setup) { setup.Params->PlayerAttackDamageCalculatorController = 4; },
       {"Error: Unknown type of GridCommandsProcessor LEVEL_TYPE: Campaign LEVEL_NO: 1"}},
      {[](auto& setup) { setup.Params->EnemySkillAttackRandomMax = -1; },
       {"Error: The minimum of an attack factor is greater than its maximum"}},
      {[](auto& setup) { setup.Params->GameController = 2; },
       {"Error: Unknown GameControllerType: 2", "Error: Game controller is null"}},
      {[](auto& setup) {
         // The goal items come as two lists that belong together by index. Two ids with one count
         // leave the second id without a count.
         setup.Params->GameController = 1;
         setup.Params->GoalItemsIds = {1, 2};
         setup.Params->GoalItemsCount = {3};
       },
       {"Error: Goal items count mismatch - id's length 2, count length 1",
        "Error: Game controller is null"}},
      {[](auto& setup) { setup.Attackers[1]->SkillId = 9; },
       {"Error: Can't find skill with id: 9",
        "Error: Invalid player heroes list in LEVEL_TYPE: Campaign in LEVEL_NO: 1"}},
      {[](auto& setup) { setup.Defenders.clear(); },
       {"Error: Invalid enemies count 0",
        "Error: Invalid waves list in LEVEL_TYPE: Campaign in LEVEL_NO: 1"}},
      {[](auto& setup) { setup.Defenders[8]->Color = Tables::Schema::HeroColor_NULL; },
       {"Error: Cant convert value NULL of Brannick::Tables::HeroColor to "
        "Brannick::Core::Battle::ElementColor",
        "Error: Can't parse enemy in DefendersList index: 8",
        "Error: Invalid waves list in LEVEL_TYPE: Campaign in LEVEL_NO: 1"}},
      {[](auto& setup) { setup.Defenders[7]->Width = setup.Defenders[8]->Width = 0; },
       {"Error: An enemy has a width of 0, so nothing could hit it",
        "Error: Can't parse enemy in DefendersList index: 8",
        "Error: Invalid waves list in LEVEL_TYPE: Campaign in LEVEL_NO: 1"}},
  };
  for (const auto& [breakIt, complaints] : cases) {
    // Each case starts from a new sample, so the damage doesn't add up and the complaints belong
    // to this case alone.
    Tables::Schema::BattleSetupT broken = SampleBattle();
    breakIt(broken);
    EXPECT_FALSE(MakeBattle(broken));
    // The comparison is exact, so an extra or missing message fails as well. Taking the messages
    // also removes them, which leaves an empty list for the next case.
    EXPECT_EQ(TakeWarningsAndErrors(), complaints);
  }
  // The setup is intact here. The level number alone is enough to refuse the battle, and there is
  // a single complaint.
  EXPECT_FALSE(MakeBattle(Setup, Tables::LevelType::Campaign, 999));
  EXPECT_THAT(TakeWarningsAndErrors(), ElementsAre("Error: LEVEL_NO: 999 doesn't exists"));
}

TEST_F(BattleAssemblyTest, TheGhostStandsAloneOverTheGrid) {
  // Defender 4 is the only one with mana, and it is the only one that is expected in the battle.
  // The others don't appear, and there is one wave instead of the three of the sample.
  for (size_t i = 0; i < Setup.Defenders.size(); ++i)
    Setup.Defenders[i]->Mana = i == 4 ? 10 : 0;
  Setup.Defenders[4]->Width = 3;
  const auto battle = MakeBattle(Setup, Tables::LevelType::GhostTower);
  ASSERT_TRUE(battle);
  const auto& config = battle->GameController->GameConfig();
  ASSERT_EQ(config.EnemiesWaves().Waves().size(), 1U);
  const auto ghosts = config.EnemiesWaves().CurrentWave().Heroes();
  ASSERT_EQ(ghosts.size(), 1U);
  // A ghost with a width of 3 stands in the middle. On a grid with 7 columns, for example, 7 / 2 -
  // 1 is 2, so it covers the columns 2, 3 and 4, with the middle column 3 in its center.
  const int32_t start = config.GridController().Grid().Size().X / 2 - 1;
  EXPECT_THAT(ghosts[0]->HitSlotXPositions(), ElementsAre(start, start + 1, start + 2));
  // Skills use the leftmost of the three columns as the ghost's position.
  EXPECT_EQ(ghosts[0]->PositionForSkills(), (Core::Battle::Point2Int{start, 0}));
  const auto& shown = battle->BattleHeroesData.Get(ghosts[0]);
  EXPECT_TRUE(shown.IsGhost);
  EXPECT_EQ(shown.SkillSpeed, Model::SkillSpeed::VerySlow);
  EXPECT_EQ(shown.EnemyDropData.size(), 1U);
}

}  // namespace
}  // namespace Brannick::Setup
