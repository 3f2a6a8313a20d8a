#include "platform/device/host.h"
#include "tests/support/application/running_game.h"

namespace Brannick {
namespace {

TEST(HomeTest, ShowsWhatWaitsForThePlayer) {
  for (const bool isFarOn : {false, true}) {
    RunningGame game({.IsFarOn = isFarOn});
    ASSERT_TRUE(game.Start());
    ASSERT_TRUE(game.Driver.RunUntilIdle());
    game.Driver.Picture(isFarOn ? "home_far_on.png" : "home_new.png");
  }
}

}  // namespace
}  // namespace Brannick
