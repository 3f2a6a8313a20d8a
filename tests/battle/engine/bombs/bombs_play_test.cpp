/*
 * Plays many random boards and checks after each tap that the board and the ids of the recorded
 * events are still valid. A seed determines the size of the board, its contents and the taps, so a
 * failure can be repeated from the seed in its message. For some seeds the whole game is played
 * twice, and both runs must tell the same story.
 */
#include <gtest/gtest.h>

#include <set>

#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/factory_grid_items.h"
#include "tests/support/battle/bombs_board.h"
#include "tests/support/battle/recorded_log.h"

namespace Brannick::Core::Battle {
namespace {

// Adds the ids of all recorded events, including nested ones, to `ids`. Returns false if an id
// occurs twice.
bool EnterIds(const CommandList& commands, std::set<std::uint64_t>& ids) {
  // The loop goes on after a duplicate, so that `ids` still receives the smallest and the largest
  // id, which Play compares between taps.
  bool areNew = true;
  ForEachRecord(commands,
                [&](const ICommand& command) { areNew &= ids.insert(command.CommandId()).second; });
  return areNew;
}

// Fills the board with tiles, bombs, obstacles and covers.
void Furnish(BattleGrid& grid, IRandom& random) {
  constexpr std::string_view things[] = {"HB",  "VB",     "RB",  "CB;Red", "CB;Blue", "SCB", "CBWC",
                                         "CA2", "IS;Red", "S;2", "K",      "P",       "CH;1"};
  for (Slot* const slot : grid.GetAllSlots()) {
    const Point2Int position = slot->Position();
    if (position.Y == 0) grid.AddItem(position, *New<ItemsGenerator>());
    if (random.RangeInt(0, 3) == 0) {
      // The upper bound of RangeInt is exclusive, since the result is used as an index. In the
      // same way, a third of the slots get a thing, on average.
      const auto thing = static_cast<std::size_t>(random.RangeInt(0, std::ssize(things)));
      const Ref<ItemBase> item = FactoryGridItems().GetInstance(things[thing]);
      const Point2Int size = item->GetSize();
      // Tests the far corner of the item. An item two slots wide at column 4 of a board with five
      // columns would reach column 5, so it is left out.
      const bool fits = grid.IsPointInGridRange(position + Point2Int{size.X - 1, size.Y - 1});
      if (fits) grid.AddItem(position, *item);
    }
    grid.AddItem(position, *New<RandomItem>());
  }
}

std::string FindFault(const BattleGrid& grid) {
  for (const Slot* const slot : grid.GetAllSlots()) {
    const std::string at = " at " + slot->Position().ToString();
    // On a settled board, a generator must have filled its own slot.
    if (slot->Has<ItemsGenerator>() && !slot->GetItem(GridLayers::Items)) {
      return "an idle generator" + at;
    }
    for (const ItemBase* const item : slot->GetItems()) {
      if (item->IsDestroyed()) return "a destroyed item" + at;
    }
    // These bombs arise from a merge and must go off within the same move, so none may be left
    // afterwards.
    for (const ItemTag combination : {ItemTag::GiantBomb, ItemTag::BigCrossBomb,
                                      ItemTag::ColorCrossBomb, ItemTag::GiantColorBomb}) {
      if (slot->Has(combination)) return "a combination that did not go off" + at;
    }
  }
  return "";
}

// Plays the random board that belongs to this seed, and returns what happened after each tap as
// text.
std::vector<std::string> Play(std::int32_t seed, BombRules rules) {
  // All random choices draw from this one sequence. Adding, dropping or reordering a draw changes
  // the game that belongs to each seed.
  Random random(seed);
  CommandsGatherer gatherer;
  List<ItemProbability> generated = TestGrid::AllTiles();
  if (seed % 3 == 0) generated.push_back({&RadialBomb::kClass, {}, 1});
  const std::int32_t width = random.RangeInt(2, 9);
  const std::int32_t height = random.RangeInt(2, 9);
  BattleGrid grid(gatherer, {width, height}, New<ItemsGenerator>(generated), random);
  Furnish(grid, random);
  BombsOfGrid battle(grid, rules);

  std::vector<std::string> stories;
  std::uint64_t lastId = 0;
  for (int tap = 0; tap < 30; ++tap) {
    const std::int32_t x = random.RangeInt(0, width);
    const std::int32_t y = random.RangeInt(0, height);
    const Ref<CommandList> commands = battle.controller.ApplyPlayerMove({x, y});
    stories.push_back(Story(*commands));
    std::set<std::uint64_t> ids;
    const bool isMove = !gatherer.GetCommands<CommandGridGravity>().empty();
    std::string fault = isMove ? FindFault(grid) : "";
    if (!EnterIds(*commands, ids)) fault = "an id occurs twice";
    // The set is sorted, so its ends are the smallest and the largest id. If one tap used 5 to 9,
    // the next must start at 10 or later. Reading the ends requires that each tap records at least
    // one event.
    if (*ids.begin() <= lastId) fault = "an id of an earlier tap";
    lastId = *ids.rbegin();
    if (fault.empty()) continue;
    ADD_FAILURE() << "seed " << seed << ", tap " << tap << ": " << fault;
    break;
  }
  return stories;
}

TEST(BombsPlayTest, BoardsStayValid) {
  const RecordedLog log;
  for (std::int32_t seed = 1; seed <= 400 && !HasFailure(); ++seed) {
    // The three rules follow the lowest bits of the seed, so eight seeds in a row cover all
    // combinations. Seed 6, for example, has combinations but neither gravity nor rotation.
    const BombRules rules{
        .combinations = seed % 2 == 0, .gravity = seed / 2 % 2 == 0, .rotation = seed / 4 % 2 == 0};
    const std::vector<std::string> stories = Play(seed, rules);
    if (seed % 10 == 0) {
      // The replayed seeds are all even, so these games always allow combinations.
      EXPECT_EQ(Play(seed, rules), stories) << "seed " << seed;
    }
  }
}

}  // namespace
}  // namespace Brannick::Core::Battle
