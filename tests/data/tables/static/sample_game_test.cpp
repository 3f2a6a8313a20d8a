// Checks that the sample game is complete: everything that its tables refer to exists, and it can
// be played.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <regex>
#include <set>

#include "data/tables/catalogue.h"
#include "data/tables/formulas.h"
#include "data/tables/languages.h"
#include "tests/support/paths.h"
#include "tests/support/tables/sample_game.h"

namespace Brannick::Tables {
namespace {

using Id = std::uint64_t;

// Maps the name of a table to all fields that contain ids of its rows. The fields may belong to
// other tables.
const std::map<std::string, std::vector<std::string>> LinkedFields{
    {"StaticItems",
     {"ItemPair.ItemId",
      "StaticLevelEntity.RewardExtraItem",
      "StaticLevelEntity.ExpeditionFirstWinRewardItem",
      "StaticLootRow.ItemId",
      "StaticSummonEntity.Currency1ItemId",
      "StaticSummonEntity.Currency2ItemId",
      "StaticOfferRewardsMultiplierEntity.Item",
      "StaticShopRowEntity.Currency",
      "StaticShopRowEntity.Item",
      "StaticEventEntity.EnergyItemId",
      "StaticEventEntity.ScoreItemId",
      "SpinSlot.ItemId",
      "StaticMilestoneEntity.RequiredPointsItem",
      "StaticQuestEntity.RewardItem",
      "StaticQuestEntity.RewardItem2",
      "GameSettings.ItemExpId",
      "GameSettings.ItemGoldId",
      "GameSettings.ItemElixirId",
      "GameSettings.ItemBeerId",
      "GameSettings.ItemGemsId",
      "GameSettings.ItemEnergyId",
      "GameSettings.ItemAutoLootId",
      "GameSettings.ItemDailySummonTokenId",
      "GameSettings.ItemEpicSummonTokenId",
      "GameSettings.ItemElementalSummonTokenId",
      "GameSettings.ItemPvpRerollCurrencyId",
      "GameSettings.ItemExpeditionSkipTicketId",
      "GameSettings.ItemTowerKeyId",
      "GameSettings.PvPCurrencyItemId",
      "GameSettings.PvpMedalItemId"}},
    {"StaticHeroes",
     {"StaticLevelEntity.ExpeditionRewardHero", "StaticLevelEntity.RewardExtraHero",
      "StaticLootRow.HeroId", "OfferReward.HeroReward", "StaticShopRowEntity.Hero",
      "RankingReward.RewardHeroes", "SpinSlot.HeroId", "StaticMilestoneEntity.RewardHero",
      "StaticQuestEntity.RewardHero", "StaticDailyBonusEntity.RewardHeroes",
      "StaticDialogueLineEntity.HeroId", "StaticHomeComicCloudEntity.HeroId",
      "GameSettings.StartHero1", "GameSettings.StartHero2", "GameSettings.StartHero3",
      "GameSettings.StartHero4", "GameSettings.StartHero5"}},
    {"StaticSkills",
     {"StaticHeroEntity.Skills", "StaticHeroEntity.PassiveSkills", "StaticEnemyEntity.SkillId",
      "StaticItemEntity.SkillId"}},
    {"StaticSkillEffects", {"StaticSkillEntity.Effects"}},
    {"StaticLoots",
     {"StaticLevelEntity.RewardLootIds", "StaticItemEntity.ShardsLoot",
      "StaticItemEntity.AutoOpenLoot", "StaticSummonEntity.Loot", "StaticSummonEntity.LootYellow",
      "StaticSummonEntity.LootPurple", "StaticSummonEntity.LootRed", "StaticSummonEntity.LootGreen",
      "StaticSummonEntity.LootBlue"}},
    {"StaticEnemies", {"StaticLevelEntity.EnemiesIds"}},
    {"StaticLevelTiers", {"StaticLevelEntity.TierId"}},
    {"StaticLevelGrids", {"StaticLevelEntity.LevelGridId"}},
    {"StaticLevelTiles",
     {"StaticLevelTileGenerator.Tiles", "StaticLevelTileElement.Layer1LevelTileEntityId",
      "StaticLevelTileElement.Layer2LevelTileEntityId"}},
    {"StaticOffers", {"StaticEventEntity.Offers"}},
    {"StaticOfferSections", {"GameSettings.ReviveOffersChainId"}},
    {"StaticMilestones", {"StaticEventEntity.Milestones"}},
    {"StaticSpins", {"StaticEventEntity.SpinId"}},
    {"StaticSummons", {"StaticEventEntity.SummonId"}},
    {"StaticTutorialSteps", {"StaticTutorialEntity.StepsId"}},
    {"StaticTutorialLuaScripts", {"StaticTutorialStepEntity.LuaScriptId"}},
};

// Is true for all integer types and for bool, but not for enums and floating-point numbers, which
// are therefore not collected.
template <class T>
concept Number = std::is_integral_v<T>;

// Collects every number that a table holds, by the row's type and the field.
class Numbers {
 public:
  template <class Table>
  void Collect(const Table& table) {
    // Calls `Add` with a key such as "StaticLootRow.ItemId". Rows inside other rows come back here
    // through `Add` and are filed under their own type, so "ItemPair.ItemId" gathers the items of
    // all pairs, whichever table holds them.
    table.VisitFields([&](std::string_view field, const auto& value) {
      Add(std::string(Table::TypeName) + "." + std::string(field), value);
    });
  }

  // Returns a shared empty set for an unknown field. This keeps the returned reference valid and,
  // unlike `operator[]`, doesn't add the field to the map.
  const std::set<Id>& Of(const std::string& field) const {
    static const std::set<Id> none;
    const auto found = _numbers.find(field);
    return found == _numbers.end() ? none : found->second;
  }

  const std::map<std::string, std::set<Id>>& All() const { return _numbers; }

 private:
  template <class T>
  void Add(const std::string& field, const T& value) {
    if constexpr (Number<T>) {
      // 0 stands for a reference that isn't set, so it is left out and needs no row. Negative
      // numbers would wrap to huge ids in the cast.
      if (value != 0) _numbers[field].insert(static_cast<Id>(value));
    } else if constexpr (std::is_base_of_v<Row, T>) {
      // Nested rows are visited in turn. Texts, enums and floating-point numbers match neither
      // branch and are skipped.
      Collect(value);
    }
  }
  template <class T>
  void Add(const std::string& field, const std::optional<T>& value) {
    // An absent value adds nothing. A present one goes through the overloads again, so an optional
    // row is visited like any other row.
    if (value) Add(field, *value);
  }
  template <class T>
  void Add(const std::string& field, const Vector<T>& values) {
    // All elements share the key of their list: "StaticSkillEntity.Effects" holds the effects of
    // all skills together.
    for (const auto& value : values)
      Add(field, value);
  }

  // Sets drop duplicates, so the number of times that an id is used is lost.
  std::map<std::string, std::set<Id>> _numbers;
};

// Returns the numbers in all files of the sample game. Each file must be a table that the client
// knows.
Numbers NumbersOfTheGame() {
  Numbers numbers;
  for (const auto& file :
       std::filesystem::directory_iterator(BuildFolder() / "content/static_data")) {
    // The whole file name has to be the name of the table, so the files have no extension.
    const auto name = file.path().filename().string();
    EXPECT_TRUE(WithTable<RootTables>(name, [&]<class Table>() {
      numbers.Collect(Sample<Table>());
    })) << name;
  }
  return numbers;
}

// Returns the ids of all rows of `table`. The set is empty if the name is unknown or if the table
// has no rows of its own.
std::set<Id> IdsOfRows(const Numbers& numbers, const std::string& table) {
  std::set<Id> ids;
  WithTable<RootTables>(table, [&]<class Table>() {
    // Only tables with a `Collection` of rows get past this check. Others, such as one with plain
    // fields only, leave `ids` empty.
    if constexpr (requires { Table().Collection()[0]->TypeName; }) {
      // `decltype` doesn't evaluate its operand, so only the type of the row is used here and no
      // element is read from the empty table.
      const std::string row(std::decay_t<decltype(*Table().Collection()[0])>::TypeName);
      ids = numbers.Of(row + ".Id");
      // Some row types call the field `ID` instead of `Id`, so both are joined. `merge` takes
      // elements out of its argument, hence the copy of the constant set.
      ids.merge(std::set(numbers.Of(row + ".ID")));
    }
  });
  return ids;
}

TEST(SampleGame, RefersOnlyToRowsThatExist) {
  const auto numbers = NumbersOfTheGame();
  for (const auto& [table, fields] : LinkedFields) {
    const auto rows = IdsOfRows(numbers, table);
    for (const auto& field : fields) {
      // An empty set means that the field is misspelled in `LinkedFields` or that no row fills it.
      // The loop below would then check nothing and pass.
      EXPECT_THAT(numbers.Of(field), testing::Not(testing::IsEmpty())) << field;
      for (const Id id : numbers.Of(field))
        EXPECT_TRUE(rows.contains(id)) << field << " names " << id << " of " << table;
    }
  }
  const auto texts = IdsOfRows(numbers, "StaticClientStrings");
  for (const auto& [field, ids] : numbers.All()) {
    // Fields whose names begin with "Translated" hold ids of texts. They are found by name, so new
    // ones are checked without an entry in `LinkedFields`.
    if (field.find(".Translated") == std::string::npos) continue;
    for (const Id id : ids)
      EXPECT_TRUE(texts.contains(id)) << field << " names the text " << id;
  }
}

// Returns every placeholder as often as it occurs. A translation may change their order, but may
// neither drop nor repeat one.
std::multiset<std::string> Placeholders(const std::string& text) {
  // The `?` makes the match as short as possible. Without it, "{1.p1} for {1.t}" would be found as
  // one placeholder instead of two.
  static const std::regex placeholder(R"(\{.*?\})");
  std::multiset<std::string> found;
  for (std::sregex_iterator match(text.begin(), text.end(), placeholder), end; match != end;
       ++match)
    found.insert(match->str());
  return found;
}

TEST(SampleGame, HasCompleteTranslations) {
  for (const auto& text : Sample<StaticClientStrings>().Collection()) {
    EXPECT_FALSE(text.Value()->empty()) << *text.Key();
// `EACH_LANGUAGE` applies the macro to each language, which gives a list of calls such as
// `text.Field(),`. A language that is added there is checked here without further changes.
#define READ(Name, Number, Code, Field) text.Field(),
    for (const auto& translation : {EACH_LANGUAGE(READ)}) {
#undef READ
      // Treats an absent translation like an empty one. This must be an `ASSERT`, because the next
      // line dereferences the value.
      ASSERT_FALSE(translation.value_or("").empty()) << *text.Key();
      EXPECT_EQ(Placeholders(*text.Value()), Placeholders(*translation)) << *text.Key();
    }
  }
}

TEST(SampleGame, GridsAreComplete) {
  for (const auto& grid : Sample<StaticLevelGrids>().Collection()) {
    SCOPED_TRACE(grid.Id());
    // A board of 8 by 7 needs 56 cells, including those at its edges.
    EXPECT_EQ(grid.Tiles().size(), std::size_t{grid.SizeX()} * grid.SizeY());
    // On larger boards, tiles would be smaller than 7 mm, which is hard to hit with a thumb.
    EXPECT_LE(grid.SizeX(), 8);
    EXPECT_LE(grid.SizeY(), 7);
    std::set<int> generators;
    for (const auto& generator : grid.Generators()) {
      generators.insert(generator.Id());
      // A weight belongs to the tile at the same index, so both lists need the same length.
      EXPECT_EQ(generator.Tiles().size(), generator.Weights().size());
      EXPECT_THAT(generator.Weights(), testing::Each(testing::Gt(0)));
    }
    // Ends the test before the first generator is dereferenced, which needs at least one element.
    ASSERT_FALSE(grid.Generators().empty());
    // The first generator creates the tiles that fill the board at the beginning.
    std::set<int> used{grid.Generators()[0]->Id()};
    for (const auto& cell : grid.Tiles()) {
      EXPECT_NE(cell.Layer1LevelTileEntityId(), 0);
      // A cell with generator 0 names none.
      if (cell.GeneratorId() != 0) used.insert(cell.GeneratorId());
    }
    // Comparing whole sets finds both mistakes: a cell that names a generator which the grid
    // lacks, and a generator that nothing uses. With generators 1 and 2, for example, some cell
    // has to name 2, while 1 is always in use.
    EXPECT_EQ(used, generators);
  }
}

// Other battles don't count event keys.
TEST(SampleGame, EventKeysOnlyAppearInEventBattles) {
  std::set<int> keys;
  for (const auto& tile : Sample<StaticLevelTiles>().Collection())
    if (*tile.TileCode() == "EK") keys.insert(tile.Id());
  // Collects the grids on which a key can appear, either from the beginning in a cell or later
  // from a generator.
  std::set<int> boards;
  for (const auto& grid : Sample<StaticLevelGrids>().Collection()) {
    for (const auto& cell : grid.Tiles())
      if (keys.contains(cell.Layer1LevelTileEntityId())) boards.insert(static_cast<int>(grid.Id()));
    for (const auto& generator : grid.Generators())
      for (const int tile : generator.Tiles())
        if (keys.contains(tile)) boards.insert(static_cast<int>(grid.Id()));
  }
  // Without any such board, the loop below would skip all levels and prove nothing.
  EXPECT_FALSE(boards.empty());
  for (const auto& level : Sample<StaticLevels>().Collection()) {
    if (!boards.contains(static_cast<int>(level.LevelGridId()))) continue;
    EXPECT_THAT(level.Type(), testing::AnyOf(LevelType::Event, LevelType::NewbieEventCollect))
        << level.No();
  }
}

// The ghost drops a key each time it is defeated, and other keys are on the board. The battle
// counts both.
TEST(SampleGame, TowerFloorsPromiseTheRightNumberOfKeys) {
  // `key` is an iterator into this list, so the list has to stay in a variable for as long as
  // `key` is used.
  const auto tiles = Sample<StaticLevelTiles>().Collection();
  const auto key =
      std::ranges::find_if(tiles, [](const auto& tile) { return tile.TileCode() == "K"; });
  ASSERT_NE(key, tiles.end());
  for (const auto& level : Sample<StaticLevels>().Collection()) {
    if (level.Type() != LevelType::GhostTower) continue;
    // Each defeat gives one key, so the count starts with the number of required defeats. With 3
    // defeats and 2 keys on the board, the rewards must promise 5.
    std::uint32_t held = level.GoalEnemiesToKill();
    for (const auto& grid : Sample<StaticLevelGrids>().Collection()) {
      if (grid.Id() != level.LevelGridId()) continue;
      // Only the keys that lie on the first layer at the beginning are counted; each matching cell
      // adds 1.
      for (const auto& cell : grid.Tiles())
        held += cell.Layer1LevelTileEntityId() == (*key).Id();
    }
    // The keys may be spread over several rewards, so their amounts are added up. Other items on
    // the list don't matter.
    std::uint32_t promised = 0;
    for (const auto& reward : level.TowerRewardItems())
      if (reward.ItemId() == Sample<GameSettings>().ItemTowerKeyId()) promised += reward.Amount();
    EXPECT_EQ(promised, held) << level.No();
  }
}

TEST(SampleGame, SkillsCanBeBuilt) {
  std::map<Id, std::string> texts;
  for (const auto& text : Sample<StaticClientStrings>().Collection())
    texts[text.Id()] = *text.Value();

  for (const auto& skill : Sample<StaticSkills>().Collection()) {
    SCOPED_TRACE(*skill.Name());
    // The number of targets is the measure for all other lists, which are read side by side. A
    // skill with 3 targets needs 3 effects and 3 conditions, 6 parameters or none, and 3 turns or
    // none.
    const auto count = skill.Targets().size();
    const auto isWhole = testing::AnyOf(0u, count);
    EXPECT_EQ(skill.Effects().size(), count);
    EXPECT_EQ(skill.Conditions().size(), count);
    EXPECT_THAT(skill.Parameters().size(), testing::AnyOf(0u, 2 * count));
    EXPECT_THAT(skill.Parameters2().size(), testing::AnyOf(0u, 2 * count));
    EXPECT_THAT(skill.Turns().size(), isWhole);
    EXPECT_THAT(skill.ParametersString().size(), isWhole);
    EXPECT_THAT(skill.PassiveSkillTriggers().size(), isWhole);
    // An unknown id gives an empty text without placeholders here. `RefersOnlyToRowsThatExist` is
    // the test that reports it.
    for (const auto& placeholder : Placeholders(texts[skill.TranslatedDesc()])) {
      // A placeholder names an effect by one digit, counted from 1, and then one of its values.
      // "{2.p1}" needs a skill with at least two targets, and "{0.t}" is refused by the range
      // check below.
      static const std::regex value(R"(\{(\d)\.(p1|p2|t|l)\})");
      std::smatch match;
      // `match[1]` has a number only after a successful match, so the test ends here otherwise.
      ASSERT_TRUE(std::regex_match(placeholder, match, value)) << placeholder;
      EXPECT_THAT(std::stoul(match[1]), testing::AllOf(testing::Ge(1u), testing::Le(count)));
    }
  }
}

// With a lower MaxSkillLevel, heroes would be weaker in battles than on their cards.
TEST(SampleGame, MaxSkillLevelIsTheHighestThatTheStarsAllow) {
  const auto levels = Sample<StaticSkillLevels>().Collection();
  for (const auto& hero : Sample<StaticHeroes>().Collection()) {
    // Counts the skill levels that the hero's highest stars unlock. If four levels need 1, 1, 2
    // and 3 stars, a hero with at most 2 stars must have a `MaxSkillLevel` of 3.
    EXPECT_EQ(
        hero.MaxSkillLevel(),
        std::ranges::count_if(
            levels, [&](const auto& level) { return level.MinHeroStars() <= hero.StarsMax(); }))
        << *hero.Name();
  }
}

TEST(SampleGame, LevelsHaveNoGaps) {
  // Keeps the numbers in the order of the table and doesn't sort them, so rows in the wrong order
  // fail as well as gaps and duplicates.
  std::map<LevelType, std::vector<int>> levels;
  for (const auto& level : Sample<StaticLevels>().Collection())
    levels[level.Type()].push_back(level.No());
  EXPECT_GE(levels[LevelType::Campaign].size(), 12u);
  for (const auto& [type, numbers] : levels) {
    // One type of level counts from 101, the others from 1. Its third level must be 103, while the
    // third campaign level must be 3.
    const int first = type == LevelType::NewbieEventBestScore ? 101 : 1;
    for (std::size_t i = 0; i < numbers.size(); ++i)
      EXPECT_EQ(numbers[i], static_cast<int>(i) + first) << Base::EnumText(type);
  }

  // `level` is raised with every row, so the rows have to be 1, 2, 3 and so on in the order of the
  // table. It is set back before the players' table.
  int level = 0;
  for (const auto& row : Sample<StaticHeroExps>().Collection())
    EXPECT_EQ(row.Level(), ++level);
  level = 0;
  for (const auto& row : Sample<StaticPlayerExps>().Collection())
    EXPECT_EQ(row.Level(), ++level);
}

// Higher team levels let players who have played for years give heroes away, which makes room for
// new ones. They must not make any hero stronger.
TEST(SampleGame, TeamLevelsGoOnAfterTheStrongestHeroes) {
  int stars = 0;
  for (const auto& hero : Sample<StaticHeroes>().Collection())
    stars = std::max<int>(stars, hero.StarsMax());
  const auto& levels = Sample<StaticHeroExps>();
  // The limit for the highest stars has to stay at 80, even though the table goes on to 500 rows
  // or more.
  EXPECT_EQ(MaxHeroLevel(levels, stars), 80);
  EXPECT_GE(levels.Collection().size(), 500u);
}

// Players learn the result of an event from the reward for their position.
TEST(SampleGame, EventRankingsRewardEachPosition) {
  for (const auto& event : Sample<StaticEvents>().Collection()) {
    int paid = 0;
    for (const auto& range : event.Rewards()) {
      // Each range begins right behind the previous one, as in 1 to 1, 2 to 10 and 11 to 100. A
      // gap or an overlap fails here.
      EXPECT_EQ(range.PlaceMin(), paid + 1) << event.Name().value();
      paid = range.PlaceMax();
    }
    // An event may have no ranking rewards at all. If it has some, they must reach exactly
    // position 100.
    EXPECT_TRUE(event.Rewards().size() == 0 || paid == 100) << event.Name().value();
  }
}

TEST(SampleGame, DialoguesLeadToLinesThatExist) {
  for (const auto& dialogue : Sample<StaticDialogues>().Collection()) {
    // 0 is included because a choice with 0 leads to no further line. All ids are collected before
    // any choice is checked, since a choice may lead to a later line.
    std::set<Id> lines{0};
    for (const auto& line : dialogue.Lines())
      lines.insert(line.Id());
    // The set contains 0, so the start has to be compared with 0 separately: a dialogue can't
    // begin without a line.
    EXPECT_TRUE(dialogue.LineStart() != 0 && lines.contains(dialogue.LineStart()));
    for (const auto& line : dialogue.Lines()) {
      EXPECT_TRUE(lines.contains(line.Choice1Next())) << line.Id();
      EXPECT_TRUE(lines.contains(line.Choice2Next())) << line.Id();
    }
  }
}

TEST(SampleGame, HasHeroesOfEveryColourAndClassAndEveryKindOfEvent) {
  std::set<HeroColor> colours;
  std::set<HeroClass> classes;
  for (const auto& hero : Sample<StaticHeroes>().Collection()) {
    colours.insert(hero.Color());
    classes.insert(hero.Class());
    // The limit of a skill stands at the same index in the other list, so the lengths must agree.
    EXPECT_EQ(hero.Skills().size(), hero.SkillsLevelLimits().size());
    EXPECT_EQ(hero.PassiveSkills().size(), hero.PassiveSkillsLevelLimits().size());
  }
  EXPECT_EQ(colours.size(), 5u);
  EXPECT_EQ(classes.size(), 5u);
  std::set<EventType> events;
  for (const auto& event : Sample<StaticEvents>().Collection())
    events.insert(event.Type());
  EXPECT_EQ(events.size(), 5u);
}

}  // namespace
}  // namespace Brannick::Tables
