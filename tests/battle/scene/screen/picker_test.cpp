// The choice of a team before the fight.
#include <gmock/gmock.h>

#include "battle/scene/players/player_heroes.h"
#include "battle/setup/records/battle_game_config.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "platform/scene/game_object.h"
#include "tests/support/battle_scene/battle_screen.h"

namespace Brannick::BattleScene {
namespace {

struct PickerTest : BattleScreen {
  void SetUp() override {
    const auto kind = Battles.GetBattleConfig(Tables::LevelType::Campaign);
    auto setup = SampleBattle();
    EXPECT_TRUE(DataRoot.Store(Tables::BattleSetup::TypeName, BytesOf(setup)));
    Open(kind->CreateBattleConfig(1, false, true));
    Driver.Advance(2);
    Panel = Driver.Find("BattlePanel")->Get<BattlePanel>();
  }
};

TEST_F(PickerTest, Looks) {
  Driver.Picture("picker_before.png");
  ASSERT_TRUE(Driver.Tap("Slots[4]"));
  Driver.Advance(1);
  Driver.Picture("picker.png");
}

}  // namespace
}  // namespace Brannick::BattleScene
