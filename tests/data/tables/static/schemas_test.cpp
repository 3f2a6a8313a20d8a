// Checks two things on which the servers' buffers rely: default values other than 0, and the
// positions of fields, which stay the same when an earlier field is retired.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/tables/static/game_settings.h"
#include "data/tables/static/game_settings_generated.h"
#include "data/tables/static/items.h"
#include "data/tables/static/level_grids.h"
#include "data/tables/static/levels.h"
#include "data/tables/static/levels_generated.h"
#include "data/tables/static/offers.h"
#include "data/tables/static/skills.h"
#include "data/tables/static/skills_generated.h"

namespace Brannick::Tables {
namespace {

TEST(Schemas, FieldsThatAServerLeavesOutHaveTheirDefaults) {
  // No buffer is bound, so each value below comes from the schema. A server that leaves a field
  // out relies on the same numbers.
  const GameSettings settings;
  const std::vector<int> items{settings.ItemExpId(),
                               settings.ItemGoldId(),
                               settings.ItemElixirId(),
                               settings.ItemBeerId(),
                               settings.ItemGemsId(),
                               settings.ItemEnergyId(),
                               settings.ItemAutoLootId(),
                               settings.ItemDailySummonTokenId(),
                               settings.ItemEpicSummonTokenId(),
                               settings.ItemElementalSummonTokenId(),
                               settings.ItemPvpRerollCurrencyId(),
                               settings.ItemExpeditionSkipTicketId(),
                               settings.ItemTowerKeyId(),
                               settings.PvPCurrencyItemId()};
  // The order is that of the list above. The final 0 belongs to `PvPCurrencyItemId`, which has no
  // default of its own.
  EXPECT_THAT(items, testing::ElementsAre(1, 2, 3, 4, 5, 6, 12, 10, 11, 15, 17, 19, 20, 0));
  EXPECT_EQ(settings.GameSettingsCamapignReviveHpPct(), 50);
  EXPECT_EQ(StaticLevelEntity().EnergyCost(), 3);
  EXPECT_EQ(StaticLootRow().MaxCount(), 1u);
  EXPECT_EQ(StaticLevelTileEntity().Layer(), 1);
  // The default is `None` and not a price of 0, which would make the offer free.
  EXPECT_EQ(StaticOfferEntity().Price(), OfferPrice::None);
  EXPECT_EQ(static_cast<int>(SkillEffectCondition().BattleStatusChangeHeroPropertyType()), 0);
}

TEST(Schemas, RetiredFieldsKeepTheirPositions) {
  // Turns the offset of a field in the FlatBuffers vtable into its position in the schema. The
  // vtable starts with two 16-bit sizes, and each field takes 2 bytes: an offset of 84 gives (84 -
  // 4) / 2 = 40.
  const auto slot = [](int offset) { return (offset - 4) / 2; };
  // Retired fields still count. If one were deleted instead, all later fields would move forward
  // by one, and the client would read the servers' values under the wrong names.
  EXPECT_EQ(slot(Schema::GameSettings::VT_BATTLESETUPATTACKRATEREMOVEPERTURN), 40);
  EXPECT_EQ(slot(Schema::GameSettings::VT_BATTLEMOVESTOADDONCONTINUE), 64);
  EXPECT_EQ(slot(Schema::GameSettings::VT_NETWORKWAITINGAUTORELOADDELAY), 192);
  EXPECT_EQ(slot(Schema::StaticLevelEntity::VT_REWARDITEMS), 5);
  EXPECT_EQ(slot(Schema::StaticSkillEffectEntity::VT_PLAYERSOUNDFILE), 10);
}

}  // namespace
}  // namespace Brannick::Tables
