// Measures binding the static data when the game starts, and reading fields in place.
#include "bench/goals.h"
#include "data/tables/binding.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/inventory_generated.h"
#include "data/tables/static/level_grids.h"
#include "data/tables/static/level_grids_generated.h"
#include "data/tables/static/texts.h"
#include "data/tables/static/texts_generated.h"

namespace Brannick::Tables {
namespace {

using flatbuffers::FlatBufferBuilder;

std::vector<std::uint8_t> Bytes(const FlatBufferBuilder& builder) {
  return {builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize()};
}

// Returns grids of 7 by 8 cells. Each cell is a table, so grids have more tables per byte than any
// other data of the game.
std::vector<std::uint8_t> Grids(std::size_t size) {
  FlatBufferBuilder builder;
  std::vector<flatbuffers::Offset<Schema::StaticLevelGridEntity>> grids;
  while (builder.GetSize() < size) {
    std::vector<flatbuffers::Offset<Schema::StaticLevelTileElement>> cells;
    for (std::uint8_t i = 1; i <= 56; ++i) {
      cells.push_back(Schema::CreateStaticLevelTileElement(builder, i, i, i));
    }
    const auto tiles = builder.CreateVector(cells);
    grids.push_back(Schema::CreateStaticLevelGridEntity(
        builder, static_cast<std::uint32_t>(grids.size()), 7, 8, 0, tiles));
  }
  builder.Finish(Schema::CreateStaticLevelGrids(builder, builder.CreateVector(grids)));
  return Bytes(builder);
}

std::vector<std::uint8_t> Texts(std::size_t size) {
  FlatBufferBuilder builder;
  std::vector<flatbuffers::Offset<Schema::StaticClientStringEntity>> texts;
  while (builder.GetSize() < size) {
    texts.push_back(Schema::CreateStaticClientStringEntityDirect(
        builder, "I_A_TEXT_OF_THE_CLIENT", "Win three battles in a row.", "Gagnez trois combats.",
        "Gewinne drei Kämpfe.", nullptr, nullptr, nullptr, nullptr, nullptr,
        static_cast<std::uint32_t>(texts.size())));
  }
  builder.Finish(Schema::CreateStaticClientStrings(builder, builder.CreateVector(texts)));
  return Bytes(builder);
}

void BM_BindStaticData20MB(benchmark::State& state) {
  const auto grids = Grids(10'000'000);
  const auto texts = Texts(10'000'000);
  for (auto _ : state) {
    benchmark::DoNotOptimize(Bind<StaticLevelGrids>(grids));
    benchmark::DoNotOptimize(Bind<StaticClientStrings>(texts));
  }
}
BENCHMARK(BM_BindStaticData20MB);
const Bench::TimeGoal bindGoal("BM_BindStaticData20MB", 100e6);

std::vector<std::uint8_t> Hero() {
  FlatBufferBuilder builder;
  builder.Finish(Schema::CreatePlayerHeroRef(builder, 7, false, true, 12, 5, 80, 1000, 2000));
  return Bytes(builder);
}

// Reads fields from the beginning and the end of a hero's table. One of the fields is absent.
template <class HeroRow>
std::uint64_t ReadFields(const HeroRow& hero) {
  return hero.Id() + hero.IsLocked() + hero.HeroTpl() + hero.Stars() + hero.Exp() +
         hero.MissionRefId();
}

void BM_ReadFieldsOfView(benchmark::State& state) {
  const auto hero = Bind<PlayerHeroRef>(Hero());
  for (auto _ : state) {
    benchmark::DoNotOptimize(ReadFields(hero));
    benchmark::ClobberMemory();
  }
}
BENCHMARK(BM_ReadFieldsOfView)->MinTime(0.05)->Repetitions(20);

void BM_ReadFieldsGenerated(benchmark::State& state) {
  const auto bytes = Hero();
  const auto* hero = flatbuffers::GetRoot<Schema::PlayerHeroRef>(bytes.data());
  // Keeps the pointer in memory, as `PlayerHeroRef` does in the benchmark above. Otherwise the
  // compiler could keep it in a register, and the two results couldn't be compared.
  benchmark::DoNotOptimize(&hero);
  for (auto _ : state) {
    benchmark::DoNotOptimize(ReadFields(*hero));
    benchmark::ClobberMemory();
  }
}
BENCHMARK(BM_ReadFieldsGenerated)->MinTime(0.05)->Repetitions(20);
const Bench::RatioGoal readGoal("BM_ReadFieldsOfView", "BM_ReadFieldsGenerated", 1.2);

}  // namespace
}  // namespace Brannick::Tables
