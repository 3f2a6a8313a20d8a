// A robot plays the whole game, and nothing may go wrong. By hand it plays as long as one likes:
//   SEED=7 STEPS=2000 ./test robot
//   SEED=7 STEPS=9 TROUBLE=KilledGame build/dev/tests/robot_tests --gtest_filter=*BadWorld
#include <gtest/gtest.h>

#include <gmock/gmock.h>

#include "app/contract/input_blocker.h"
#include "app/contract/panels_manager.h"
#include "app/contract/send.h"
#include "base/number_text.h"
#include "data/root/data_root.h"
#include "data/tables/player/inventory.h"
#include "framework/services/assets/resource_cleaner.h"
#include "platform/device/host.h"
#include "platform/network/http_client.h"
#include "platform/scene/game_object.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphic.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "tests/robot/robot.h"
#include "tests/robot/tours.h"
#include "tests/support/application/process_use.h"
#include "tests/support/tables/written_tables.h"

namespace Robot {
namespace {

int Wish(const char* name, int usual) {
  const char* const text = std::getenv(name);
  return text ? Base::ParseWhole<int>(text).value_or(usual) : usual;
}

// Where a robot gets depends a little on how busy the machine is. What only looks wrong fails when
// somebody asks for a seed, and is listed else.
void Judge(const Player& player) {
  std::printf("%s", player.Report().c_str());
  const bool isStrict = std::getenv("SEED");
  for (const Finding& finding : player.Findings()) {
    if (isStrict || finding.Is != Kind::Flaw)
      ADD_FAILURE() << Base::EnumText(finding.Is) << ": " << finding.What;
  }
  if (!isStrict) return;
  for (const std::string& button : player.DeadButtons()) {
    const bool isKnown = std::ranges::any_of(
        ButtonsWithoutEffect(), [&](const auto& known) { return button.ends_with(known.first); });
    EXPECT_TRUE(isKnown) << "has no effect: " << button;
  }
}

// Above all screens, and as large as they are.
Platform::GameObject& Plant(const std::string& name) {
  Platform::GameObject& object = Platform::Canvas::Create(name);
  auto& canvas = *object.Get<Platform::Canvas>();
  canvas.SetSortingLayerId(22);
  canvas.SetSortingOrder(1000);
  return object;
}

Platform::GameObject& PlantPart(Platform::GameObject& canvas, const std::string& name) {
  Platform::GameObject& part = Platform::GameObject::Create(name, &canvas);
  part.Transform().AsRectangle()->SetSize({300, 100});
  return part;
}

// He must find what tests plant, each by itself.
TEST(RobotTest, FindsEachKindOfFault) {
  using namespace Brannick;
  Player player({.IsFarOn = true});
  RunningGame& game = player.Game();
  // There nothing moves by itself.
  ASSERT_TRUE(game.CloseAllPopups());
  ASSERT_TRUE(game.Driver.Tap("BottomMenu/Guild"));
  const auto finds = [&](Kind kind, const std::string& text, int steps = 1) {
    player.Play(steps);
    return std::ranges::any_of(player.Findings(), [&](const Finding& each) {
      return each.Is == kind && each.What.find(text) != text.npos;
    });
  };
  GLog::Error("planted error");
  EXPECT_TRUE(finds(Kind::Error, "planted error"));

  Platform::SendHttp({.Url = game.Server.Address() + "api/player/init"});
  EXPECT_TRUE(finds(Kind::Complaint, "no device_id"));

  player.Go({{PanelType::Tests, {"BottomMenu/Guild", "NoSuchButton"}}});
  EXPECT_TRUE(finds(Kind::Missing, "NoSuchButton is not there", 0));
  EXPECT_TRUE(finds(Kind::Missing, "Tests doesn't open", 0));
  ASSERT_TRUE(game.CloseAllPopups());
  ASSERT_TRUE(game.Driver.Tap("BottomMenu/Guild"));

  auto& letters = Plant("Letters");
  for (const char* const name : {"One", "Other"})
    PlantPart(letters, name).Add<Platform::Label>().SetText(name);
  EXPECT_TRUE(finds(Kind::Flaw, "Letters/Other covers Letters/One"));
  Platform::Destroy(&letters);

  const auto& items = game.Services()->DataRoot()->Records<Tables::PlayerItemRef>();
  const std::string item = "Id: " + std::to_string(items.begin()->first);
  game.Services()->DataRoot()->Store(
      Tables::PlayerItemRef::TypeName,
      WrittenBytes<Tables::PlayerItemRef>("{" + item + ", ItemTpl: 1, Amount: 12345678}"));
  EXPECT_TRUE(finds(Kind::Books, "12345678"));

  auto& wall = Plant("Wall");
  wall.Add<Platform::InvisibleGraphic>();
  auto& button = PlantPart(wall, "Button");
  button.Add<Platform::Graphic>();
  button.Add<Platform::Button>();
  player.Play(10);
  EXPECT_THAT(player.DeadButtons(), testing::Contains("Wall/Button"));
  Platform::Destroy(&button);
  EXPECT_TRUE(finds(Kind::DeadEnd, "nothing to touch", 10));
  Platform::Destroy(&wall);

  game.Services()->PanelsManager()->InputBlocker()->Block(InputBlockReason::GeneralLoading, player);
  EXPECT_TRUE(finds(Kind::Blocked, ""));
  game.Services()->PanelsManager()->InputBlocker()->ForceUnblockAll();

  GLog::Exception(std::make_exception_ptr(std::runtime_error("planted exception")));
  EXPECT_TRUE(finds(Kind::Restart, "Something went wrong"));
}

TEST(RobotTest, PlaysAsSomebodyFarOn) {
  Player player({.Seed = static_cast<std::uint32_t>(Wish("SEED", 1)), .IsFarOn = true});
  player.Play(Wish("STEPS", 200));
  Judge(player);
}

TEST(RobotTest, BeginsAsANewPlayer) {
  Player player({.Seed = static_cast<std::uint32_t>(Wish("SEED", 1)), .HasTutorials = true});
  player.Play(Wish("STEPS", 200));
  Judge(player);
}

TEST(RobotTest, PlaysOnInABadWorld) {
  Player player({.Seed = static_cast<std::uint32_t>(Wish("SEED", 1)), .IsFarOn = true});
  const char* const only = std::getenv("TROUBLE");
  player.PlayInBadWorld(Wish("STEPS", 12), only ? only : "");
  Judge(player);
}

std::int64_t SizeOf(const std::filesystem::path& folder) {
  std::int64_t size = 0;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (file.is_regular_file()) size += static_cast<std::int64_t>(file.file_size());
  }
  return size / 1024;
}

// Takes a while, so it is played by hand: `HOURS=8 ./test robot` tells what the game holds after
// each hour. In the last it has to be what it was in the second.
TEST(RobotTest, HoldsNoMoreAfterHours) {
  const int hours = Wish("HOURS", 0);
  if (hours == 0) GTEST_SKIP() << "HOURS says how many";
  Player player(
      {.Seed = static_cast<std::uint32_t>(Wish("SEED", 1)), .IsFarOn = true, .IsEndurance = true});
  RunningGame& game = player.Game();
  std::printf("hour steps objects files threads heap_kB log_kB device_kB server_kB\n");
  const auto& time = game.Runtime.Time().UnscaledTime;
  ProcessUse inSecond;
  ProcessUse last;
  for (int hour = 0, steps = 0; hour <= hours; ++hour) {
    for (; time < hour * 3600; ++steps)
      player.Play(1);
    player.Go({{Brannick::PanelType::MainScreen, {"home"}}});
    bool isClean = false;
    game.Services()->ResourceCleaner()->Clean([&] { isClean = true; },
                                              {.Force = true, .ForceUnload = true});
    EXPECT_TRUE(game.RunUntil([&] { return isClean; }));
    last = ProcessUse::Measure();
    if (hour <= 2) inSecond = last;
    const auto folder = Platform::Host::Current().Device().PersistentDataFolder;
    std::printf("%d %d %zu %ld %ld %ld %ld %ld %ld\n", hour, steps,
                game.Runtime.FindAll<Platform::Transform>(true).size(), last.OpenFiles,
                last.Threads, last.HeapKilobytes, SizeOf(folder / "ostrel"), SizeOf(folder),
                SizeOf(game.ServerFolder));
    std::fflush(stdout);
  }
  // Figures that were shown last are kept for later.
  constexpr std::int64_t figures = 16'000;
  last.HeapKilobytes -= figures;
  EXPECT_EQ(last.GrowthSince(inSecond), "");
  Judge(player);
}

// No screen is forgotten: each stands in one of the two lists, with its way or its reason.
TEST(ToursTest, LeadToEachScreen) {
  for (const auto& entry : Base::kEnumEntries<Brannick::PanelType>) {
    const auto screen = static_cast<Brannick::PanelType>(entry.number);
    const bool isToured = std::ranges::any_of(Tours(), [screen](const Tour& tour) {
      return std::ranges::count(tour.Visits, screen, &Visit::Screen) > 0;
    });
    EXPECT_NE(isToured, ScreensWithoutTour().contains(screen)) << entry.name;
  }
}

class TourTest : public testing::TestWithParam<Tour> {};

TEST_P(TourTest, ShowsItsScreens) {
  Player player(GetParam().Options);
  player.Go(GetParam().Visits);
  Judge(player);
}

INSTANTIATE_TEST_SUITE_P(Robot, TourTest, testing::ValuesIn(Tours()),
                         [](const auto& tour) { return tour.param.Name; });

}  // namespace
}  // namespace Robot
