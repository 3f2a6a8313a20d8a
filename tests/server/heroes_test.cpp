#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>

#include "data/tables/formulas.h"
#include "server/static_data.h"
#include "tests/server/server_test.h"
#include "tests/support/tables/sample_game.h"

namespace Brannick::Server {
namespace {

using testing::HasSubstr;
using testing::IsEmpty;

class HeroesTest : public VeteranServerTest {
 protected:
  // Returns the ids of the matching heroes that weren't in the first team at the login.
  std::vector<std::string> Find(const char* name, int stars, bool isLocked = false) const {
    std::vector<std::string> ids;
    for (const auto& hero : login.All<Tables::PlayerHeroRef>()) {
      const auto kind = FindById(Sample<Tables::StaticHeroes>(), hero.HeroTpl());
      if (kind->Name() == name && hero.Stars() == stars && hero.IsLocked() == isLocked &&
          hero.TeamPositions()[0] == 0) {
        ids.push_back(std::to_string(hero.Id()));
      }
    }
    return ids;
  }
  void ExpectRefusal(const std::string& path, const TestClient::Parameters& parameters,
                     const std::string& reason) {
    const auto answer = client.Ask(path, parameters);
    EXPECT_THAT(answer.Get<Tables::Alert>().Msg().value_or("not refused"), HasSubstr(reason));
    EXPECT_THAT(answer.All<Tables::PlayerHeroRef>(), IsEmpty());
  }

  const Tables::GameSettings& settings = Sample<Tables::GameSettings>();
  const Received login = client.Start();
};

TEST_F(HeroesTest, GivenAwayHeroesRaiseTheTeamLevelOnce) {
  const auto grods = Find("Grod", 1);
  const auto quills = Find("Quill", 1);
  ASSERT_GE(grods.size(), 2u);
  const std::string team = std::to_string(login.All<Tables::PlayerHeroRef>()[0].Id());
  const auto refuse = [&](const std::string& ids, const std::string& reason) {
    ExpectRefusal("api/heroes/teamlevelup", {{"components", ids}}, reason);
  };
  refuse("", "choose the heroes");
  refuse(grods[0] + "," + grods[0], "no longer with you");
  refuse(grods[0] + ",999999", "no longer with you");
  refuse(team, "locked");

  std::string ids;
  std::int64_t experience = login.Get<Tables::Player>().TeamExp();
  std::uint32_t gold = 0;
  for (const auto& hero : login.All<Tables::PlayerHeroRef>()) {
    if (hero.IsLocked() || hero.TeamPositions()[0] != 0 || hero.Stars() < 4) continue;
    ids += (ids.empty() ? "" : ",") + std::to_string(hero.Id());
    experience += hero.SacrificeExp();
    gold += hero.SacrificeGold();
  }
  const auto expected = Tables::RaiseTeamLevel(Sample<Tables::StaticHeroExps>(), 42, experience);
  const auto raised = client.Ask("api/heroes/teamlevelup", {{"components", ids}});
  EXPECT_EQ(raised.Get<Tables::Player>().TeamLevel(), expected.Level);
  EXPECT_EQ(raised.Get<Tables::Player>().TeamExp(), expected.Experience);
  EXPECT_EQ(AmountOf(raised, settings.ItemGoldId()), AmountOf(login, settings.ItemGoldId()) - gold);
  EXPECT_EQ(client.AskAgain().Body, raised.Body);
  refuse(ids, "no longer with you");
  const auto found = [](const Received& answer) {
    return answer.Get<Tables::PlayerHeroCollection>().Collection().size();
  };
  EXPECT_EQ(found(client.Ask("api/player/init")), found(login))
      << "heroes that were given away still count as found";
}

TEST_F(HeroesTest, RoomCanBeBoughtAndHeroesLocked) {
  const auto more = client.Ask("api/heroes/extendcapacity");
  EXPECT_EQ(more.Get<Tables::Player>().ExtraHeroesCapacity(), 20 + 5);
  EXPECT_EQ(AmountOf(more, settings.ItemGemsId()), AmountOf(login, settings.ItemGemsId()) - 90);

  const std::string grod = Find("Grod", 1)[0];
  client.Ask("api/heroes/lock", {{"hero_id", grod}, {"state", "1"}});
  ExpectRefusal("api/heroes/teamlevelup", {{"components", grod}}, "locked");
  client.Ask("api/heroes/lock", {{"hero_id", grod}, {"state", "0"}});
  EXPECT_THAT(client.Ask("api/heroes/teamlevelup", {{"components", grod}}).All<Tables::Alert>(),
              IsEmpty());
}

TEST_F(HeroesTest, SkillLevelsCostElixirAndNeedStars) {
  const std::string lira = Find("Lira", 2)[0];
  const auto better = client.Ask("api/heroes/skilllevelup", {{"hero_id", lira}});
  EXPECT_EQ(better.Get<Tables::PlayerHeroRef>().SkillLevel(), 2);
  EXPECT_EQ(AmountOf(better, settings.ItemElixirId()),
            AmountOf(login, settings.ItemElixirId()) - 400);
  client.Ask("api/heroes/skilllevelup", {{"hero_id", lira}});
  client.Ask("api/heroes/skilllevelup", {{"hero_id", lira}});
  ExpectRefusal("api/heroes/skilllevelup", {{"hero_id", lira}}, "3 stars");
  const std::string best = std::to_string(login.All<Tables::PlayerHeroRef>()[0].Id());
  ExpectRefusal("api/heroes/skilllevelup", {{"hero_id", best}}, "highest level");
}

TEST_F(HeroesTest, AscensionsUseUpTheHeroesThatTheirRuleNames) {
  const auto ascend = [](const std::string& hero, const std::string& first,
                         const std::string& second) {
    return TestClient::Parameters{{"hero_id", hero},
                                  {"component_hero1_id", first},
                                  {"component_hero2_id", second},
                                  {"ascend_id", "1_1"}};
  };
  // To ascend, this hero needs a copy of himself and a hero of the same colour with two stars.
  const auto odruns = Find("Odrun", 3);
  const std::string gorl = Find("Gorl", 2)[0];
  const std::string reason = "can’t be combined";
  ExpectRefusal("api/heroes/ascend", ascend(odruns[0], odruns[0], gorl), reason);
  ExpectRefusal("api/heroes/ascend", ascend(odruns[0], Find("Ishka", 3)[0], gorl), reason);
  ExpectRefusal("api/heroes/ascend", ascend(odruns[0], odruns[1], Find("Lira", 2)[0]), reason);
  ExpectRefusal("api/heroes/ascend", ascend(odruns[0], odruns[1], "0"), "no longer with you");
  ExpectRefusal("api/heroes/ascend", ascend(Find("Straw Man", 1)[0], gorl, "0"), "another star");

  // The player gets back half of the elixir that he spent on the skills of the used heroes.
  client.Ask("api/heroes/skilllevelup", {{"hero_id", gorl}});
  const auto risen = client.Ask("api/heroes/ascend", ascend(odruns[0], odruns[1], gorl));
  const auto heroes = risen.All<Tables::PlayerHeroRef>();
  ASSERT_EQ(heroes.size(), 3u);
  EXPECT_EQ(std::ranges::count_if(heroes, [](const auto& hero) { return hero.IsDeleted(); }), 2);
  EXPECT_EQ(risen.Get<Tables::Rewards>().Collection()[0]->Amount(), (400u + 1400u + 3200u) / 2);

  // A group of ascensions succeeds or fails as a whole.
  const auto grods = Find("Grod", 1);
  const auto ask = [&](const std::string& second) {
    return TestClient::Parameters{{"hero_ids", grods[0] + "," + grods[1]},
                                  {"component_hero1_ids", grods[2] + "," + second},
                                  {"component_hero2_ids", "0,0"}};
  };
  ExpectRefusal("api/heroes/groupascend", ask(grods[2]), "no longer with you");
  EXPECT_EQ(client.Ask("api/heroes/groupascend", ask(grods[3])).All<Tables::PlayerHeroRef>().size(),
            4u);
}

}  // namespace
}  // namespace Brannick::Server
