#include "model/offers/offers.h"

#include <gmock/gmock.h>

#include "data/root/local_data_manager.h"
#include "data/tables/player/player.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/game_settings.h"
#include "model/events/events.h"
#include "model/offers/offers_data_collector.h"
#include "tests/support/model/behaviour_recorder.h"
#include "tests/support/model/model_services.h"
#include "tests/support/model/still_clock.h"

namespace Brannick::Model {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum Tables::OfferType;

struct OffersTest : testing::Test, ModelServices {
  PlayerOffersCache& Offers() { return DataRoot.PlayerOffersCache(); }
  static std::vector<uint64_t> Ids(const PlayerOffersCache::List& offers) {
    std::vector<uint64_t> ids;
    for (const auto& offer : offers)
      ids.push_back(offer->Data().Id());
    return ids;
  }

  StillClock Clock{500};
};

TEST_F(OffersTest, AreVisibleWhileTheyCanBeBought) {
  Store<Tables::StaticOffers>(R"({Collection: [
      {Id: 1, Type: Gem, DisplayPrio: 1}, {Id: 2, Type: Gem, BuyLimit: 2, DisplayPrio: 5},
      {Id: 3, Type: Gem, BuyLimit: 1, DisplayPrio: 5, VisibleAfterBuy: true},
      {Id: 4, Type: Beginner, BuyLimit: 1}]})");
  Store<Tables::PlayerOfferRef>("{Id: 10, Offer: 1, ExpireTs: 500}");
  Store<Tables::PlayerOfferRef>("{Id: 20, Offer: 2, Count: 1, ExpireTs: 900}");
  Store<Tables::PlayerOfferRef>("{Id: 30, Offer: 3, Count: 1}");
  Store<Tables::PlayerOfferRef>("{Id: 40, Offer: 4}");
  Notify();
  EXPECT_THAT(Ids(Offers().GetOffers(Gem, &Clock)), ElementsAre(20, 30, 10));
  EXPECT_EQ(Offers().TryGetPremierExpireTs(Offers().GetOffers(Gem, &Clock), &Clock), 500);
  Clock.Now = 501;
  EXPECT_THAT(Ids(Offers().GetOffers(Gem, &Clock)), ElementsAre(20, 30));
  EXPECT_EQ(Offers().TryGetPremierExpireTs({Offers().Find(30)}, &Clock), std::nullopt);
  EXPECT_FALSE(Offers().Find(30)->CanBeBought());

  EXPECT_FALSE(Offers().IsOfferTypeActive(Flash, nullptr));
  EXPECT_FALSE(Offers().IsOfferTypeActive(Beginner, nullptr));
  Receive<Tables::GameSettings>("{BeginnerOffer: 1}");
  EXPECT_TRUE(Offers().IsOfferTypeActive(Beginner, nullptr));

  Receive<Tables::PlayerOfferRef>("{Id: 20, Offer: 2, Count: 2}");
  EXPECT_THAT(Ids(Offers().GetOffers(Gem, nullptr)), ElementsAre(30, 10));
  // New static data takes effect at once.
  Receive<Tables::StaticOffers>("{Collection: [{Id: 2, Type: Flash, BuyLimit: 3}]}");
  EXPECT_THAT(Ids(Offers().GetOffers(Flash, nullptr)), ElementsAre(20));

  PlayerEvent event;
  event.UpdateData(DataRoot, Written<Tables::StaticEventEntity>("{Offers: [3, 2]}"));
  EXPECT_THAT(Ids(Offers().GetOffers(event, &Clock)), ElementsAre(30, 20));
}

TEST_F(OffersTest, OfAChainAppearOneAfterTheOther) {
  Store<Tables::StaticOffers>(R"({Collection: [
      {Id: 3, ChainId: 7, ChainOrder: 3, BuyLimit: 1, BuySeparately: true, DisplayPrio: 1},
      {Id: 1, ChainId: 7, ChainOrder: 1, BuyLimit: 1, BuySeparately: true, DisplayPrio: 1},
      {Id: 2, ChainId: 7, ChainOrder: 2, BuyLimit: 1, BuySeparately: true, DisplayPrio: 1},
      {Id: 4, ChainId: 8, ChainOrder: 2, BuyLimit: 1}, {Id: 5, ChainId: 8, ChainOrder: 1},
      {Id: 6, DisplayPrio: 9}]})");
  for (const char* const offer :
       {"{Id: 30, Offer: 3}", "{Id: 10, Offer: 1, ExpireTs: 400}", "{Id: 20, Offer: 2}",
        "{Id: 40, Offer: 4}", "{Id: 50, Offer: 5}", "{Id: 60, Offer: 6}"})
    Store<Tables::PlayerOfferRef>(offer);
  Notify();
  EXPECT_THAT(Ids(Offers().GetOffersChain(8, nullptr)), ElementsAre(50, 40));
  EXPECT_THAT(Ids(Offers().GetOffersChain(7, nullptr)), ElementsAre(10));
  EXPECT_FALSE(Offers().Find(20)->IsCurrent());
  Receive<Tables::PlayerOfferRef>("{Id: 10, Offer: 1, Count: 1, ExpireTs: 400}");
  EXPECT_THAT(Ids(Offers().GetOffersChain(7, nullptr)), ElementsAre(20));
  // An expired offer doesn't block the next one.
  Receive<Tables::PlayerOfferRef>("{Id: 10, Offer: 1, ExpireTs: 500}");
  EXPECT_THAT(Ids(Offers().GetOffersChain(7, &Clock)), ElementsAre(10));
  Clock.Now = 501;
  EXPECT_THAT(Ids(Offers().GetOffersChain(7, &Clock)), ElementsAre(20));
  EXPECT_TRUE(Offers().Find(20)->IsCurrent());

  PlayerOffersCache::List all;
  for (const auto& [id, offer] : Offers().Data())
    all.push_back(offer);
  EXPECT_THAT(Ids(OfferSectionsCache::FilterAllChainOffers(all)), ElementsAre(60));
  EXPECT_THAT(Ids(OfferSectionsCache::FilterNonInitialChainOffers(all)), ElementsAre(60, 10, 50));

  // If a screen sets its own list of offers, only this list decides which offer is current.
  PlayerOffersCache::List shown;
  for (const char* const offer : {"{Offer: 1, Count: 1}", "{Offer: 2}", "{Offer: 3}"}) {
    shown.push_back(std::make_shared<OfferInstance>());
    shown.back()->UpdateData(DataRoot, Written<Tables::PlayerOfferRef>(offer));
  }
  std::vector<bool> areCurrent;
  for (const auto& offer : shown) {
    offer->SetCustomSet(shown);
    areCurrent.push_back(offer->IsCurrent());
  }
  EXPECT_THAT(areCurrent, ElementsAre(false, true, false));
}

TEST_F(OffersTest, HaveSectionsAndMultipliers) {
  Store<Tables::StaticOfferSections>(
      "{Collection: [{ID: 1, ChainId: 7}, {ID: 2, ChainId: 7}, {ID: 3}]}");
  Store<Tables::StaticOfferRewardsMultipliers>(R"({Collection: [
      {Id: 1, Item: 5, TeamLevel: 20, Multiplier: 3}, {Id: 2, Item: 5, TeamLevel: 1, Multiplier: 1.5},
      {Id: 3, Item: 5, TeamLevel: 10, Multiplier: 2}]})");
  Notify();
  EXPECT_EQ(DataRoot.OfferSectionsCache().GetOrDefault(7, true)->Data().ID(), 2U);
  EXPECT_THAT(Logger->TakeLines(), IsEmpty());
  EXPECT_EQ(DataRoot.OfferSectionsCache().GetOrDefault(3, true)->Data().ID(), 0U);
  EXPECT_THAT(Logger->TakeLines(),
              testing::Contains(
                  "Warning: Could not find section data template | Offer section data ID: 3"));
  OfferRewardMultipliersCache& multipliers = DataRoot.OfferRewardMultipliersCache();
  EXPECT_EQ(multipliers.TryGetMultiplierForItem(5, 0), 1.0);
  EXPECT_EQ(multipliers.TryGetMultiplierForItem(5, 9), 1.5);
  EXPECT_EQ(multipliers.TryGetMultiplierForItem(5, 20), 3.0);
  EXPECT_EQ(multipliers.TryGetMultiplierForItem(6, 20), std::nullopt);
}

TEST_F(OffersTest, AreReportedOnceWhenSeenAndTapped) {
  struct DeviceTime final : Ostrel::Core::IUnixTimeProvider {
    int64_t GetUnixTimeSeconds() override { return 44; }
  };
  BehaviourRecorder reports;
  Services.SetNetworkCommunicatorBI(&reports);
  Store<Tables::WorldState>("{ServerTimestamp: 500}");
  Store<Tables::StaticOffers>(R"({Collection: [{Id: 1, Type: Special, ChainId: 999},
      {Id: 2, Type: Special}, {Id: 3, Type: Flash}, {Id: 4, Type: Gem}]})");
  for (const char* const offer :
       {"{Id: 10, Offer: 1}", "{Id: 20, Offer: 2}", "{Id: 30, Offer: 3}", "{Id: 40, Offer: 4}"})
    Store<Tables::PlayerOfferRef>(offer);
  Notify();
  const auto wait = [this](int seconds) {
    for (int i = 0; i < seconds; ++i)
      Runtime.Step(1);
  };
  OffersDataCollector collector(Services, std::make_shared<DeviceTime>());
  for (const auto& [id, offer] : Offers().Data())
    collector.MarkOfferAsSeen(*offer);
  wait(3);
  collector.MarkOfferAsSeen(*Offers().Find(10));
  collector.MarkMultiOfferAsClicked(999);
  EXPECT_THAT(reports.TakeRequests(), IsEmpty());
  wait(3);
  EXPECT_THAT(reports.TakeRequests(),
              ElementsAre("bi/productclicked places=revive&offer_ids=10&client_ts=44&server_ts=503",
                          "bi/productseen places=revive,event,home,shop&offer_ids=10,20,30,40&"
                          "client_ts=44,44,44,44&server_ts=500,500,500,500"));

  // Offers that have been reported aren't reported again in the next run of the game.
  OffersDataCollector next(Services, std::make_shared<DeviceTime>());
  next.MarkOfferAsSeen(*Offers().Find(10));
  wait(6);
  EXPECT_THAT(reports.TakeRequests(), IsEmpty());
  // Ids of offers that are gone are forgotten, since the offers may return.
  Services.LocalData()->SeenOfferIds().Set({10, 77});
  Receive<Tables::PlayerOfferRef>("{Id: 50, Offer: 4}");
  EXPECT_THAT(Services.LocalData()->SeenOfferIds().Get(), ElementsAre(10));
}

}  // namespace
}  // namespace Brannick::Model
