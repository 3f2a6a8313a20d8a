#include "model/missions/missions.h"

#include <gmock/gmock.h>

#include "data/tables/player/inventory.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "model/events/arena.h"
#include "model/heroes/enemies_templates.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/items/item_template.h"
#include "model/offers/offer_templates.h"
#include "model/quests/quests.h"
#include "model/records/rewards_popup_config.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Model {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

struct MissionsTest : testing::Test, ModelServices {
  MissionsTest() {
    Store<Tables::WorldState>("{ServerTimestamp: 1000}");
    Store<Tables::GameSettings>("{GemMissionRefresh: 10, GemSkipScopeAdd3: 7}");
    Store<Tables::StaticMissions>(R"({Collection: [{Id: 1, Name: "Hunt", Duration: 60,
        ReqColor: Blue, ReqMinStars: 3, ReqMinStarsCount: 2, ReqClass: Tank, ReqClassCount: 1}]})");
    for (const char* const mission :
         {"{Id: 10, MissionId: 1, Status: New}", "{Id: 20, MissionId: 1, Status: New}",
          "{Id: 30, MissionId: 1, Status: New, IsLocked: true}",
          "{Id: 40, MissionId: 1, Status: Started, MissionEndTs: 1001}",
          "{Id: 50, MissionId: 1, Status: Finished}", "{Id: 60, MissionId: 1, Status: Claimed}",
          "{Id: 70, MissionId: 1, Status: New, IsDeleted: true}"})
      Store<Tables::PlayerMissionRef>(mission);
    Notify();
  }
  const MissionInstance& Mission(uint64_t id) { return *DataRoot.PlayerMissionsCache().Find(id); }
};

// Callers keep references into a template, and don't know whether the template is an empty one.
TEST_F(MissionsTest, EmptyTemplatesLiveAsLongAsTheOthers) {
  const auto lives = [](auto found) {
    const std::weak_ptr weak(found);
    found.reset();
    return !weak.expired();
  };
  EXPECT_TRUE(lives(DataRoot.MissionTemplatesCache().GetOrDefault(1, false)));
  EXPECT_TRUE(lives(DataRoot.MissionTemplatesCache().GetOrDefault(99, false)));
  EXPECT_TRUE(lives(DataRoot.MissionsBuildingSettingsCache().GetOrDefault(99, false)));
  EXPECT_TRUE(lives(DataRoot.OfferTemplatesCache().GetOrDefault(99, false)));
  EXPECT_TRUE(lives(DataRoot.OfferSectionsCache().GetOrDefault(99, false)));
  EXPECT_TRUE(lives(DataRoot.ItemsTemplates().GetOrDefault(99, false)));
  EXPECT_TRUE(lives(DataRoot.HeroesTemplates().GetOrDefault(99, false)));
  EXPECT_TRUE(lives(DataRoot.EnemiesTemplates().GetOrDefault(99, false)));
  EXPECT_TRUE(lives(DataRoot.QuestsTemplatesCache().GetOrDefault(99, false)));
  EXPECT_TRUE(
      lives(DataRoot.PvpLeagueTemplatesCache().GetOrDefault(Tables::PvpLeague::Gold1, false)));
}

TEST_F(MissionsTest, NeedHeroesAndTime) {
  const auto requirements = Mission(10).Requirements();
  ASSERT_EQ(requirements.size(), 2U);
  EXPECT_TRUE(std::dynamic_pointer_cast<StarsMissionRequirement>(requirements[0]));
  EXPECT_TRUE(std::dynamic_pointer_cast<ClassMissionRequirement>(requirements[1]));
  Receive<Tables::StaticHeroes>("{Collection: [{Id: 1, Class: Tank}, {Id: 2, Class: Healer}]}");
  Receive<Tables::PlayerHeroRef>("{Id: 1, HeroTpl: 1, Stars: 2}");
  Receive<Tables::PlayerHeroRef>("{Id: 2, HeroTpl: 2, Stars: 3}");
  const auto fits = [&](const std::vector<uint64_t>& ids) {
    std::vector<std::shared_ptr<IHeroInstance>> heroes;
    for (const uint64_t id : ids)
      heroes.push_back(DataRoot.HeroesInventory().Find(id));
    return std::pair(requirements[0]->Validate(heroes), requirements[1]->Validate(heroes));
  };
  EXPECT_EQ(fits({1, 2}), std::pair(false, true));
  EXPECT_EQ(fits({2, 2}), std::pair(true, false));
  EXPECT_EQ(Mission(10).Template()->Name(), "Hunt");
  EXPECT_EQ(DataRoot.PlayerMissionsCache().MissionsCounter(), 4);
  EXPECT_TRUE(DataRoot.PlayerMissionsCache().IsAnyMissionDone());

  const MissionsDataHelper& missions = Player.PlayerMissions();
  EXPECT_EQ(missions.GetRefreshCost(), 20);
  EXPECT_EQ(missions.GetTimeLeft(Mission(10)), 60);
  EXPECT_EQ(missions.GetTimeLeft(Mission(40)), 1);
  EXPECT_EQ(missions.GetTimeLeft(Mission(60)), 0);

  EXPECT_THAT(missions.GetProbabilities(1), IsEmpty());
  Receive<Tables::StaticMissionSettings>(R"({Collection: [
      {Level: 1, MissionCount: 3, Star1Chance: 87.3, Star3Chance: 12.5, Star7Chance: 0.2}]})");
  std::vector<std::pair<int, std::string>> chances;
  for (const auto& [rarity, probability] : missions.GetProbabilities(1))
    chances.emplace_back(rarity, probability.ToText());
  EXPECT_THAT(chances, ElementsAre(Pair(1, "0.873"), Pair(3, "0.125"), Pair(7, "0.002")));
  EXPECT_EQ(missions.GetMissionsCount(1), 3);
}

TEST_F(MissionsTest, ActionsDependOnTheStatus) {
  const PlayerMissionsActions& actions = Player.PlayerMissionsActions();
  Store<Tables::PlayerHeroRef>("{Id: 7}");
  Store<Tables::PlayerHeroRef>("{Id: 8, MissionRefId: 40}");
  Store<Tables::PlayerHeroRef>("{Id: 9}");
  Notify();
  const auto hero = [this](uint64_t id) { return DataRoot.HeroesInventory().Find(id); };
  for (const char* const action : {"refresh", "start", "skip", "get", "lock", "cancel"})
    Server.On(std::string("api/missions/") + action);
  Server.On("api/missions/claim",
            {AnsweringCommunicator::Written<Tables::Rewards>("{Collection: []}")});
  Logger->TakeLines();

  actions.RefreshUnlockedMissions();
  actions.SkipMission(Mission(40));
  Receive<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 5, Amount: 50}");
  actions.RefreshUnlockedMissions();
  actions.SkipMission(Mission(40));
  actions.StartMission(Mission(10), {hero(7), hero(8)}, false);
  actions.StartMission(Mission(40), {hero(7)}, false);
  actions.StartMission(Mission(10), {hero(7), hero(9)}, true);
  for (const uint64_t id : {10, 40, 50}) {
    actions.LockMission(Mission(id), id == 10);
    actions.CancelMission(Mission(id));
    actions.ClaimMission(Mission(id));
  }
  Receive<Tables::WorldState>("{ServerTimestamp: 1001}");
  actions.SkipMission(Mission(40));
  Server.AnswerAll();
  EXPECT_THAT(
      Server.TakeRequests(),
      ElementsAre("api/missions/refresh", "api/missions/skip mission_id=40",
                  "api/missions/start mission_id=10&heroes=7,9&is_autofilled=1",
                  "api/missions/lock mission_id=10&set=1", "api/missions/cancel mission_id=40",
                  "api/missions/claim mission_id=50", "api/missions/get"));
  EXPECT_THAT(
      Logger->TakeLines(),
      ElementsAre(
          "Warning: Aborting 'Skip Mission Request', player has not enough gems",
          "Warning: Aborting 'Start Mission Request', selected hero: 8 is already on a mission",
          "Warning: Aborting 'Start Mission Request', mission: 40 has incorrect status: Started",
          "Info: Sending start mission req with heroes count: 2, mission id: 1",
          "Warning: Aborting 'Claim Mission Request', mission: 10 has incorrect status: New",
          "Warning: Aborting 'Claim Mission Request', mission: 40 has incorrect status: Started",
          "Info: updating projected server timestamp: 1001",
          "Warning: Aborting 'Skip Mission Request', mission: 40 is already finished",
          testing::HasSubstr("T_MISSION_REWARDS_POPUP_TITLE")));
  const auto shown = Panels.Take();
  ASSERT_EQ(shown.size(), 1U);
  EXPECT_EQ(shown[0].Config->Find<RewardsPopupConfig>()->Title, "T_MISSION_REWARDS_POPUP_TITLE");
}

}  // namespace
}  // namespace Brannick::Model
