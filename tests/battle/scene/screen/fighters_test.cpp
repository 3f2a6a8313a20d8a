// The fighters and all that is shown around them, with the figures of the sample game.
#include <gmock/gmock.h>

#include "base/format.h"
#include "tests/support/battle_scene/battle_screen.h"

namespace Brannick::BattleScene {
namespace {

struct FightersTest : BattleScreen {
  FightersTest() { LoadBundles(); }
};

TEST_F(FightersTest, Pictures) {
  Fight(1, 3);
  Driver.Advance(1);
  Driver.Picture("fighters.png");
}

}  // namespace
}  // namespace Brannick::BattleScene
