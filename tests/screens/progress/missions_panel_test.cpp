/*
 * Tests the missions panel, the details popup where a squad is put together, and the selector that
 * fills the squad. The fixture stores five missions in different states, 24 heroes and 500 gems,
 * and tests then tap cards and compare the requests. Cards are addressed by their place in the
 * list, which puts finished missions first, then started ones, then new ones, while requests carry
 * the id of the player's record. Time matters in many tests: a mission that ends makes the client
 * ask for the list again.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <chrono>
#include <set>

#include "base/format.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/player.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/missions.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/missions/missions.h"
#include "model/records/mission_requirements.h"
#include "platform/device/host.h"
#include "platform/ui/button.h"
#include "platform/ui/input.h"
#include "screens/progress/mission_details.h"
#include "tests/support/app/screen_test.h"
#include "ui/cards/heroes/hero_slots.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class MissionsPanelTest : public ScreenTest {
 protected:
  MissionsPanelTest() {
    ReceiveSample<Tables::StaticItems>();
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticHeroExps>();
    ReceiveSample<Tables::StaticMissions>();
    ReceiveSample<Tables::StaticMissionSettings>();
    ReceiveSample<Tables::StaticSettingsClassNames>();
    const auto now = static_cast<int64_t>(Services.ProjectedServerTime()->Now());
    // Become the records 1 to 5, in this order. Record 3 is also locked. In the list, record 4
    // comes first as finished, then 2 as started, then 1 as the first of the new ones.
    const char* const states[] = {"New", "Started", "New", "Finished", "New"};
    uint64_t id = 0;
    for (const auto& mission : Sample<Tables::StaticMissions>().Collection()) {
      // The sample may hold more missions than there are states, and states must not be read past
      // its end.
      if (id == std::size(states)) break;
      Store<Tables::PlayerMissionRef>(
          Base::Format("{{Id: {0}, MissionId: {1}, Status: {2}, MissionEndTs: {3}, IsLocked: {4}}}",
                       id + 1, mission.Id(), states[id], now + 600, id == 2 ? "true" : "false"));
      ++id;
    }
    int hero = 0;
    for (const auto& row : Sample<Tables::StaticHeroes>().Collection()) {
      if (++hero > 24) break;
      // Stars run through 1 to 5: hero 1 gets 2, hero 4 gets 5 and hero 5 gets 1. Hero 3 is away
      // on mission 2, so the squads are filled from a list in which not everyone is free.
      Store<Tables::PlayerHeroRef>(
          Base::Format("{{Id: {0}, HeroTpl: {1}, Stars: {2}, SkillLevel: 1, MissionRefId: {3}}}",
                       hero, row.Id(), 1 + hero % 5, hero == 3 ? 2 : 0));
    }
    Store<Tables::PlayerItemRef>(
        Base::Format("{{Id: 1, ItemTpl: {0}, Amount: 500}}", DataRoot.GameSettings().ItemGemsId()));
    Notify();
    // 20,000 seconds are a little more than five and a half hours, which the countdown test relies
    // on.
    LogIn(Base::Format("{{Id: 1, NoCampaign: 20, NextDailyJobsTs: {0}}}", now + 20'000));
  }
  void OpenMissions() {
    Open(PanelType::Missions);
    EXPECT_TRUE(Driver.RunUntilIdle());
  }
};

TEST_F(MissionsPanelTest, MissionsCanBeClaimedLockedSkippedAndRefreshed) {
  Open(PanelType::Missions);
  Driver.Step(10);
  Driver.Picture("missions.png");
  EXPECT_EQ(Driver.TextOf("MissionCard[0]/Action"), "Claim") << "finished missions come first";
  Server.On("api/missions/claim", {AnsweringCommunicator::Written<Tables::Rewards>("{}")});
  EXPECT_TRUE(Driver.Tap("MissionCard[0]/Action"));
  Server.AnswerAll();
  Driver.Step(30);
  EXPECT_TRUE(Screens().IsVisible(PanelType::RewardsPopup));
  Driver.PressBack();
  Driver.Step(30);
  // The id is that of the player's record, 4, and not the MissionId of the static table.
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/missions/claim mission_id=4"));

  Server.On("api/missions/lock");
  // The claim's answer held no mission, so record 4 is still the first card, and the cards 1 and 2
  // are still the records 2 and 1.
  EXPECT_TRUE(Driver.Tap("MissionCard[2]/Lock"));
  Server.AnswerAll();
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/missions/lock mission_id=1&set=1"));

  Server.On("api/missions/skip");
  // The second card is the started mission, and its action is to skip the rest of the time. This
  // costs gems, so a confirmation comes first.
  EXPECT_TRUE(Driver.Tap("MissionCard[1]/Action"));
  Driver.Step(30);
  EXPECT_TRUE(Driver.Tap("ConfirmationPopup/Right"));
  Server.AnswerAll();
  Driver.Step(30);
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/missions/skip mission_id=2"));

  Server.On("api/missions/refresh");
  EXPECT_TRUE(Driver.Tap("Pages/Missions/Refresh"));
  Driver.Step(30);
  EXPECT_TRUE(Driver.Tap("ConfirmationPopup/Left"));
  Server.AnswerAll();
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/missions/refresh"));
  // All missions of the fixture end after 600 seconds. The clock jumps just past this without
  // drawing a frame, and the next Advance lets the panel notice it.
  Platform::Host::Current().ManualClock().Sleep(std::chrono::seconds(601));
  Driver.Advance(1);
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/missions/get"))
      << "a mission has ended, so the list is requested again";
  Driver.Step(30);
  EXPECT_TRUE(Driver.Tap("Pages/Missions/Hint"));
  Driver.Step(30);
  Driver.Picture("mission_chances.png");
  Driver.TapAt({9, 9});  // a tap beside the tooltip closes it
  Driver.Step(30);
  EXPECT_TRUE(Driver.Tap("MissionsPanel/AddGems"));
  Driver.Step(30);
  EXPECT_FALSE(Screens().IsVisible(PanelType::Missions)) << "the shop has replaced the panel";
}

TEST_F(MissionsPanelTest, APriceThatThePlayerCannotPayIsGrey) {
  OpenMissions();
  const auto look = [this] {
    // The button is looked up anew on each call, because the list may have rebuilt its cards.
    return Driver.Find("MissionCard[1]/Action")->Get<Platform::Button>()->Look();
  };
  EXPECT_EQ(look(), Platform::ButtonLook::Gold);
  // Uses record 1 again, so the 500 gems become a single one while the panel is open.
  Receive<Tables::PlayerItemRef>(
      Base::Format("{{Id: 1, ItemTpl: {0}, Amount: 1}}", DataRoot.GameSettings().ItemGemsId()));
  Driver.Advance(1);
  EXPECT_EQ(look(), Platform::ButtonLook::Grey);
}

TEST_F(MissionsPanelTest, TheCountdownFollowsANewDay) {
  OpenMissions();
  EXPECT_THAT(Driver.TextOf("Pages/Missions/Time"), testing::StartsWith("5 h"));
  const auto now = static_cast<int64_t>(Services.ProjectedServerTime()->Now());
  Receive<Tables::Player>(
      Base::Format("{{Id: 1, NoCampaign: 20, NextDailyJobsTs: {0}}}", now + 80'000));
  // 80,000 seconds are 22 hours and 13 minutes. The text must follow the new time without the
  // panel being opened again.
  EXPECT_THAT(Driver.TextOf("Pages/Missions/Time"), testing::StartsWith("22 h"));
}

// The server may finish a mission a little later than the client expects. Until then, the client
// asks again after a pause.
TEST_F(MissionsPanelTest, FinishedMissionsAreRequestedTogetherAndWithPauses) {
  OpenMissions();
  const auto end = static_cast<int64_t>(Services.ProjectedServerTime()->Now()) + 5;
  const auto started = [&](int id) {
    return Base::Format("{{Id: {0}, MissionId: 1, Status: Started, MissionEndTs: {1}}}", id, end);
  };
  // Three missions end in the same second. One request must do for all of them.
  for (const int id : {2, 6, 7})
    Receive<Tables::PlayerMissionRef>(started(id));
  // The server keeps saying that mission 6 is started, with an end that has already passed. This
  // is the reply that could make a client ask again without a break.
  Server.On("api/missions/get",
            {AnsweringCommunicator::Written<Tables::PlayerMissionRef>(started(6))});
  // Answers before each frame, so a request is never held back by an earlier one and the pauses
  // are the client's own.
  Driver.BeforeFrame = [this] {
    if (Server.IsWaitingForResponse()) Server.AnswerNext();
  };
  Driver.Advance(10);
  // Five of the ten seconds lie after the end. Three requests fit pauses between them. One for
  // each mission and round, or one for each frame, would give more.
  EXPECT_EQ(Server.TakeRequests().size(), 3U);
}

TEST_F(MissionsPanelTest, AHigherRefreshPriceNeedsANewConfirmation) {
  Server.On("api/missions/refresh");
  OpenMissions();
  EXPECT_TRUE(Driver.Tap("Pages/Missions/Refresh"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  // A sixth mission raises the price while the confirmation is open, so the player has agreed to a
  // price that no longer holds.
  Receive<Tables::PlayerMissionRef>("{Id: 6, MissionId: 1, Status: New}");
  EXPECT_TRUE(Driver.Tap("ConfirmationPopup/Left"));
  // The second tap lands 0.2 seconds later on the same spot, where the new confirmation may
  // already show its button.
  Driver.Advance(0.2);
  Driver.TapAt(Platform::Input::Current().PointerPosition());
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Server.TakeRequests().empty()) << "a double tap must not confirm the higher price";
  // Without the sixth mission the price falls again. The player has been shown a higher one, so a
  // single tap is now enough.
  Receive<Tables::PlayerMissionRef>("{Id: 6, IsDeleted: true}");
  EXPECT_TRUE(Driver.Tap("ConfirmationPopup/Left"));
  EXPECT_EQ(Server.TakeRequests().size(), 1U) << "a lower price needs no new confirmation";
}

// Missions may have been removed from the tables since the player got them.
TEST_F(MissionsPanelTest, UnknownMissionsAreShownEmptyAndDoNoHarm) {
  // Removes the fixture's missions, so that the two unknown ones are the first cards.
  for (int id = 1; id <= 5; ++id)
    Receive<Tables::PlayerMissionRef>(Base::Format("{{Id: {0}, IsDeleted: true}}", id));
  for (const char* const mission :
       {"{Id: 8, MissionId: 60000, Status: Finished}", "{Id: 9, MissionId: 60001, Status: New}"})
    Receive<Tables::PlayerMissionRef>(mission);
  OpenMissions();
  Driver.Picture("missions_unknown.png");
  Server.On("api/missions/claim");
  EXPECT_TRUE(Driver.Tap("MissionCard[0]/Action"));
  Server.AnswerAll();
  // Claiming needs the player's record alone, so a mission without a static row can still be
  // cleared from the list.
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/missions/claim mission_id=8"));
  EXPECT_TRUE(Driver.Tap("MissionCard[1]/Action"));
  Driver.Step(30);
  EXPECT_TRUE(Screens().IsVisible(PanelType::MissionDetails));
}

TEST_F(MissionsPanelTest, MissionsCanHaveMoreStarsThanHeroes) {
  Receive<Tables::StaticMissions>("{Collection: [{Id: 951, Quality: 7, ReqHeroCount: 1}]}");
  OpenMissions();
  // Quality 7 gives seven stars, so the last one has index 6. Fewer stars would mean that the card
  // is limited to the range of the heroes.
  EXPECT_TRUE(Driver.IsSeen("MissionCard[2]/Stars/HeroStar[6]"));
  EXPECT_TRUE(Driver.Tap("MissionCard[2]/Action"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.IsSeen("MissionDetailsPopup/Stars/HeroStar[6]"));
}

// The least valuable heroes are picked, and those who don't help are left out.
TEST_F(MissionsPanelTest, PicksHeroesWhoMeetTheRequirements) {
  MissionHeroes all;
  for (const auto& [id, hero] : DataRoot.HeroesInventory().Data())
    all.push_back(hero);
  const auto isRed = [](const auto& hero) {
    return hero->Template()->Data().Color() == Tables::HeroColor::Red;
  };
  // Compares by stars through the projection. The list must not be empty, which the fixture's
  // heroes ensure.
  const auto fewestStars =
      std::ranges::min(all, {}, [](const auto& hero) { return hero->Stars(); });
  // Asks for a squad of the given size with at least so many red heroes. Returns whether the
  // requirement was met and leaves the chosen heroes in picked.
  const auto pick = [&](uint16_t amount, uint16_t reds, MissionHeroes& picked) {
    return MissionHeroesSelector(
               amount, all,
               {std::make_shared<Model::ColorMissionRequirement>(Tables::HeroColor::Red, reds)})
        .SelectHeroes(picked);
  };
  MissionHeroes picked;
  EXPECT_TRUE(pick(3, 2, picked));
  ASSERT_EQ(picked.size(), 3U);
  // Heroes who fulfil the requirement come first, from few stars to many. The third place has no
  // condition, so it goes to a hero with the fewest stars of all.
  EXPECT_TRUE(isRed(picked[0]) && isRed(picked[1]));
  EXPECT_LE(picked[0]->Stars(), picked[1]->Stars());
  // Compares stars and not heroes, because several heroes share the lowest number.
  EXPECT_EQ(picked[2]->Stars(), fewestStars->Stars());
  const auto reds = static_cast<uint16_t>(std::ranges::count_if(all, isRed));
  // One red hero more than the player owns, and one place beyond that. The selector fails but
  // still returns all red heroes. The three from the first call are still in picked, so the count
  // also shows that old contents don't add up.
  EXPECT_FALSE(pick(reds + 2, reds + 1, picked));
  EXPECT_EQ(picked.size(), reds) << "heroes who don't meet the requirements aren't picked";
  EXPECT_TRUE(std::ranges::all_of(picked, isRed));
}

TEST_F(MissionsPanelTest, FilteredHeroesLeaveTheSquad) {
  OpenMissions();
  EXPECT_TRUE(Driver.Tap("MissionCard[3]/Action"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("MissionDetailsPopup/Autofill"));
  // Waits until the screen is idle, then reads the names in the order of the slots. Empty slots
  // are skipped, so the size is the number of heroes in the squad.
  const auto members = [this] {
    EXPECT_TRUE(Driver.RunUntilIdle());
    std::vector<std::string> names;
    for (auto* const card :
         Driver.Find("Squad/Squad")->GetAllInChildren<HeroSlotSelectableGridCollectionSlot>())
      if (!card->Item()->IsEmpty()) names.push_back(card->Item()->HeroInstance->Template()->Name());
    return names;
  };
  const auto squad = members();
  ASSERT_FALSE(squad.empty());
  EXPECT_TRUE(Driver.Tap("Bar/Filter"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  // Counts the different colours among the heroes on offer. It doesn't wait by itself, unlike
  // members.
  const auto colors = [this] {
    std::set<Tables::HeroColor> shown;
    for (auto* const card :
         Driver.Find("All/LoopGrid")->GetAllInChildren<HeroSlotSelectableGridCollectionSlot>())
      shown.insert(card->Item()->HeroInstance->Template()->Data().Color());
    return shown.size();
  };
  // The first colour. Each tap switches this filter over, so the taps below come in pairs of on
  // and off.
  const std::string filter = "Colors/ColorFilterSlotSelectableGridCollectionSlot[0]";
  EXPECT_TRUE(Driver.Tap(filter));
  EXPECT_EQ(colors(), 1U);
  EXPECT_LT(members().size(), squad.size());
  EXPECT_TRUE(Driver.Tap("MissionDetailsPopup/Autofill"));
  EXPECT_LT(members().size(), squad.size()) << "only visible heroes are picked";
  EXPECT_TRUE(Driver.Tap(filter));
  EXPECT_TRUE(Driver.Tap("MissionDetailsPopup/Autofill"));
  // With the filter off, autofill must choose the same heroes in the same order as at the start.
  EXPECT_EQ(members(), squad);

  const std::string first = "Squad/Squad/HeroSlotSelectableGridCollectionSlot[0]";
  // The first tap on a hero starts the editing, and the second takes the hero out. The wait in
  // between is needed because the screen changes for the editing.
  EXPECT_TRUE(Driver.Tap(first));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap(first));
  EXPECT_EQ(members().size(), squad.size() - 1);
  // Going back ends the editing and discards its changes, so the full squad returns.
  Driver.PressBack();
  EXPECT_EQ(members(), squad);

  // A filter doesn't count as a change of the squad by the player.
  EXPECT_TRUE(Driver.Tap(first));
  EXPECT_TRUE(Driver.Tap(filter));
  EXPECT_LT(members().size(), squad.size());
  // The filter is still on here. Going back must restore the squad from before the editing,
  // including the heroes whom the filter hides.
  Driver.PressBack();
  EXPECT_EQ(members(), squad);
  // Still with the filter on: taking out one hero by hand must not also drop those who are hidden.
  EXPECT_TRUE(Driver.Tap(first));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap(first));
  EXPECT_EQ(members().size(), squad.size() - 1) << "only the tapped hero leaves the squad";
  Driver.PressBack();
  EXPECT_TRUE(Driver.Tap(filter));
  EXPECT_EQ(members(), squad);

  // If the filters hide all heroes, the squad stays as it is.
  EXPECT_TRUE(Driver.Tap("Colors/ColorFilterSlotSelectableGridCollectionSlot[4]"));
  const auto purple = members();
  EXPECT_EQ(purple.size(), 1U);
  // No hero has both this colour and this class. The list is empty and says so, but the squad must
  // not be emptied with it.
  EXPECT_TRUE(Driver.Tap("Classes/HeroClassFilterSlotSelectableGridCollectionSlot[1]"));
  EXPECT_EQ(members(), purple);
  EXPECT_TRUE(Driver.IsSeen("Squad/Nobody/Text"));
  EXPECT_TRUE(Driver.Tap(first));
  EXPECT_TRUE(Driver.RunUntilIdle());
  // The hero can't be seen in the list below, but the player can still take him out by hand.
  EXPECT_TRUE(Driver.Tap(first));
  EXPECT_THAT(members(), testing::IsEmpty());
  Driver.PressBack();
  EXPECT_EQ(members(), purple);
}

TEST_F(MissionsPanelTest, TheMissionsAreUpdatedWhenTheirTabOpens) {
  OpenMissions();
  // Opens the panel on its other tab, so the mission cards are hidden when the change arrives.
  Screens().Open(PanelType::Missions, {.Tab = PanelTab(1)});
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Driver.IsSeen("MissionCard[0]"));
  // Counts the cards from index 0 up to the first one that isn't seen.
  const auto count = [this] {
    int cards = 0;
    while (Driver.IsSeen(Base::Format("MissionCard[{0}]", cards)))
      ++cards;
    return cards;
  };
  // A claimed mission leaves the list, so four of the five cards remain once the tab is opened.
  Receive<Tables::PlayerMissionRef>("{Id: 4, MissionId: 1, Status: Claimed}");
  EXPECT_TRUE(Driver.Tap("Tabs/Missions"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_EQ(count(), 4);
}

TEST_F(MissionsPanelTest, SendsASquad) {
  Open(PanelType::Missions);
  Driver.Step(10);
  // Scrolls down, since the last card doesn't fit on the screen at first.
  EXPECT_TRUE(Driver.Drag("MissionCard[3]", {0, 120}));
  Driver.Advance(1);
  EXPECT_TRUE(Driver.Tap("MissionCard[3]/Action"))
      << "the last mission can be tapped after scrolling";
  Driver.Step(30);
  EXPECT_TRUE(Driver.Tap("MissionDetailsPopup/Autofill"));
  Driver.Step(30);
  Driver.Picture("mission.png");
  EXPECT_TRUE(Driver.Tap("Bar/Filter"));
  Driver.Step(30);
  EXPECT_TRUE(Driver.Tap("Colors/ColorFilterSlotSelectableGridCollectionSlot[1]"));
  EXPECT_TRUE(Driver.Tap("Classes/HeroClassFilterSlotSelectableGridCollectionSlot[1]"));
  Driver.Step(30);
  Driver.Picture("mission_filters.png");
  EXPECT_TRUE(Driver.Tap("Bar/Filter"));
  Driver.Step(30);
  EXPECT_FALSE(Driver.IsSeen("Colors"));
  // Leaves the details without starting, so the squad that was filled here is not sent.
  Driver.PressBack();
  Driver.Step(30);
  // The list is still scrolled, and indexes count from the first card that is left. Index 1 is now
  // record 1, which stands at index 2 in an unscrolled list, as the request below confirms.
  EXPECT_TRUE(Driver.Tap("MissionCard[1]/Action"));
  Driver.Step(30);
  // The squad of a newly opened mission is empty, so Start must leave the popup open and send
  // nothing.
  EXPECT_TRUE(Driver.Tap("MissionDetailsPopup/Start"));
  Driver.Step(5);
  EXPECT_TRUE(Screens().IsVisible(PanelType::MissionDetails))
      << "a mission can't start without heroes";
  EXPECT_TRUE(Driver.Tap("MissionDetailsPopup/Autofill"));
  Driver.Step(30);
  // Autofill alone doesn't start the editing, so there is nothing to finish yet.
  EXPECT_FALSE(Driver.IsSeen("Editing/Frame/Done"));
  // A single tap starts the editing and takes nobody out. Finishing with Done is enough for the
  // squad to count as the player's own.
  EXPECT_TRUE(Driver.Tap("Squad/Squad/HeroSlotSelectableGridCollectionSlot[0]"));
  Driver.Step(30);
  Driver.Picture("mission_editing.png");
  EXPECT_TRUE(Driver.Tap("Editing/Frame/Done"));
  Driver.Step(30);
  EXPECT_FALSE(Driver.IsSeen("Editing/Frame/Done"));
  // Prepared just before the tap, so that AnswerAll has an approval to deliver. The popup closes
  // after it.
  Server.On("api/missions/start");
  EXPECT_TRUE(Driver.Tap("MissionDetailsPopup/Start"));
  Server.AnswerAll();
  // The player has edited the squad, so it no longer counts as filled automatically.
  EXPECT_THAT(Server.TakeRequests(),
              ElementsAre(testing::AllOf(HasSubstr("mission_id=1"), HasSubstr("is_autofilled=0"))));
  Driver.Step(30);
  EXPECT_FALSE(Screens().IsVisible(PanelType::MissionDetails));
}

}  // namespace
}  // namespace Brannick::Ui
