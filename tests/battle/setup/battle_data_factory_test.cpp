/*
 * Checks the way from a level type to a battle on the screen, and from a stored battle back to a
 * playable one. GetBattleConfig returns an object for the level type, which supplies the requests,
 * requirements, drops and rewards. Going to a battle panel sends a request, and the panel opens
 * when its answer arrives. The test server holds its answers back until AnswerAll, and Panels
 * collects what was opened, so a test sets the answer, goes to a battle, lets the server answer
 * and then takes the panels.
 */
#include "battle/setup/start/battle_data_factory.h"

#include <gmock/gmock.h>

#include "app/contract/panel_type.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/engine/controllers/auto_battle.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/items.h"
#include "battle/setup/kinds/battle_data.h"
#include "battle/setup/start/last_battle.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/tables/player/battle_setup.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/enemies.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/levels.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/services/storage/file_storage.h"
#include "model/events/events.h"
#include "model/events/events_progress.h"
#include "model/heroes/heroes_inventory.h"
#include "tests/support/battle_setup/setup_services.h"

namespace Brannick::Setup {
namespace {

using Tables::LevelType;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

constexpr std::string_view kBegin = "api/campaign/battlebegin";

struct BattleDataFactoryTest : testing::Test, SetupServices {
  // Always asks for level 3 as a preview, so differences between the returned texts come from the
  // level type, the parameters and the stored data.
  std::string StartRequest(LevelType type, const BattleParameters& parameters = {}) {
    const auto kind = Battles.GetBattleConfig(type, parameters);
    return AnsweringCommunicator::TextOf(
        *kind->GetBattleStartRequestProvider(3, true)->GetRequest());
  }
  // Every request gets the same battle, whatever its level. The level that a panel shows must
  // therefore come from the request and not from the answer.
  void AnswerBattles() { Server.On(kBegin, {{"BattleSetup", BytesOf(SampleBattle())}}); }
  // Takes the opened panels away, so the next call returns only what was opened since. The config
  // has to contain a battle, because the result of Find is used without a check.
  std::vector<uint16_t> TakeShownLevels() {
    std::vector<uint16_t> levels;
    for (const auto& [type, config] : Panels.Take()) {
      EXPECT_EQ(type, PanelType::Battle);
      levels.push_back(config->Find<VanticBattleGameConfig>()->LevelNo);
    }
    return levels;
  }
};

TEST_F(BattleDataFactoryTest, EachKindOfBattleSendsItsOwnRequest) {
  // Tower gets team 3 here. The level types without an entry use team 1.
  Receive<Tables::StaticSettingsLevelTypes>("{Collection: [{Type: Tower, HeroTeamNo: 3}]}");
  Player.SetCurrentBattleEventId(801);
  const std::string begin(kBegin);
  EXPECT_EQ(StartRequest(LevelType::Campaign),
            begin + " type=Campaign&level_no=3&team_no=1&is_preview=1");
  EXPECT_EQ(StartRequest(LevelType::Tower),
            begin + " type=Tower&level_no=3&team_no=3&is_preview=1");
  EXPECT_EQ(StartRequest(LevelType::Event),
            begin + " type=Event&level_no=3&team_no=1&is_preview=1&event_id=801");
  // The arena has no levels, so level_no is 1 although level 3 was requested. The opponent is only
  // part of the request if there is a parameter for it, and a text that isn't a number becomes 0.
  const std::string arena = begin + " type=PvP&level_no=1&team_no=1&is_preview=1";
  EXPECT_EQ(StartRequest(LevelType::PvP), arena);
  EXPECT_EQ(StartRequest(LevelType::PvP, {"12345"}), arena + "&opponent_id=12345");
  EXPECT_EQ(StartRequest(LevelType::PvP, {"nobody"}), arena + "&opponent_id=0");
  Player.SetCurrentBattleEventId(4);
  EXPECT_EQ(StartRequest(LevelType::EventBestScore),
            begin + " type=EventBestScore&level_no=3&team_no=1&is_preview=1");
  // A level type without battles gives null, so callers have to check the result.
  EXPECT_FALSE(Battles.GetBattleConfig(LevelType::BossHunt));
  // The parameter counts as a flag if it is a bool. A text in its place means false and isn't an
  // error.
  EXPECT_TRUE(Battles.GetBattleConfig(LevelType::Campaign, {true})->PlayShowAnimationOnInit());
  EXPECT_FALSE(Battles.GetBattleConfig(LevelType::Campaign, {"x"})->PlayShowAnimationOnInit());
}

TEST_F(BattleDataFactoryTest, TheAutoBattleModeIsKeptForTheSamePlayer) {
  Services.LocalData()->AutoBattleState().Set(0);
  // The stored 0 is ignored as long as the game settings don't turn saving on, and -1 means that
  // there is no stored mode.
  EXPECT_EQ(Battles.GetBattleConfig(LevelType::Campaign)->Parts().AutoBattleState, -1);
  Receive<Tables::GameSettings>("{AutoBattleSaveState: 1}");
  // Requests a new config on every call, so that each check sees the state of that moment.
  const auto state = [&] {
    return Battles.GetBattleConfig(LevelType::Campaign)->Parts().AutoBattleState;
  };
  Services.LocalData()->AutoBattleState().Set(0);
  EXPECT_EQ(state(), 0);
  Services.LocalData()->ClearPlayerData();
  EXPECT_EQ(state(), -1) << "the next player starts without this setting";
}

// In the tower, only bosses drop keys. In the ghost tower, every ghost does.
TEST_F(BattleDataFactoryTest, TowersDropKeys) {
  // Enemy 1 is an ordinary one and enemy 2 is a boss. Enemy 0 is in no table.
  Receive<Tables::StaticEnemies>("{Collection: [{Id: 1}, {Id: 2, IsBoss: true}]}");
  Tables::Schema::BattleSetupT setup = SampleBattle();
  // GetEnemyDropData needs a defender as the stored table returns it. The changed setup is
  // therefore stored like an answer of the server and then read back.
  const auto drops = [&](LevelType type, uint16_t enemyId) {
    setup.Defenders[0]->EnemyId = enemyId;
    DataRoot.Store(Tables::BattleSetup::TypeName, BytesOf(setup));
    const auto enemy = *DataRoot.BattleSetup().Defenders()[0];
    return Battles.GetBattleConfig(type)->GetEnemyDropData(enemy).size();
  };
  EXPECT_EQ(drops(LevelType::Tower, 1), 0U);
  EXPECT_EQ(drops(LevelType::Tower, 2), 1U);
  EXPECT_EQ(drops(LevelType::GhostTower, 1), 1U);
  // An enemy that isn't in the table drops nothing, even in the ghost tower.
  EXPECT_EQ(drops(LevelType::GhostTower, 0), 0U);
  EXPECT_EQ(drops(LevelType::Campaign, 2), 0U);
}

TEST_F(BattleDataFactoryTest, EachAnswerOpensItsOwnBattle) {
  AnswerBattles();
  // No battle was opened before, so there is nothing to repeat. The levels below contain no entry
  // for this call.
  Battles.GoToLastBattlePanel();
  Battles.GoToBattlePanel(LevelType::Campaign, 1);
  // Both requests are open at the same time. If the level were kept in one shared place, both
  // answers would open level 2.
  Battles.GoToBattlePanel(LevelType::Campaign, 2);
  Server.AnswerAll();
  EXPECT_THAT(TakeShownLevels(), ElementsAre(1, 2));
  // The file for a later replay is written only in development builds.
  EXPECT_EQ(Services.FileStorage()->FileExists(LAST_BATTLE_INIT_FILE),
            Ostrel::Core::CodeStatics::IsDevelopmentBuild());
  // Removes the requests made so far, so that the count below is that of the repeated battle
  // alone.
  Server.TakeRequests();
  Battles.GoToLastBattlePanel();
  Server.AnswerAll();
  EXPECT_THAT(TakeShownLevels(), ElementsAre(2));
  EXPECT_THAT(Server.TakeRequests(), SizeIs(1));
  EXPECT_THAT(TakeWarningsAndErrors(), IsEmpty());
}

TEST_F(BattleDataFactoryTest, AnAnswerWithoutABattleOpensNoScreen) {
  AnswerBattles();
  // One battle has to succeed first, so that there is a last battle to go back to.
  Battles.GoToBattlePanel(LevelType::Campaign, 1);
  Server.AnswerAll();
  EXPECT_THAT(TakeShownLevels(), ElementsAre(1));
  // From here on the answer arrives but contains no battle, while Refuse below makes the request
  // itself fail. Both must end without a panel.
  Server.On(kBegin);
  Battles.GoToLastBattlePanel();
  Server.AnswerAll();
  int refusals = 0;
  // A failure is reported to the callback as a null panel.
  const auto countRefusals = [&](const PanelBehaviour* panel) { refusals += panel ? 0 : 1; };
  Battles.GoToBattlePanel(LevelType::Campaign, 1, countRefusals);
  Server.AnswerAll();
  Server.Refuse(kBegin);
  Battles.GoToLastBattlePanel();
  Server.AnswerAll();
  // The callback is called for its own request and again for the repeated one, because going to
  // the last battle uses the callback of that battle too. The first repetition above came before
  // the callback was passed and isn't counted.
  EXPECT_EQ(refusals, 2);
  EXPECT_THAT(Panels.Take(), IsEmpty());
  EXPECT_THAT(TakeWarningsAndErrors(),
              testing::Each(
                  testing::HasSubstr("Exception: Received battle data from server is incorrect")));
  Server.TakeRequests();
  // There is no config for this level type, so it ends with an error before a request is sent.
  Battles.GoToBattlePanel(LevelType::MagicPath, 1);
  EXPECT_THAT(Server.TakeRequests(), IsEmpty());
  EXPECT_THAT(TakeWarningsAndErrors(),
              ElementsAre("Error: There are no battles of LEVEL_TYPE: MagicPath"));
}

TEST_F(BattleDataFactoryTest, AnArenaVictoryBringsAMedalIfThereIsOne) {
  // A medal id of 0 means that there is no medal, so the list of rewards is empty. With 9 it has
  // one entry, even though nothing was collected.
  for (const uint16_t medal : {0, 9}) {
    Receive<Tables::GameSettings>(Base::Format("{{PvpMedalItemId: {0}}}", medal));
    const auto kind = Battles.GetBattleConfig(LevelType::PvP);
    EXPECT_THAT(kind->GetCustomRewardsProvider()->GetCustomRewards({}), SizeIs(medal ? 1 : 0));
  }
}

TEST_F(BattleDataFactoryTest, EventsHaveTheirOwnRequirementsAndRewards) {
  Receive<Tables::StaticEvents>(
      "{Collection: [{Id: 5, Type: Fight, EndTs: 900, ScoreItemId: 12, AllowRedHeroes: true}, "
      "{Id: 6, Type: BestScore, EndTs: 900}]}");
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 5}");
  // Both events end at 900, so they are still running at 500.
  Receive<Tables::WorldState>("{ServerTimestamp: 500}");
  Player.SetCurrentBattleEventId(5);
  const auto kind = Battles.GetBattleConfig(LevelType::Event);
  const auto requirements = kind->GetStartBattleRequirementsProvider();
  EXPECT_TRUE(requirements->CanBattleBeStarted(Services, 1));
  // The start of the battle has a lasting effect: the progress of event 5 now asks for the ranking
  // animation.
  requirements->OnBattleStarted(Services);
  EXPECT_TRUE(DataRoot.EventsProgressCache().GetEventProgress(5)->ShowRankingAnimation);

  const auto rewards = kind->GetCustomRewardsProvider();
  // The reward follows the counter of the collected items. A counter of 0 gives no reward at all
  // instead of one with an amount of 0, and a counter of 3 gives 3 of item 12, the score item of
  // event 5.
  std::vector<CollectedItems> collected{{kind->GetCollectables()[0], 0}};
  EXPECT_THAT(rewards->GetCustomRewards(collected), IsEmpty());
  collected[0].CounterValue = 3;
  const auto keys = rewards->GetCustomRewards(collected);
  ASSERT_THAT(keys, SizeIs(1));
  EXPECT_EQ(keys[0].ItemTemplateId, 12);
  EXPECT_EQ(keys[0].Amount, 3U);

  Player.SetCurrentBattleEventId(6);
  const auto bestScore =
      Battles.GetBattleConfig(LevelType::EventBestScore)->GetStartBattleRequirementsProvider();
  EXPECT_FALSE(bestScore->CanBattleBeStarted(Services, 1));
  // 900 is exactly the end of the events, and at that moment they already count as ended.
  Receive<Tables::WorldState>("{ServerTimestamp: 900}");
  EXPECT_FALSE(bestScore->CanBattleBeStarted(Services, 1));
  // The same object allowed a battle at 500. It looks at the server's time on each call and
  // doesn't keep its first result.
  EXPECT_FALSE(requirements->CanBattleBeStarted(Services, 1));
  EXPECT_FALSE(bestScore->CanBattleBeStarted(Services, 999));
  // There are four refusals but three toasts, so one of the refusals is silent.
  EXPECT_THAT(Panels.Toasts, ElementsAre("T_BEST_SCORE_EVENT_NOT_ENOUGH_ENERGY", "T_EVENT_ENDED",
                                         "T_EVENT_ENDED"));
  EXPECT_THAT(Panels.Take(), SizeIs(2)) << "the player is sent to the main screen twice";
}

// Plays stored moves in a battle, and returns what happened as text.
std::string Replay(const Core::Battle::BattleMovesDTO& moves, VanticBattleGameConfig& battle) {
  using namespace Core::Battle;
  auto& controller = *battle.GameController;
  std::string records;
  // The moves have to be applied in their stored order, because each one meets the grid and the
  // heroes that the moves before it left behind.
  for (const IBattleMove& move : moves.Moves) {
    Ref<CommandList> commands;
    if (const auto* const click = std::get_if<GridClick>(&move)) {
      commands = controller.ApplyPlayerMoveOnGrid(click->Position);
    } else if (const auto* const skill = std::get_if<SkillUse>(&move)) {
      // A skill is stored with the index of its hero, so the battle must have its heroes in the
      // same order as the recorded one. The index isn't checked here.
      const auto heroes = controller.GameConfig().BattlePlayerHeroes().Heroes();
      bool isUsed = false;
      commands = controller.UseHeroSkill(*heroes[static_cast<size_t>(skill->PlayerIndex)], isUsed);
    }
    for (const auto& command : *commands)
      records += command->ToString() + "\n";
  }
  return records;
}

TEST_F(BattleDataFactoryTest, AStoredBattleCanBeReplayed) {
  const auto battle = MakeBattle(SampleBattle(), LevelType::Campaign, 2);
  const auto kind = Battles.GetBattleConfig(LevelType::Campaign);
  kind->StoreBattle(2);
  // The moves are stored before the first one is made, yet the file is complete later. Storing
  // therefore goes on while the battle is played.
  kind->StoreMoves(*battle);
  PlayByItself(*battle, 25);
  const auto moves = battle->GameController->GameConfig().BattleMovesRecorder().BattleMovesDTO();
  // Replaces the setup in DataRoot with an empty one, so that the replay must get its battle from
  // the file.
  DataRoot.Store("BattleSetup", BytesOf({}));

  const auto replay = [&] {
    std::string records;
    Battles.LoadLastStoredBattle([&](const BattleInitialData* stored, auto loaded) {
      // A failed assertion leaves only this lambda. The records are then empty, and the check of
      // their size below fails too.
      ASSERT_TRUE(stored && loaded);
      EXPECT_EQ(stored->LevelNo, 2);
      // A replay doesn't tell the server about a start, so it has no request for that.
      EXPECT_FALSE(loaded->BattleStartRequest);
      const auto storedMoves = LoadMoves(*stored, *Services.FileStorage());
      EXPECT_EQ(storedMoves.Moves.size(), moves.Moves.size());
      records = Replay(storedMoves, *loaded);
    });
    return records;
  };
  const std::string first = replay();
  EXPECT_GT(first.size(), 1000U);
  // Loading doesn't use the stored battle up, so a second replay gives the same records.
  EXPECT_EQ(replay(), first);
  // This battle doesn't come from the file, and its moves come from the recorder. Equal records
  // show that nothing was lost by storing.
  const auto again = MakeBattle(SampleBattle(), LevelType::Campaign, 2);
  EXPECT_EQ(Replay(moves, *again), first);
  EXPECT_THAT(TakeWarningsAndErrors(), IsEmpty());

  // The level number has the wrong type. Loading fails with one complaint, but the callback is
  // still called, with null for both arguments, so a caller that waits for it can go on.
  Services.FileStorage()->SaveFile(LAST_BATTLE_INIT_FILE, std::string_view("{\"LevelNo\": true}"));
  bool isFinished = false;
  Battles.LoadLastStoredBattle(
      [&](const auto* stored, auto loaded) { isFinished = !stored && !loaded; });
  EXPECT_TRUE(isFinished);
  EXPECT_THAT(TakeWarningsAndErrors(), SizeIs(1));
}

}  // namespace
}  // namespace Brannick::Setup
