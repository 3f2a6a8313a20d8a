// A robot plays the whole game, and nothing may go wrong. By hand it plays as long as one likes:
//   SEED=7 STEPS=2000 ./test robot
#include <gtest/gtest.h>

#include "base/number_text.h"
#include "tests/robot/robot.h"

namespace Robot {
namespace {

int Wish(const char* name, int usual) {
  const char* const text = std::getenv(name);
  return text ? Base::ParseWhole<int>(text).value_or(usual) : usual;
}

TEST(RobotTest, PlaysAsSomebodyFarOn) {
  Player player({.Seed = static_cast<std::uint32_t>(Wish("SEED", 1)), .IsFarOn = true});
  player.Play(Wish("STEPS", 200));
  std::printf("%s", player.Report().c_str());
  for (const Finding& finding : player.Findings())
    EXPECT_EQ(finding.Is, Kind::Flaw) << finding.What;
}

}  // namespace
}  // namespace Robot
