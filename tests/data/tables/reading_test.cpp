// Tests how complete and broken tables are read.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/digest.h"
#include "data/tables/binding.h"
#include "data/tables/building.h"
#include "data/tables/catalogue.h"
#include "data/tables/player/social_and_shop_generated.h"
#include "data/tables/static/skills_generated.h"
#include "data/tables/static/texts_generated.h"
#include "tests/support/tables/written_tables.h"

namespace Brannick::Tables {
namespace {

using testing::ElementsAre;

// Copies the finished buffer, so that the builder can be cleared and used again while the bytes
// live on. `Finish` must have been called before, since only then does the builder give out its
// buffer.
std::vector<std::uint8_t> Built(flatbuffers::FlatBufferBuilder& builder) {
  return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
}

TEST(Reading, PresentAndAbsentFields) {
  const auto setup = Written<BattleSetup>(R"({
    Attackers: [{Name: "Ada", Color: Red, Class: Tank, Atk: 120, PosX: 2}, {Name: "", PosX: 1}],
    AttackersItems: [10000000000, 8],
    Seed: -5,
    Params: {GoalItemsIds: [3], PlayerAttackColorBlueRed: -0.5, StrategyColorToAttack: Blue}
  })");
  EXPECT_EQ(setup.Seed(), -5);
  EXPECT_THAT(setup.AttackersItems(), ElementsAre(10000000000, 8));
  // A text that was never written reads as `nullopt`, while the second attacker's written but
  // empty name reads as "" below. Callers can tell the two apart.
  EXPECT_EQ(setup.DefendersName(), std::nullopt);
  EXPECT_TRUE(setup.Defenders().empty());
  // A missing list reads as an empty one, and an index behind its end gives `nullopt` instead of
  // failing.
  EXPECT_EQ(setup.Defenders()[0], std::nullopt);

  std::vector<std::optional<std::string>> names;
  for (const auto& fighter : setup.Attackers())
    names.push_back(fighter.Name());
  EXPECT_THAT(names, ElementsAre("Ada", ""));
  EXPECT_EQ(setup.Attackers()[0]->Class(), HeroClass::Tank);
  EXPECT_EQ(setup.Attackers()[1]->Class(), HeroClass::None);
  EXPECT_FALSE(setup.Attackers()[2].has_value());

  ASSERT_TRUE(setup.Params().has_value());
  // -0.5 has an exact binary form, so comparing floats with `==` is fine here.
  EXPECT_EQ(setup.Params()->PlayerAttackColorBlueRed(), -0.5F);
  // The list holds one number, so index 1 is behind its end. Lists of numbers answer 0 there,
  // whereas lists of rows and texts answer `nullopt`.
  EXPECT_EQ(setup.Params()->GoalItemsIds()[1], 0);
  EXPECT_EQ(setup.Params()->StrategyColorToAttack(), HeroColor::Blue);
}

TEST(Reading, AnEmptyTableHasTheDefaultsOfItsType) {
  // Four zero bytes are a root offset of 0. Such a buffer counts as an empty table and isn't
  // refused, unlike the three bytes in `RefusesBuffersThatEndTooEarly`, which can't even hold the
  // offset.
  const std::vector<std::uint8_t> noRoot(4);
  for (const auto& player : {Player(), Bind<Player>(noRoot), Written<Player>("{}")}) {
    EXPECT_EQ(player.Level(), 1);
    EXPECT_EQ(player.DefenceTeamNo(), 1);
    EXPECT_EQ(player.SummonColor(), HeroColor::None);
    EXPECT_EQ(player.Name(), std::nullopt);
  }
  // A missing element reads as 0, which is a valid enumerator.
  EXPECT_EQ(ActiveExpeditions().Types()[0], LevelType::Campaign);
  EXPECT_EQ(Player().ByteBuffer().size(), 1024u);
}

TEST(Reading, RowsKeepTheirBufferAlive) {
  auto rewards = Written<Rewards>("{Collection: [{Amount: 3}, {Amount: 4}]}");
  const auto collection = rewards.Collection();
  const auto second = collection[1];
  // Drops the table from which `collection` and `second` were taken. Both must still read the old
  // buffer (two rows, the second with 4), while `rewards` already reads 9 from the new one.
  rewards = Written<Rewards>("{Collection: [{Amount: 9}]}");
  EXPECT_EQ(second->Amount(), 4u);
  EXPECT_EQ(collection.size(), 2u);
  EXPECT_EQ(rewards.Collection()[0]->Amount(), 9u);
}

// Reading all rows makes a copy of the shared text for each row.
TEST(Reading, RowsMayShareATextIfItsCopiesAreNotTooLarge) {
  // Builds a table of `count` rows that all refer to one text of `length` characters. The buffer
  // stays small, because the text is stored once.
  const auto sharing = [](std::size_t length, std::size_t count) {
    flatbuffers::FlatBufferBuilder builder;
    // The text has to be finished before the first row begins, since a FlatBufferBuilder can't
    // nest objects.
    const auto text = builder.CreateString(std::string(length, 'x'));
    std::vector<flatbuffers::Offset<Schema::StaticClientStringEntity>> rows;
    for (std::size_t i = 0; i < count; ++i)
      rows.push_back(Schema::CreateStaticClientStringEntity(builder, text));
    builder.Finish(Schema::CreateStaticClientStrings(builder, builder.CreateVector(rows)));
    return Built(builder);
  };
  // The copies add up to 1000 * 5000 = 5,000,000 characters, which is accepted. The next line asks
  // for 50,000 * 5000 = 250,000,000 and must be refused, although its buffer holds only 50,000
  // characters of text.
  EXPECT_EQ(Bind<StaticClientStrings>(sharing(1000, 5000)).Collection().size(), 5000u);
  EXPECT_THROW(Bind<StaticClientStrings>(sharing(50'000, 5000)), DataParsingException);
}

TEST(Reading, NumbersThatOtherWritersStoreDifferently) {
  flatbuffers::FlatBufferBuilder builder;
  Schema::PlayerShopRowRefBuilder shopRow(builder);
  // The cast stores a number for which `ShopType` has no name. It must survive reading unchanged,
  // and its text is then the number itself.
  shopRow.add_Type(static_cast<Schema::ShopType>(29));
  builder.Finish(shopRow.Finish());
  const auto unknown = Bind<PlayerShopRowRef>(Built(builder)).Type();
  EXPECT_EQ(static_cast<int>(unknown), 29);
  EXPECT_EQ(Base::EnumText(unknown), "29");

  builder.Clear();
  Schema::PlayerMessageRefBuilder message(builder);
  // Writes the flag as a raw byte of 2, because the generated `add_IsRead` takes a bool and could
  // only store 0 or 1. Any byte other than 0 has to read as true.
  builder.AddElement<std::uint8_t>(Schema::PlayerMessageRef::VT_ISREAD, 2, 0);
  builder.Finish(message.Finish());
  EXPECT_EQ(Bind<PlayerMessageRef>(Built(builder)).IsRead(), true);

  // Reads 64-bit numbers that are only aligned to 4 bytes.
  builder.Clear();
  const auto opponents = builder.CreateVector(std::vector<std::int64_t>{7, 8});
  Schema::PlayerPvpRefBuilder arena(builder);
  arena.add_Defeated(opponents);
  builder.Finish(arena.Finish());
  auto bytes = Built(builder);
  // The second round reads the same table moved by 4 bytes. In one of the two rounds the 64-bit
  // numbers therefore lie at a position in the buffer that isn't a multiple of 8.
  for (int shift = 0; shift < 2; ++shift) {
    EXPECT_THAT(Bind<PlayerPvpRef>(bytes).Defeated(), ElementsAre(7, 8));
    bytes.insert(bytes.begin() + 4, 4, 0);
    // The first four bytes are the root offset in little-endian order. Since the inserted bytes
    // lie between it and the table, it grows by 4; the other offsets are relative and stay valid.
    // The small buffer keeps the sum within the lowest byte.
    bytes[0] += 4;
  }
}

TEST(Reading, EnumeratorsHaveNames) {
  EXPECT_EQ(Base::EnumText(HeroColor::None), "NULL");
  EXPECT_EQ(Base::ParseEnum<PvpLeague>("Gold2"), PvpLeague::Gold2);
  // Names are compared with their case, and an unknown name gives `nullopt` instead of a default
  // enumerator.
  EXPECT_EQ(Base::ParseEnum<PvpLeague>("gold2"), std::nullopt);
}

TEST(Binding, RefusesBuffersThatEndTooEarly) {
  auto bytes = WrittenBytes<PlayerLogin>("{Id: 5, Token: \"secret\"}");
  EXPECT_EQ(Bind<PlayerLogin>(bytes).Token(), "secret");
  bytes.erase(bytes.end() - 8, bytes.end());
  // `threeBytes` is shorter than the 4-byte root offset, and `farRoot` has an offset of 200 in a
  // buffer of 8 bytes.
  const std::vector<std::uint8_t> threeBytes(3), farRoot{200, 0, 0, 0, 0, 0, 0, 0};
  for (const auto& broken : {bytes, threeBytes, farRoot, std::vector<std::uint8_t>()}) {
    try {
      Bind<PlayerLogin>(broken);
      // Without this line, a buffer that is bound without an exception would pass the test
      // unnoticed.
      ADD_FAILURE() << broken.size() << " bytes were bound";
    } catch (const DataParsingException& error) {
      EXPECT_STREQ(error.what(),
                   "Error while trying to update field data. Data type name: 'PlayerLogin'");
    }
  }
}

// This table must be refused, since verifying it would take minutes.
TEST(Binding, RefusesSkillsThatShareOneLongListOfTexts) {
  flatbuffers::FlatBufferBuilder builder;
  // All 200,000 entries point to the same text, so the list costs little more than its offsets.
  const std::vector<flatbuffers::Offset<flatbuffers::String>> texts(200000,
                                                                    builder.CreateString("x"));
  const auto list = builder.CreateVector(texts);
  std::vector<flatbuffers::Offset<Schema::StaticSkillEntity>> skills;
  // Each skill refers to the one list. Following every reference would visit 100,000 * 200,000 =
  // 20 billion texts, although the buffer has only a few megabytes.
  for (int i = 0; i < 100000; ++i) {
    Schema::StaticSkillEntityBuilder skill(builder);
    skill.add_ParametersString(list);
    skills.push_back(skill.Finish());
  }
  builder.Finish(Schema::CreateStaticSkills(builder, builder.CreateVector(skills)));
  EXPECT_THROW(Bind<StaticSkills>(Built(builder)), DataParsingException);
}

TEST(Building, ItemPairsAndVersions) {
  // 70000 doesn't fit into 16 bits, so this also shows that the amount isn't cut off.
  EXPECT_EQ(BuildItemPair(5, 70000).ItemId(), 5);
  EXPECT_EQ(BuildItemPair(5, 70000).Amount(), 70000u);
  EXPECT_EQ(BuildItemPair(5, 0).Amount(), 0u);

  // `ofAbc` and `ofA` are the digests of the two files. The global digest doesn't depend on the
  // order of the files.
  const std::vector<std::uint8_t> abc{'a', 'b', 'c'}, a{'a'};
  const std::string ofAbc = "a9993e364706816aba3e25717850c26c9cd0d89d";
  const std::string ofA = "86f7e437faa5a7fce15d1ddcb9eaeaea377667b8";
  const std::vector<TableFile> files{{"StaticItems", abc}, {"StaticLoots", a}};
  const auto versions = BuildStaticDataCrc(files);
  EXPECT_THAT(versions.Data(), ElementsAre("StaticItems/" + ofAbc, "StaticLoots/" + ofA));
  EXPECT_THAT(versions.Sizes(), ElementsAre(3, 1));
  // The digests are joined in their sorted order: "86f7..." comes before "a999...", although the
  // file with "abc" is the first in the list.
  EXPECT_EQ(BuildStaticDataGlobalCrc(files).Crc(), Base::Sha1(ofA + ofAbc));
}

TEST(Catalogue, BindsTablesByName) {
  RootTables tables;
  const auto bind = [&](std::string_view name, const std::vector<std::uint8_t>& bytes) {
    // `WithTable` calls the lambda with the type that has this name and returns whether there is
    // one. `std::get<T>` compiles only if `RootTables` contains each type once.
    return WithTable<RootTables>(name, [&]<class T>() { std::get<T>(tables) = Bind<T>(bytes); });
  };
  EXPECT_TRUE(bind("UnreadMessages", WrittenBytes<UnreadMessages>("{Count: 3}")));
  EXPECT_EQ(std::get<UnreadMessages>(tables).Count(), 3);
  EXPECT_FALSE(bind("", {}));
  // `Player` isn't a root table, but it is found among the `RecordTables` below.
  EXPECT_FALSE(bind("Player", {}));
  EXPECT_TRUE(WithTable<RecordTables>("Player", []<class T>() {}));
}

}  // namespace
}  // namespace Brannick::Tables
