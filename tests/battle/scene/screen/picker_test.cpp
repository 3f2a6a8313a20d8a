// The choice of a team before the fight.
#include <gmock/gmock.h>

#include "base/format.h"
#include "battle/scene/players/player_heroes.h"
#include "battle/scene/players/player_heroes_inventory.h"
#include "battle/setup/records/battle_game_config.h"
#include "data/tables/player/battle_setup.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/player.h"
#include "data/tables/static/game_settings.h"
#include "framework/services/analytics/analytics_container.h"
#include "framework/services/analytics/analytics_event.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "platform/scene/game_object.h"
#include "tests/support/battle_scene/battle_screen.h"

namespace Brannick::BattleScene {
namespace {

using Tables::LevelType;
using testing::ElementsAre;
using testing::HasSubstr;

// Runs the battle screen in its state before the fight, where the player puts together a team,
// against a scripted server. Begin fills the player's data, scripts the answers for team edits and
// battle starts, and opens the screen. The tests then tap and drag through Driver, let time pass,
// and compare the team in DataRoot with the requests that Server has collected. Requests stay
// pending until AnswerAll, so a test can look at the state between a request and its answer.
struct PickerTest : BattleScreen {
  // Heroes get the ids 1 to heroes, and the first inTeam of them stand at the position equal to
  // their id; position 0 means not in the team. _hasReRoll must be set before this call, since it
  // is read here.
  void Begin(int heroes, int inTeam, int capacity, LevelType type = LevelType::Campaign,
             uint16_t levelNo = 1) {
    for (int id = 1; id <= heroes; ++id) {
      const int position = id <= inTeam ? id : 0;
      // The doubled braces are literal ones. Hero 3 in a team of 3 becomes template 104 with 4
      // stars and positions [3,0,3,3]. Templates repeat after 12 heroes, so hero 13 has the same
      // one as hero 1.
      Store<Tables::PlayerHeroRef>(Base::Format(
          "{{Id: {0}, HeroTpl: {3}, Stars: {1}, SkillLevel: 1, TeamPositions: [{2},0,{2},{2}]}}",
          id, 1 + id % 5, position, 101 + id % 12));
    }
    LogIn(Base::Format("{{Id: 1, TeamLevel: 9, HeroesCapacity: {0}}}", capacity));
    auto battle = SampleBattle();
    if (type == LevelType::PvP) {  // in the arena, the enemies are heroes
      for (size_t i = 0; i < battle.Defenders.size(); ++i) {
        // The ids come from the same range, 101 to 112, as the templates of the player's heroes.
        battle.Defenders[i]->HeroId = static_cast<uint16_t>(101 + i % 12);
        battle.Defenders[i]->EnemyId = 0;
      }
    }
    const auto setup = BytesOf(battle);
    EXPECT_TRUE(DataRoot.Store(Tables::BattleSetup::TypeName, setup));
    Server.On("api/heroes/teamedit");
    // The bytes are captured by value, because the handler is called after Begin has returned.
    Server.On("api/campaign/battlebegin", [setup](const auto&) {
      return AnsweringCommunicator::Tables{{std::string(Tables::BattleSetup::TypeName), setup}};
    });
    const auto kind = Battles.GetBattleConfig(type);
    auto config = kind->CreateBattleConfig(levelNo, false, true);
    if (_hasReRoll) config->ReRollRequest = kind->GetBattleStartRequestProvider(levelNo, true);
    Open(std::move(config));
    Driver.Advance(2);
    Panel = Driver.Find("BattlePanel")->Get<BattlePanel>();
    // Drops the requests made while opening, so that a test sees just those it causes itself.
    Server.TakeRequests();
  }
  // The row always has the id 900, so a second call writes to the same row instead of adding
  // another stack.
  void Own(uint32_t item, uint32_t amount) {
    Store<Tables::PlayerItemRef>(
        Base::Format("{{Id: 900, ItemTpl: {0}, Amount: {1}}}", item, amount));
    Notify();
  }
  // Instance ids in slot order, with 0 for an empty slot, so gaps in the team stay visible to the
  // tests.
  std::vector<uint64_t> Team() {
    std::vector<uint64_t> ids;
    for (const auto& place : DataRoot.HeroesTeams().GetTeam(1).Slots())
      ids.push_back(place.HasHero() ? *place.Hero()->InstanceId() : 0);
    return ids;
  }
  // The way is relative to the pressed slot. The finger rests for half a second before it moves,
  // and the short wait at the end lets the release take effect before the team is read.
  void DragFrom(int slot, Platform::Vector2 way) {
    EXPECT_TRUE(Driver.Press(Base::Format("Heroes/Slots[{0}]", slot)));
    Driver.Advance(0.5);
    Driver.MoveBy(way);
    Driver.Release();
    Driver.Advance(0.1);
  }

  bool _hasReRoll = false;
  std::vector<uint64_t> _awaitedFiles;
  Ostrel::Vantic::Assets::TestAssets _slowFiles;
};

TEST_F(PickerTest, ThePlayerChangesHisTeam) {
  Begin(12, 3, 14);
  // The first three slots are taken, so the tapped hero lands at index 3. His id must be above 3,
  // since heroes 1 to 3 are already in the team.
  ASSERT_TRUE(Driver.Tap("Picker/HeroSlotSelectableGridCollectionSlot[0]"));
  const uint64_t added = Team()[3];
  EXPECT_GT(added, 3);
  Driver.Advance(2);
  Driver.Picture("picker.png");
  EXPECT_THAT(Driver.TextOf("LevelName"), testing::EndsWith("1"));

  ASSERT_TRUE(Driver.Tap("Heroes/Slots[1]"));
  EXPECT_THAT(Team(), ElementsAre(1, 0, 3, added, 0));
  // 370 to the right carries hero 1 from index 0 to index 3, and 250 to the left later carries him
  // from index 3 back to index 1. The heroes he passes shift by one towards the slot he left.
  DragFrom(0, {370, 0});
  EXPECT_THAT(Team(), ElementsAre(0, 3, added, 1, 0)) << "the heroes in between move up";
  DragFrom(3, {-250, 0});
  EXPECT_THAT(Team(), ElementsAre(0, 1, 3, added, 0));
  // Leaving the row vertically removes the hero. His slot stays empty, and nobody moves up.
  DragFrom(2, {0, -300});
  EXPECT_THAT(Team(), ElementsAre(0, 1, 0, added, 0)) << "the hero was dragged out of the team";

  ASSERT_TRUE(Driver.Tap("Foot/Back"));
  // No request was taken since Begin, so this also proves that the five edits were not sent one by
  // one but together on leaving.
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("api/heroes/teamedit")));
}

TEST_F(PickerTest, ANewHeroTakesTheSlotOfADeletedOne) {
  Begin(12, 5, 14);
  // The deletion arrives as server data while the picker is open. It empties index 2, and the next
  // chosen hero fills that gap, not the end of the row.
  Receive<Tables::PlayerHeroRef>("{Id: 3, IsDeleted: true}");
  Driver.Advance(0.5);
  ASSERT_TRUE(Driver.Tap("Picker/HeroSlotSelectableGridCollectionSlot[1]"));
  EXPECT_THAT(Team(), ElementsAre(1, 2, testing::Gt(5), 4, 5));
}

TEST_F(PickerTest, AFightIsRequestedOnceAndAgainAfterARefusal) {
  Begin(4, 3, 14);
  // The server answers with other data, but without a battle.
  Server.On("api/campaign/battlebegin",
            {Server.Written<Tables::PlayerHeroRef>("{Id: 900, HeroTpl: 101, Stars: 1}")});
  ASSERT_TRUE(Driver.Tap("Foot/Fight"));
  Server.AnswerAll();
  // The answer's hero was taken over although no battle came with it: four heroes from Begin and
  // the new one make 5.
  EXPECT_EQ(Driver.TextOf("Picker/Capacity"), "Heroes 5/14");
  Server.TakeRequests();
  Driver.Advance(3);
  Server.Refuse("api/campaign/battlebegin");
  ASSERT_TRUE(Driver.Tap("Foot/Fight"));
  // The result is not checked, because the button may refuse a second tap while the first request
  // is pending. What counts is that one request goes out.
  Driver.Tap("Foot/Fight");
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("api/campaign/battlebegin")))
      << "the team is unchanged, so only the battle is requested";
  Server.AnswerAll();
  Driver.Advance(3);
  EXPECT_TRUE(Controller().IsInPreBattle());
  // After the refusal the button has to work again, so this tap must send a new request.
  Driver.Tap("Foot/Fight");
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("api/campaign/battlebegin")));
  Server.AnswerAll();
  EXPECT_TRUE(QuestBannersCome());
}

TEST_F(PickerTest, EachFightIsReportedAsOneVisit) {
  // Keeps the text of battle events and drops all others, so unrelated events can't disturb the
  // count.
  struct Visits final : Ostrel::Analytics::IAnalyticsService {
    void Initialize() override {}
    void SendEvent(const Ostrel::Analytics::AnalyticsEvent& event) override {
      const std::string text = event.ToString();
      if (text.find("Battle_") != std::string::npos) All.push_back(text);
    }
    void SendPurchaseEvent(const Ostrel::Analytics::AnalyticsPurchaseEvent&) override {}
    std::vector<std::string> All;
  } visits;
  // Set before Begin, so that an event sent while the picker opens would be caught too. The next
  // check demands that there is none: the visit is reported when the fight starts.
  Services.SetAnalytics(&visits);
  Begin(4, 3, 14);
  EXPECT_THAT(visits.All, ElementsAre());
  ASSERT_TRUE(Driver.Tap("Foot/Fight"));
  Server.AnswerAll();
  Driver.Advance(3);
  ASSERT_FALSE(Controller().IsInPreBattle());
  EXPECT_THAT(visits.All, ElementsAre(HasSubstr("Battle_Campaign")));
}

TEST_F(PickerTest, TheTeamGoesToItsPlacesInTheFight) {
  Begin(4, 3, 14);
  const auto scale = [this](std::string_view part) {
    return Driver.Find("Heroes/Slots[0]/" + std::string(part))->Transform().LocalScale().Y;
  };
  const auto height = [this] { return Driver.Find("Heroes/Slots[0]")->Transform().Position().Y; };
  const float before = height();
  EXPECT_EQ(scale("Place"), 1);
  // Notes each requested file and returns null, which leaves the loading unfinished until the
  // files are set below.
  _slowFiles.FindBy([this](uint64_t file) {
    _awaitedFiles.push_back(file);
    return nullptr;
  });
  auto* const files = Services.AssetsLoader();
  // Exchanged only after Begin, so the picker itself has opened with the usual loader, which is
  // put back later.
  Services.SetAssetsLoader(&_slowFiles.Loader);
  ASSERT_TRUE(Driver.Tap("Foot/Fight"));
  Server.AnswerAll();
  // Both taps hit their targets, but the fight has already been requested, so no other panel may
  // open on top of the battle.
  for (const char* const tooLate : {"Heroes/Hint[0]", "Foot/Upgrade"})
    EXPECT_TRUE(Driver.Tap(tooLate));
  Driver.Advance(2);
  EXPECT_EQ(Screens().GetTopMostPanel()->Type(), PanelType::Battle);
  EXPECT_TRUE(Screens().InputBlocker()->IsBlocking()) << "input is blocked while the figures load";
  EXPECT_FALSE(Controller().BattleLoaded());
  // Ends the wait for each noted file, without giving it any content.
  for (const uint64_t file : _awaitedFiles)
    _slowFiles.Set(file, nullptr);
  Services.SetAssetsLoader(files);
  EXPECT_TRUE(Driver.RunUntil([&] { return scale("Place") < 0.7F; }, 1))
      << "the place shrinks, since battles don't show it";
  EXPECT_EQ(scale("Card/Facts"), 1) << "the cards stay until the bars are visible";
  Driver.Advance(3);
  EXPECT_TRUE(Controller().BattleLoaded());
  EXPECT_LT(height(), before);
  EXPECT_FALSE(Driver.IsSeen("Picker"));
  Compare();
}

TEST_F(PickerTest, ThePlayerCanLeaveAlthoughHisTeamWasRefused) {
  Begin(4, 3, 14);
  Server.Refuse("api/heroes/teamedit");
  // Takes hero 1 out of the team locally. The server refuses the change, so at the end he must be
  // back in slot 0.
  ASSERT_TRUE(Driver.Tap("Heroes/Slots[0]"));
  ASSERT_TRUE(Driver.Tap("Heroes/Hint[0]"));
  Server.AnswerAll();
  Driver.Advance(1);
  EXPECT_TRUE(Screens().IsVisible(PanelType::HeroInstanceDetails));
  Driver.PressBack();
  Driver.Advance(1);
  // The first press closes the hero's details, and this one leaves the battle screen.
  Driver.PressBack();
  Driver.Step(2);
  Server.AnswerAll();
  Driver.Advance(3);
  EXPECT_FALSE(Screens().IsVisible(PanelType::Battle));
  EXPECT_THAT(Team(), ElementsAre(1, 2, 3, 0, 0)) << "the server's team is shown again";
}

TEST_F(PickerTest, HeroesWhoMayNotFightLeaveTheTeam) {
  // Begin gives teams 1 and 3 the same heroes. The tower takes its heroes from team 3, so the
  // untouched team 1 shows below who stood in each slot.
  Begin(24, 5, 30, LevelType::GhostTower, 3);  // floor 3 has no red tiles
  auto& teams = DataRoot.HeroesTeams();
  int left = 0;
  for (size_t i = 0; i < 5; ++i) {
    const auto hero = teams.GetTeam(1).Slots()[i].Hero();
    const bool isRed = hero->Template()->Data().Color() == Tables::HeroColor::Red;
    EXPECT_EQ(teams.GetTeam(3).Slots()[i].Hero(), isRed ? nullptr : hero);
    left += isRed;
  }
  // Without a red hero in the team, the loop above would pass without having tested anything.
  EXPECT_GT(left, 0);
  Controller().OnHide();
  EXPECT_EQ(teams.GetTeam(3).GetHeroesCountInTeam(), 5) << "other screens see the whole team";
  Controller().ResumeBattle();
  // The heroes are taken out again on return. With one red hero, the count goes from 5 to 4.
  EXPECT_EQ(teams.GetTeam(3).GetHeroesCountInTeam(), 5 - left);

  Server.Refuse("api/heroes/teamedit");
  ASSERT_TRUE(Driver.Tap("Foot/Fight"));
  // The shortened team differs from the one the server knows, so it is sent before the battle is
  // requested. In the tests with an unchanged team, the battle request comes at once.
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("api/heroes/teamedit")));
  Server.AnswerAll();
  Driver.Advance(3);
  ASSERT_TRUE(Driver.Tap("Foot/Back"));
  EXPECT_THAT(Server.TakeRequests(), ElementsAre())
      << "the player has changed nothing, so nothing is sent";
  Driver.Advance(1);
  EXPECT_EQ(teams.GetTeam(3).GetHeroesCountInTeam(), 5);
}

TEST_F(PickerTest, AnArenaFightCostsEnergy) {
  Begin(4, 3, 14, LevelType::PvP);
  Driver.Picture("picker_arena.png");
  EXPECT_EQ(Driver.TextOf("Foot/Fight"), "Fight [arena_energy]1");
  ASSERT_TRUE(Driver.Tap("Foot/Fight"));
  Driver.Advance(0.5);
  EXPECT_THAT(Driver.Dump(), HasSubstr("Not enough arena energy."));
  EXPECT_THAT(Server.TakeRequests(), ElementsAre());
  // One unit is exactly the price shown on the button, so this also checks the boundary.
  Own(DataRoot.GameSettings().PvPCurrencyItemId(), 1);
  Driver.Advance(3);
  ASSERT_TRUE(Driver.Tap("Foot/Fight"));
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("api/campaign/battlebegin")));
}

// The player can pay for other opponents. No layout shows a button for this, so the test calls the
// button's function.
TEST_F(PickerTest, OpponentsCanBeExchanged) {
  _hasReRoll = true;
  Begin(4, 3, 14);
  EXPECT_FALSE(Driver.IsSeen("ReRoll/Button"));
  auto& picker = *Controller().FindPart<VanticPlayerHeroesInventory>();
  picker.OnReRollButtonPressed();
  Driver.Advance(0.5);
  EXPECT_THAT(Driver.Dump(), HasSubstr("You can’t afford this yet."));
  Own(DataRoot.GameSettings().ItemPvpRerollCurrencyId(), 1);
  Driver.Advance(3);
  const auto before = Controller().Config();
  // Changing the team forces the edit to be sent first. Each round of the loop below sees a single
  // request, so the new battle is requested only after the team was answered.
  ASSERT_TRUE(Driver.Tap("Heroes/Slots[0]"));
  picker.OnReRollButtonPressed();
  for (const char* const request : {"api/heroes/teamedit", "api/campaign/battlebegin"}) {
    EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr(request)));
    Server.AnswerAll();
    Driver.Step(2);
  }
  // The exchange brings a new configuration but does not start the fight.
  EXPECT_NE(Controller().Config(), before);
  EXPECT_TRUE(Controller().IsInPreBattle());
}

TEST_F(PickerTest, AnEmptyTeamCannotFight) {
  // With inTeam 0, each hero gets position 0 and all slots stay empty.
  Begin(3, 0, 14);
  ASSERT_TRUE(Driver.Tap("Foot/Fight"));
  Driver.Advance(0.5);
  EXPECT_THAT(Driver.Dump(), HasSubstr("Your team is empty."));
  EXPECT_THAT(Server.TakeRequests(), ElementsAre());
}

// The highlighted tile is outside of the previous fight's board, which was smaller.
TEST_F(PickerTest, ATutorialCanHighlightTilesBeforeTheFight) {
  Fight(1, 3);
  Begin(4, 3, 14, LevelType::Campaign, 7);
  // Nothing is checked afterwards; the test passes if the call returns without a crash.
  Controller().HighlightTiles(7, 6);
}

TEST_F(PickerTest, AFullDeckCausesAWarningBeforeTheFight) {
  // Four heroes with a capacity of 4 fill the deck. The other tests leave room, so the warning
  // does not get in their way.
  Begin(4, 3, 4);
  ASSERT_TRUE(Driver.Tap("Foot/Fight"));
  Driver.Advance(0.5);
  EXPECT_TRUE(Screens().IsVisible(PanelType::FullDeckPopup));
  EXPECT_THAT(Server.TakeRequests(), ElementsAre());
}

}  // namespace
}  // namespace Brannick::BattleScene
