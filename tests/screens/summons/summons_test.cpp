/*
 * Plays through the summon and inventory screens with simulated taps, drags and back presses, and
 * checks the texts, panels, sounds and server requests that follow. A test first puts rows into
 * the client's tables with Receive, Give or LogIn and registers the server's reply with Server.On
 * or Server.Refuse. It then taps, reads the requests with TakeRequests, delivers the replies with
 * AnswerAll and lets time pass with Advance or RunUntil before it looks at the result. The reply
 * has to be registered before it is delivered, and animations need their time before the next tap
 * can hit its target. The inventory tests build on the summon fixture, because merged shards end
 * in the same reveal of heroes.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "app/contract/client_configs.h"
#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "base/format.h"
#include "battle/setup/skills/skills.h"
#include "data/root/language_codes.h"
#include "data/root/local_data_manager.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/player.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/events.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/quests.h"
#include "data/tables/static/skills.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/items/battle_sets.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/player/current_player_services.h"
#include "model/summons/summons.h"
#include "platform/content/content.h"
#include "platform/scene/game_object.h"
#include "platform/ui/input.h"
#include "scripting/host_type.h"
#include "scripting/lua_manager.h"
#include "services/log/glog.h"
#include "tests/support/app/deed_test.h"
#include "tests/support/platform/look_check.h"
#include "tests/support/platform/sheets.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Prepares a logged-in player with the sample tables, and offers helpers that write server answers
// and choose heroes by their stars. The helpers look heroes up in the received templates instead
// of naming ids, so most tests don't depend on particular sample heroes.
class SummonsTest : public DeedTest {
 protected:
  // The static tables come before the login, and time passes last, so a test begins with heroes,
  // items and summons already in place. Tests that need another colour, level or clock send the
  // player's row or the world state again.
  SummonsTest() {
    LoadBundles();
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticHeroExps>();
    ReceiveSample<Tables::StaticItems>();
    ReceiveSample<Tables::StaticLoots>();
    ReceiveSample<Tables::StaticSkills>();
    ReceiveSample<Tables::StaticSkillLevels>();
    ReceiveSample<Tables::StaticSkillEffects>();
    ReceiveSample<Tables::StaticSummons>();
    LogIn("{Id: 1, SummonColor: Green, IsHeroOfTheMonthAvailable: true, HeroesCapacity: 30}");
    Driver.Advance(2);
  }
  // The amount is the whole stock and not an addition: giving 6 and then 7 under the same id
  // leaves the player with 7. An id therefore stands for one stack, and tests use different ids
  // for gems and tokens. Doubled braces in the format become single ones in the written row.
  void Give(uint64_t id, int item, int amount) {
    Receive<Tables::PlayerItemRef>(
        Base::Format("{{Id: {0}, ItemTpl: {1}, Amount: {2}}}", id, item, amount));
  }
  // Returns an answer of the server with one hero of each of these kinds. Their ids are 1, 2 and so
  // on.
  AnsweringCommunicator::Tables Heroes(const std::vector<int>& kinds) {
    // A hero needs two entries in an answer: his own row, and a reward that refers to it by
    // HeroRefId. For the kinds {a, b} the rows get the ids 1 and 2, and the rewards name 1 and 2
    // in the same order. The ids start at 1 again in the next answer. Each kind must exist in the
    // templates, since the result of Find is used at once for the hero's lowest number of stars.
    AnsweringCommunicator::Tables tables;
    std::string rewards;
    for (size_t i = 0; i < kinds.size(); ++i) {
      const int stars = DataRoot.HeroesTemplates().Find(kinds[i])->Data().StarsMin();
      tables.push_back(AnsweringCommunicator::Written<Tables::PlayerHeroRef>(
          Base::Format("{{Id: {0}, HeroTpl: {1}, Stars: {2}, Level: 1, SkillLevel: 1}}", i + 1,
                       kinds[i], stars)));
      rewards += Base::Format("{{HeroRefId: {0}}}, ", i + 1);
    }
    tables.push_back(
        AnsweringCommunicator::Written<Tables::Rewards>("{Collection: [" + rewards + "]}"));
    return tables;
  }
  // Returns the id of a hero who starts with this many stars and isn't a trainer, after passing
  // over the given number of matches. The counter stands last in the condition, so it is only
  // lowered for heroes who match. With skipped = 1 the first match sees 1 and lowers it to 0, and
  // the second match sees 0 and is returned. If there are too few matches, the result is 0, which
  // is no hero to build an answer from.
  int KindWithStars(int stars, int skipped = 0) {
    for (const auto& [id, hero] : DataRoot.HeroesTemplates().Data()) {
      if (hero->Data().StarsMin() == stars && !hero->Data().IsTrainer() && skipped-- == 0)
        return id;
    }
    return 0;
  }
  // Summons once, which reaches the only milestone of the event, and collects the reward.
  void ReachTheLastMilestone() {
    Receive<Tables::StaticMilestones>(R"({Collection: [
        {Id: 1, No: 1, Type: Event, RequiredPoints: 1, RewardItems: [{ItemId: 2, Amount: 111}]}]})");
    // The client first sees 9 points and then a row without a score. This fall is what a round
    // ended elsewhere looks like, and the summon below has to count from the new start, not from
    // 9.
    Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 8, Score: 9}");
    // Summon 601 is the one that the daily screen requests. Its end lies far beyond the server
    // times used in these tests, so the event doesn't run out during a test. One milestone with
    // one required point means that a single hero finishes the round.
    Receive<Tables::StaticEvents>(
        "{Collection: [{Id: 8, Type: Summon, SummonId: 601, EndTs: 4102444800, Milestones: [1], "
        "MilestoneResetTimes: 3}]}");
    Driver.Advance(1);
    // The last round of the event was ended on another screen.
    Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 8}");
    Driver.Advance(1);
    OpenSummon(Model::SummonType::Daily);
    // The answer carries the new score together with the hero, so the milestone is reached by the
    // same answer that starts the reveal.
    Server.On("api/heroes/summon", [this](const auto&) {
      auto answer = Heroes({KindWithStars(3)});
      answer.push_back(
          AnsweringCommunicator::Written<Tables::PlayerEventRef>("{Id: 1, EventId: 8, Score: 1}"));
      return answer;
    });
    Server.On("api/items/collectmilestone",
              {AnsweringCommunicator::Written<Tables::PlayerMilestoneRef>(
                  "{Id: 1, Type: Event, TakenBits: 1}")});
    EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/Summon"));
    Server.AnswerAll();
    Driver.Advance(3);
    EXPECT_TRUE(Driver.Tap("SummonAnimationScreen"));
    Driver.Advance(1);
    EXPECT_TRUE(Driver.Tap("Single/Claim"));
    // After the claim the client asks for the milestone's reward by itself. This call delivers the
    // answer registered above, without which the rewards popup wouldn't be expected.
    Server.AnswerAll();
    Driver.Advance(0.6);
    Driver.PressBack();  // does nothing before the player has seen his rewards
    ASSERT_TRUE(Driver.RunUntil([&] { return Screens().IsVisible(PanelType::RewardsPopup); }));
    Driver.Advance(1);
    // Forgets the requests made so far. A caller that reads the requests afterwards sees just
    // those that follow from collecting the reward.
    Server.TakeRequests();
    EXPECT_TRUE(Driver.Tap("RewardsPopup/Collect"));
    // Gives the client five seconds and five deliveries. That is enough for a reset to be sent and
    // answered, and also for a wrongly repeated request to show up.
    for (int i = 0; i < 5; ++i) {
      Driver.Advance(1);
      Server.AnswerAll();
    }
  }
  // Searches the player's present slots at each call, because a change of the player's data
  // creates them again and an older slot would be outdated. If no slot has this type, nothing
  // opens, and the next tap of the test fails.
  void OpenSummon(Model::SummonType type) {
    for (const auto& slot : Player.SummonsCollection().AllSummons()) {
      if (slot->Type() == type) Open(SummonPreviewScreenSetupConfig{slot});
    }
    Driver.Advance(0.5);
  }
};

// Follows one summon from the list of summons to the claimed hero and back. The main concern is
// the tap that comes too often: during the reveal, and right after the claim, it must not reach a
// button that would summon again.
TEST_F(SummonsTest, RevealsAHeroAndReturnsToTheSummon) {
  Give(901, DataRoot.GameSettings().ItemDailySummonTokenId(), 20);
  Open(MainScreenTabToOpenSetupConfig{MainScreenType::Summon});
  Driver.Advance(1);
  Driver.Picture("summons.png");
  OpenSummon(Model::SummonType::Daily);
  Driver.Picture("summon.png");
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/Hint"));
  Driver.Advance(0.5);
  Driver.Picture("summon_chances.png");
  Driver.PressBack();
  Driver.Advance(0.5);
  EXPECT_FALSE(Driver.IsSeen("Chances/Ground")) << "the back button first closes the tooltip";

  Server.On("api/heroes/summon", [this](const auto&) { return Heroes({KindWithStars(3)}); });
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/Summon"));
  // Keeps the place of the summon button, so that the taps during the reveal land exactly where
  // the button was.
  const auto summon = Platform::Input::Current().PointerPosition();
  // The list must contain this one request and no other. Reading it empties the list but doesn't
  // answer the request; the hero arrives with AnswerAll below.
  EXPECT_THAT(Server.TakeRequests(),
              ElementsAre("api/heroes/summon summon_id=601&ntimes=1&currency_id=0"));
  Server.AnswerAll();
  Driver.Advance(1.5);
  Driver.Picture("reveal_card.png");
  // Ten taps, half a second apart, cover five seconds and so go on after the card has been turned.
  for (int i = 0; i < 10; ++i) {
    Driver.TapAt(summon);
    Driver.Advance(0.5);
  }
  Driver.Picture("reveal.png");
  EXPECT_TRUE(Server.TakeRequests().empty()) << "taps only speed up the animation";
  EXPECT_TRUE(Driver.Tap("Single/Claim"));
  // The second tap of the double tap follows after 0.35 seconds at the place of the claim button,
  // while the screens are still changing.
  Driver.Advance(0.35);
  Driver.TapAt(Platform::Input::Current().PointerPosition());
  EXPECT_TRUE(Server.TakeRequests().empty()) << "a double tap must not buy ten more heroes";
  Driver.Advance(0.5);
  EXPECT_EQ(Screens().GetTopMostPanel()->Type(), PanelType::SummonPreview);
}

// A tutorial waits for both events.
TEST_F(SummonsTest, ScriptsAreNotifiedOfTheRevealAndTheClaim) {
  // The summon's screen must be open before the script runs, because OnStart looks up a visible
  // panel and sets its handler at once.
  OpenSummon(Model::SummonType::Daily);
  Scripting::LuaManager scripts(GLog::GetLogger());
  // The handler for the claim is set inside the first handler, since its panel can only be found
  // among the visible ones after the reveal has begun. Each handler shows a different toast, which
  // lets the test see from outside that it was called, and in which order.
  const std::string code = R"(
      function OnStart(panels)
        panels:GetVisiblePanelByType(11).TutorialOnStartAnimation = function()
          panels:Toast("T_NOT_ENOUGH_GEMS")
          panels:GetVisiblePanelByType(12).ClaimSingleHeroScreen.TutorialActionOnClaim = function()
            panels:Toast("T_NOT_ENOUGH_ELIXIR")
          end
        end
      end)";
  // Arguments are passed as functions that push a value onto the Lua stack. This one pushes the
  // panels manager, which the script receives as its parameter.
  EXPECT_TRUE(scripts.ExecuteScript(code, "OnStart", {[this](lua_State* lua) {
                                      Scripting::Passed<IPanelsManager*>::Push(lua, &Screens());
                                    }}));
  // Waits until the alerts contain the translated text of the tag. The comparison uses the
  // translation because the toast shows that and not the tag itself.
  const auto hasHeard = [this](const char* tag) {
    return Driver.RunUntil(
        [&] { return Driver.TextOf("Alerts").find(Texts.Translate(tag)) != std::string::npos; });
  };
  Server.On("api/heroes/summon", [this](const auto&) { return Heroes({KindWithStars(3)}); });
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/Summon"));
  Server.AnswerAll();
  EXPECT_TRUE(hasHeard("T_NOT_ENOUGH_GEMS"));
  // Taps hurry the animation along, but they stop as soon as the claim button is seen, so none of
  // them can disturb what the player sees then.
  ASSERT_TRUE(Driver.RunUntil([&] {
    if (!Driver.IsSeen("Single/Claim")) Driver.TapAt({200, 300});
    return Driver.IsSeen("Single/Claim");
  }));
  EXPECT_TRUE(Driver.Tap("Single/Claim"));
  EXPECT_TRUE(hasHeard("T_NOT_ENOUGH_ELIXIR"));
}

// A summon of ten with one outstanding hero: he is revealed alone first, and the other nine follow
// after his claim.
TEST_F(SummonsTest, TheBestOfTenHeroesAreRevealedSeparately) {
  const int gems = DataRoot.GameSettings().ItemGemsId();
  Give(900, gems, 5000);
  OpenSummon(Model::SummonType::Epic);
  Server.On("api/heroes/summon", [this](const auto&) {
    std::vector<int> kinds;
    // Makes nine different kinds, by turns with three and four stars. For i = 5 the stars are 3 +
    // 1 = 4 and two matches are passed over, so it takes the third hero with four stars. In total
    // there are five kinds with three stars and four with four. The hero with five stars comes
    // last in the answer, which shows that the order of the answer doesn't decide who is revealed
    // first.
    for (int i = 0; i < 9; ++i)
      kinds.push_back(KindWithStars(3 + i % 2, i / 2));
    kinds.push_back(KindWithStars(5));
    return Heroes(kinds);
  });
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/SummonTen"));
  Server.AnswerAll();
  Driver.Advance(3);
  EXPECT_TRUE(Driver.Tap("SummonAnimationScreen"));
  Driver.Advance(1.5);
  // While other heroes still wait to be revealed, the player isn't offered another summon.
  EXPECT_FALSE(Driver.IsSeen("Single/Next/Visible/Button"));
  Driver.Picture("reveal_best.png");
  EXPECT_TRUE(Driver.Tap("Single/Claim"));
  Driver.Advance(1);
  Driver.Picture("reveal_ten.png");
  Server.TakeRequests();
  // The pointer still rests where the claim button was. The repeated taps there have to lead
  // through the nine heroes and out of the reveal, without setting off a summon once the summon's
  // screen is back.
  for (int i = 0; i < 8; ++i) {
    Driver.TapAt(Platform::Input::Current().PointerPosition());
    Driver.Advance(0.8);
  }
  EXPECT_FALSE(Screens().IsVisible(PanelType::SummonAnimation));
  EXPECT_TRUE(Server.TakeRequests().empty()) << "quick taps must not buy ten more heroes";
}

// The server usually sends the hero of the month in addition to the summoned heroes. If he comes
// alone or twice, he is also one of the summoned heroes.
TEST_F(SummonsTest, TheHeroOfTheMonthIsAlwaysRevealed) {
  Give(900, DataRoot.GameSettings().ItemGemsId(), 5000);
  const int ofTheMonth = KindWithStars(3);
  Receive<Tables::WorldState>(Base::Format("{{HeroOfTheMonthId: {0}}}", ofTheMonth));
  OpenSummon(Model::SummonType::Epic);
  // He comes alone here, so he counts as the summoned hero, and one claim must end the reveal.
  Server.On("api/heroes/summon", [&](const auto&) { return Heroes({ofTheMonth}); });
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/Summon"));
  Server.AnswerAll();
  Driver.Advance(3);
  EXPECT_TRUE(Driver.Tap("SummonAnimationScreen"));
  Driver.Advance(1.5);
  EXPECT_TRUE(Driver.Tap("Single/Claim"));
  Driver.Advance(1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::SummonAnimation));

  // He comes twice among three heroes. One of the two belongs to the summoned heroes, who are
  // shown together and claimed with the button for many. The other is the addition and gets a
  // reveal of his own afterwards.
  Server.On("api/heroes/summon", [&](const auto&) {
    return Heroes({ofTheMonth, KindWithStars(3, 1), ofTheMonth});
  });
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/SummonTen"));
  Server.AnswerAll();
  Driver.Advance(3);
  EXPECT_TRUE(Driver.Tap("SummonAnimationScreen"));
  ASSERT_TRUE(Driver.RunUntil([&] { return Driver.IsSeen("Many/Claim"); }));
  EXPECT_TRUE(Driver.Tap("Many/Claim"));
  Driver.Advance(3);
  EXPECT_TRUE(Driver.Tap("SummonAnimationScreen")) << "an additional hero is revealed separately";
  Driver.Advance(1.5);
  EXPECT_TRUE(Driver.Tap("Single/Claim"));
  Driver.Advance(1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::SummonAnimation));

  // If an answer contains no heroes, those of the last summon aren't revealed again.
  Server.On("api/heroes/summon");
  // The summon succeeds but brings no heroes, so the reveal must stay away, although two summons
  // before it have left heroes behind.
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/Summon"));
  Server.AnswerAll();
  Driver.Advance(1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::SummonAnimation));
}

// The player starts each summon on the screen with the heroes of the last one, without returning to
// the summon's own screen.
TEST_F(SummonsTest, SummonsCanBeRepeatedUntilTheMoneyIsGone) {
  const int token = DataRoot.GameSettings().ItemEpicSummonTokenId();
  // The balance lives in the test and plays the server's account. The handler below captures it by
  // reference and lowers it, so the check at the end reads what the server has charged.
  int gems = 700;
  Give(900, DataRoot.GameSettings().ItemGemsId(), gems);
  Give(901, token, 1);
  OpenSummon(Model::SummonType::Epic);
  bool isToken = true;
  // The first answer uses up the token, and each later one takes 300 gems. The gems go from 700 to
  // 400 and then to 100, which is too little for another summon. The new stock must be part of the
  // answer, as the client decides from it how the next summon is paid.
  Server.On("api/heroes/summon", [&](const auto&) {
    auto answer = Heroes({KindWithStars(3)});
    if (!isToken) gems -= 300;
    answer.push_back(AnsweringCommunicator::Written<Tables::PlayerItemRef>(
        isToken ? Base::Format("{{Id: 901, ItemTpl: {0}, Amount: 0}}", token)
                : Base::Format("{{Id: 900, ItemTpl: {0}, Amount: {1}}}",
                               DataRoot.GameSettings().ItemGemsId(), gems)));
    isToken = false;
    return answer;
  });
  // Delivers the outstanding answer and opens the card. It expects that the request has already
  // been sent, so it also fails if a confirmation still holds the summon back.
  const auto reveal = [this] {
    Server.AnswerAll();
    Driver.Advance(3);
    EXPECT_TRUE(Driver.Tap("SummonAnimationScreen"));
    Driver.Advance(2.5);
    EXPECT_TRUE(Driver.IsSeen("Single/Claim"));
  };
  const std::string next = "Single/Next/Visible/Button";
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/Summon"));
  reveal();
  EXPECT_TRUE(Driver.Tap(next));
  Driver.Advance(0.5);
  EXPECT_TRUE(Screens().IsVisible(PanelType::ConfirmationPopup))
      << "paying with gems instead of a token needs a confirmation";
  // Declining the payment leads back to the summon's own screen and not to the heroes who were
  // already revealed.
  Driver.PressBack();
  Driver.Advance(1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::SummonAnimation));
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/Summon"));
  Driver.Advance(0.5);
  EXPECT_TRUE(Driver.Tap("ConfirmationPopup/Left"));
  reveal();
  // The player has agreed to pay with gems once, so this repetition goes straight to the next
  // reveal without a popup.
  EXPECT_TRUE(Driver.Tap(next));
  reveal();
  EXPECT_EQ(gems, 100);
  Server.TakeRequests();
  // The result of the tap isn't checked, because what matters is that no request goes out with 100
  // gems left.
  Driver.Tap(next);
  Driver.Advance(0.5);
  EXPECT_TRUE(Server.TakeRequests().empty());
  EXPECT_TRUE(Driver.Tap("Single/Claim")) << "the heroes can still be claimed";
  Driver.Advance(1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::SummonAnimation));
}

// The chest on the card has three states: closed below the required 3 points, open when the reward
// can be taken, and closed with a tick after it was taken.
TEST_F(SummonsTest, TheChestOfAnEventShowsItsState) {
  Receive<Tables::StaticMilestones>(
      "{Collection: [{Id: 1, No: 1, Type: Event, RequiredPoints: 3}]}");
  Receive<Tables::StaticEvents>(
      "{Collection: [{Id: 8, Type: Summon, SummonId: 602, EndTs: 4102444800, Milestones: [1]}]}");
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 8}");
  Open(MainScreenTabToOpenSetupConfig{MainScreenType::Summon});
  // Joins the names of the visible pictures in the order of the list, so a closed chest with a
  // tick gives "ClosedTick". A comparison with the whole string also notices a picture that should
  // be hidden. The same string keeps the file names of the three pictures apart.
  const auto shown = [this] {
    Driver.Advance(1);
    std::string pictures;
    for (const std::string picture : {"Closed", "Open", "Tick"})
      if (Driver.IsSeen("SummonCardInstanceBehaviour/Event/Chest/" + picture)) pictures += picture;
    Driver.Picture("summons_chest_" + pictures + ".png");
    return pictures;
  };
  EXPECT_EQ(shown(), "Closed");
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 8, Score: 3}");
  EXPECT_EQ(shown(), "Open");
  Receive<Tables::PlayerMilestoneRef>("{Id: 1, Type: Event, TakenBits: 1}");
  EXPECT_EQ(shown(), "ClosedTick");
}

// An animation shows the new points, and each reward that the player reaches with them is shown
// once.
TEST_F(SummonsTest, EachHeroIsAPointForTheEvent) {
  // The fourth milestone needs the fewest points, so the order of the numbers differs from the
  // order in which the rewards are reached: 1, 3, 8 and then 30 points. The amounts differ as
  // well, which lets the test recognise each popup by its text.
  Receive<Tables::StaticMilestones>(R"({Collection: [
      {Id: 1, No: 1, Type: Event, RequiredPoints: 3, RewardItems: [{ItemId: 5, Amount: 111}]},
      {Id: 2, No: 2, Type: Event, RequiredPoints: 8, RewardItems: [{ItemId: 5, Amount: 222}]},
      {Id: 3, No: 3, Type: Event, RequiredPoints: 30, RewardItems: [{ItemId: 5, Amount: 333}]},
      {Id: 4, No: 4, Type: Event, RequiredPoints: 1, RewardItems: [{ItemId: 5, Amount: 444}]}]})");
  Receive<Tables::StaticEvents>(
      "{Collection: [{Id: 8, Type: Summon, SummonId: 602, EndTs: 4102444800, Milestones: [1, 2, "
      "3, 4]}]}");
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 8}");
  // Time passes between the row without points and the one with a point, so the client knows the
  // old score before the new one arrives.
  Driver.Advance(1);
  // The player won this point and its reward (444) elsewhere, without seeing them. They are shown
  // after his next summon.
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 8, Score: 1}");
  // Each milestone has one bit, beginning with the lowest for the first. The value 8 is the fourth
  // bit, so just the milestone with one point has been taken.
  Receive<Tables::PlayerMilestoneRef>("{Id: 1, Type: Event, TakenBits: 8}");
  Give(900, DataRoot.GameSettings().ItemGemsId(), 5000);
  Driver.Advance(1);
  OpenSummon(Model::SummonType::Epic);
  // The milestone with one point is already behind the player, so the goal is the next higher one,
  // with 3 points.
  EXPECT_EQ(Driver.TextOf("SummonPreviewScreen/Foot/Event/Goal"), "1/3");
  Driver.Picture("summon_event.png");
  // Ten heroes give ten points, so the score rises from 1 to 11. This passes the milestones with 3
  // and 8 points but not the one with 30.
  Server.On("api/heroes/summon", [this](const auto&) {
    std::vector<int> kinds;
    for (int i = 0; i < 10; ++i)
      kinds.push_back(KindWithStars(3 + i % 2, i / 2));
    auto answer = Heroes(kinds);
    answer.push_back(
        AnsweringCommunicator::Written<Tables::PlayerEventRef>("{Id: 1, EventId: 8, Score: 11}"));
    return answer;
  });
  // The bits 1 + 2 + 8 = 11 mark the first, second and fourth milestones as taken. The gems are
  // 5000 + 111 + 222 = 5333: the 444 were won before, and this simple server doesn't charge for
  // the summon.
  Server.On(
      "api/items/collectmilestone",
      {AnsweringCommunicator::Written<Tables::PlayerMilestoneRef>(
           "{Id: 1, Type: Event, TakenBits: 11}"),
       AnsweringCommunicator::Written<Tables::PlayerItemRef>(Base::Format(
           "{{Id: 900, ItemTpl: {0}, Amount: 5333}}", DataRoot.GameSettings().ItemGemsId()))});
  // Drops the sounds heard up to here, so that the count below holds only the turned cards of this
  // reveal.
  Audio.Take();
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/SummonTen"));
  Server.AnswerAll();
  Driver.Advance(3);
  EXPECT_TRUE(Driver.Tap("SummonAnimationScreen"));
  ASSERT_TRUE(Driver.RunUntil([&] { return Driver.IsSeen("Many/Claim"); }));
  const auto sounds = Audio.Take();
  EXPECT_EQ(std::ranges::count(sounds, "Play event:/rewards/card_turned"), 10);
  EXPECT_THAT(sounds, testing::Contains("Play event:/rewards/summon_opened"));
  EXPECT_TRUE(Driver.Tap("Many/Claim"));
  Server.AnswerAll();
  Driver.Advance(0.6);
  Driver.Picture("summon_points.png");
  // The rewards come in the order of their points, beginning with the one won elsewhere. The loop
  // waits until a popup has closed before it looks for the next, since it would otherwise read the
  // same popup twice.
  for (const char* const reward : {"444", "111", "222"}) {
    ASSERT_TRUE(Driver.RunUntil([&] { return Screens().IsVisible(PanelType::RewardsPopup); }));
    Driver.Advance(1);
    EXPECT_THAT(Driver.TextOf("RewardsPopup"), HasSubstr(reward));
    EXPECT_TRUE(Driver.Tap("RewardsPopup/Collect"));
    ASSERT_TRUE(Driver.RunUntil([&] { return !Screens().IsVisible(PanelType::RewardsPopup); }));
  }
  // Three quiet seconds show that no reward is repeated and that the one for 30 points isn't shown
  // early.
  Driver.Advance(3);
  EXPECT_FALSE(Screens().IsVisible(PanelType::RewardsPopup));
  EXPECT_EQ(Driver.TextOf("SummonPreviewScreen/Foot/Event/Goal"), "11/30");
  EXPECT_EQ(Driver.TextOf("SummonPreviewScreen/Main"), "5333");
  EXPECT_FALSE(Screens().InputBlocker()->IsBlocking());
}

TEST_F(SummonsTest, AfterTheLastMilestoneANewRoundBegins) {
  // The answer for the reset must be registered first, because the helper below already delivers
  // it. Its rows leave out the taken bits and the score, which is how the new round starts from
  // nothing.
  Server.On("api/events/resetmilestones",
            {AnsweringCommunicator::Written<Tables::PlayerMilestoneRef>("{Id: 1, Type: Event}"),
             AnsweringCommunicator::Written<Tables::PlayerEventRef>(
                 "{Id: 1, EventId: 8, MilestonesResetCount: 1}")});
  ReachTheLastMilestone();
  EXPECT_TRUE(Screens().IsVisible(PanelType::SummonEventResetMilestonesPopup));
}

// The helper keeps delivering answers for five seconds after the reward. A client that tried again
// after the refusal would leave more than one request in the list.
TEST_F(SummonsTest, ARefusedResetIsNotRepeated) {
  Server.Refuse("api/events/resetmilestones");
  ReachTheLastMilestone();
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("api/events/resetmilestones")));
}

// The preview shows a hero whom the player owns as he would be after a gain. The new stars and the
// differences are handed over in the configuration, and the hero in the inventory keeps his three
// stars.
TEST_F(SummonsTest, APreviewShowsTheGainsOfAHero) {
  Receive<Tables::PlayerHeroRef>(Base::Format(
      "{{Id: 1, HeroTpl: {0}, Stars: 3, Level: 20, SkillLevel: 1}}", KindWithStars(3)));
  PreviewHeroInstanceConfig preview;
  preview.Hero = DataRoot.HeroesInventory().Find(1);
  preview.Stars = 4;
  preview.TitleText = "As he will be";
  preview.DifferenceStats = DifferenceStats{
      .Attack = 12, .Defence = 9, .Health = 140, .Might = 35, .MaxLevel = 10, .Stars = 1};
  Open(std::move(preview));
  Driver.Advance(1);
  Driver.Picture("hero_gains.png");
  EXPECT_THAT(Driver.TextOf("Gains"), HasSubstr("(+140)"));
  Driver.PressBack();
  Driver.Advance(0.5);
  EXPECT_FALSE(Screens().IsVisible(PanelType::PreviewSingleHero));
}

// This hero is revealed after the others, and the player can't summon again before he has seen him.
TEST_F(SummonsTest, TheHeroOfTheMonthComesInAddition) {
  // He has more stars than the other hero and stands first in the answer, but he still has to be
  // revealed last.
  const int ofTheMonth = KindWithStars(5);
  Receive<Tables::WorldState>(
      Base::Format("{{ServerTimestamp: 1700000000, HeroOfTheMonthId: {0}}}", ofTheMonth));
  OpenSummon(Model::SummonType::Daily);
  Server.On("api/heroes/summon", [&](const auto&) {
    return Heroes({ofTheMonth, KindWithStars(3)});
  });
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/Summon"));
  Server.AnswerAll();
  // The first pass expects the summoned hero without a ribbon, the second the additional hero with
  // one. The button for the next summon must be hidden in both passes: in the first a hero is
  // still waiting, and in the second he is the addition.
  for (const bool isBonus : {false, true}) {
    Driver.Advance(3);
    EXPECT_EQ(Driver.IsSeen("Bonus/Ribbon"), isBonus);
    if (isBonus) Driver.Picture("reveal_bonus.png");
    EXPECT_TRUE(Driver.Tap("SummonAnimationScreen"));
    Driver.Advance(1);
    EXPECT_FALSE(Driver.IsSeen("Single/Next/Visible/Button"));
    EXPECT_EQ(Driver.TextOf("Single/HeroCard/Name"),
              DataRoot.HeroesTemplates().Find(isBonus ? ofTheMonth : KindWithStars(3))->Name());
    EXPECT_TRUE(Driver.Tap("Single/Claim"));
  }
  Driver.Advance(1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::SummonAnimation));
}

// Each change of the player's data creates his summons again.
TEST_F(SummonsTest, CardsAndBadgesFollowTheClock) {
  // Sets the server's clock to some seconds after 1700000000 and logs in again. The seconds also
  // serve as the player's level, so each call really changes his row. The daily summon becomes
  // free at second 8. The colour summon and the next hero of the month are thousands of seconds
  // away and can't cause the badges.
  const auto learn = [this](int seconds, int hero) {
    Receive<Tables::WorldState>(Base::Format(
        "{{ServerTimestamp: {0}, NextHeroOfTheMonth: 1700009000, HeroOfTheMonthId: {1}}}",
        1700000000 + seconds, hero));
    LogIn(
        Base::Format("{{Id: 1, Level: {0}, SummonColor: Green, NextSummonDailyTs: 1700000008, "
                     "NextSummonColorTs: 1700005000}}",
                     seconds));
    Driver.Advance(1);
  };
  const std::vector<std::string> badges = {"SummonCardInstanceBehaviour[3]/Badge/Content/Disc",
                                           "BottomMenu/SummonBadge/Content/Disc"};
  learn(1, KindWithStars(5));
  Open(MainScreenTabToOpenSetupConfig{MainScreenType::Summon});
  // The clock stands at second 2 and moves on to 3 inside the helper, so the daily summon isn't
  // free yet. This call also replaces the summons while their cards are on the screen.
  learn(2, KindWithStars(5));
  for (const std::string& badge : badges)
    EXPECT_FALSE(Driver.IsSeen(badge)) << badge;
  // Eight more seconds lead from 3 to 11, past second 8. No new data arrives in between, so the
  // sign and both badges have to appear because of the clock alone.
  Driver.Advance(8);
  EXPECT_TRUE(Driver.IsSeen("SummonCardInstanceBehaviour[3]/Free/Sign"));
  for (const std::string& badge : badges)
    EXPECT_TRUE(Driver.IsSeen(badge)) << badge;

  const int next = KindWithStars(5, 1);
  // The hero of the month changes while the screen is open, and the title of the first card must
  // follow without the screen being opened again.
  learn(20, next);
  EXPECT_EQ(Driver.TextOf("SummonCardInstanceBehaviour[0]/Title"),
            DataRoot.HeroesTemplates().Find(next)->Name());
}

// A trainer needs no tap on the animation: the claim button is there half a second after the
// answer. The next summon can be started from his card, and its hero can be claimed in the same
// way.
TEST_F(SummonsTest, ATrainerIsRevealedAtOnce) {
  // KindWithStars passes over trainers, so the test searches for one itself. If there are several,
  // the last one is taken.
  int trainer = 0;
  for (const auto& [id, hero] : DataRoot.HeroesTemplates().Data())
    if (hero->Data().IsTrainer()) trainer = id;
  Give(901, DataRoot.GameSettings().ItemDailySummonTokenId(), 20);
  OpenSummon(Model::SummonType::Daily);
  Server.On("api/heroes/summon", [&](const auto&) { return Heroes({trainer}); });
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/Summon"));
  Server.AnswerAll();
  Driver.Advance(0.5);
  Driver.Picture("reveal_trainer.png");
  EXPECT_TRUE(Driver.IsSeen("Single/Claim"));
  Driver.Advance(1);
  EXPECT_TRUE(Driver.Tap("Single/Next/Visible/Button"));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.Tap("Single/Claim"));
  Driver.Advance(1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::SummonAnimation));
}

// Rounded on their own, seven equal chances of 14.2857% would show 14.3% each and add up to
// 100.1%. One of them has to be shown as 14.2%, since 14.2 + 6 * 14.3 = 100.
TEST_F(SummonsTest, ShowsTheChancesForAllNumbersOfStars) {
  std::string heroes;
  std::string chances;
  // Makes one hero for each number of stars, with his id equal to his stars, and gives him a
  // seventh of the chance.
  for (int stars = 1; stars <= 7; ++stars) {
    heroes += Base::Format("{{Id: {0}, StarsMin: {0}}}, ", stars);
    chances += Base::Format("{{HeroId: {0}, Chance: 0.142857}}, ", stars);
  }
  std::string loots;
  // Writes the same chances for the loot of each summon, so it doesn't matter which loot belongs
  // to the one that is opened.
  for (const auto& slot : Player.SummonsCollection().AllSummons())
    loots += Base::Format("{{Id: {0}, Collection: [{1}]}}, ", slot->PossibleLootId(), chances);
  Receive<Tables::StaticHeroes>("{Collection: [" + heroes + "]}");
  Receive<Tables::StaticLoots>("{Collection: [" + loots + "]}");
  OpenSummon(Model::SummonType::Epic);
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/Hint"));
  EXPECT_EQ(Driver.TextOf("Bubble/First/Chance"), "14.2%") << "the percentages add up to 100";
  EXPECT_EQ(Driver.TextOf("Bubble/Seventh"), "7 14.3%");
}

// The hero in the middle greets the player with his voice. Moving to another hero must stop the
// old voice and start a new one, so that two heroes don't speak at once.
TEST_F(SummonsTest, TheHeroInTheMiddleSpeaksAndShowsHisSkill) {
  OpenSummon(Model::SummonType::Epic);
  const std::string first = Driver.TextOf("Stats/Name");
  // Takes the sounds since the last call and removes the preloading and the sounds of the
  // interface. What remains are the lines that start or stop a voice.
  const auto voices = [this] {
    std::vector<std::string> heard = Audio.Take();
    std::erase_if(heard, [](const std::string& line) {
      return line.starts_with("Preload") || line.find("event:/ui") != line.npos;
    });
    return heard;
  };
  const auto hello = voices();
  // This must end the test on failure, because the first element is used below and wouldn't exist
  // in an empty list.
  ASSERT_EQ(hello.size(), 1) << testing::PrintToString(hello);
  EXPECT_TRUE(Driver.Drag("SummonPreviewScreen/Heroes", {-300, 0}));
  Driver.Advance(1);
  EXPECT_NE(Driver.TextOf("Stats/Name"), first);
  const auto next = voices();
  // Cuts the five characters of "Play " from the recorded line and puts "Stop " in front of the
  // rest, so the stopped event must be the very one that was started.
  EXPECT_THAT(next, testing::Contains("Stop " + hello.front().substr(5)));
  EXPECT_THAT(next, testing::Contains(testing::StartsWith("Play")));
  EXPECT_TRUE(Driver.Tap("Stats/Skill"));
  Driver.Advance(0.5);
  Driver.Picture("summon_skill.png");
  EXPECT_FALSE(Driver.TextOf("TooltipWithMessagePopup").empty());
  // Taps into the corner to get rid of the tooltip, which would otherwise lie in the way of the
  // tap on the hero.
  Driver.TapAt({5, 5});
  Driver.Advance(0.5);
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/Heroes"));
  Driver.Advance(1);
  Driver.Picture("summon_hero.png");
  EXPECT_TRUE(Screens().IsVisible(PanelType::PreviewSingleHero));
}

// This must work even if the tables don't contain all skill levels.
TEST_F(SummonsTest, APossibleHeroShowsTheSkillOfHisHighestLevel) {
  // With hero 101 as the only possible one, he is sure to stand in the middle. The table of skill
  // levels is cut down to level 1, although the tooltip has to describe level 10.
  Receive<Tables::StaticLoots>("{Collection: [{Id: 501, Collection: [{HeroId: 101}]}]}");
  Receive<Tables::StaticSkillLevels>("{Collection: [{Level: 1}]}");
  Driver.Advance(1);
  OpenSummon(Model::SummonType::Daily);
  EXPECT_TRUE(Driver.Tap("Stats/Skill"));
  Driver.Advance(0.5);
  // The expected text comes from the same cache of skills, asked for level 10. The test therefore
  // checks which level is chosen and not the wording.
  const auto promised =
      DataRoot.SkillsCache().GetSkillForHeroSkillLevel(*DataRoot.HeroesTemplates().Find(101), 10);
  EXPECT_EQ(Driver.TextOf("TooltipWithMessagePopup"), promised->GetDescription({1, 10}, 120));
}

// Whatever the player does while his new hero is revealed, he gets the hero and can continue.
TEST_F(SummonsTest, TapsAndTheBackButtonDoNotBreakTheReveal) {
  OpenSummon(Model::SummonType::Daily);
  Server.On("api/heroes/summon", [this](const auto&) { return Heroes({KindWithStars(3)}); });
  // The moments reach from the instant at which the answer arrives to 2.6 seconds later, so the
  // disturbance meets different stages of the reveal. Each round presses back, taps three times
  // and presses back again. The moment is printed with a failure to show which stage broke.
  for (const double moment : {0.0, 0.3, 1.5, 2.2, 2.6}) {
    if (Driver.IsSeen("SummonPreviewScreen/Summon/Free")) {
      EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/Summon"));
    }
    Server.AnswerAll();
    Driver.Advance(moment);
    Driver.PressBack();
    for (int tap = 0; tap < 3; ++tap)
      Driver.TapAt({200, 300});
    Driver.PressBack();
    ASSERT_TRUE(Driver.RunUntil([&] {
      if (!Driver.IsSeen("Single/Claim")) Driver.TapAt({200, 300});
      return Driver.IsSeen("Single/Claim");
    })) << moment;
    // The claim is the one way out that the test accepts: afterwards the reveal must be gone and
    // the input free, or the next round couldn't begin.
    EXPECT_TRUE(Driver.Tap("Single/Claim"));
    Driver.Advance(1);
    EXPECT_FALSE(Screens().IsVisible(PanelType::SummonAnimation)) << moment;
    EXPECT_FALSE(Screens().InputBlocker()->IsBlocking()) << moment;
  }
}

// A new day with another colour begins while the screen is open.
TEST_F(SummonsTest, TheServerLearnsWhichColourThePlayerSaw) {
  Give(901, DataRoot.GameSettings().ItemElementalSummonTokenId(), 1);
  // Opens the summon while the colour is green and lets the server change it to red before the
  // tap. The request must still name green, the colour the player saw. Green is sent again at the
  // beginning, because the previous call has left red behind.
  const auto summon = [this] {
    Receive<Tables::Player>("{Id: 1, SummonColor: Green, HeroesCapacity: 30}");
    Driver.Advance(0.5);
    OpenSummon(Model::SummonType::Elemental);
    Receive<Tables::Player>("{Id: 1, SummonColor: Red, HeroesCapacity: 30}");
    Driver.Advance(0.5);
    EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/Summon"));
    EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("expected_color=Green")));
    Driver.Advance(0.5);
    // This is checked before the answer is delivered: the outdated summon's screen has already
    // closed, and the hero has to appear over the main screen.
    EXPECT_EQ(Screens().GetTopMostPanel()->Type(), PanelType::MainScreen);
    Server.AnswerAll();
  };
  Server.On("api/heroes/summon", [this](const auto&) { return Heroes({KindWithStars(3)}); });
  summon();
  Driver.Advance(3);
  EXPECT_TRUE(Driver.Tap("SummonAnimationScreen"))
      << "the server's hero is shown although the colour has changed";
  Driver.Advance(1);
  EXPECT_TRUE(Driver.Tap("Single/Claim"));
  Driver.Advance(1);
  // The second run has the same change of colour, but now the server refuses. There is no hero to
  // show, and the main screen must go on as usual.
  Server.Refuse("api/heroes/summon");
  summon();
  EXPECT_TRUE(QuestBannersCome());
}

// Besides the missing reveal, the refusal must give the input back. A blocker left over from
// waiting for the answer would lock the player out.
TEST_F(SummonsTest, ARefusedSummonChangesNothing) {
  OpenSummon(Model::SummonType::Daily);
  Server.Refuse("api/heroes/summon");
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/Summon"));
  Server.AnswerAll();
  Driver.Advance(1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::SummonAnimation));
  EXPECT_FALSE(Screens().InputBlocker()->IsBlocking());
  EXPECT_TRUE(QuestBannersCome());
}

// Adds a stock of every item in the templates and a small configuration of the inventory's
// categories to the summon fixture.
class InventoryTest : public SummonsTest {
 protected:
  // The configuration has two categories: one lists the battle items, and the other takes each
  // type except those listed. An item that isn't a battle item therefore appears under General.
  InventoryTest() {
    Services.SetClientConfigs(Platform::ReadObject(R"(object "Configs" {
        Transform {} ClientConfigs { _itemsClientConfig: "./Items" }
        object "Items" { Transform {} ItemsClientConfig { _categories: [
          { Category: BattleItems Types: [BattleItem] }
          { Category: General CategoryMode: IncludesAllTypesExceptForListed Types: [BattleItem] }
        ] } } })",
                                                   "configs")
                                  .Get<ClientConfigs>());
    // The ids count up from 100, one stack of 30 for each kind of item. Lower ids stay free for
    // tests that add a row of their own.
    uint64_t id = 100;
    for (const auto& [kind, item] : DataRoot.ItemsTemplates().Data())
      Give(id++, kind, 30);
  }
  // Returns the first stack whose template has this type, or null if there is none. The tests use
  // the result directly, so the sample items must contain the types they ask for.
  std::shared_ptr<Model::ItemInstance> ItemOf(Tables::ItemType type) {
    for (const auto& [id, item] : DataRoot.CurrentPlayerItemsInventory().Data()) {
      if (item->ItemTemplate()->Data().Type() == type) return item;
    }
    return nullptr;
  }
};

// Editing a battle set happens on the client alone until the player finishes it. Then the whole
// set goes out in one request, and a refusal takes the items out of the slots again.
TEST_F(InventoryTest, ItemsCanBeTakenIntoBattles) {
  Receive<Tables::GameSettings>(
      "{PanelSwitchingMethod: 1, PreserveScreensAndroidHd: \"ItemsInventory\"}");
  Open(PanelType::ItemsInventory);
  Driver.Advance(0.5);
  Driver.Picture("inventory_items.png");
  EXPECT_TRUE(Driver.Tap("Tabs/BattleItems"));
  Driver.Advance(0.5);
  EXPECT_TRUE(Driver.Tap("BattleSet[0]/Slot0"));
  Driver.Advance(0.5);
  // Holds the item for 0.7 seconds. That counts as a long press, so letting go must not put the
  // item into the slot as a tap would.
  EXPECT_TRUE(Driver.Press("BattleItems/InventorySlotSelectableGridCollectionSlot[0]"));
  Driver.Advance(0.7);
  EXPECT_TRUE(Screens().IsVisible(PanelType::ItemTooltip));
  Driver.Release();
  EXPECT_FALSE(Driver.IsSeen("BattleSet[0]/Slot0/Item")) << "a long press only shows the tooltip";
  EXPECT_TRUE(Driver.Tap("BattleItems/InventorySlotSelectableGridCollectionSlot[0]"));
  EXPECT_TRUE(Driver.Tap("BattleItems/InventorySlotSelectableGridCollectionSlot[1]"));
  Driver.Advance(0.5);
  Driver.Picture("inventory.png");
  // Two items have been chosen, but nothing has been sent, since the server hears of the set only
  // when editing ends.
  EXPECT_TRUE(Server.TakeRequests().empty());
  Server.Refuse("api/items/selectbattleset");
  EXPECT_TRUE(Driver.Tap("DoneButton"));
  EXPECT_EQ(Server.TakeRequests().size(), 1);
  Server.AnswerAll();
  EXPECT_FALSE(Driver.IsSeen("BattleSet[0]/Slot0/Item")) << "the server has refused the item";
  EXPECT_TRUE(Driver.Tap("BattleSet[0]/Slot0"));
  // Going back in the middle of editing ends it just as the button does, and so sends one more
  // request.
  Driver.PressBack();
  EXPECT_EQ(Server.TakeRequests().size(), 1) << "leaving while editing sends the set, too";
}

// Merged shards use the same reveal as a summon. The idle tokens are exchanged for gold in a popup
// where the player chooses the amount with buttons or a slider.
TEST_F(InventoryTest, ShardsBecomeHeroesAndTokensGold) {
  Open(MergeHeroShardsPopupConfig{ItemOf(Tables::ItemType::HeroShards)});
  Driver.Advance(0.5);
  Driver.Picture("merge.png");
  Server.On("api/items/mergeshards", [this](const auto&) { return Heroes({KindWithStars(4)}); });
  EXPECT_TRUE(Driver.Tap("MergeHeroShardsPopup/Merge"));
  Server.AnswerAll();
  Driver.Advance(0.5);
  EXPECT_TRUE(Screens().IsVisible(PanelType::SummonAnimation));

  Receive<Tables::IdleRewards>(Base::Format("{{ResourceItemsId: [{0}], ResourceItemsPerMin: [2]}}",
                                            DataRoot.GameSettings().ItemGoldId()));
  Open(UseItemsPopupConfig{ItemOf(Tables::ItemType::IdleGold)});
  Driver.Advance(0.5);
  Driver.Picture("exchange.png");
  // The popup begins with the whole stock of 30, so one step less gives 29. Dragging the slider
  // far to the left then ends at 0 and not below.
  EXPECT_TRUE(Driver.Tap("ExchangeIdleTokensPopup/Less"));
  EXPECT_EQ(Driver.TextOf("ExchangeIdleTokensPopup/Value"), "29/30");
  EXPECT_TRUE(Driver.Drag("ExchangeIdleTokensPopup/Slider", {-900, 0}));
  EXPECT_EQ(Driver.TextOf("ExchangeIdleTokensPopup/Value"), "0/30");
  EXPECT_TRUE(Driver.Tap("ExchangeIdleTokensPopup/Use"));
  EXPECT_TRUE(Screens().IsVisible(PanelType::ExchangeIdleTokens))
      << "an amount of 0 can't be exchanged";
  // The slider goes back to the full 30, and one step less makes 29 again, the number that the
  // request must carry.
  EXPECT_TRUE(Driver.Drag("ExchangeIdleTokensPopup/Slider", {900, 0}));
  EXPECT_TRUE(Driver.Tap("ExchangeIdleTokensPopup/Less"));
  // Removes the earlier requests, among them the merge, so that the exact comparison below sees
  // the exchange alone.
  Server.TakeRequests();
  Server.On("api/items/useitem",
            {AnsweringCommunicator::Written<Tables::Rewards>("{Collection: [{Amount: 3480}]}")});
  EXPECT_TRUE(Driver.Tap("ExchangeIdleTokensPopup/Use"));
  Server.AnswerAll();
  Driver.Advance(1);
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(HasSubstr("ntimes=29")));
  EXPECT_FALSE(Screens().IsVisible(PanelType::ExchangeIdleTokens));
  EXPECT_TRUE(Screens().IsVisible(PanelType::RewardsPopup));
}

// Two refusals in a row, each after exactly one request, show that the button works again after
// the first and that the client doesn't repeat the merge on its own.
TEST_F(InventoryTest, ARefusedMergeCanBeRepeated) {
  Open(MergeHeroShardsPopupConfig{ItemOf(Tables::ItemType::HeroShards)});
  Driver.Advance(0.5);
  Server.Refuse("api/items/mergeshards");
  Server.TakeRequests();
  for (int time = 0; time < 2; ++time) {
    EXPECT_TRUE(Driver.Tap("MergeHeroShardsPopup/Merge"));
    EXPECT_EQ(Server.TakeRequests().size(), 1);
    Server.AnswerAll();
    Driver.Advance(0.5);
  }
  Driver.PressBack();
  EXPECT_TRUE(QuestBannersCome());
}

TEST_F(InventoryTest, ManyShardsMergeTenAtATime) {
  const auto shards = ItemOf(Tables::ItemType::HeroShards);
  const uint32_t required = shards->ItemTemplate()->Data().RequiredShardsAmount();
  Server.On("api/items/mergeshards", [this](const auto&) { return Heroes({KindWithStars(4)}); });
  // The stock is a multiple of the shards needed for one hero. Enough for 11 heroes is cut to 10,
  // and enough for 2 stays 2. The first pair names its type so that the second can be written as a
  // plain list.
  for (const auto& [possible, merged] : {std::pair{11, 10}, {2, 2}}) {
    // Overwrites the same stack, so the second round starts with exactly two merges, whatever the
    // first has used.
    Give(shards->Data().Id(), shards->Data().ItemTpl(), static_cast<int>(required) * possible);
    Open(MergeHeroShardsPopupConfig{shards});
    Driver.Advance(0.5);
    EXPECT_EQ(Driver.TextOf("MergeHeroShardsPopup/MergeAll"), Base::Format("Merge {0}", merged));
    EXPECT_TRUE(Driver.Tap("MergeHeroShardsPopup/MergeAll"));
    // The number must stand at the very end of the request, and it has to agree with the one on
    // the button.
    EXPECT_THAT(Server.TakeRequests(),
                ElementsAre(testing::EndsWith(Base::Format("ntimes={0}", merged))));
    Server.AnswerAll();
    ASSERT_TRUE(Driver.RunUntil([&] {
      if (!Driver.IsSeen("Single/Claim")) Driver.TapAt({200, 300});
      return Driver.IsSeen("Single/Claim");
    }));
    EXPECT_TRUE(Driver.Tap("Single/Claim"));
    Driver.Advance(1);
  }
}

TEST_F(InventoryTest, ABattleSetIsOnlyKeptOnceTheServerAcceptsIt) {
  // Holds the player's real set by reference, so the checks below see at once if the panel writes
  // its unfinished choice into it.
  auto& set = DataRoot.BattleSets().Sets().front();
  Server.Refuse("api/items/selectbattleset");
  // The first pass leaves the panel without confirming, so no request may go out. The second
  // confirms and is refused, which makes one request. In both cases the first slot of the real set
  // must stay empty.
  for (const bool isConfirmed : {false, true}) {
    Open(EditBattleSetPanelConfig());
    Driver.Advance(0.5);
    EXPECT_TRUE(
        Driver.Tap("EditBattleSetPanel/Items/InventorySlotSelectableGridCollectionSlot[0]"));
    if (isConfirmed) {
      EXPECT_TRUE(Driver.Tap("EditBattleSetPanel/Done"));
      Server.AnswerAll();
      Driver.Advance(0.5);
      EXPECT_TRUE(Screens().IsVisible(PanelType::EditBattleSetPanel))
          << "after a refusal the panel stays open";
    }
    EXPECT_EQ(Server.TakeRequests().size(), isConfirmed ? 1 : 0);
    Driver.PressBack();
    Driver.Advance(0.5);
    EXPECT_TRUE(set.Slots()[0].IsEmpty()) << isConfirmed;
  }
}

// The popup has a page for each new item with a picture, and remembers the items it has explained.
// An item without a picture gets no page and isn't remembered.
TEST_F(InventoryTest, NewItemsAreExplainedOnce) {
  NewBattleItemPopupConfig news;
  std::vector<uint16_t> explained;
  for (const auto& [id, item] : DataRoot.ItemsTemplates().Data()) {
    const bool hasPicture = item->Data().Infographic() != 0;
    // Takes at most two items with pictures. One without a picture is accepted just when the list
    // holds a single item, so it can only come second, between the two others. This checks that it
    // is passed over in the middle and doesn't cost the player an extra tap.
    if (explained.size() == 2 || (!hasPicture && news.NewItems.size() != 1)) continue;
    if (hasPicture) explained.push_back(static_cast<uint16_t>(id));
    news.NewItems.push_back({.ItemTemplate = item, .Name = item->Name()});
  }
  Open(std::move(news));
  // One tap for each item with a picture must be enough to close the popup.
  for (size_t i = 0; i < explained.size(); ++i) {
    Driver.Advance(0.5);
    EXPECT_TRUE(Driver.Tap("NewBattleItemPopup/Continue"));
  }
  Driver.Advance(0.5);
  EXPECT_FALSE(Screens().IsVisible(PanelType::NewBattleItemPopup));
  EXPECT_EQ(Services.LocalData()->SeenItemTooltips().Get(), explained);
}

TEST_F(InventoryTest, AnOpenTabFollowsEachChange) {
  Open(PanelType::ItemsInventory);
  Driver.Advance(0.5);
  // This is a copy of the row, so the id and the kind can still be read after the stock has fallen
  // to 0.
  const auto shards = ItemOf(Tables::ItemType::HeroShards)->Data();
  // While the player has no shards, their card shows another item.
  for (const int amount : {0, 6, 7}) {
    Give(shards.Id(), shards.ItemTpl(), amount);
    Driver.Advance(0.5);
  }
  const std::string shown = Driver.TextOf("General/Items");
  // The space in front of the 7 keeps numbers such as 17/30 from matching.
  EXPECT_THAT(shown, testing::HasSubstr(" 7/30 "));
  constexpr int kNoMore = 60000;
  // The row uses an id below those of the fixture, so it adds a stack and doesn't replace one. Its
  // kind has no template, and the tab's text must stay exactly as it was.
  Give(99, kNoMore, 5);
  Driver.Advance(0.5);
  EXPECT_EQ(Driver.TextOf("General/Items"), shown) << "items without a template aren't shown";
  EXPECT_TRUE(Driver.Tap("Tabs/CraftMaterials"));
  Driver.Advance(0.5);
  Driver.Picture("inventory_empty.png");
  EXPECT_TRUE(Driver.IsSeen("CraftMaterials/Empty/Text"));
}

// Makes a picture of every screen in this folder for a visual check. No text may be cut off.
TEST_F(InventoryTest, TextsFitInAllLanguages) {
  // One run makes the pictures for one language, and its name begins the file names, so runs in
  // different languages don't overwrite each other.
  const std::string language = Platform::TestedLanguage();
  Languages.SetLanguage(Data::LanguageOf(language));
  Receive<Tables::WorldState>(
      Base::Format("{{ServerTimestamp: 1700000000, HeroOfTheMonthId: {0}, HeroOfTheMonthTitle: "
                   "\"Ein Held für einen Monat\"}}",
                   KindWithStars(5)));
  // Both searches return their findings as text, so joining them gives an empty string only if
  // neither has found anything. The name in the message tells on which screen a text doesn't fit.
  const auto look = [&](const std::string& name) {
    Driver.Advance(1);
    Driver.Picture(language + "_" + name + ".png");
    EXPECT_EQ(FindFlaws() + Platform::FindFlawsInAllLanguages(), "") << name;
  };
  Open(MainScreenTabToOpenSetupConfig{MainScreenType::Summon});
  look("summons");
  OpenSummon(Model::SummonType::Epic);
  look("summon");
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/Hint"));
  look("chances");
  EXPECT_TRUE(Driver.Tap("Chances/Ground"));
  PreviewHeroTemplateConfig hero;
  hero.Hero = DataRoot.HeroesTemplates().Find(KindWithStars(5));
  hero.TitleText = Texts.Translate("T_MONTHLY_SUMMON_POSSIBLE_DRAWS", {1, 1});
  Screens().Open(std::move(hero));
  look("hero");
  Driver.PressBack();
  Driver.Advance(0.5);
  Server.On("api/heroes/summon", [this](const auto&) {
    std::vector<int> kinds;
    // Five kinds with three stars and five with four, all different. There is no hero with five
    // stars here, so the ten are claimed together with the button for many.
    for (int i = 0; i < 10; ++i)
      kinds.push_back(KindWithStars(3 + i % 2, i / 2));
    return Heroes(kinds);
  });
  EXPECT_TRUE(Driver.Tap("SummonPreviewScreen/SummonTen"));
  Server.AnswerAll();
  Driver.Advance(3);
  // This picture is taken before the tap, while the animation still waits for the player.
  look("reveal_waits");
  EXPECT_TRUE(Driver.Tap("SummonAnimationScreen"));
  Driver.Advance(4);
  look("reveal_ten");
  EXPECT_TRUE(Driver.Tap("Many/Claim"));
  Driver.Advance(1);
  Open(PanelType::ItemsInventory);
  look("items");
  EXPECT_TRUE(Driver.Tap("Tabs/BattleItems"));
  Driver.Advance(0.5);
  EXPECT_TRUE(Driver.Tap("BattleSet[0]/Slot0"));
  look("battle_sets");
  Open(MergeHeroShardsPopupConfig{ItemOf(Tables::ItemType::HeroShards)});
  look("merge");
  Driver.PressBack();
  Open(UseItemsPopupConfig{ItemOf(Tables::ItemType::IdleGold)});
  look("exchange");
  Driver.PressBack();
  Open(EditBattleSetPanelConfig());
  look("edit_battle_set");
  NewBattleItemPopupConfig news;
  // Unlike the test of the popup itself, this fills in the descriptions and the stack sizes too,
  // so that the page has all its texts when its layout is checked.
  for (const auto& [id, item] : DataRoot.ItemsTemplates().Data()) {
    if (item->Data().Infographic() != 0) {
      news.NewItems.push_back({.ItemTemplate = item,
                               .Name = item->Name(),
                               .Description = item->Description(),
                               .CurrentStack = 3,
                               .MaxStack = 5});
    }
  }
  Open(std::move(news));
  look("new_item");
}

}  // namespace
}  // namespace Brannick::Ui
