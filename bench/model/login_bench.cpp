#include "bench/goals.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/player.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "model/events/events.h"
#include "model/heroes/heroes_teams.h"
#include "model/offers/offers.h"
#include "model/quests/quests.h"
#include "services/log/glog.h"
#include "tests/support/model/model_services.h"
#include "tests/support/model/still_clock.h"

namespace Brannick::Model {
namespace {

// All data that the server sends at the login of a player who has played for years.
struct Login : ModelServices {
  Login() {
    GLog::SetLogger(nullptr);
    Store<Tables::GameSettings>("{EventsEnabled: 1}");
    StoreRows<Tables::StaticHeroes>(200, "StarsMin: 3, Attack: 90, Defence: 80, Health: 700");
    StoreRows<Tables::StaticItems>(300, "Stars: 1");
    StoreRows<Tables::StaticOffers>(300, "Type: Gem, BuyLimit: 3, DisplayPrio: 7");
    StoreRows<Tables::StaticQuests>(100, "Type: DailyQuest, DisplayOrder: 3");
    StoreRows<Tables::StaticMilestones>(300, "Type: Event, RequiredPoints: 10");
    StoreRows<Tables::StaticEvents>(100, "Type: Fight, EndTs: 900, Milestones: [1, 2, 3]");
    Notify();
    AddRecords<Tables::PlayerHeroRef>(500, "Stars: 4, TeamPositions: [1], HeroTpl: ", 200);
    AddRecords<Tables::PlayerItemRef>(2000, "Amount: 5, ItemTpl: ", 300);
    AddRecords<Tables::PlayerOfferRef>(300, "Offer: ", 300);
    AddRecords<Tables::PlayerEventRef>(100, "EventId: ", 100);
    AddRecords<Tables::PlayerQuestRef>(100, "QuestId: ", 100);
    AddRecords<Tables::Player>(1, "TeamLevel: 20, DefenceTeamNo: ", 1);
    LogIn();
  }

  template <class Table>
  void StoreRows(int count, const std::string& fields) {
    std::string rows;
    for (int id = 1; id <= count; ++id)
      rows += "{Id: " + std::to_string(id) + ", " + fields + "},";
    Store<Table>("{Collection: [" + rows + "]}");
  }
  // Adds `count` records of the player, such as his heroes, to the server's answer. `fields` ends
  // with the name of a field, such as "HeroTpl: ". The function adds its value: the id of a
  // template, from 1 to `templates`.
  template <class Record>
  void AddRecords(int count, const std::string& fields, int templates) {
    for (int id = 1; id <= count; ++id) {
      const std::string reference = std::to_string(id % templates + 1);
      Answer.push_back(
          {std::string(Record::TypeName),
           WrittenBytes<Record>("{Id: " + std::to_string(id) + ", " + fields + reference + "}"),
           false});
    }
  }

  void Receive() {
    for (const DataUpdatedNotification& record : Answer)
      DataRoot.Store(record.Name, record.Buffer);
  }

  Data::DataRoot::Batch Answer;
  StillClock Clock{500};
};

void UpdateAfterLogin(benchmark::State& state) {
  Login game;
  Data::DataRoot& dataRoot = game.DataRoot;
  for (auto _ : state) {
    state.PauseTiming();
    game.Receive();
    state.ResumeTiming();
    dataRoot.NotifyDataUpdated(game.Answer);
    // The data that the home screen needs first.
    benchmark::DoNotOptimize(dataRoot.HeroesTeams().GetTeam(1).GetTeamPower());
    benchmark::DoNotOptimize(dataRoot.EventsCache().GetAllEventsToShow(&game.Clock));
    benchmark::DoNotOptimize(
        dataRoot.PlayerOffersCache().GetOffers(Tables::OfferType::Gem, &game.Clock));
    benchmark::DoNotOptimize(
        dataRoot.PlayerQuests().IsAnyQuestReadyToClaim(Tables::QuestType::DailyQuest));
  }
}
BENCHMARK(UpdateAfterLogin);
const Bench::TimeGoal updateAfterLogin("UpdateAfterLogin", 1'000'000);

}  // namespace
}  // namespace Brannick::Model
