// Measures the time from the server's answer to a playable battle: five heroes and three waves on
// the largest grid, with the texts that the scene shows.
#include <filesystem>

#include "base/ordered_map.h"
#include "battle/engine/grid/factory_grid_items.h"
#include "battle/setup/kinds/battle_data.h"
#include "battle/setup/records/battle_game_config.h"
#include "bench/goals.h"
#include "data/root/data_root.h"
#include "data/tables/static/level_grids.h"
#include "data/tables/static/levels.h"
#include "data/tables/static/texts.h"
#include "framework/core/kernel/localization.h"
#include "framework/core/log/ostrel_logger.h"
#include "services/log/glog.h"
#include "tests/support/battle_setup/sample_battle.h"
#include "tests/support/paths.h"
#include "tests/support/tables/sample_game.h"
#include "tests/support/tables/written_tables.h"

namespace Brannick::Setup {
namespace {

// Drops infos and warnings but throws on errors, so that a setup that logs an error doesn't
// quietly pass as a measured one.
struct QuietLogger final : Ostrel::Core::IOstrelLogger {
  void Info(std::string_view, Context) override {}
  void Warning(std::string_view, Context, const Lines&) override {}
  void Error(std::string_view text, Context, const Lines&) override {
    throw std::runtime_error(std::string(text));
  }
  void Exception(const std::exception_ptr& error, Context, const Lines&) override {
    std::rethrow_exception(error);
  }
};

struct SampleTexts final : Ostrel::Core::ILocalization {
  SampleTexts() {
    const auto rows = Sample<Tables::StaticClientStrings>().Collection();
    // A row without a value is stored as an empty text. Its id is then found, so `Translate`
    // returns the empty text and not the caller's default.
    for (const auto& row : rows)
      _texts.Set(row.Id(), row.Value().value_or(""));
  }
  std::string Translate(std::string_view tag, std::span<const Base::FormatArgument>) override {
    return std::string(tag);
  }
  std::string Translate(uint32_t id, std::string_view defaultValue) override {
    const auto* const text = _texts.Find(id);
    return text ? *text : std::string(defaultValue);
  }

 private:
  Base::OrderedMap<uint32_t, std::string> _texts;
};

// The largest grid of the game's levels: random tiles that fall from the top.
std::string LargeGrid() {
  const std::string top = "{GeneratorId: 1, Layer1LevelTileEntityId: 901}, ";
  const std::string tile = "{Layer1LevelTileEntityId: 901}, ";
  std::string tiles;
  // The grid has 8 * 7 = 56 tiles. Tiles 0 to 7 are the top row and name generator 1, and tiles 8
  // to 55 have no generator.
  for (int i = 0; i < 56; ++i)
    tiles += i < 8 ? top : tile;
  // The grid takes the id that the first sample level refers to, so that this level leads to the
  // grid built here.
  const auto level = Sample<Tables::StaticLevels>().Collection()[0];
  return "{Collection: [{Id: " + std::to_string(level->LevelGridId()) +
         ", SizeX: 8, SizeY: 7, Generators: [{Id: 1, Tiles: [902, 903, 904, 905], Weights: [1, 1, "
         "1, 1]}], Tiles: [" +
         tiles + "]}]}";
}

// The ids must match those in `LargeGrid`: 901 is placed on each cell, and 902 to 905 are what the
// generator can choose from, with equal weights.
constexpr const char* kTiles =
    "{Collection: [{Id: 901, TileCode: \"RI\"}, {Id: 902, TileCode: \"CI;Red\"}, {Id: 903, "
    "TileCode: \"CI;Blue\"}, {Id: 904, TileCode: \"CI;Green\"}, {Id: 905, TileCode: "
    "\"CI;Yellow\"}]}";

struct Game {
  Game() {
    GLog::SetLogger(Logger);
    for (const auto& file :
         std::filesystem::directory_iterator(BuildFolder() / "content/static_data")) {
      const std::string name = file.path().filename();
      Root.Store(name, SampleBytes(name));
    }
    // These two tables are stored after the files of the folder, so that the large grid and its
    // tiles are the last data stored under their names.
    Root.Store("StaticLevelTiles", WrittenBytes<Tables::StaticLevelTiles>(kTiles));
    Root.Store("StaticLevelGrids", WrittenBytes<Tables::StaticLevelGrids>(LargeGrid()));
    auto setup = SampleBattle();
    // The parameters must be changed before `BytesOf` turns the setup into bytes, because the root
    // is given only those bytes.
    setup.Params->StartGridReshuffleAmount = 40;
    setup.Params->StartGridReshuffleOneBlocks = 8;
    Root.Store("BattleSetup", BytesOf(setup));
    Root.SetLocalization(&Texts);
    // Runs last, when the tables, the battle setup and the texts are all in place.
    Root.ForceUpdateAllData();
  }

  std::shared_ptr<QuietLogger> Logger = std::make_shared<QuietLogger>();
  // Declared before `Root`, which is given a pointer to it. Members are destroyed in reverse
  // order, so the texts outlive the root.
  SampleTexts Texts;
  Data::DataRoot Root;
  Core::Battle::FactoryGridItems Items;
};

void SetUp(benchmark::State& state, bool isPreBattle) {
  Game game;
  // The game and the battle kind are built once, outside the loop, so the time covers only
  // `CreateBattleConfig` and not the loading of tables.
  const BattleDataDefault kind({.DataRoot = game.Root, .FactoryGridItems = game.Items},
                               Tables::LevelType::Campaign);
  for (auto _ : state)
    benchmark::DoNotOptimize(kind.CreateBattleConfig(1, false, isPreBattle));
}

void SetUpPreBattle(benchmark::State& state) {
  SetUp(state, true);
}
BENCHMARK(SetUpPreBattle);
const Bench::TimeGoal preBattle("SetUpPreBattle", 100'000);

void SetUpFight(benchmark::State& state) {
  SetUp(state, false);
}
BENCHMARK(SetUpFight);
// 500,000 ns is half a millisecond, five times what the setup before the battle may take.
const Bench::TimeGoal fight("SetUpFight", 500'000);

}  // namespace
}  // namespace Brannick::Setup
