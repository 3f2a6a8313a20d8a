#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <map>
#include <random>
#include <set>

#include "data/tables/formulas.h"
#include "server/calendar.h"
#include "server/rewards.h"
#include "server/static_data.h"
#include "tests/server/server_test.h"
#include "tests/support/tables/sample_game.h"

namespace Brannick::Server {
namespace {

using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

const Tables::GameSettings& settings = Sample<Tables::GameSettings>();

std::string RefusalOf(const Received& answer) {
  return answer.Get<Tables::Alert>().Msg().value_or("not refused");
}

TestClient::Parameters Summon(int id, int times, int currency) {
  return {{"summon_id", std::to_string(id)},
          {"ntimes", std::to_string(times)},
          {"currency_id", std::to_string(currency)}};
}

std::string IdOf(const Received& login, int itemId) {
  for (const auto& item : login.All<Tables::PlayerItemRef>()) {
    if (item.ItemTpl() == itemId) return std::to_string(item.Id());
  }
  return "0";
}

constexpr int kDaily = 601;
constexpr int kEpic = 602;

TEST_F(ServerTest, SummonsCostTheirPriceAndAreRefusedWhenOutdated) {
  const auto login = client.Start();
  const auto free = client.Ask("api/heroes/summon", Summon(kDaily, 1, 0));
  EXPECT_THAT(free.All<Tables::PlayerHeroRef>(), SizeIs(1));
  EXPECT_EQ(free.Get<Tables::Player>().NextSummonDailyTs(), NextDay(now));
  EXPECT_THAT(RefusalOf(client.Ask("api/heroes/summon", Summon(kDaily, 1, 0))), HasSubstr("free"));
  EXPECT_THAT(RefusalOf(client.Ask("api/heroes/summon", Summon(kEpic, 1, 0))), HasSubstr("free"));
  const auto token = settings.ItemDailySummonTokenId();
  const auto paid = client.Ask("api/heroes/summon", Summon(kDaily, 1, token));
  EXPECT_THAT(paid.All<Tables::PlayerItemRef>(), SizeIs(1));
  EXPECT_EQ(AmountOf(paid, token), 0u);
  EXPECT_THAT(RefusalOf(client.Ask("api/heroes/summon", Summon(kDaily, 1, token))),
              HasSubstr("Not enough"));

  auto coloured = Summon(603, 1, settings.ItemElementalSummonTokenId());
  coloured.emplace_back("expected_color", "None");
  EXPECT_THAT(RefusalOf(client.Ask("api/heroes/summon", coloured)), HasSubstr("changed"));
  auto late = Summon(kEpic, 1, settings.ItemGemsId());
  late.emplace_back("event_id", "12345");
  EXPECT_EQ(client.Ask("api/heroes/summon", late).Get<Tables::Alert>().Type(),
            Tables::AlertType::EventEnded);
}

// The client shows these chances to players, so the draws must follow them.
TEST(LootsTest, DrawsHeroesByTheirChances) {
  std::mt19937 random(1);
  for (const auto& loot : Sample<Tables::StaticLoots>().Collection()) {
    constexpr int kDraws = 10000;
    std::map<std::uint32_t, double> left;  // by hero: his chance, minus his share of the draws
    double all = 0;
    for (const auto& row : loot.Collection())
      all += double{row.Chance()};
    for (const auto& row : loot.Collection())
      left[row.HeroId()] += double{row.Chance()} / all;
    for (int i = 0; i < kDraws; ++i)
      left[DrawRow(loot, random).HeroId()] -= 1.0 / kDraws;
    for (const auto& [hero, rest] : left)
      EXPECT_NEAR(rest, 0, 0.02) << "hero " << hero << " of loot " << loot.Id();
  }
}

TEST_F(VeteranServerTest, NewHeroesNeedRoom) {
  const auto login = client.Start();
  const auto gems = settings.ItemGemsId();
  client.Ask("api/heroes/summon", Summon(kDaily, 10, settings.ItemDailySummonTokenId()));
  EXPECT_THAT(RefusalOf(client.Ask("api/heroes/summon", Summon(kEpic, 10, gems))),
              HasSubstr("enough room"));
  constexpr int kShards = 37;
  const TestClient::Parameters merge{{"item_id", IdOf(login, kShards)}, {"ntimes", "2"}};
  EXPECT_THAT(RefusalOf(client.Ask("api/items/mergeshards", merge)), HasSubstr("enough room"));
  const TestClient::Parameters hero{{"type", "MarketPlace"}, {"no", "5"}};
  EXPECT_THAT(RefusalOf(client.Ask("api/shops/buy", hero)), HasSubstr("enough room"));

  for (int i = 0; i < 5; ++i)
    client.Ask("api/heroes/extendcapacity");
  const auto summoned = client.Ask("api/heroes/summon", Summon(kEpic, 10, gems));
  EXPECT_GE(summoned.Get<Tables::Rewards>().Collection().size(), 10u);
  const auto events = summoned.All<Tables::PlayerEventRef>();
  EXPECT_EQ(std::ranges::count(events, 10u, [](const auto& event) { return event.Score(); }), 1);
  const auto merged = client.Ask("api/items/mergeshards", merge);
  EXPECT_EQ(AmountOf(merged, kShards), 44u);
  EXPECT_THAT(merged.All<Tables::PlayerHeroRef>(), SizeIs(2));
}

TEST_F(VeteranServerTest, IdleTokensAreWorthTheirTime) {
  const auto login = client.Start();
  constexpr int kGoldHour = 27;
  const auto used =
      client.Ask("api/items/useitem", {{"item_id", IdOf(login, kGoldHour)}, {"ntimes", "3"}});
  const auto perMinute = login.Get<Tables::IdleRewards>().ResourceItemsPerMin()[0];
  EXPECT_EQ(used.Get<Tables::Rewards>().Collection()[0]->Amount(),
            static_cast<std::uint32_t>(perMinute * 60 * 3));
  EXPECT_EQ(AmountOf(used, kGoldHour), 5u);
  EXPECT_THAT(RefusalOf(client.Ask("api/items/useitem",
                                   {{"item_id", IdOf(login, kGoldHour)}, {"ntimes", "6"}})),
              HasSubstr("enough"));
}

TEST_F(VeteranServerTest, RowsOfTheShopSellOutUntilTheNextDay) {
  client.Start();
  const TestClient::Parameters limited{{"type", "MarketPlace"}, {"no", "4"}};
  const TestClient::Parameters endless{{"type", "MarketPlace"}, {"no", "9"}};
  EXPECT_EQ(client.Ask("api/shops/buy", limited).Get<Tables::PlayerShopRowRef>().BoughtCnt(), 1u);
  EXPECT_THAT(RefusalOf(client.Ask("api/shops/buy", limited)), HasSubstr("Sold out"));
  for (int i = 0; i < 10; ++i)
    EXPECT_EQ(client.Ask("api/shops/buy", endless).Get<Tables::Rewards>().Collection().size(), 1u);
  EXPECT_THAT(RefusalOf(client.Ask("api/shops/buy", {{"type", "MarketPlace"}, {"no", "99"}})),
              HasSubstr("over"));
  now += kDay;
  client.Ask("api/player/dailyrefresh");
  EXPECT_EQ(client.Ask("api/shops/buy", limited).Get<Tables::PlayerShopRowRef>().BoughtCnt(), 1u);
}

// With a ticket, players get the rewards of a portal level without a battle. They must not gain
// gems by buying tickets.
TEST(ContentTest, APortalTicketCostsMoreGemsThanItBrings) {
  const std::uint32_t price = Tables::SkipTicketsPrice(0, 1, settings);
  for (const auto& level : Sample<Tables::StaticLevels>().Collection()) {
    for (const auto& item : level.ExpeditionRewardItems()) {
      if (item.ItemId() != settings.ItemGemsId()) continue;
      EXPECT_LT(item.Amount(), price) << level.No();
    }
  }
}

class OffersTest : public VeteranServerTest {
 protected:
  OffersTest() {
    options.CheckPayment = [](const Payment& payment) {
      return payment.Token.starts_with("paid ") ? std::optional(payment.Token.substr(5))
                                                : std::nullopt;
    };
    Restart();
  }
  // Returns the player's newest record of the offer.
  Tables::PlayerOfferRef Find(const Received& answer, std::uint32_t offer) const {
    Tables::PlayerOfferRef found;
    for (const auto& record : answer.All<Tables::PlayerOfferRef>()) {
      if (record.Offer() == offer) found = record;
    }
    return found;
  }
  Received Verify(const std::string& order, const std::string& token,
                  const std::string& product = "com.brannick.game.offer.5") {
    return client.Ask(
        "api/offers/androidverify",
        {{"transaction_data", R"({"orderId":")" + order + R"(","productId":")" + product +
                                  R"(","purchaseToken":")" + token + R"("})"}});
  }
};

TEST_F(ServerTest, HiddenEventsSellNothing) {
  client.Start();
  for (int level = 1; level <= 5; ++level) {
    client.Begin("Campaign", level);
    client.End(true);
  }
  const auto hasBasket = [this] {
    client.Ask("api/offers/getoffers");
    const auto offers = client.Ask("api/player/init").All<Tables::PlayerOfferRef>();
    constexpr std::uint32_t kFestivalBasket = 1030;
    return std::ranges::count(offers, kFestivalBasket, &Tables::PlayerOfferRef::Offer) != 0;
  };
  EXPECT_FALSE(hasBasket()) << "another event is open on the first day";
  now += kDay;
  EXPECT_TRUE(hasBasket());
}

TEST_F(OffersTest, TheTrackOfAPassRestartsWithIt) {
  const auto login = client.Start();
  constexpr std::uint16_t kQuestPassPoints = 24;
  EXPECT_NE(AmountOf(login, kQuestPassPoints), 0u);
  now = login.Get<Tables::Player>().NextMonthlyJobsTs();
  EXPECT_EQ(AmountOf(client.Ask("api/offers/getoffers"), kQuestPassPoints), 0u);
}

TEST_F(OffersTest, StartAndEndByTheirConditions) {
  const auto login = client.Start();
  constexpr std::uint32_t kShortSale = 1040;
  constexpr std::uint32_t kFreeGems = 1001;
  const auto sale = Find(login, kShortSale);
  EXPECT_EQ(sale.ExpireTs(), now + 600);
  now += 601;
  EXPECT_THAT(client.Ask("api/offers/getoffers").All<Tables::PlayerOfferRef>(), IsEmpty());
  now += kDay;
  EXPECT_NE(Find(client.Start(), kShortSale).Id(), sale.Id())
      << "the offer comes again with a new id";

  const TestClient::Parameters gift{{"offer_id", std::to_string(Find(login, kFreeGems).Id())}};
  EXPECT_EQ(Find(client.Ask("api/offers/getfree", gift), kFreeGems).Count(), 1);
  EXPECT_THAT(RefusalOf(client.Ask("api/offers/getfree", gift)), HasSubstr("over"));
  now += kDay;
  client.Ask("api/player/dailyrefresh");
  EXPECT_EQ(Find(client.Ask("api/offers/getfree", gift), kFreeGems).Count(), 1);

  // The offers of a chain must be bought in order.
  const auto second = Find(login, 1143);
  EXPECT_THAT(
      RefusalOf(client.Ask("api/offers/getfree", {{"offer_id", std::to_string(second.Id())}})),
      HasSubstr("over"));
}

TEST_F(OffersTest, AChainEndsWhenItIsSoldOut) {
  constexpr std::array<std::uint32_t, 3> kStalls{1121, 1122, 1123};
  client.Start();
  for (const std::uint32_t stall : kStalls) {
    EXPECT_THAT(client.Ask("api/offers/getoffers").All<Tables::PlayerOfferRef>(), IsEmpty());
    const std::string id = std::to_string(stall);
    const auto bought =
        Find(Verify("order-" + id, "paid " + id, "com.brannick.game.offer.1"), stall);
    EXPECT_EQ(bought.Count(), 1);
    EXPECT_EQ(bought.ExpireTs(), 0) << "the offer stays until the client has shown the purchase";
  }
  const auto offers = client.Ask("api/offers/getoffers");
  for (const std::uint32_t stall : kStalls)
    EXPECT_EQ(Find(offers, stall).ExpireTs(), now);
  now += kDay;
  EXPECT_EQ(Find(client.Start(), kStalls[0]).Count(), 1) << "a sold out chain doesn't start again";
}

TEST_F(OffersTest, EachRoundOfAnEventHasNewOffers) {
  constexpr std::uint32_t kFestivalBasket = 1030;
  const auto buy = [this](const std::string& order) {
    return Find(Verify(order, "paid 1030", "com.brannick.game.offer.2"), kFestivalBasket).Count();
  };
  const auto first = Find(client.Start(), kFestivalBasket);
  EXPECT_EQ(buy("order-1"), 1);
  EXPECT_EQ(buy("order-2"), 2);
  now = first.ExpireTs();
  const auto next = Find(client.Start(), kFestivalBasket);
  EXPECT_GT(next.ExpireTs(), first.ExpireTs());
  EXPECT_EQ(next.Count(), 0);
  EXPECT_EQ(buy("order-3"), 1);
}

TEST_F(OffersTest, BoughtEnergyIsAddedToRefilledEnergy) {
  const auto login = client.Start();
  std::string event;
  for (const auto& each : login.All<Tables::PlayerEventRef>())
    if (each.EventId() % 1000 == 804) event = std::to_string(each.EventId());
  const auto energy = settings.ItemEnergyId();
  constexpr std::uint16_t kMoonCandle = 54;
  for (int i = 0; i < 5; ++i) {
    client.Begin("Campaign", 1);
    client.Begin("EventBestScore", 1, {{"event_id", event}});
  }
  now += 310;
  EXPECT_EQ(AmountOf(Verify("order-1", "paid 1040", "com.brannick.game.offer.1"), energy),
            AmountOf(login, energy) - 5 + 1 + 40);
  now += 4 * 60 * 60;
  EXPECT_EQ(AmountOf(Verify("order-2", "paid 1045", "com.brannick.game.offer.2"), kMoonCandle),
            AmountOf(login, kMoonCandle) - 5 + 2 + 10);
}

TEST_F(OffersTest, UntakenRewardsOfASeasonWaitForThePlayerOnce) {
  using enum Tables::MilestoneType;
  for (const bool hasPass : {false, true}) {
    client.Token.clear();
    const auto login = client.Start();
    // Takes the rewards of events that collect heroes, which would otherwise be among the waiting
    // rewards.
    for (const auto& event : login.All<Tables::PlayerEventRef>()) {
      for (std::size_t no = 1; no <= event.CollectHeroScores().size(); ++no) {
        client.Ask("api/items/collectmilestone", {{"type", "Event"},
                                                  {"nos", std::to_string(no)},
                                                  {"event_id", std::to_string(event.EventId())}});
      }
    }
    std::set<Tables::MilestoneType> tracks{DailyQuest, WeeklyQuest, Quest, Mission};
    if (hasPass) {
      Verify("pass", "paid 1020", "com.brannick.game.offer.10");
      tracks.insert(QuestPass);
    }
    // For each item: the amount that was never claimed, minus the amount that the server sends
    // after the end of the month. All must end at 0.
    std::map<std::uint32_t, std::uint32_t> left;
    for (const auto& step : Sample<Tables::StaticMilestones>().Collection()) {
      if (!tracks.contains(step.Type()) ||
          AmountOf(login, step.RequiredPointsItem()) < step.RequiredPoints()) {
        continue;
      }
      for (const auto& item : step.RewardItems())
        left[item.ItemId()] += item.Amount();
    }
    EXPECT_GE(left.size(), 4u);
    now = NextMonth(now);
    const auto arrived = client.Start();
    for (const auto& reward : arrived.All<Tables::PlayerAwaitingRewardRef>()) {
      EXPECT_NE(reward.HeaderId(), 0u);
      for (const auto& item : reward.RewardItems())
        left[item.ItemId()] -= item.Amount();
    }
    for (const auto& [item, amount] : left)
      EXPECT_EQ(amount, 0u) << "item " << item << (hasPass ? ", with the pass" : "");
    for (const auto& track : arrived.All<Tables::PlayerMilestoneRef>()) {
      if (tracks.contains(track.Type())) {
        EXPECT_EQ(track.TakenBits(), 0u);
      }
    }
    EXPECT_NE(arrived.Get<Tables::WorldState>().HeroOfTheMonthId(),
              login.Get<Tables::WorldState>().HeroOfTheMonthId());
  }
}

// The server can't know whether the clock is wrong now or was wrong before.
TEST_F(OffersTest, AWrongClockTakesNothingThatWasEarnedOrPaidFor) {
  constexpr std::uint32_t kQuestPass = 1020;
  constexpr std::uint16_t kQuestPassPoints = 24;
  constexpr std::uint16_t kWeeklyPoints = 23;
  const auto summon = [this] { client.Ask("api/heroes/summon", Summon(kEpic, 1, 11)); };
  const auto summonEvent = [](const Received& login) {
    for (const auto& event : login.All<Tables::PlayerEventRef>())
      if (event.EventId() % 1000 == 803 && event.Score() != 0) return event;
    return Tables::PlayerEventRef();
  };
  const std::int64_t present = now;
  for (const std::int64_t wrong : {present - 5 * kDay, present - 40 * kDay, std::int64_t{100},
                                   present + 31 * kDay, present + 365 * kDay}) {
    SCOPED_TRACE((wrong - present) / kDay);
    now = present;
    client.Token.clear();
    client.Start();
    Verify("pass " + std::to_string(wrong), "paid 1020", "com.brannick.game.offer.10");
    summon();
    const auto before = client.Start();
    for (const std::int64_t day : {wrong, NextDay(wrong)}) {
      now = day;
      client.Start();
      summon();
    }
    now = present + 60;
    const auto back = client.Start();
    const auto pass = Find(back, kQuestPass);
    EXPECT_NE(pass.Count(), 0);
    EXPECT_GE(pass.ExpireTs(), NextMonth(present));
    // If the clock was ahead, the events and the season have ended and paid their rewards.
    if (wrong > present) continue;
    EXPECT_GE(AmountOf(back, kQuestPassPoints), AmountOf(before, kQuestPassPoints));
    // If the clock goes back by a week or more, the server assumes that it was ahead before. The
    // weekly points may then start again at 0.
    if (present - wrong < 7 * kDay) {
      EXPECT_GT(AmountOf(before, kWeeklyPoints), 0);
      EXPECT_GE(AmountOf(back, kWeeklyPoints), AmountOf(before, kWeeklyPoints));
    }
    const auto event = summonEvent(back);
    EXPECT_EQ(event.EventId(), summonEvent(before).EventId());
    EXPECT_EQ(event.Score(), summonEvent(before).Score());
    const TestClient::Parameters step{
        {"type", "Event"}, {"nos", "1"}, {"event_id", std::to_string(event.EventId())}};
    EXPECT_THAT(client.Ask("api/items/collectmilestone", step).All<Tables::Rewards>(), SizeIs(1));
  }
}

TEST_F(OffersTest, ContentsOfChestsAreListedSeparately) {
  const std::string gems = IdOf(client.Start(), settings.ItemGemsId());
  std::size_t found = 0;
  for (const char* const order : {"order-1", "order-2", "order-3", "order-4"}) {
    const auto bought = Verify(order, "paid 1041", "com.brannick.game.offer.50");
    std::vector<std::uint32_t> told;
    for (const auto& entry : bought.Get<Tables::Rewards>().Collection()) {
      if (std::to_string(entry.ItemRefId()) == gems) told.push_back(entry.Amount());
    }
    ASSERT_FALSE(told.empty());
    EXPECT_EQ(told[0], 3000u) << "the chest's own gems come first";
    found += told.size() - 1;
  }
  EXPECT_GT(found, 0u);
}

TEST_F(OffersTest, APurchaseIsPaidOutOnlyOnce) {
  const auto login = client.Start();
  const std::string kPouch = "paid 1002";
  const auto gems = settings.ItemGemsId();
  const auto bought = Verify("order-1", kPouch);
  EXPECT_EQ(AmountOf(bought, gems), AmountOf(login, gems) + 2 * 500)
      << "the first purchase is doubled";
  const auto status = bought.Get<Tables::PaymentStatus>();
  EXPECT_EQ(status.Status(), "ok");
  EXPECT_EQ(status.ConfirmedProducts()[0]->TransactionId(), "order-1");
  EXPECT_EQ(status.BoughtOfferCount(), 1);

  const std::string token = client.Token;
  for (const bool isOther : {false, true}) {
    if (isOther) client.Token.clear();
    client.Start();
    const auto again = Verify("order-1", kPouch);
    EXPECT_EQ(again.Get<Tables::PaymentStatus>().Status(), "ok");
    EXPECT_EQ(again.All<Tables::Rewards>().empty(), isOther)
        << "the rewards are sent again, since the client may not have shown them";
  }
  client.Token = token;
  client.Start();
  EXPECT_EQ(AmountOf(Verify("order-2", kPouch), gems), AmountOf(login, gems) + 3 * 500);
  for (const char* const token : {"paid 77", "made up 1002", ""})
    EXPECT_EQ(Verify("order-3", token).Get<Tables::PaymentStatus>().Status(), "error") << token;
  const auto ofDeveloper = Verify("order-4", kPouch, "com.brannick.gamedev.offer.5");
  EXPECT_EQ(ofDeveloper.Get<Tables::PaymentStatus>().ConfirmedProducts()[0]->ProductId(),
            "com.brannick.game.offer.5");
  EXPECT_EQ(client.Ask("api/offers/androidverify", {{"transaction_data", "{"}})
                .Get<Tables::PaymentStatus>()
                .Status(),
            "error");
}

}  // namespace
}  // namespace Brannick::Server
