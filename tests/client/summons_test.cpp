// Tests summons and the use of items in the whole game. Players get what they have paid for exactly
// once, whatever happens in between.
#include <gmock/gmock.h>

#include <csignal>

#include "app/contract/input_blocker.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "app/contract/send.h"
#include "data/root/data_root.h"
#include "data/tables/static/game_settings.h"
#include "model/heroes/heroes_inventory.h"
#include "model/items/battle_sets.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/summons/summons.h"
#include "net/requests/hero_requests.h"
#include "tests/support/application/running_game.h"
#include "tests/support/paths.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {
namespace {

using ItemPointer = std::shared_ptr<Model::ItemInstance>;

Data::DataRoot& DataOf(const RunningGame& game) {
  return *game.Services()->DataRoot();
}

ItemPointer FirstItem(const RunningGame& game, Tables::ItemType type) {
  for (const auto& [id, item] : DataOf(game).CurrentPlayerItemsInventory().Data()) {
    if (item->ItemTemplate()->Data().Type() == type) return item;
  }
  return nullptr;
}

// How many heroes the player has, and how much of each item that the tests spend.
struct Possessions {
  int64_t Heroes = 0;
  int64_t Gems = 0;
  int64_t Shards = 0;
  int64_t Tokens = 0;
  int64_t Hourglasses = 0;

  static Possessions Of(const RunningGame& game) {
    auto& data = DataOf(game);
    const auto amount = [&](Tables::ItemType type) -> int64_t {
      const auto item = FirstItem(game, type);
      return item ? item->Data().Amount() : 0;
    };
    const auto total = [&](uint32_t kind) -> int64_t {
      return data.CurrentPlayerItemsInventory().GetTotalItemsAmount(static_cast<uint16_t>(kind));
    };
    return {.Heroes = std::ssize(data.HeroesInventory().Data()),
            .Gems = total(data.GameSettings().ItemGemsId()),
            .Shards = amount(Tables::ItemType::HeroShards),
            .Tokens = total(data.GameSettings().ItemDailySummonTokenId()),
            .Hourglasses = amount(Tables::ItemType::IdleGold)};
  }
  bool operator==(const Possessions&) const = default;
  friend void PrintTo(const Possessions& all, std::ostream* stream) {
    *stream << all.Heroes << " heroes, " << all.Gems << " gems, " << all.Shards << " shards, "
            << all.Tokens << " tokens, " << all.Hourglasses << " hourglasses";
  }
};

// An action that spends items, such as a summon. `Play` performs it on the screen, up to the tap
// that sends the request.
struct Use {
  std::string Name;
  std::string Path;
  void (*Play)(RunningGame& game) = nullptr;
  Possessions Change;
};
void PrintTo(const Use& use, std::ostream* stream) {
  *stream << use.Name;
}

void OpenSummon(RunningGame& game, Model::SummonType type) {
  for (const auto& slot : game.Services()->CurrentPlayer()->SummonsCollection().AllSummons()) {
    if (slot->Type() != type) continue;
    game.Services()->PanelsManager()->Open(SummonPreviewScreenSetupConfig{slot}, {});
  }
  ASSERT_TRUE(game.RunUntilShown(PanelType::SummonPreview));
  game.Driver.Advance(0.5);
}

void SummonTen(RunningGame& game) {
  OpenSummon(game, Model::SummonType::Daily);
  ASSERT_TRUE(game.Driver.Tap("SummonPreviewScreen/SummonTen"));
}

void MergeOne(RunningGame& game) {
  game.Services()->PanelsManager()->Open(
      MergeHeroShardsPopupConfig{FirstItem(game, Tables::ItemType::HeroShards)}, {});
  game.Driver.Advance(0.5);
  ASSERT_TRUE(game.Driver.Tap("MergeHeroShardsPopup/Merge"));
}

void ExchangeAll(RunningGame& game) {
  game.Services()->PanelsManager()->Open(
      UseItemsPopupConfig{FirstItem(game, Tables::ItemType::IdleGold)}, {});
  game.Driver.Advance(0.5);
  ASSERT_TRUE(game.Driver.Tap("ExchangeIdleTokensPopup/Use"));
}

class InterruptedUseTest : public testing::TestWithParam<Use> {
 protected:
  // Creates a player with room for new heroes. The next games continue with him.
  Possessions Prepare() {
    std::filesystem::remove_all(Folder);
    RunningGame game({.IsVeteran = true, .Folder = Folder});
    EXPECT_TRUE(game.Start());
    for (int i = 0; i < 5; ++i) {
      bool isDone = false;
      Send<Net::IncreaseHeroesCapacityRequest>(*game.Services(), game.Services()).Then([&] {
        isDone = true;
      });
      EXPECT_TRUE(game.RunUntil([&] { return isDone; }));
    }
    return Possessions::Of(game);
  }
  void ExpectChange(const Possessions& before, const Possessions& after) const {
    const Possessions& change = GetParam().Change;
    EXPECT_EQ(after, (Possessions{before.Heroes + change.Heroes, before.Gems + change.Gems,
                                  before.Shards + change.Shards, before.Tokens + change.Tokens,
                                  before.Hourglasses + change.Hourglasses}));
  }

  // Each test has its own folder, because several run at once.
  const std::filesystem::path Folder =
      BuildFolder() / "interrupted" / testing::UnitTest::GetInstance()->current_test_info()->name();
};

// The process is really killed, after the server has done the request and before its answer
// arrives.
TEST_P(InterruptedUseTest, TheNextStartShowsTheChange) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  // The process that is killed runs this test from the beginning. It needs the files that already
  // exist, so it must not prepare new ones.
  const Possessions before = testing::internal::InDeathTestChild() ? Possessions() : Prepare();
  EXPECT_EXIT(
      {
        RunningGame game({.IsVeteran = true, .Folder = Folder});
        ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
        ASSERT_TRUE(game.CloseAllPopups());
        game.Server.SetScript(GetParam().Path, {.Delay = std::chrono::minutes(1)});
        GetParam().Play(game);
        ASSERT_TRUE(game.RunUntil([&] { return game.Server.CountRequests(GetParam().Path) == 1; }));
        std::raise(SIGKILL);
      },
      testing::KilledBySignal(SIGKILL), "");

  RunningGame game({.IsVeteran = true, .Folder = Folder});
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  ExpectChange(before, Possessions::Of(game));
}

// The server does what is asked, but answers twice with an error.
TEST_P(InterruptedUseTest, ServerErrorsCostNothing) {
  const Possessions before = Prepare();
  RunningGame game({.IsVeteran = true, .Folder = Folder});
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  ASSERT_TRUE(game.CloseAllPopups());
  game.Server.SetScript(GetParam().Path, {.Times = 2, .Status = 503});
  GetParam().Play(game);
  game.Pace = 5;
  ASSERT_TRUE(game.RunUntil([&] { return !(Possessions::Of(game) == before); }));
  ExpectChange(before, Possessions::Of(game));
  EXPECT_EQ(game.Server.CountRequests(GetParam().Path), 3);
}

INSTANTIATE_TEST_SUITE_P(
    Uses, InterruptedUseTest,
    testing::Values(Use{"summon", "api/heroes/summon", SummonTen, {.Heroes = 10, .Tokens = -10}},
                    Use{"merge", "api/items/mergeshards", MergeOne, {.Heroes = 1, .Shards = -30}},
                    Use{"exchange", "api/items/useitem", ExchangeAll, {.Hourglasses = -8}}),
    [](const auto& info) { return info.param.Name; });

// A summon is refused if its event ends while the screen is open, or if there is no room for
// heroes.
TEST(SummonsTest, ARefusedSummonIsExplained) {
  RunningGame game({.IsVeteran = true});
  ASSERT_TRUE(game.Start());
  const auto refuse = [&](const std::string& reason) {
    const Possessions before = Possessions::Of(game);
    EXPECT_TRUE(game.Driver.Tap("SummonPreviewScreen/Summon"));
    EXPECT_TRUE(game.RunUntil([&] {
      return game.Driver.IsSeen("Alerts") &&
             game.Driver.TextOf("Alerts").find(reason) != std::string::npos;
    })) << reason;
    EXPECT_EQ(Possessions::Of(game), before);
    EXPECT_FALSE(game.Services()->PanelsManager()->InputBlocker()->IsBlocking());
  };
  OpenSummon(game, Model::SummonType::Epic);
  game.ServerAhead = 6 * 24 * 60 * 60;
  refuse("ended");

  constexpr int32_t kVillageCall = 601;
  bool isFull = false;
  Send<Net::SummonHeroRequest>(
      *game.Services(), game.Services(),
      Net::SummonHeroRequest::Arguments{
          .SummonId = kVillageCall,
          .SummonSize = 10,
          .CurrencyId = game.Services()->DataRoot()->GameSettings().ItemDailySummonTokenId()})
      .Then([&] { isFull = true; });
  ASSERT_TRUE(game.RunUntil([&] { return isFull; }));
  OpenSummon(game, Model::SummonType::Daily);
  refuse("enough room");
}

// The player changes all three sets of battle items and leaves the screen.
TEST(BattleSetsTest, SurviveARestart) {
  const auto folder = BuildFolder() / "battle_sets";
  std::filesystem::remove_all(folder);
  const auto sets = [](const RunningGame& game) {
    std::vector<std::vector<uint64_t>> all;
    for (auto& set : DataOf(game).BattleSets().Sets()) {
      all.emplace_back();
      for (const auto& slot : set.Slots())
        all.back().push_back(slot.IsEmpty() ? 0 : slot.Item()->Data().Id());
    }
    return all;
  };
  std::vector<std::vector<uint64_t>> left;
  {
    RunningGame game({.IsVeteran = true, .Folder = folder});
    Platform::TestDriver& driver = game.Driver;
    ASSERT_TRUE(game.Start());
    left = sets(game);
    game.Services()->PanelsManager()->Open(PanelType::ItemsInventory, {});
    driver.Advance(0.5);
    ASSERT_TRUE(driver.Tap("Tabs/BattleItems"));
    driver.Advance(1);
    const std::string items = "BattleItems/InventorySlotSelectableGridCollectionSlot";
    // In each set of battle items, empties two slots and then adds another item.
    for (int set = 0; set < 3; ++set) {
      for (const char* const slot : {"BattleSet[0]/Slot3", "BattleSet[0]/Slot0"})
        ASSERT_TRUE(driver.Tap(slot));
      ASSERT_TRUE(driver.Tap(items + "[" + std::to_string(set) + "]"));
      if (set == 2) break;
      ASSERT_TRUE(driver.Tap("Sets/Right"));
      driver.Advance(1);
    }
    driver.PressBack();
    ASSERT_TRUE(
        game.RunUntil([&] { return game.Server.CountRequests("api/items/selectbattleset") == 3; }));
    EXPECT_NE(sets(game), left);
    left = sets(game);
    ASSERT_TRUE(driver.RunUntilIdle());
  }
  RunningGame game({.IsVeteran = true, .Folder = folder});
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  EXPECT_EQ(sets(game), left);
}

}  // namespace
}  // namespace Brannick::Ui
