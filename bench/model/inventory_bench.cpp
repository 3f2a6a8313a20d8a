/*
 * Measures how fast the model follows a change of one record in a large inventory, and how fast it
 * reads a hero's power. `Game` fills the data root with static tables and a player's records, then
 * updates it once. The two change benchmarks store one record again, notify the root with the name
 * of its table and read a dependent value, so that work put off until the read is timed too.
 */
#include "app/contract/service_locator.h"
#include "bench/goals.h"
#include "data/root/data_root.h"
#include "data/tables/player/inventory_generated.h"
#include "data/tables/player/player_generated.h"
#include "data/tables/player/server_state_generated.h"
#include "data/tables/static/game_settings_generated.h"
#include "data/tables/static/heroes_generated.h"
#include "data/tables/static/items_generated.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/items/battle_sets.h"
#include "model/items/currencies.h"

namespace Brannick::Model {
namespace {

namespace Schema = Tables::Schema;

// A player who has collected for years.
struct Game {
  static constexpr int Heroes = 500;
  static constexpr int Items = 2'000;

  Game() {
    Schema::StaticHeroesT heroes;
    for (uint16_t id = 1; id <= 200; ++id) {
      auto& hero = *heroes.Collection.emplace_back(std::make_unique<Schema::StaticHeroEntityT>());
      hero.Id = id;
      hero.StarsMin = 1;
      hero.StarsMax = 6;
      hero.Attack = hero.Defence = hero.Health = 100;
    }
    Store<Schema::StaticHeroes>("StaticHeroes", heroes);
    Schema::StaticHeroExpsT levels;
    for (uint16_t level = 1; level <= 200; ++level) {
      auto& row = *levels.Collection.emplace_back(std::make_unique<Schema::StaticHeroExpEntityT>());
      row.Level = level;
      // Levels 1 to 39 give 1 star, level 40 gives 2, and level 200 gives 6, the `StarsMax` of the
      // heroes above.
      row.Stars = static_cast<uint8_t>(1 + level / 40);
    }
    Store<Schema::StaticHeroExps>("StaticHeroExps", levels);
    Schema::StaticItemsT items;
    for (uint16_t id = 1; id <= 300; ++id) {
      auto& item = *items.Collection.emplace_back(std::make_unique<Schema::StaticItemEntityT>());
      item.Id = id;
    }
    Store<Schema::StaticItems>("StaticItems", items);
    Schema::GameSettingsT settings;
    settings.HeroStarsDifferenceBonusCoeffAtkDef = settings.PowerFormulaAttackCoeff = 1.5f;
    Store<Schema::GameSettings>("GameSettings", settings);
    Schema::PlayerT player;
    player.Id = 1;
    player.TeamLevel = 100;
    Store<Schema::Player>("Player", player);
    Schema::PlayerLoginT login;
    login.Id = 1;
    Store<Schema::PlayerLogin>("PlayerLogin", login);
    for (int i = 0; i < Heroes; ++i)
      StoreHero(i, 1);
    for (int i = 0; i < Items; ++i)
      StoreItem(i, 1);
    Root.ForceUpdateAllData();
  }

  // `Record` is the editable form of a table and `Table` its packed form. The two must belong
  // together, because `Pack` takes a pointer to the record.
  template <class Table, class Record>
  void Store(std::string_view name, const Record& record) {
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(Table::Pack(builder, &record));
    Root.Store(name, {builder.GetBufferPointer(), builder.GetSize()});
  }
  // The same number gives the same id, so a second call stores a new state of the same hero.
  // Number 7 has id 8 and template 8, while number 200 has id 201 and template 1 again.
  void StoreHero(int number, uint8_t skillLevel) {
    Schema::PlayerHeroRefT hero;
    hero.Id = static_cast<uint64_t>(number + 1);
    hero.HeroTpl = static_cast<uint16_t>(number % 200 + 1);
    hero.Stars = 4;
    hero.SkillLevel = skillLevel;
    hero.TeamPositions.resize(10);
    // The first 50 heroes fill ten teams of five. Number 7 gets `TeamPositions[1] = 3`, and the
    // other entries stay 0.
    if (number < 50) hero.TeamPositions[number / 5] = static_cast<uint8_t>(number % 5 + 1);
    Store<Schema::PlayerHeroRef>("PlayerHeroRef", hero);
  }
  void StoreItem(int number, uint32_t amount) {
    Schema::PlayerItemRefT item;
    item.Id = static_cast<uint64_t>(number + 1);
    item.ItemTpl = static_cast<uint16_t>(number % 300 + 1);
    item.Amount = amount;
    // Only the first four items have a place in the set, 1 to 4.
    item.Set1Pos = number < 4 ? static_cast<uint8_t>(number + 1) : 0;
    Store<Schema::PlayerItemRef>("PlayerItemRef", item);
  }

  Data::DataRoot Root;
  ServiceLocator Services;
  // `WithData` sets the data root before the constructor of the manager receives the services.
  // `Root` and `Services` must therefore be declared above.
  CurrenciesManager Currencies{WithData()};

 private:
  ServiceLocator& WithData() {
    Services.SetDataRoot(&Root);
    return Services;
  }
};

void ChangeAHero(benchmark::State& state) {
  Game game;
  uint8_t skillLevel = 0;
  for (auto _ : state) {
    // The level wraps from 255 to 0, so each stored record still differs from the one before.
    game.StoreHero(7, ++skillLevel);
    game.Root.NotifyDataUpdated({{"PlayerHeroRef", {}, false}});
    benchmark::DoNotOptimize(game.Root.HeroesTeams().GetTeam(2).GetTeamPower());
  }
}
BENCHMARK(ChangeAHero);
const Bench::TimeGoal changeAHero("ChangeAHero", 30'000);

void ChangeAnItem(benchmark::State& state) {
  Game game;
  uint32_t amount = 0;
  for (auto _ : state) {
    // The growing amount makes each notification stand for a real change.
    game.StoreItem(1, ++amount);
    game.Root.NotifyDataUpdated({{"PlayerItemRef", {}, false}});
    benchmark::DoNotOptimize(game.Currencies.GetCurrency(CurrencyType::Gold).CurrentAmount());
  }
}
BENCHMARK(ChangeAnItem);
const Bench::TimeGoal changeAnItem("ChangeAnItem", 100'000);

void ReadAHerosPower(benchmark::State& state) {
  Game game;
  // Id 8 belongs to hero number 7. The search is outside the loop, so the goal of 50 ns covers
  // `Power` alone.
  const auto hero = game.Root.HeroesInventory().Find(8);
  for (auto _ : state)
    benchmark::DoNotOptimize(hero->Power());
}
BENCHMARK(ReadAHerosPower);
const Bench::TimeGoal readAHerosPower("ReadAHerosPower", 50);

}  // namespace
}  // namespace Brannick::Model
