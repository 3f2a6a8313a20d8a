// Robots play the whole game, and nothing may go wrong. By hand, they can play for longer:
//   SEED=7 STEPS=2000 ./test robot
//   SEED=7 STEPS=9 TROUBLE=KilledGame build/dev/tests/robot_tests --gtest_filter=*BadWorld
#include <gtest/gtest.h>

#include <gmock/gmock.h>

#include "app/contract/input_blocker.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "app/contract/send.h"
#include "base/format.h"
#include "base/json.h"
#include "base/number_text.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "data/root/data_root.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/social_and_shop.h"
#include "framework/services/assets/resource_cleaner.h"
#include "model/heroes/heroes_inventory.h"
#include "model/items/currencies.h"
#include "model/items/item_template.h"
#include "model/offers/offers.h"
#include "platform/content/content.h"
#include "platform/device/host.h"
#include "platform/network/http_client.h"
#include "platform/scene/game_object.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphic.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "screens/events/event_layouts.h"
#include "services/log/glog.h"
#include "tests/robot/board.h"
#include "tests/robot/held_references.h"
#include "tests/robot/robot.h"
#include "tests/robot/tours.h"
#include "tests/support/application/process_use.h"
#include "tests/support/paths.h"
#include "tests/support/tables/written_tables.h"
#include "ui/cards/items/item_card.h"
#include "ui/cards/offers/offer_card.h"
#include "ui/toolkit/labels/generic_timer_behaviour.h"

namespace Robot {
namespace {

// A variable that isn't set, or whose text ParseWhole can't read as a number, gives `usual`.
int ReadNumberFromEnvironment(const char* name, int usual) {
  const char* const text = std::getenv(name);
  return text ? Base::ParseWhole<int>(text).value_or(usual) : usual;
}

// A file that can't be opened gives an empty text, since the iterator of a failed stream equals
// the end at once. JournalTest recognizes a missing journal by this. The binary mode keeps the
// bytes of pictures as they are.
std::string ReadText(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

// Turns the findings into test failures. In a bad world, a player's steps depend on how busy the
// machine is. So flaws and buttons without effect don't count there, since nobody could reproduce
// them.
void ReportFindings(const Player& player, bool isWorldBad = false) {
  std::printf("%d minutes of the game's time\n", player.PlayedMinutes());
  for (const Finding& finding : player.Findings()) {
    if (isWorldBad && (finding.Is == Kind::Flaw || finding.Is == Kind::NoEffect)) continue;
    // ADD_FAILURE doesn't end the test, so one run lists the later findings too. The trail may be
    // empty, hence the check before back().
    ADD_FAILURE() << "step " << finding.Step << ", " << Base::EnumText(finding.Is) << ": "
                  << finding.What
                  << (finding.Trail.empty() ? "" : "\nafter " + finding.Trail.back());
  }
}

// Creates an object above all screens that is as large as they are.
Platform::GameObject& AddTopObject(const std::string& name) {
  Platform::GameObject& object = Platform::Canvas::Create(name);
  auto& canvas = *object.Get<Platform::Canvas>();
  canvas.SetSortingLayerId(22);
  canvas.SetSortingOrder(1000);
  return object;
}

// The size is fixed and no position is set, so two parts of one canvas lie on top of each other.
// The test with "Letters" depends on this.
Platform::GameObject& AddPart(Platform::GameObject& canvas, const std::string& name) {
  Platform::GameObject& part = Platform::GameObject::Create(name, &canvas);
  part.Transform().AsRectangle()->SetSize({300, 100});
  return part;
}

// The robot must find each fault that the test plants.
TEST(RobotTest, FindsEachKindOfFault) {
  using namespace Brannick;
  Player player({.IsVeteran = true});
  RunningGame& game = player.Game();
  // Opens the guild's page, on which nothing moves by itself.
  ASSERT_TRUE(game.CloseAllPopups());
  ASSERT_TRUE(game.Driver.Tap("BottomMenu/Guild"));
  // Plays some steps and then searches everything found since the player was created, not just the
  // news of these steps. So each check needs a kind and a text that no earlier fault has produced.
  // With 0 steps it only searches, and an empty text matches any finding of the kind.
  const auto finds = [&](Kind kind, const std::string& text, int steps = 1) {
    player.Play(steps);
    return std::ranges::any_of(player.Findings(), [&](const Finding& each) {
      return each.Is == kind && each.What.find(text) != text.npos;
    });
  };
  // Logged between two steps of the player. The next step must still notice it.
  GLog::Error("planted error");
  EXPECT_TRUE(finds(Kind::Error, "planted error"));

  // The request carries no device_id, so the server complains. This counts although the request
  // doesn't come from a button that the player pressed.
  Platform::SendHttp({.Url = game.Server.Address() + "api/player/init"});
  EXPECT_TRUE(finds(Kind::Complaint, "no device_id"));

  // One bad way gives two findings: the second step names a button that doesn't exist, and so the
  // screen at the end of the way isn't reached. Go has already made the steps, so the two checks
  // below play none.
  player.Go({{PanelType::Tests, {"BottomMenu/Guild", "NoSuchButton"}}});
  EXPECT_TRUE(finds(Kind::Missing, "NoSuchButton is not there", 0));
  EXPECT_TRUE(finds(Kind::Missing, "Tests doesn't open", 0));
  // The failed visit may have ended elsewhere. The next faults need the quiet page of the guild
  // again.
  ASSERT_TRUE(game.CloseAllPopups());
  ASSERT_TRUE(game.Driver.Tap("BottomMenu/Guild"));

  auto& letters = AddTopObject("Letters");
  // Both labels have the same size and place, so the one that is added second hides the first.
  for (const char* const name : {"One", "Other"})
    AddPart(letters, name).Add<Platform::Label>().SetText(name);
  EXPECT_TRUE(finds(Kind::Flaw, "Letters/Other covers Letters/One"));
  // Each planted object is removed before the next fault, because it lies above the screens and
  // would disturb the following steps.
  Platform::Destroy(&letters);

  const auto& items = game.Services()->DataRoot()->Records<Tables::PlayerItemRef>();
  // Uses the id of an item that the player already has. The new amount goes into the client's data
  // but not to the server, so the books of the two differ.
  const std::string item = "Id: " + std::to_string(items.begin()->first);
  game.Services()->DataRoot()->Store(
      Tables::PlayerItemRef::TypeName,
      WrittenBytes<Tables::PlayerItemRef>("{" + item + ", ItemTpl: 1, Amount: 12345678}"));
  EXPECT_TRUE(finds(Kind::Books, "12345678"));

  // The wall is as large as the screens and catches their touches. That leaves its button as the
  // one thing to press, and this button has no click handler, so pressing it does nothing.
  auto& wall = AddTopObject("Wall");
  wall.Add<Platform::InvisibleGraphic>();
  auto& button = AddPart(wall, "Button");
  button.Add<Platform::Graphic>();
  button.Add<Platform::Button>();
  EXPECT_TRUE(finds(Kind::NoEffect, "Wall/Button", 10));
  // Now the wall still catches the touches but offers nothing to press, which is a dead end.
  Platform::Destroy(&button);
  EXPECT_TRUE(finds(Kind::DeadEnd, "nothing to touch", 10));
  Platform::Destroy(&wall);

  game.Services()->PanelsManager()->InputBlocker()->Block(InputBlockReason::GeneralLoading, player);
  EXPECT_TRUE(finds(Kind::Blocked, ""));
  // Nothing else lifts the block, and the player must be able to go on for the last fault.
  game.Services()->PanelsManager()->InputBlocker()->ForceUnblockAll();

  // A logged exception counts as a restart, while the logged error above counts as an error.
  GLog::Exception(std::make_exception_ptr(std::runtime_error("planted exception")));
  EXPECT_TRUE(finds(Kind::Restart, "Something went wrong"));

  // Each finding has a text, a picture, and steps to reproduce it.
  const std::string steps = ReadText(player.Reports() / "steps.txt");
  // The files are numbered from 1 and the findings from 0, so the first finding is in "1.txt" and
  // "1.png".
  for (size_t i = 0; i < player.Findings().size(); ++i) {
    const Finding& finding = player.Findings()[i];
    const auto file = player.Reports() / std::to_string(i + 1);
    const std::string text = ReadText(file.string() + ".txt");
    // None of the three parts may be empty. The check is needed because an empty text would be
    // found in any file.
    for (const std::string& part : {finding.What, finding.Trail.back(), finding.Screen})
      EXPECT_TRUE(!part.empty() && text.find(part) != text.npos) << part;
    EXPECT_NE(steps.find(finding.Trail.back()), steps.npos) << finding.What;
    // A PNG file starts with the byte 0x89 and the letters "PNG". The escape ends before the "P",
    // which is no hexadecimal digit. What the picture shows isn't checked.
    EXPECT_TRUE(ReadText(file.string() + ".png").starts_with("\x89PNG")) << finding.What;
  }
}

// Plants texts, times and prices that contradict the game's data. As in the test above, the player
// must notice them while he plays, but here the kind of the finding doesn't matter.
TEST(RobotTest, FindsFalseInformation) {
  using namespace Brannick;
  Player player({.IsVeteran = true});
  RunningGame& game = player.Game();
  ASSERT_TRUE(game.CloseAllPopups());
  ASSERT_TRUE(game.Driver.Tap("BottomMenu/Guild"));
  const auto finds = [&](const std::string& text, int steps = 1) {
    player.Play(steps);
    return std::ranges::any_of(
        player.Findings(), [&](const Finding& each) { return each.What.find(text) != text.npos; });
  };
  auto& data = *game.Services()->DataRoot();
  // Changes the label but not the player's gold, so the two no longer agree.
  game.Driver.Find("TopMenu/Gold/Bar/Text")->Get<Platform::Label>()->SetText("1");
  EXPECT_TRUE(finds("Gold/Bar/Text shows 1 for"));

  auto& offer = AddTopObject("Offer");
  AddPart(offer, "Title").Add<Platform::Label>().SetText("Musik");
  EXPECT_TRUE(finds("Offer/Title is in another language: Musik"));

  offer.Add<Ui::EventHeader>();  // the offer belongs to an event that is still running
  const double now = game.Services()->ProjectedServerTime()->Now();
  auto& time = AddPart(offer, "Time");
  // The player has to see the countdown while it runs, so he makes a step before the time is up.
  // If now is 100, the timer ends at 104, and after the step and 5 more seconds the time is at
  // least 105.
  time.Add<Ui::GenericTimerBehaviour>().SetTimer(now + 4);
  player.Play(1);
  game.Driver.Advance(5);
  EXPECT_TRUE(finds("Offer/Time has ended, but nothing has changed"));

  // An ExpireTs of 1 is long past by the server's time. The high id serves to find this record
  // again below.
  data.Store(Tables::PlayerOfferRef::TypeName,
             WrittenBytes<Tables::PlayerOfferRef>("{Id: 99999, Offer: 1041, ExpireTs: 1}"));
  const auto over = std::make_shared<Model::OfferInstance>();
  over->UpdateData(data, *data.Records<Tables::PlayerOfferRef>().Find(99999));
  offer.Add<Ui::OfferBehaviour>().Setup(over);
  // The button is part of the object that carries the expired offer, and it can still be pressed.
  auto& buy = AddPart(offer, "Buy");
  buy.Add<Platform::Graphic>();
  buy.Add<Platform::Button>();
  EXPECT_TRUE(finds("Offer/Buy still works although its battle or offer is over"));
  Platform::Destroy(&offer);

  // Adds a button that shows a price of 7 and a reward of 5 gold. Both are false. At first the
  // button takes 8 gold, and later it gives 6.
  const auto& gold = game.Services()->Currencies()->GetCurrency(Model::CurrencyType::Gold);
  auto& shop = AddTopObject("Shop");
  // Catches the touches for the screens below, so that the player soon presses the shop's button.
  shop.Add<Platform::InvisibleGraphic>();
  auto& button = AddPart(shop, "Button");
  button.Add<Platform::Label>().SetText("7");
  auto& card =
      Platform::Template::Load("Parts/InventoryItemInstanceCardBehaviour")->Instantiate(&shop);
  card.Get<Ui::InventoryItemInstanceCardBehaviour>()->Setup(
      data.ItemsTemplates().GetOrDefault(gold.ItemTemplateId(), false), {.Count = 5});
  // The click handler refers to this variable and doesn't copy it, so a later change of the value
  // also changes what the button does.
  int change = -8;
  button.Add<Platform::Button>().OnClick().Add(
      {&button, [&] {
         // Stores the gold under its own id with the changed amount. From 1000 gold, a change of
         // -8 leaves 992, but the label says 7. The doubled braces in the format give single
         // braces in the text.
         data.Store(Tables::PlayerItemRef::TypeName,
                    WrittenBytes<Tables::PlayerItemRef>(
                        Base::Format("{{Id: {0}, ItemTpl: {1}, Amount: {2}}}", gold.Item().Id(),
                                     gold.ItemTemplateId(), gold.CurrentAmount() + change)));
       }});
  EXPECT_TRUE(finds("Shop/Button says that it costs 7, and it is 8 Gold", 9));
  // From now on, the same button adds 6 gold, while the card next to it promises 5.
  change = 6;
  EXPECT_TRUE(finds("Shop/Button promises 5, and it is", 9));
  Platform::Destroy(&shop);
}

// Calls FindWrongBattle directly instead of playing steps, because the battle would go on during a
// step and could change what was planted.
TEST(RobotTest, FindsErrorsOnTheBattleScreen) {
  using namespace Brannick;
  Player player({.IsVeteran = true});
  player.Go({{PanelType::BattlePause, {"Home/Battle", "Foot/Fight", "back", "BattlePanel/Pause"}}});
  RunningGame& game = player.Game();
  // The visit ends on the pause panel, so the battle must be resumed before it can be checked.
  ASSERT_TRUE(game.Driver.Tap("VanticPausePanel/Resume"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::Battle));
  game.Driver.Advance(1);
  // The untouched battle must have no errors. Otherwise the list at the end could contain others
  // than the two planted ones.
  EXPECT_THAT(FindWrongBattle(*game.Services()), testing::IsEmpty());

  auto& battle = **game.Runtime.FindAll<BattleScene::VanticGameController>().begin();
  auto& hero =
      *battle.GetVanticBattleHero(battle.GameConfig().BattlePlayerHeroes().Heroes().front());
  // Changes the health that the scene shows, but not the health of the hero in the battle's own
  // data.
  hero.Health().SetCurrent(1);
  Core::Battle::BattleGrid& grid = battle.VanticGrid().Grid();
  // Rows count from 0, so the last of 8 rows has the number 7.
  const Core::Battle::Point2Int lowest{0, grid.Size().Y - 1};
  // Takes the item out of the battle's grid without telling the scene, so the two differ at this
  // point.
  grid.RemoveItem(lowest, *grid.GetSlot(lowest)->GetTopItem());
  using testing::HasSubstr;
  // ElementsAre demands exactly these two errors in this order: first the grid, then the health,
  // although they were planted the other way round.
  EXPECT_THAT(
      FindWrongBattle(*game.Services()),
      testing::ElementsAre(HasSubstr("but not there"), HasSubstr("shows a health of 1 for")));
}

// Otherwise nobody could reproduce a failure.
TEST(RobotTest, TheSameSeedGivesTheSameSteps) {
  // Plays step by step to record each one. LastStep contains a number that depends on everything
  // seen so far, so two games that press the same buttons but show different things also count as
  // different.
  const auto play = [] {
    Player player({.Seed = 5, .IsVeteran = true});
    std::vector<std::string> steps;
    for (int i = 0; i < 40; ++i) {
      player.Play(1);
      steps.push_back(player.LastStep());
    }
    return steps;
  };
  const auto steps = play();
  const auto again = play();
  const auto other = std::ranges::mismatch(steps, again);
  // The texts after the check are evaluated only if it fails, so the end of the list is never
  // read. Both lists have 40 steps, so a difference has an entry in each.
  EXPECT_EQ(other.in1, steps.end()) << *other.in1 << "\nthen " << *other.in2;
}

// The player has nearly everything, but tutorials still explain each screen when he first opens it.
TEST(RobotTest, PlaysAsAVeteran) {
  Player player({.Seed = static_cast<std::uint32_t>(ReadNumberFromEnvironment("SEED", 1)),
                 .IsVeteran = true,
                 .HasTutorials = true});
  player.Play(ReadNumberFromEnvironment("STEPS", 200));
  ReportFindings(player);
}

// Taps everything twice, 70 milliseconds apart, which tests what happens when a second tap arrives
// before the first has taken full effect.
TEST(RobotTest, PlaysHastily) {
  Player player({.Seed = static_cast<std::uint32_t>(ReadNumberFromEnvironment("SEED", 1)),
                 .IsVeteran = true,
                 .Haste = std::chrono::milliseconds(70)});
  player.Play(ReadNumberFromEnvironment("STEPS", 200));
  ReportFindings(player);
}

TEST(RobotTest, PlaysAsANewPlayer) {
  Player player({.Seed = static_cast<std::uint32_t>(ReadNumberFromEnvironment("SEED", 1)),
                 .HasTutorials = true});
  player.Play(ReadNumberFromEnvironment("STEPS", 200));
  ReportFindings(player);
}

// Here STEPS is the number of incidents, not of steps. TROUBLE limits them to one kind.
TEST(RobotTest, RecoversInABadWorld) {
  Player player({.Seed = static_cast<std::uint32_t>(ReadNumberFromEnvironment("SEED", 1)),
                 .IsVeteran = true,
                 .EnemyStrength = 0.2});
  const char* const only = std::getenv("TROUBLE");
  // A string_view must not be made from a null pointer, so a variable that isn't set becomes an
  // empty text, which allows incidents of all kinds.
  player.PlayInBadWorld(ReadNumberFromEnvironment("STEPS", 12), only ? only : "");
  ReportFindings(player, true);
}

// Returns kilobytes, rounded down after adding up the files in all subfolders: 1500 and 1000 bytes
// give 2. Throws if the folder doesn't exist.
std::int64_t SizeOf(const std::filesystem::path& folder) {
  std::int64_t size = 0;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (file.is_regular_file()) size += static_cast<std::int64_t>(file.file_size());
  }
  return size / 1024;
}

// The resources that the game uses at the main screen, after visits to the screens that stay in
// memory.
struct Held {
  // Brings the game into the same state before it counts, so that two measurements can be
  // compared: same window, same visits, then a cleanup. This plays the game on, so the measurement
  // itself takes game time and changes the player's journal.
  explicit Held(Player& player) {
    const std::string explore = "BottomMenu/Explore";
    Platform::Host::Current().Device().Screen.Resize(1080, 1920);
    player.Go({{Brannick::PanelType::MainScreen,
                {"Home/Battle", "home", explore, "ExploreScreenPanel/Tower", "home", explore,
                 "ExploreScreenPanel/Arena", "home", "BottomMenu/Shop", "BottomMenu/Summon",
                 "BottomMenu/Heroes", "back", "home"}}});
    RunningGame& game = player.Game();
    bool isClean = false;
    game.Services()->ResourceCleaner()->Clean([&] { isClean = true; },
                                              {.Force = true, .ForceUnload = true});
    // The cleanup reports its end through a callback that writes to a local variable. Without this
    // wait, the numbers would include resources that are about to go.
    EXPECT_TRUE(game.RunUntil([&] { return isClean; }));
    Process = ProcessUse::Measure(*game.Services()->ThreadPool());
    HeldReferences = Robot::HeldReferences::Count();
    // Takes the lowest number of routines within 20 seconds, since heroes need one when they talk
    // to each other.
    for (int i = 0; i < 20; ++i) {
      game.Driver.Advance(1);
      HeldReferences.Routines =
          std::min(HeldReferences.Routines, Robot::HeldReferences::Count().Routines);
    }
    Objects = game.Runtime.FindAll<Platform::Transform>(true).size();
    // Must be known before the loop below subtracts it. With 40 heroes, 42 references become 2.
    // With 3 references, the result is 0, since the unsigned count would otherwise wrap around to
    // a huge number.
    Heroes = game.Services()->DataRoot()->HeroesInventory().Data().size();
    // There is a reference to the team editor for each hero. These references aren't counted, since
    // the player may have more heroes now.
    for (auto& [place, held] : HeldReferences.PerObject)
      if (place.ends_with("HeroesTeamEditor")) held -= std::min(held, Heroes);
  }

  ProcessUse Process;
  // The type needs its namespace here because the member has the same name.
  Robot::HeldReferences HeldReferences;
  size_t Objects = 0;
  size_t Heroes = 0;
};

// This test takes hours, so it only runs on request: `HOURS=8 ./test robot` prints the game's
// resources after each hour. In the last hour, the game must not use more than in the second.
TEST(RobotTest, HoldsNoMoreAfterHoursOfPlay) {
  const int hours = ReadNumberFromEnvironment("HOURS", 0);
  if (hours == 0) GTEST_SKIP() << "set HOURS to run this test";
  Player player({.Seed = static_cast<std::uint32_t>(ReadNumberFromEnvironment("SEED", 1)),
                 .IsVeteran = true,
                 .IsEndurance = true});
  RunningGame& game = player.Game();
  std::printf(
      "hour steps heroes objects routines subscriptions files threads heap_kB log_kB device_kB "
      "server_kB\n");
  // A reference, so that the loop below sees the time move on. With a copy, the first hour would
  // never end.
  const auto& time = game.Runtime.Time().UnscaledTime;
  // Allows for animation clips that are played for the first time. Each then keeps a handle to an
  // object.
  constexpr size_t kNewClips = 20;
  // Both are optional because a Held can't exist without measuring: its constructor does the work.
  std::optional<Held> second;
  std::optional<Held> last;
  // In hour 0 no step is played, so the first line shows the state at the start. The steps are
  // counted over all hours. The time that a measurement takes belongs to the hour after it.
  for (int hour = 0, steps = 0; hour <= hours; ++hour) {
    for (; time < hour * 3600; ++steps)
      player.Play(1);
    last.emplace(player);
    // Hours 0 and 1 serve as a basis only until hour 2 replaces them, because the game still fills
    // its memory at first. With HOURS=2 or less, the last hour is compared with itself.
    if (hour <= 2) second = last;
    const auto folder = Platform::Host::Current().Device().PersistentDataFolder;
    // The size of the whole folder includes the "ostrel" folder, which also has its own column.
    std::printf("%d %d %zu %zu %zu %zu %ld %ld %ld %ld %ld %ld\n", hour, steps, last->Heroes,
                last->Objects, last->HeldReferences.Routines, last->HeldReferences.Subscriptions,
                last->Process.OpenFiles, last->Process.Threads, last->Process.HeapKilobytes,
                SizeOf(folder / "ostrel"), SizeOf(folder), SizeOf(game.ServerFolder));
    // Makes the line visible at once, even if the output goes to a file. The next one may take
    // long.
    std::fflush(stdout);
    std::printf("%s", last->HeldReferences.GrowthSince(second->HeldReferences, kNewClips).c_str());
    // The last hour doesn't go into the basis, so that in a longer run the checks below compare it
    // with earlier counts.
    if (hour < hours) second->HeldReferences.Complete(last->HeldReferences);
  }
  // Kilobytes for the character figures that were shown last. The game keeps these figures in
  // memory, so they don't count as growth.
  constexpr std::int64_t figures = 16'000;
  // Must come before the comparison. If the heap grows from 100,000 to 112,000 kilobytes, it
  // counts as 96,000, which is no growth.
  last->Process.HeapKilobytes -= figures;
  // GrowthSince returns a text that is empty if nothing has grown, so a failure shows what did.
  EXPECT_EQ(last->Process.GrowthSince(second->Process), "");
  EXPECT_LE(last->HeldReferences.Routines, second->HeldReferences.Routines);
  EXPECT_EQ(last->HeldReferences.GrowthSince(second->HeldReferences, kNewClips), "");
  // Enough for the player's file and its copy, even if the player has as many heroes as possible.
  constexpr std::int64_t mostServerKilobytes = 80;
  EXPECT_LE(SizeOf(game.ServerFolder), mostServerKilobytes);
  ReportFindings(player);
}

// Each screen must be in a tour, or in the list of screens without one.
TEST(ToursTest, CoverEachScreen) {
  for (const auto& entry : Base::kEnumEntries<Brannick::PanelType>) {
    const auto screen = static_cast<Brannick::PanelType>(entry.number);
    const bool isToured = std::ranges::any_of(Tours(), [screen](const Tour& tour) {
      return std::ranges::count(tour.Visits, screen, &Visit::Screen) > 0;
    });
    // The two sides must differ, so this fails for a screen that is in neither place and also for
    // one that is in both. A new PanelType therefore needs either a tour or an entry in the list.
    EXPECT_NE(isToured, ScreensWithoutTour().contains(screen)) << entry.name;
  }
}

// Creates the folder too, so callers can write at once. The file has the tour's name, so two tours
// with the same name would overwrite each other's journal.
std::filesystem::path JournalOf(const Tour& tour) {
  const auto folder = BuildFolder() / "pictures/robot/journals";
  std::filesystem::create_directories(folder);
  return folder / (tour.Name + ".json");
}

class TourTest : public testing::TestWithParam<Tour> {};

TEST_P(TourTest, ShowsItsScreens) {
  // If this tour breaks off, no journal of an earlier run may remain, or JournalTest would take it
  // for the new one.
  std::filesystem::remove(JournalOf(GetParam()));
  Player::Options options = GetParam().Options;
  // Replaces the haste in the tour's own options, even if HASTE isn't set. Then it is 0, and the
  // player taps once.
  options.Haste = std::chrono::milliseconds(ReadNumberFromEnvironment("HASTE", 0));
  Player player(options);
  player.Explore(GetParam().Visits);
  // The stream is a temporary object, so the file is complete and closed at the end of this line.
  std::ofstream(JournalOf(GetParam())) << Base::ToJson(player.WriteJournal());
  ReportFindings(player);
}

// GoogleTest uses the tour's name as part of the test's name, so it must be unique and consist of
// letters and digits.
INSTANTIATE_TEST_SUITE_P(Robot, TourTest, testing::ValuesIn(Tours()),
                         [](const auto& tour) { return tour.param.Name; });

// Has a parameter because such tests run last, and this test needs the journals that the tours
// write.
class JournalTest : public testing::TestWithParam<int> {};

// Puts the journals of all tours together, since a button or an exit that one tour leaves out may
// be used in another. The journals come from files, so this also works with those of an earlier
// run.
TEST_P(JournalTest, EachScreenWasLeftAndEachButtonPressed) {
  Journal all;
  for (const Tour& tour : Tours()) {
    const std::string text = ReadText(JournalOf(tour));
    ASSERT_NE(text, "") << tour.Name << " has no complete journal";
    auto journal = Base::FromJson<Journal>(text);
    // merge takes only the screens that aren't there yet, so the journey from the earliest tour in
    // the list stays.
    all.Screens.merge(journal.Screens);
    // Buttons with a count of 0 get an entry too. That is how the check at the end learns of
    // buttons that were seen but not pressed.
    for (const auto& [name, pressed] : journal.Buttons)
      all.Buttons[name] += pressed;
  }
  std::printf("screens, the way there and the way out:\n");
  for (const auto& entry : Base::kEnumEntries<Brannick::PanelType>) {
    const auto screen = static_cast<Brannick::PanelType>(entry.number);
    const auto reason = ScreensWithoutTour().find(screen);
    // A screen that no journal mentions gets an empty journey here. Its exit is empty, so the
    // check below fails unless the screen is excused.
    const Journey& journey = all.Screens[screen];
    const bool isExcused = reason != ScreensWithoutTour().end();
    std::printf("%d %s: %s\n", static_cast<int>(entry.number), std::string(entry.name).c_str(),
                (isExcused ? reason->second : journey.Way + " | " + journey.Exit).c_str());
    EXPECT_TRUE(isExcused || !journey.Exit.empty()) << entry.name << " was never left";
  }
  for (const auto& [name, pressed] : all.Buttons)
    EXPECT_TRUE(pressed > 0 || MayStayUnpressed(name)) << "this button was never pressed: " << name;
}

// The test doesn't use the value. A single one makes it run once.
INSTANTIATE_TEST_SUITE_P(Robot, JournalTest, testing::Values(0));

}  // namespace
}  // namespace Robot
