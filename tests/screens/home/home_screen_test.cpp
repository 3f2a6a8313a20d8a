#include <gmock/gmock.h>

#include "app/contract/main_screen.h"
#include "app/contract/screen_place.h"
#include "base/format.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/player.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/enemies.h"
#include "data/tables/static/events.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/levels.h"
#include "data/tables/static/offers.h"
#include "data/tables/static/texts.h"
#include "model/player/seen_badges.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "platform/ui/rect_transform.h"
#include "tests/support/app/deed_test.h"
#include "tests/support/application/process_use.h"

namespace Brannick::Ui {
namespace {

// A button that the home tab doesn't know.
class FriendsTestButton : public SceneObject {
 public:
  void OpenFriends() { Open(PanelType::FriendsList); }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields.Press("OpenFriends", &FriendsTestButton::OpenFriends);
  }

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    Transform().AsRectangle()->SetSize({98, 98});
  }
};
const Platform::Registered<FriendsTestButton> registered;
const PlacedOn<FriendsTestButton> placed("HomeRight");

class HomeScreenTest : public DeedTest {
 protected:
  void ShowTeam() {
    LoadBundles();
    ReceiveSample<Tables::StaticHeroes>();
    for (int i = 1; i <= 5; ++i) {
      Store<Tables::PlayerHeroRef>(
          Base::Format("{{Id: {0}, HeroTpl: {1}, Stars: 1, TeamPositions: [{0}]}}", i, 100 + i));
    }
    Notify();
  }
};

TEST_F(HomeScreenTest, TheTopMenuFollowsThePlayer) {
  LogIn("{Id: 1, Name: \"Mira\"}");
  Driver.Step(2);
  EXPECT_EQ(Driver.TextOf("TopMenu/PlayerAvatar"), "Mira");
  ASSERT_TRUE(Driver.Tap("HomeScreenPanel/Right/MailBox"));
  Driver.Step(2);
  EXPECT_TRUE(Screens().IsVisible(PanelType::MailBox));
  Driver.PressBack();
  Driver.Step(2);
  ASSERT_TRUE(Driver.Tap("TopMenu/AddGems"));
  ASSERT_TRUE(Driver.RunUntilIdle());
  const auto mainScreen = Screens().GetVisiblePanelByType(PanelType::MainScreen);
  EXPECT_EQ(mainScreen->PanelBehaviour()->CurrentTab(), MainScreenType::Shop);
}

TEST_F(HomeScreenTest, EnergyRefillsOverTime) {
  ReceiveSample<Tables::StaticItems>();
  ReceiveSample<Tables::StaticPlayerExps>();
  const int64_t now = Services.ProjectedServerTime()->GetTimeSeconds();
  const int64_t rate = DataRoot.GameSettings().EnergyRenewRateSeconds();
  Receive<Tables::PlayerItemRef>("{Id: 2, ItemTpl: 1, Amount: 1}");
  Receive<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 6, Amount: 7}");
  LogIn(Base::Format("{{Id: 1, LastEnergyRenew: {0}}}", now - rate + 2));
  Driver.Advance(1);
  EXPECT_EQ(Driver.TextOf("TopMenu/Energy/Amount"), "7/50");
  EXPECT_TRUE(Driver.IsSeen("TopMenu/Energy/Timer/Text"));
  EXPECT_THAT(Server.TakeRequests(), testing::IsEmpty());
  Driver.Advance(4);
  EXPECT_THAT(Server.TakeRequests(), testing::ElementsAre("api/player/getenergy"))
      << "the energy is requested once";
  Server.On(
      "api/player/getenergy",
      {AnsweringCommunicator::Written<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 6, Amount: 50}")});
  Server.AnswerAll();
  Driver.Advance(4);
  EXPECT_EQ(Driver.TextOf("TopMenu/Energy"), "50/50")
      << "the energy is full, so nothing is requested";
  EXPECT_THAT(Server.TakeRequests(), testing::IsEmpty());
}

TEST_F(HomeScreenTest, ExperienceIsUpdatedAtOnce) {
  ReceiveSample<Tables::StaticItems>();
  ReceiveSample<Tables::StaticPlayerExps>();
  LogIn("{Id: 1}");
  const auto have = [this](int points) {
    Receive<Tables::PlayerItemRef>("{Id: 2, ItemTpl: 1, Amount: " + std::to_string(points) + "}");
    Driver.Step(2);
    return Driver.TextOf("TopMenu/Experience");
  };
  const std::string before = have(3);
  EXPECT_EQ(before.substr(0, 3), "3 /");
  EXPECT_EQ(have(5).substr(0, 3), "5 /");
}

TEST_F(HomeScreenTest, OffersOnTheHomeTabCanBeDisabled) {
  Receive<Tables::GameSettings>("{ShowOffersOnExploreScreen: 0}");
  Driver.Step(2);
  EXPECT_TRUE(Driver.IsSeen("HomeScreenPanel/Right/MailBox"));
  EXPECT_FALSE(Driver.IsSeen("HomeScreenPanel/Offers/FriendsTestButton"));
}

TEST_F(HomeScreenTest, OtherCodeCanAddButtons) {
  Driver.Picture("home.png");
  ASSERT_TRUE(Driver.Tap("HomeScreenPanel/Offers/FriendsTestButton")) << Driver.Dump();
  Driver.Step(2);
  EXPECT_TRUE(Screens().IsVisible(PanelType::FriendsList));
}

TEST_F(HomeScreenTest, ShowsAPreviewOfTheNextBattle) {
  ReceiveSample<Tables::StaticItems>();
  Receive<Tables::StaticEnemies>(R"({Collection: [
      {Id: 1}, {Id: 2}, {Id: 3, IsBoss: true}, {Id: 4}, {Id: 5}, {Id: 6, IsBoss: true}]})");
  Receive<Tables::StaticLevels>(R"({Collection: [
      {Type: Campaign, No: 1, EnemiesIds: [1]},
      {Type: Campaign, No: 2, EnemiesIds: [1, 2, 3, 4, 5, 6], RewardExtraItem: 2,
       RewardExtraItemAmount: 77},
      {Type: Campaign, No: 3, EnemiesIds: [1], RewardExtraHero: 101, RewardExtraHeroAmount: 1}]})");
  LogIn("{Id: 1, NoCampaign: 1}");
  Driver.Step(2);
  EXPECT_FALSE(Driver.IsSeen("Ahead/Rewards/First"));
  Receive<Tables::Player>("{Id: 1, NoCampaign: 2, NoCampaignReward: 1}");
  Driver.Step(2);
  EXPECT_EQ(Driver.TextOf("Ahead/Rewards/First"), "77");
  const auto scale = [this](int enemy) {
    const auto* const card =
        Driver.Find(Base::Format("EnemyRosterGridCollectionSlot[{0}]/Enemy", enemy));
    return card ? card->Transform().LocalScale().X : 0;
  };
  EXPECT_GT(scale(1), scale(2)) << "bosses come first and are larger";
  EXPECT_GT(scale(4), 0);
  EXPECT_EQ(scale(5), 0) << "only five enemies are shown";

  EXPECT_FALSE(Driver.IsSeen("CampaignBattleBattleItemsGridCollectionSlot"));
  Receive<Tables::PlayerItemRef>("{Id: 7, ItemTpl: 2, Amount: 1, Set1Pos: 1}");
  Driver.Step(2);
  EXPECT_TRUE(Driver.IsSeen("CampaignBattleBattleItemsGridCollectionSlot"))
      << "the item in the battle set is shown";

  ReceiveSample<Tables::StaticHeroes>();
  Receive<Tables::Player>("{Id: 1, NoCampaign: 3, NoCampaignReward: 2}");
  Driver.Step(2);
  ASSERT_TRUE(Driver.Tap("Ahead/Rewards/First/Hero"));
  Driver.Step(2);
  EXPECT_TRUE(Screens().IsVisible(PanelType::HeroCardTooltipPopup))
      << "a tap shows the hero's details";
}

TEST_F(HomeScreenTest, TheLineOfLevelsFollowsThePlayer) {
  ReceiveSample<Tables::StaticItems>();
  ReceiveSample<Tables::StaticLevels>();
  LogIn("{Id: 1, NoCampaign: 14}");
  Driver.Step(2);
  const auto states = [this] {
    std::string shown;
    for (int i = 0; i < 10; ++i) {
      const std::string spot = "Levels/Spots[" + std::to_string(i) + "]/";
      shown += Driver.IsSeen(spot + "Completed") ? 'x'
               : Driver.IsSeen(spot + "Current") ? 'o'
                                                 : '-';
    }
    return shown;
  };
  EXPECT_EQ(states(), "xxxo------");
  Receive<Tables::Player>("{Id: 1, NoCampaign: 15}");
  EXPECT_EQ(states(), "xxxo------") << "the line only moves while it is visible";
  ASSERT_TRUE(Driver.RunUntil([&] { return states() == "xxxxo-----"; }));
  EXPECT_TRUE(Driver.Tap("BottomMenu/Home")) << "the player can tap while rewards are flying";
  ASSERT_TRUE(Driver.RunUntilIdle());

  Receive<Tables::Player>("{Id: 1, NoCampaign: 20}");
  Driver.Step(2);
  EXPECT_EQ(states(), "xxxxxxxxxo") << "several levels at once are shown without an animation";
  Audio.Take();
  Receive<Tables::Player>("{Id: 1, NoCampaign: 21}");
  ASSERT_TRUE(Driver.RunUntil([&] { return states() == "o---------"; }));
  EXPECT_THAT(Audio.Take(), testing::Contains(testing::HasSubstr("third_region")));

  ASSERT_TRUE(Driver.RunUntilIdle());
  // While this popup is open, the player wins more levels.
  Open(PanelType::IdleRewardsPopup);
  Receive<Tables::Player>("{Id: 1, NoCampaign: 22}");
  Receive<Tables::Player>("{Id: 1, NoCampaign: 33}");
  Screens().HidePanel(PanelType::IdleRewardsPopup);
  EXPECT_TRUE(Driver.RunUntil([&] { return states() == "xxo-------"; }));

  // After the last victory, the player stays at the last level.
  Receive<Tables::Player>("{Id: 1, NoCampaign: 60, NoCampaignReward: 59}");
  Driver.Step(2);
  EXPECT_EQ(states(), "xxxxxxxxxo");
  Receive<Tables::Player>("{Id: 1, NoCampaign: 60, NoCampaignReward: 60}");
  Driver.Step(2);
  EXPECT_EQ(states(), "xxxxxxxxxx");
}

// A reward that is missing in the tables must have no picture. It must not keep that of another
// reward.
TEST_F(HomeScreenTest, NoLevelShowsTheRewardOfTheOneBefore) {
  LoadBundles();
  ReceiveSample<Tables::StaticItems>();
  std::string levels;
  for (int no = 1; no <= 13; ++no) {
    levels +=
        Base::Format("{{Type: Campaign, No: {0}, RewardExtraItem: {1}, RewardExtraItemAmount: 7}},",
                     no, no == 12 ? 999 : 40);
  }
  Receive<Tables::StaticLevels>("{Collection: [" + levels + "]}");
  const auto isPictured = [this] {
    Driver.Advance(1);
    EXPECT_EQ(Driver.TextOf("Levels/Spots[1]/Item"), "x7");
    return Driver.IsSeen("Levels/Spots[1]/Item/Shown/Picture");
  };
  const auto flies = [this](int won) {
    Receive<Tables::Player>(
        Base::Format("{{Id: 1, NoCampaign: {0}, NoCampaignReward: {1}}}", won + 1, won));
    return static_cast<bool>(
        Driver.RunUntil([this] { return Driver.IsSeen("Animation/Coins/Coin1"); }, 3));
  };
  LogIn("{Id: 1, NoCampaign: 1}");
  EXPECT_TRUE(isPictured());
  Receive<Tables::Player>("{Id: 1, NoCampaign: 11, NoCampaignReward: 10}");
  EXPECT_FALSE(isPictured());
  EXPECT_TRUE(flies(11));
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(flies(12));
}

// Memory, objects and subscriptions must not grow: a player may come back a thousand times a day.
TEST_F(HomeScreenTest, ReturningNeedsNoMoreMemory) {
  const auto comeBack = [this](int times) {
    for (int i = 0; i < times; ++i) {
      for (const PanelType screen : {PanelType::MailBox, PanelType::IdleRewardsPopup}) {
        Open(screen);
        Driver.Step(2);
        Screens().HidePanel(screen);
        Driver.Step(2);
      }
      Driver.TakeLog();
      Logger->TakeLines();
      Audio.Take();
      Server.AnswerAll();
      Server.TakeRequests();
    }
  };
  Server.On("api/idle/preview");
  comeBack(1000);  // the recording audio device keeps the last 1000 sounds
  const int64_t before = ProcessUse::Measure().HeapKilobytes;
  comeBack(1000);
  EXPECT_LT(ProcessUse::Measure().HeapKilobytes - before, 100);
}

TEST_F(HomeScreenTest, TheIdleChestFills) {
  LogIn("{Id: 1}");
  const auto now = Services.ProjectedServerTime()->GetTimeSeconds();
  const std::pair<double, std::string> stages[] = {
      {0, "chest_1"}, {3.7, "chest_2"}, {7.3, "chest_3"}, {10.9, "chest_4"}, {20, "chest_4"}};
  for (const auto& [hours, picture] : stages) {
    Receive<Tables::IdleRewards>(
        "{LastCollectTs: " + std::to_string(now - std::lround(hours * 3600)) + "}");
    Driver.Step(2);
    EXPECT_THAT(Driver.Dump(), testing::HasSubstr("[" + picture + "]")) << hours;
    EXPECT_EQ(Driver.IsSeen("Chest/Full/Mark"), picture == "chest_4") << hours;
  }
}

TEST_F(HomeScreenTest, AQuestOpensTheChestHoweverScreensAreHidden) {
  Server.On("api/idle/preview");
  Server.On("api/rankings/get");
  for (const char* const settings : {"{}", "{PreserveScreensAndroidHd: \"MainScreen\"}"}) {
    Receive<Tables::GameSettings>(settings);
    Open(PanelType::Quests);
    Open(NavigateToQuestPlaceConfig{MainScreenType::Home, Tables::QuestPlace::IdleRewardsPopup});
    Server.AnswerAll();
    EXPECT_TRUE(Screens().IsVisible(PanelType::IdleRewardsPopup)) << settings;
    Screens().HidePanel(PanelType::IdleRewardsPopup);
  }
}

// Each improvement has a row, and no row covers another one.
TEST_F(HomeScreenTest, ANewLevelShowsHowTheIncomeRises) {
  Receive<Tables::GameSettings>("{PreserveScreensAndroidHd: \"MainScreen\"}");
  ReceiveSample<Tables::StaticItems>();
  ReceiveSample<Tables::StaticLevels>();
  ReceiveSample<Tables::StaticLevelTiers>();
  const auto income = [](const char* rates, int minutesPerHero) {
    return Base::Format(
        "{{ResourceItemsId: [2, 3, 5, 4], ResourceItemsAmount: [0, 0, 0, 0], "
        "ResourceItemsPerMin: [{0}], MinutesPerHero: {1}}}",
        rates, minutesPerHero);
  };
  const auto answer = [&](const std::string& table) {
    Server.On("api/idle/preview", {AnsweringCommunicator::Written<Tables::IdleRewards>(table)});
  };
  answer(income("1, 2, 0.1, 0", 720));
  LogIn("{Id: 1, NoCampaign: 10}");
  Driver.Step(2);
  Server.AnswerAll();
  answer(income("1.5, 2.5, 0.2, 1", 360));
  Open(PanelType::MailBox);
  Receive<Tables::Player>("{Id: 1, NoCampaign: 11}");
  Server.AnswerAll();
  Driver.PressBack();
  const std::string row = "NewIncome/Rows";
  ASSERT_TRUE(Driver.RunUntil([&] { return Driver.IsSeen(row + "[4]"); })) << Driver.Dump();
  Driver.Picture("home_new_income.png");
  EXPECT_EQ(Driver.TextOf(row + "[0]"), "+60 +90/h");
  EXPECT_EQ(Driver.TextOf(row + "[1]"), "+120 +150/h");
  EXPECT_EQ(Driver.TextOf(row + "[2]"), "+6 +12/h");
  EXPECT_EQ(Driver.TextOf(row + "[3]"), "Heroes in 12 hours: 2");
  EXPECT_EQ(Driver.TextOf(row + "[4]"), "Camp chest: tier 2!");
  const auto height = [&](int i) {
    return Driver.Find(row + "[" + std::to_string(i) + "]")->Transform().Position().Y;
  };
  Driver.Advance(0.6);
  EXPECT_GT(height(1) - height(0), 30);
  EXPECT_GT(height(2) - height(1), 30);
}

TEST_F(HomeScreenTest, AfterARefusalTheChestStaysFullAndCanBeClosed) {
  ReceiveSample<Tables::StaticItems>();
  LogIn("{Id: 1}");
  const auto now = Services.ProjectedServerTime()->GetTimeSeconds();
  Receive<Tables::IdleRewards>(
      "{LastCollectTs: " + std::to_string(now - 20 * 3600) +
      ", NextRefreshTs: 4102444800, ResourceItemsId: [2, 3], "
      "ResourceItemsAmount: [50, 0], ResourceItemsPerMin: [0.5, 0], MinutesPerHero: 720}");
  Open(PanelType::IdleRewardsPopup);
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(Driver.TextOf("IdleRewardsPopup/Time"), "12 h 0 min")
      << "the time stops when the chest is full";
  EXPECT_THAT(Driver.TextOf("IdleRewardsPopup/Income1"), testing::HasSubstr("30"));
  EXPECT_EQ(Driver.TextOf("IdleRewardsPopup/Income2"), "+0/h");
  EXPECT_THAT(Driver.TextOf("IdleRewardsPopup/Heroes/Amount"), testing::HasSubstr("1"));
  Driver.PressBack();
  Driver.Step(2);
  EXPECT_TRUE(Screens().IsVisible(PanelType::IdleRewardsPopup))
      << "a chest with rewards can only be closed by collecting";

  Server.Refuse("api/idle/collect");
  Server.TakeRequests();
  for (int i = 0; i < 2; ++i) {
    ASSERT_TRUE(Driver.Tap("IdleRewardsPopup/Collect"));
    Driver.Tap("IdleRewardsPopup/Collect");  // a second tap before the answer
    Server.AnswerAll();
    ASSERT_TRUE(Driver.RunUntilIdle());
    EXPECT_TRUE(Screens().IsVisible(PanelType::IdleRewardsPopup));
    EXPECT_THAT(Server.TakeRequests(), testing::ElementsAre("api/idle/collect"));
  }
  Driver.PressBack();
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Screens().IsVisible(PanelType::IdleRewardsPopup))
      << "after a refusal the popup can be closed";
  Receive<Tables::PlayerItemRef>("{Id: 2, ItemTpl: 2, Amount: 70}");
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(Driver.TextOf("TopMenu/Gold"), "70")
      << "no reward is flying, so the counter is updated at once";
  EXPECT_TRUE(QuestBannersCome());
}

TEST_F(HomeScreenTest, EventsStandInTwoColumns) {
  LogIn("{Id: 1, NoCampaign: 5}");
  const auto receive = [this](int count) {
    std::string events;
    for (int i = 1; i <= count; ++i)
      events += "{Id: " + std::to_string(i) + ", Type: Spin, EndTs: 4102444800}, ";
    Receive<Tables::StaticEvents>("{Collection: [" + events + "]}");
    for (int i = 1; i <= count; ++i) {
      const std::string id = std::to_string(i);
      Receive<Tables::PlayerEventRef>("{Id: " + id + ", EventId: " + id + "}");
    }
    Driver.Step(2);
  };
  EXPECT_FALSE(Driver.IsSeen("Events/Near/Cards"));
  receive(2);
  EXPECT_EQ(Driver.ListOf("Events/Near/Cards").size(), 2U) << Driver.Dump();
  EXPECT_FALSE(Driver.IsSeen("Events/Far/Cards"));
  receive(5);
  EXPECT_EQ(Driver.ListOf("Events/Near/Cards").size(), 2U);
  EXPECT_EQ(Driver.ListOf("Events/Far/Cards").size(), 3U);
  receive(14);
  EXPECT_TRUE(Driver.Tap("Events/Far/Cards/EventGridCollectionSlot[11]"))
      << "no offer covers the events";
}

TEST_F(HomeScreenTest, AHeroSpeaksWhenHisFaceIsTapped) {
  ShowTeam();
  ASSERT_TRUE(Driver.RunUntilIdle());
  for (const int i : {0, 4}) {
    const auto& hero = Driver.Find(Base::Format("Team/Heroes[{0}]", i))->Transform();
    const Platform::Vector3 face = hero.ToWorld({0, 200, 0});
    Audio.Take();
    Driver.TapAt(Platform::Camera::Main().WorldToScreenPoint(face).Flat());
    EXPECT_THAT(Audio.Take(), testing::Contains(testing::StartsWith("Play"))) << i;
  }
}

TEST_F(HomeScreenTest, HeroesSpeakNowAndThen) {
  ShowTeam();
  const auto speakers = [this] {
    std::vector<int> speakers;
    for (int i = 0; i < 5; ++i) {
      if (Driver.IsSeen(Base::Format("Team/Heroes[{0}]/Cloud/Text", i))) speakers.push_back(i);
    }
    return speakers;
  };
  // The speech bubble of hero 106 must never appear, since he isn't in the team.
  const auto words = Sample<Tables::StaticHomeComicClouds>().Collection()[0]->TranslatedText();
  Receive<Tables::StaticHomeComicClouds>(
      Base::Format("{{Collection: [{{Id: 1, HeroId: 106, TranslatedText: {0}}}, "
                   "{{Id: 2, HeroId: 101, TranslatedText: {0}}}]}}",
                   words));
  for (int i = 0; i < 2; ++i) {
    ASSERT_TRUE(Driver.RunUntil([&] { return !speakers().empty(); }, 60));
    EXPECT_EQ(speakers(), std::vector{4}) << "the last object shows the first hero of the team";
    Driver.Advance(2);
    Driver.Picture("home_words.png");
    const auto& team = *Driver.Find("Team")->Transform().AsRectangle();
    const auto& cloud = *Driver.Find("Team/Heroes[4]/Cloud")->Transform().AsRectangle();
    EXPECT_GT(cloud.BoundsIn(team).X, team.Rect().X)
        << "the speech bubble stays inside the team's area";
    const auto& tail = *Driver.Find("Team/Heroes[4]/Cloud/Tail")->Transform().AsRectangle();
    const auto& hero = Driver.Find("Team/Heroes[4]")->Transform();
    EXPECT_LT(std::abs(tail.BoundsIn(hero).Center().X), 30)
        << "the speech bubble points at its hero";
    ASSERT_TRUE(Driver.RunUntil([&] { return speakers().empty(); }, 10));
  }
  Receive<Tables::GameSettings>("{HomeComicCloudShowDurationTime: 1}");
  EXPECT_FALSE(Driver.RunUntil([&] { return !speakers().empty(); }, 10))
      << "there is a pause before the next hero speaks";
}

TEST_F(HomeScreenTest, TheBeginnerOfferIsShownUntilItIsBought) {
  Receive<Tables::StaticOffers>(R"({Collection: [{Id: 4, Type: Beginner, BuyLimit: 1}]})");
  LogIn("{Id: 1, NoCampaign: 5}");
  Driver.Step(2);
  EXPECT_FALSE(Driver.IsSeen("Events/Beginner"));
  Receive<Tables::PlayerOfferRef>("{Id: 10, Offer: 4}");
  Driver.Step(2);
  Driver.Picture("home_beginner.png");
  EXPECT_TRUE(Driver.IsSeen("Events/Beginner/Badge/Disc"));
  ASSERT_TRUE(Driver.Tap("Events/Beginner")) << Driver.Dump();
  Driver.Step(2);
  EXPECT_TRUE(Screens().IsVisible(PanelType::OfferInstancePopup));
  Screens().HidePanel(PanelType::OfferInstancePopup);
  Services.SeenBadges()->SetHomeOfferAsSeen(10);
  Driver.Step(2);
  EXPECT_FALSE(Driver.IsSeen("Events/Beginner/Badge/Disc"))
      << "the player has already seen the offer";
  Receive<Tables::PlayerOfferRef>("{Id: 10, Offer: 4, Count: 1}");
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Driver.IsSeen("Events/Beginner"));
}

TEST_F(HomeScreenTest, TheExploreTabLeadsToEachPlace) {
  const std::pair<std::string, PanelType> ways[] = {{"Tower", PanelType::TowerPanel},
                                                    {"Portal", PanelType::Portal},
                                                    {"Arena", PanelType::ArenaRanking},
                                                    {"Missions", PanelType::Missions}};
  LogIn("{Id: 1, NoCampaign: 30}");
  for (const auto& [name, screen] : ways) {
    Open(MainScreenTabToOpenSetupConfig{MainScreenType::Explore});
    Driver.Picture("explore.png");
    ASSERT_TRUE(Driver.Tap("ExploreScreenPanel/" + name)) << Driver.Dump();
    Driver.Step(2);
    EXPECT_TRUE(Screens().IsVisible(screen)) << name;
  }
}

}  // namespace
}  // namespace Brannick::Ui
