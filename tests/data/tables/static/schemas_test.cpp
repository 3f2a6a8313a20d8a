// What older and newer buffers rely on: defaults that aren't 0, places behind retired fields, and
// numbers of choices that the schema doesn't know.

#include "data/tables/static/enumerations_generated.h"
#include "data/tables/static/game_settings_generated.h"
#include "data/tables/static/items_generated.h"
#include "data/tables/static/levels_generated.h"
#include "data/tables/static/offers_generated.h"
#include "data/tables/static/skills_generated.h"

#include <gtest/gtest.h>

namespace Brannick::Tables::Schema {
namespace {

template <class Table, class Build>
const Table* Built(flatbuffers::FlatBufferBuilder& builder, Build build) {
  builder.Finish(build());
  return flatbuffers::GetRoot<Table>(builder.GetBufferPointer());
}

TEST(Schemas, FieldsThatAServerLeavesOutHaveTheirDefaults) {
  flatbuffers::FlatBufferBuilder builder;
  const auto* settings =
      Built<GameSettings>(builder, [&] { return GameSettingsBuilder(builder).Finish(); });
  const std::vector<int> currencies{settings->ItemExpId(),
                                    settings->ItemGoldId(),
                                    settings->ItemElixirId(),
                                    settings->ItemBeerId(),
                                    settings->ItemGemsId(),
                                    settings->ItemEnergyId(),
                                    settings->ItemAutoLootId(),
                                    settings->ItemDailySummonTokenId(),
                                    settings->ItemEpicSummonTokenId(),
                                    settings->ItemElementalSummonTokenId(),
                                    settings->ItemPvpRerollCurrencyId(),
                                    settings->ItemExpeditionSkipTicketId(),
                                    settings->ItemTowerKeyId(),
                                    settings->PvPCurrencyItemId()};
  EXPECT_EQ(currencies, (std::vector<int>{1, 2, 3, 4, 5, 6, 12, 10, 11, 15, 17, 19, 20, 0}));
  EXPECT_EQ(settings->GameSettingsCamapignReviveHpPct(), 50);

  flatbuffers::FlatBufferBuilder levels;
  EXPECT_EQ(
      Built<StaticLevelEntity>(levels, [&] { return StaticLevelEntityBuilder(levels).Finish(); })
          ->EnergyCost(),
      3);

  flatbuffers::FlatBufferBuilder loots;
  EXPECT_EQ(
      Built<StaticLootRow>(loots, [&] { return StaticLootRowBuilder(loots).Finish(); })->MaxCount(),
      1);

  // Without a price of its own an offer has no price, not the first one of the list.
  flatbuffers::FlatBufferBuilder offers;
  EXPECT_EQ(
      Built<StaticOfferEntity>(offers, [&] { return StaticOfferEntityBuilder(offers).Finish(); })
          ->Price(),
      OfferPrice_NULL);
}

// A field's place in a table's buffer: its slot, counted from 0.
constexpr int Slot(int offset) {
  return (offset - 4) / 2;
}

TEST(Schemas, RetiredFieldsKeepTheirPlaces) {
  EXPECT_EQ(Slot(GameSettings::VT_BATTLESETUPATTACKRATEREMOVEPERTURN), 40);
  EXPECT_EQ(Slot(GameSettings::VT_BATTLEMOVESTOADDONCONTINUE), 64);
  EXPECT_EQ(Slot(GameSettings::VT_NETWORKWAITINGAUTORELOADDELAY), 192);
  EXPECT_EQ(Slot(StaticLevelEntity::VT_REWARDITEMS), 5);
  EXPECT_EQ(Slot(StaticSkillEffectEntity::VT_PLAYERSOUNDFILE), 10);
}

TEST(Schemas, UnknownChoicesAreReadAsTheirNumbers) {
  flatbuffers::FlatBufferBuilder builder;
  const auto* item = Built<StaticItemEntity>(builder, [&] {
    StaticItemEntityBuilder row(builder);
    row.add_Type(static_cast<ItemType>(29));
    return row.Finish();
  });
  EXPECT_EQ(static_cast<int>(item->Type()), 29);
  EXPECT_STREQ(EnumNameItemType(item->Type()), "");
}

}  // namespace
}  // namespace Brannick::Tables::Schema
