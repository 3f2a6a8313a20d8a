/*
 * Tests the shop page, the popups for offers, chains and purchases, and the offers that open by
 * themselves at home. The fixture only loads the static tables, so each test stores the player's
 * offers it needs and then opens a screen or popup. Time passes through Driver.Advance(), which
 * expiry, scrolling and the collection of seen offers depend on. Purchases run from a tap to a
 * recorded request, and the server's answer changes the tables that the open screen shows. Player
 * rows mostly use the offer's own id as their Id, so a later row for the same offer replaces the
 * earlier one.
 */
#include <gmock/gmock.h>

#include "app/contract/input_blocker.h"
#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "base/format.h"
#include "data/root/local_data_manager.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/server_state.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/levels.h"
#include "data/tables/static/offers.h"
#include "model/items/shop_rows.h"
#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "model/offers/offers_data_collector.h"
#include "model/player/seen_badges.h"
#include "platform/content/content.h"
#include "platform/scene/game_object.h"
#include "platform/ui/input.h"
#include "platform/ui/rect_transform.h"
#include "tests/support/app/screen_test.h"
#include "tests/support/application/process_use.h"
#include "ui/cards/offers/offer_card.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

class ShopTest : public ScreenTest {
 protected:
  ShopTest() {
    LoadBundles();
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticHeroExps>();
    ReceiveSample<Tables::StaticItems>();
    ReceiveSample<Tables::StaticOfferRewardsMultipliers>();
    ReceiveSample<Tables::StaticOfferSections>();
    ReceiveSample<Tables::StaticOffers>();
    ReceiveSample<Tables::StaticShopRows>();
  }
  // Gives the player one row for each static offer, so the offer templates must have been received
  // before. Expiry times differ by id: offer 1060 ends 101,060 seconds from now. Notify() comes
  // once, after all rows are stored.
  void ReceiveAllOffers() {
    const int64_t end = Services.ProjectedServerTime()->GetTimeSeconds() + 100000;
    for (const auto& [id, offer] : DataRoot.OfferTemplatesCache().Data())
      Store<Tables::PlayerOfferRef>(
          Base::Format("{{Id: {0}, Offer: {0}, ExpireTs: {1}, MatchedAtLevel: 3}}", id, end + id));
    Notify();
  }
  // Returns whether the button of this section of the shop is selected.
  bool IsOpen(const std::string& section) {
    // The dump writes the mark behind the name, as in "Gems (selected". The bracket is left open
    // in the search because more text may follow it.
    return Driver.Dump().find(section + " (selected") != std::string::npos;
  }
  // Returns a copy, so a result that a test keeps doesn't change when more offers are seen.
  std::vector<uint64_t> SeenOffers() { return Services.LocalData()->SeenOfferIds().Get(); }
};

TEST_F(ShopTest, HasASectionForEachKindOfOffers) {
  ReceiveAllOffers();
  Open(MainScreenTabToOpenSetupConfig{MainScreenType::Shop});
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("shop.png");
  for (const char* const section : {"Smith", "Ladder", "Gems", "Specials"}) {
    EXPECT_TRUE(Driver.Tap(std::string("Buttons/") + section));
    // A tap scrolls the page to the section, so the button is checked after the page has had a
    // second to move.
    Driver.Advance(1);
    EXPECT_TRUE(IsOpen(section)) << section;
    Driver.Picture(std::string("shop_") + section + ".png");
  }
}

TEST_F(ShopTest, SubscriptionsAreAmongTheSpecials) {
  // This replaces the sample offers. The offer names no section, and its type alone has to bring
  // it to the specials.
  Receive<Tables::StaticOffers>("{Collection: [{Id: 1, Type: Subscription}]}");
  Receive<Tables::PlayerOfferRef>("{Id: 1, Offer: 1}");
  Open(MainScreenTabToOpenSetupConfig{MainScreenType::Shop});
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.IsSeen("Specials/OfferInstanceGridCollectionSlot"));
}

TEST_F(ShopTest, TheShopHasABadgeUntilItsFirstVisitOfTheDay) {
  ReceiveAllOffers();  // needed, since gifts alone cause no badge
  Open(PanelType::MainScreen);
  EXPECT_TRUE(Driver.RunUntilIdle());
  // The second round starts with the shop still open: the badge must come back there, and tapping
  // the button of the current tab must count as a visit again.
  for (int day = 0; day < 2; ++day) {
    EXPECT_TRUE(Driver.IsSeen("BottomMenu/ShopBadge/Content/Disc"));
    EXPECT_TRUE(Driver.Tap("BottomMenu/Shop"));
    Driver.Advance(1);
    EXPECT_FALSE(Driver.IsSeen("BottomMenu/ShopBadge/Content/Disc"));
    Services.SeenBadges()->SetBadgeAsSeen(  // a new day begins while the player is in the shop
        &Model::SeenBadges::SeenBadgesData::SeenMarketPlaceBadge, false);
    Driver.Advance(1);
  }
}

// Connects a real collector of seen offers to the services. Its lifetime is the delicate part: the
// constructor's body runs once Collector exists, and the destructor's body clears the pointer
// before Collector is destroyed, so the services don't keep a dangling one.
struct SeenOffersTest : ShopTest {
  // This clock stands still at 1, so the waits in these tests don't move it.
  struct DeviceTime final : Ostrel::Core::IUnixTimeProvider {
    int64_t GetUnixTimeSeconds() override { return 1; }
  };
  SeenOffersTest() { Services.SetOffersDataCollector(&Collector); }
  ~SeenOffersTest() override { Services.SetOffersDataCollector(nullptr); }

  // Built after the ShopTest base, whose Services it refers to.
  Model::OffersDataCollector Collector{Services, std::make_shared<DeviceTime>()};
};

TEST_F(SeenOffersTest, CollectsTheOffersThatThePlayerHasFullySeen) {
  ReceiveAllOffers();
  Receive<Tables::GameSettings>("{}");  // with these settings, hidden screens are disabled
  // Tries two ways of leaving the shop: switching to another tab of the main screen and opening
  // another panel. After half a second in view, the further 2 seconds elsewhere must not count
  // towards an offer.
  for (const PanelOpening& next :
       {PanelOpening(MainScreenTabToOpenSetupConfig{MainScreenType::Home}),
        PanelOpening(PanelType::Quests)}) {
    Open(NavigateToGemsShopSectionConfig{});
    Driver.Advance(0.5);
    Open(next);
    Driver.Advance(2);
    EXPECT_THAT(SeenOffers(), IsEmpty())
        << "offers that were visible for a moment don't count as seen";
  }
  Open(NavigateToGemsShopSectionConfig{});
  Driver.Advance(8);
  // Kept as a snapshot, to show below that a tap on a section button adds nothing, although the
  // specials then stay in view for 8 seconds.
  const std::vector<uint64_t> gems = SeenOffers();
  EXPECT_THAT(gems, Contains(1060));
  // After the first offers have been seen, others only count as seen once the player has dragged
  // the page.
  Receive<Tables::PlayerOfferRef>("{Id: 1041, Offer: 1041, Count: 1}");
  EXPECT_TRUE(Driver.Tap("Buttons/Specials"));
  Driver.Advance(8);
  EXPECT_EQ(SeenOffers(), gems);
  // A short drag is enough: it marks the page as moved by the player and leaves offer 1041 in
  // view.
  EXPECT_TRUE(Driver.Drag("ShopScreenPanel/Sections", {0, 20}));
  Driver.Advance(8);
  EXPECT_THAT(SeenOffers(), Contains(1041));
}

TEST_F(SeenOffersTest, CollectsTheOffersOfAChainThatTheWheelMoved) {
  ReceiveAllOffers();
  Open(OffersChainPopupConfig{.ChainId = 1003});
  Driver.Advance(2);
  EXPECT_TRUE(Driver.Tap("OffersChainPopup/Expand"));
  Driver.Advance(8);
  // Offer 1148 must be missing here. Otherwise the last check could pass without any scrolling.
  EXPECT_THAT(SeenOffers(), AllOf(Contains(1141), Not(Contains(1148))));
  // The wheel is reported straight to the input, with no drag, so this proves that scrolling alone
  // lets further offers count as seen.
  Platform::Input::Current().ReportScroll({0, 2000});
  Driver.Advance(8);
  EXPECT_THAT(SeenOffers(), Contains(1148));
}

TEST_F(ShopTest, OpensAtTheGemsAndFollowsSwipes) {
  ReceiveAllOffers();
  Receive<Tables::PlayerShopRowRef>("{Id: 1, Type: MarketPlace, No: 1, BoughtCnt: 1}");
  Open(MainScreenTabToOpenSetupConfig{MainScreenType::Home});
  Driver.Advance(0.5);
  // Enters the shop from home by the button for more gems, which must lead to the gems and not to
  // the top of the page.
  EXPECT_TRUE(Driver.Tap("TopMenu/AddGems"));
  Driver.Advance(2);
  Driver.Picture("shop_at_gems.png");
  EXPECT_TRUE(Driver.IsSeen("Gems/OfferInstanceGridCollectionSlot[0]/Buy"));
  EXPECT_TRUE(IsOpen("Gems"));
  // A negative distance leads from the gems back to the ladder. The positive ones below move the
  // page the other way, which takes the first slots out of view.
  EXPECT_TRUE(Driver.Drag("ShopScreenPanel/Sections", {0, -500}));
  Driver.Advance(1);
  Driver.Picture("shop_dragged.png");
  EXPECT_TRUE(IsOpen("Ladder"));
  // A drag that begins on an item of the daily shop also moves the page.
  EXPECT_TRUE(Driver.Tap("Buttons/Daily"));
  Driver.Advance(1);
  EXPECT_TRUE(Driver.Drag("Daily/ShopItemSlotGridCollectionItem[12]", {0, 400}));
  Driver.Advance(1);
  EXPECT_FALSE(Driver.IsSeen("Daily/ShopItemSlotGridCollectionItem[0]"));
  // A drag can also begin on the rewards of an offer.
  EXPECT_TRUE(Driver.Tap("Buttons/Specials"));
  Driver.Advance(1);
  EXPECT_TRUE(Driver.Drag("Specials/OfferInstanceGridCollectionSlot[0]/Rewards", {0, 400}));
  Driver.Advance(1);
  EXPECT_FALSE(Driver.IsSeen("Specials/OfferInstanceGridCollectionSlot[0]/Rewards"));
  Driver.PressBack();
  EXPECT_TRUE(Driver.RunUntilIdle());
  // Back returns to the home tab, where the player came from. The main screen itself stays open.
  EXPECT_EQ(Screens().GetTopMostPanel()->PanelBehaviour()->CurrentTab(),
            PanelTab(MainScreenType::Home));
}

TEST_F(ShopTest, TheFirstPurchaseOfGemsBringsMore) {
  ReceiveAllOffers();
  Open(MainScreenTabToOpenSetupConfig{MainScreenType::Shop});
  Driver.Advance(1);
  const std::string purse = "Gems/OfferInstanceGridCollectionSlot[1]";
  EXPECT_THAT(Driver.TextOf(purse), HasSubstr("+180 first time"));
  // Slot 1 of the gems is offer 1060. A count of 1 means that it has been bought once, so the
  // extra 180 go and the regular 180 stay.
  Receive<Tables::PlayerOfferRef>("{Id: 1060, Offer: 1060, Count: 1, MatchedAtLevel: 3}");
  Driver.Advance(1);
  EXPECT_THAT(Driver.TextOf(purse), AllOf(HasSubstr("180"), Not(HasSubstr("first time"))));
}

TEST_F(ShopTest, TheConfirmationShowsContentsAndLimit) {
  // The second reward lacks Show, so its amount of 1 must not appear in the question. The other
  // two give "100 7".
  Receive<Tables::StaticOffers>(R"({Collection: [{Id: 1, BuyLimit: 3, Rewards: [
      {Reward: {ItemId: 2, Amount: 100}, Importance: Low, AmountMul: 0.5, Show: true},
      {Reward: {ItemId: 4, Amount: 1}, Importance: High},
      {Reward: {ItemId: 3, Amount: 7}, Importance: Main, Show: true}]}]})");
  Receive<Tables::PlayerOfferRef>("{Id: 1, Offer: 1, Count: 1, MatchedAtLevel: 12}");
  Receive<Tables::PlayerShopRowRef>("{Id: 1, Type: MarketPlace, No: 1, BoughtCnt: 2}");
  const auto row = DataRoot.ShopItemsSlotsCache().Get(1, Tables::ShopType::MarketPlace);
  // An offer shows what is left: a limit of 3 less 1 bought gives 2. A row of the daily shop shows
  // its limit per day instead, so it says 3 although 2 have been bought.
  const std::pair<PurchaseConfirmationConfig, const char*> questions[] = {
      {{.OfferInstance = DataRoot.PlayerOffersCache().Find(1)}, "Left: 2; 100 7"},
      {{.MarketplaceItem = row}, "Per day: 3; 100"}};
  for (const auto& [question, text] : questions) {
    Open(question);
    EXPECT_TRUE(Driver.RunUntilIdle());
    Driver.Picture("shop_question.png");
    EXPECT_EQ(Driver.TextOf("PurchaseConfirmationPopup/Available") + "; " +
                  Driver.TextOf("PurchaseConfirmationPopup/Rewards"),
              text);
    // Closes the question so that the next one opens afresh.
    Driver.PressBack();
    EXPECT_TRUE(Driver.RunUntilIdle());
  }
}

// The card may show another offer while the player decides.
TEST_F(ShopTest, ThePlayerBuysTheOfferThatHeConfirmed) {
  ReceiveAllOffers();
  // Hangs a bare card below the topmost panel, so that the test can call Setup() and OnClick()
  // itself and needs no shop page.
  auto& card =
      *Platform::ReadObject("object \"Card\" { RectTransform {} OfferBehaviour {} }", "test",
                            &Screens().GetTopMostPanel()->PanelBehaviour()->Object())
           .Get<OfferBehaviour>();
  card.Setup(DataRoot.PlayerOffersCache().Find(1001));
  card.OnClick();
  Driver.Advance(1);
  EXPECT_EQ(Driver.TextOf("PurchaseConfirmationPopup/Text"), "Are you sure?")
      << "an offer without a label has a general question";
  // Swaps the offer while the question is open. A popup that asked the card again on Yes would buy
  // 1002.
  card.Setup(DataRoot.PlayerOffersCache().Find(1002));
  (void)Server.TakeRequests();
  EXPECT_TRUE(Driver.Tap("PurchaseConfirmationPopup/Yes"));
  Driver.Advance(1);
  // The list was emptied just before the tap, so this is exactly what Yes sent. The offer is free,
  // hence getfree.
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/offers/getfree offer_id=1001"));
}

TEST_F(ShopTest, AnOpenOfferShowsHowManyAreLeft) {
  ReceiveAllOffers();
  Open(OfferInstancePopupConfig{.OfferInstance = DataRoot.PlayerOffersCache().Find(1041)});
  // The limit is 2, so what is left is 2 less the count. The last round sells the offer out, and
  // even then the popup must stay.
  for (const auto& [bought, left] : {std::pair{0, "2 of 2"}, {1, "1 of 2"}, {2, "0 of 2"}}) {
    Receive<Tables::PlayerOfferRef>(
        Base::Format("{{Id: 1041, Offer: 1041, Count: {0}, MatchedAtLevel: 3}}", bought));
    Driver.Advance(1);
    ASSERT_TRUE(Screens().IsVisible(PanelType::OfferInstancePopup))
        << "the popup stays open until the player closes it";
    EXPECT_THAT(Driver.TextOf("OfferInstancePopup"), HasSubstr(left));
  }
}

TEST_F(ShopTest, AnOpenOfferStaysOpenWhenItExpires) {
  const int64_t now = Services.ProjectedServerTime()->GetTimeSeconds();
  Receive<Tables::PlayerOfferRef>(Base::Format("{{Id: 1, Offer: 1041, ExpireTs: {0}}}", now + 3));
  // Find() takes the Id of the player's row, which is 1 here, and not the offer's 1041.
  Open(OfferInstancePopupConfig{.OfferInstance = DataRoot.PlayerOffersCache().Find(1)});
  // Passes the expiry by 5 seconds.
  Driver.Advance(8);
  EXPECT_TRUE(Screens().IsVisible(PanelType::OfferInstancePopup));
}

TEST_F(ShopTest, AnOpenShopUpdatesItsOffers) {
  const int64_t now = Services.ProjectedServerTime()->GetTimeSeconds();
  // The offer lasts 4 seconds. Two are used up before it is checked in the specials, and the loop
  // below adds four more, so it ends while the shop is open.
  Receive<Tables::PlayerOfferRef>(
      Base::Format("{{Id: 1, Offer: 1041, ExpireTs: {0}, MatchedAtLevel: 3}}", now + 4));
  Open(MainScreenTabToOpenSetupConfig{MainScreenType::Shop});
  Driver.Advance(1);
  EXPECT_TRUE(Driver.Tap("Buttons/Specials"));
  Driver.Advance(1);
  EXPECT_TRUE(Driver.IsSeen("Specials/OfferInstanceGridCollectionSlot"));
  // Must be set before the offer expires, since the shop then asks for new offers. The new one
  // belongs to the gems, so the specials end up empty.
  Server.On("api/offers/getoffers",
            {AnsweringCommunicator::Written<Tables::PlayerOfferRef>(Base::Format(
                "{{Id: 2, Offer: 1002, ExpireTs: {0}, MatchedAtLevel: 3}}", now + 999))});
  // Answers after each second, because the request may come in any of them.
  for (int second = 0; second < 4; ++second) {
    Driver.Advance(1);
    Server.AnswerAll();
  }
  EXPECT_FALSE(Driver.IsSeen("Specials/OfferInstanceGridCollectionSlot"));
  EXPECT_TRUE(Driver.Tap("Buttons/Gems"));
  Driver.Advance(1);
  EXPECT_TRUE(Driver.IsSeen("Gems/OfferInstanceGridCollectionSlot"));
}

TEST_F(ShopTest, AHundredVisitsLeaveNothingBehind) {
  ReceiveAllOffers();
  const auto visit = [this](int times) {
    for (int i = 0; i < times; ++i) {
      for (const auto tab : {MainScreenType::Shop, MainScreenType::Home}) {
        Open(MainScreenTabToOpenSetupConfig{tab});
        Driver.Advance(0.3);
      }
      // The logs and requests recorded for the tests grow with each visit, too. They are emptied
      // here so that they don't count as growth of the shop.
      Driver.TakeLog();
      Logger->TakeLines();
      Server.AnswerAll();
      Server.TakeRequests();
    }
  };
  // The first visits load things that stay in memory for good. They come before the first
  // measurement, so that only what each further visit adds is compared.
  visit(5);
  const ProcessUse before = ProcessUse::Measure();
  visit(100);
  // The growth is reported as text, and an empty text means none.
  EXPECT_EQ(ProcessUse::Measure().GrowthSince(before), "");
}

TEST_F(ShopTest, OffersAndChainsOpenOverOtherScreens) {
  ReceiveAllOffers();
  Open(OfferInstancePopupConfig{.OfferInstance = DataRoot.PlayerOffersCache().Find(1041)});
  Driver.Advance(1);
  Driver.Picture("offer_popup.png");
  EXPECT_TRUE(Driver.IsSeen("OfferInstancePopup/Buy"));
  // The offer's popup hasn't been closed, so the chain has to open on top of it.
  Open(OffersChainPopupConfig{.ChainId = 1001});
  Driver.Advance(2);
  Driver.Picture("offer_chain.png");
  EXPECT_TRUE(Driver.IsSeen("OffersChainPopup/OfferInstanceGridCollectionSlot[0]/Buy"));
}

TEST_F(ShopTest, AnExpandedChainScrollsAndKeepsItsState) {
  ReceiveAllOffers();
  // Marks the first six offers of the chain, 1141 to 1146, as bought. That makes 1147 the next
  // one, which is slot 6 because slots count from 0. A second Notify() is needed, as the one in
  // ReceiveAllOffers() came before these rows.
  for (int offer = 1141; offer < 1147; ++offer)
    Store<Tables::PlayerOfferRef>(Base::Format("{{Id: {0}, Offer: {0}, Count: 1}}", offer));
  Notify();
  Open(OffersChainPopupConfig{.ChainId = 1003});
  Driver.Advance(2);
  Driver.Picture("chain_folded.png");
  EXPECT_TRUE(Driver.Tap("OffersChainPopup/Expand"));
  Driver.Advance(2);
  // The folded list has to be expanded first. The drag then brings the later slots, among them
  // slot 6, into reach of a tap.
  EXPECT_TRUE(Driver.Drag("OffersChainPopup/OfferInstanceGridCollectionSlot[1]", {0, 700}));
  Driver.Advance(1);
  Driver.Picture("chain_unfolded.png");
  EXPECT_TRUE(Driver.IsSeen("OffersChainPopup/Ribbon/Title")) << "the title stays above the list";
  Server.On(
      "api/offers/getfree",
      {AnsweringCommunicator::Written<Tables::PlayerOfferRef>("{Id: 1147, Offer: 1147, Count: 1}"),
       AnsweringCommunicator::Written<Tables::Rewards>("{}")});
  EXPECT_TRUE(Driver.Tap("OffersChainPopup/OfferInstanceGridCollectionSlot[6]/Buy"));
  Server.AnswerAll();
  Driver.Advance(4);
  // Slot 6 must be seen with its gold back without expanding or dragging again, so the purchase
  // may neither fold the list nor scroll it back.
  EXPECT_TRUE(Driver.IsSeen("OffersChainPopup/OfferInstanceGridCollectionSlot[6]/Back/Gold"));
}

TEST_F(ShopTest, ACompletedChainShowsItsPicture) {
  constexpr uint32_t kChain = 1003;  // a chain of offers that can be expanded
  ReceiveAllOffers();
  const int64_t end = Services.ProjectedServerTime()->GetTimeSeconds() + 100000;
  for (const auto& [id, offer] : DataRoot.OfferTemplatesCache().Data()) {
    // Picks the offers by their chain and not by a range of ids, because one offer left unbought
    // would keep the chain from being complete.
    if (offer->Data().ChainId() != kChain) continue;
    Store<Tables::PlayerOfferRef>(
        Base::Format("{{Id: {0}, Offer: {0}, ExpireTs: {1}, Count: 1}}", id, end));
  }
  Notify();
  Open(OffersChainPopupConfig{.ChainId = kChain});
  Driver.Advance(2);
  Driver.Picture("chain_whole.png");
  // Stops the test on failure, since the object found below is used without a check.
  ASSERT_TRUE(Driver.IsSeen("OffersChainPopup/Done/Picture"));
  EXPECT_FALSE(Driver.IsSeen("OffersChainPopup/Expand"));
  EXPECT_GT(Driver.Find("OffersChainPopup/Done")->Transform().AsRectangle()->Height(), 300);
  // The picture replaces the slots, so not even the gold back of a bought offer may show.
  EXPECT_FALSE(Driver.IsSeen("OffersChainPopup/OfferInstanceGridCollectionSlot[0]/Back/Gold"));
}

TEST_F(ShopTest, NewOffersOpenAtHomeTheBestFirst) {
  Receive<Tables::GameSettings>("{OffersPopupState: 2, PreserveScreensAndroidHd: \"MainScreen\"}");
  // Adds the parts that open and list offers at home to the topmost panel, before any offer
  // arrives.
  auto& home = Platform::ReadObject("object \"Home\" { HomeScreenPopupManager {} }", "test",
                                    &Screens().GetTopMostPanel()->PanelBehaviour()->Object());
  Platform::Template::Load("Parts/HomeOffersSectionBehaviour")->Instantiate(&home);
  Open(MainScreenTabToOpenSetupConfig{MainScreenType::Home});
  const int64_t soon = Services.ProjectedServerTime()->GetTimeSeconds() + 3000;
  for (const int offer : {1040, 1041, 1042})
    Store<Tables::PlayerOfferRef>(
        Base::Format("{{Id: {0}, Offer: {0}, ExpireTs: {1}}}", offer, soon));
  Notify();
  // Leaves home and comes back, since offers open on arrival there. Returns the text of the popup
  // that opened, or an empty one if none did. It also closes the popup, so that the next call
  // starts from a plain home screen.
  const auto opensAtHome = [this] {
    Open(PanelType::Quests);
    Open(MainScreenTabToOpenSetupConfig{MainScreenType::Home});
    Driver.Advance(1);
    const bool isOpen = Screens().IsVisible(PanelType::OfferInstancePopup);
    const std::string text = isOpen ? Driver.TextOf("OfferInstancePopup") : "";
    if (isOpen) Driver.PressBack();
    Driver.Advance(1);
    return text;
  };
  // Three offers are stored, but two visits use up those that open. Offer 1042, the old map, comes
  // second although it has the highest id, so the order doesn't follow the ids.
  EXPECT_THAT(opensAtHome(), HasSubstr("The great trunk"));
  EXPECT_THAT(opensAtHome(), HasSubstr("An old map"));
  EXPECT_EQ(opensAtHome(), "") << "each offer opens once";
  Store<Tables::PlayerOfferRef>("{Id: 1042, Offer: 1042, Count: 1}");
  Notify();
  Driver.Advance(1);
  // Reads the list on the home screen, which must drop the sold out offer without a new visit.
  const std::string shown = Driver.TextOf("HomeOffersSectionBehaviour");
  EXPECT_THAT(shown, HasSubstr("The great trunk"));
  EXPECT_THAT(shown, Not(HasSubstr("An old map"))) << "it is sold out";
}

TEST_F(ShopTest, ANewOfferOpensEvenIfItWasSeenInAnEarlierRun) {
  Receive<Tables::GameSettings>("{OffersPopupState: 1}");
  // Set before the offer arrives, like a mark that an earlier run left behind. The popup must open
  // in spite of it.
  Services.SeenBadges()->SetHomeOfferAsSeen(1041);
  Receive<Tables::PlayerOfferRef>("{Id: 1041, Offer: 1041}");
  auto& home = Platform::ReadObject("object \"Home\" { HomeScreenPopupManager {} }", "test",
                                    &Screens().GetTopMostPanel()->PanelBehaviour()->Object());
  Platform::Template::Load("Parts/HomeOffersSectionBehaviour")->Instantiate(&home);
  // Goes to another tab first, so that the next line is a real return to home.
  Open(MainScreenTabToOpenSetupConfig{MainScreenType::Explore});
  Driver.Advance(1);
  Open(MainScreenTabToOpenSetupConfig{MainScreenType::Home});
  Driver.Advance(2);
  EXPECT_TRUE(Screens().IsVisible(PanelType::OfferInstancePopup));
}

TEST_F(ShopTest, AChainOpensAgainAfterEachPurchase) {
  ReceiveAllOffers();
  Open(OffersChainPopupConfig{.ChainId = 1001});
  // The popup is visible before it can be used: while the input blocker is active, taps would get
  // nowhere. Both conditions are therefore awaited before each purchase.
  const auto isReady = [this] {
    return Screens().IsVisible(PanelType::OffersChainPopup) &&
           !Screens().InputBlocker()->IsBlocking();
  };
  Driver.Advance(1);
  ASSERT_TRUE(Driver.RunUntil(isReady));
  Server.On(
      "api/offers/getfree",
      {AnsweringCommunicator::Written<Tables::PlayerOfferRef>("{Id: 1101, Offer: 1101, Count: 1}"),
       AnsweringCommunicator::Written<Tables::Rewards>("{Collection: [{}]}")});
  EXPECT_TRUE(Driver.Tap("OffersChainPopup/OfferInstanceGridCollectionSlot[0]/Buy"));
  Server.AnswerAll();
  Driver.Advance(1);
  // The rewards may or may not be shown in a popup of their own by now. If they are, they have to
  // be collected before the chain can come back.
  if (Screens().IsVisible(PanelType::RewardsPopup)) {
    EXPECT_TRUE(Driver.Tap("RewardsPopup/Collect"));
  }
  // These short steps take pictures in the middle of the animation. The exact end isn't assumed,
  // as RunUntil() waits for it below.
  Driver.Advance(0.6);
  Driver.Picture("chain_story_1.png");
  Driver.Advance(0.6);
  Driver.Picture("chain_story_2.png");
  Driver.Advance(2);
  ASSERT_TRUE(Driver.RunUntil(isReady));
  Driver.Picture("chain_story_3.png");
  // Other sounds may have been played as well, so only the two of the turning card are required.
  EXPECT_THAT(Audio.Take(), testing::IsSupersetOf(
                                {"Play event:/rewards/card_turned", "Play event:/rewards/star"}));
  EXPECT_TRUE(Driver.IsSeen("OffersChainPopup/OfferInstanceGridCollectionSlot[0]/Back/Gold"));

  // A cancelled purchase changes nothing.
  EXPECT_TRUE(Driver.Tap("OffersChainPopup/OfferInstanceGridCollectionSlot[1]/Buy"));
  // Unlike the free offer in slot 0, this one asks first. After No, the chain must still be open,
  // or its cross couldn't be tapped.
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("PurchaseConfirmationPopup/No"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("OffersChainPopup/Cross"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Screens().IsVisible(PanelType::OffersChainPopup));
}

}  // namespace
}  // namespace Brannick::Ui
