/*
 * Checks how item records become stacks, battle sets, currencies, shop rows and rewards. The
 * fixture supplies four item templates, and the tests add the player's records and ask the models
 * for totals, slots or prices. A record's Id names one stack and its ItemTpl the kind of item, and
 * many of the expectations turn on that difference. Battle sets also send requests, which stay
 * open until Server.AnswerAll, and currencies need game settings before they work.
 */
#include <gmock/gmock.h>

#include "app/contract/client_configs.h"
#include "data/tables/building.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/game_settings.h"
#include "model/heroes/hero_template.h"
#include "model/items/battle_sets.h"
#include "model/items/currency_used_sounds_config.h"
#include "model/items/items_inventory.h"
#include "model/items/loots.h"
#include "model/items/shop_rows.h"
#include "model/records/reward_entry_slot.h"
#include "platform/content/content.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Model {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

// The types matter more than the names: shards need a certain amount before they can be used, idle
// gold doesn't, and plain gold can't be used at all.
struct ItemsTest : testing::Test, ModelServices {
  ItemsTest() {
    Receive<Tables::StaticItems>(R"({Collection: [
        {Id: 2, Name: "Gold", Type: Gold}, {Id: 5, Type: Gem},
        {Id: 30, Type: HeroShards, RequiredShardsAmount: 60}, {Id: 31, Type: IdleGold}]})");
  }
  ItemsInventory& Inventory() { return DataRoot.CurrentPlayerItemsInventory(); }
};

TEST_F(ItemsTest, AreCountedOverAllStacks) {
  // Two live stacks make 3 + 4 = 7, and the deleted one adds nothing. The last record has no
  // amount, so it counts as empty and Find returns null for it.
  Store<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 2, Amount: 3}");
  Store<Tables::PlayerItemRef>("{Id: 2, ItemTpl: 2, Amount: 4}");
  Store<Tables::PlayerItemRef>("{Id: 3, ItemTpl: 2, Amount: 9, IsDeleted: true}");
  Store<Tables::PlayerItemRef>("{Id: 4, ItemTpl: 5}");
  Notify();
  EXPECT_EQ(Inventory().GetTotalItemsAmount(2), 7U);
  EXPECT_EQ(Inventory().GetTotalItemsAmount(999), 0U);
  // Zero pieces are available even of an unknown item, so a free price can be paid.
  EXPECT_TRUE(Inventory().HasItem(999, 0));
  const std::vector items = {Tables::BuildItemPair(2, 7), Tables::BuildItemPair(5, 1)};
  EXPECT_TRUE(Inventory().HasAllItems(std::span(items).first(1)));
  // One item short is enough to fail: the 7 gold are there, but not the single gem.
  EXPECT_FALSE(Inventory().HasAllItems(items));
  EXPECT_EQ(Inventory().Find(4), nullptr);
  // Leaving out the amount empties the stack, so only the 3 of the other one remain.
  Receive<Tables::PlayerItemRef>("{Id: 2, ItemTpl: 2}");
  EXPECT_EQ(Inventory().GetTotalItemsAmount(2), 3U);
}

TEST_F(ItemsTest, CanBeUsedWhenThereAreEnough) {
  Store<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 30, Amount: 59}");
  Store<Tables::PlayerItemRef>("{Id: 2, ItemTpl: 31, Amount: 1}");
  Store<Tables::PlayerItemRef>("{Id: 3, ItemTpl: 2, Amount: 1000}");
  Store<Tables::PlayerItemRef>("{Id: 4, ItemTpl: 40, Amount: 1}");
  Notify();
  // The pointer is kept across the next record to show that the object is updated and not
  // replaced. 59 shards are one short of the 60 in the template.
  const auto shards = Inventory().Find(1);
  EXPECT_FALSE(shards->HaveRequiredAmount());
  Receive<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 30, Amount: 60}");
  EXPECT_TRUE(shards->HaveRequiredAmount());
  EXPECT_TRUE(Inventory().Find(2)->HaveRequiredAmount());
  EXPECT_FALSE(Inventory().Find(3)->HaveRequiredAmount());
  // The log is checked here to show that the known items caused no warning, which leaves the next
  // one to item 40 alone.
  EXPECT_THAT(Logger->TakeLines(), IsEmpty());
  EXPECT_FALSE(Inventory().Find(4)->HaveRequiredAmount());
  EXPECT_THAT(Logger->TakeLines(),
              ElementsAre("Warning: Could not find item template | Item template ID: 40"));
  // The template can arrive after the player's item. The item then becomes usable without a new
  // record of its own.
  Receive<Tables::StaticItems>("{Collection: [{Id: 40, Type: IdleElixir}]}");
  EXPECT_TRUE(Inventory().Find(4)->HaveRequiredAmount());
}

TEST_F(ItemsTest, BattleSetsFollowThePlayersRecords) {
  // Positions count from 1 and a set has four slots, so position 5 in the third set is ignored.
  // Item 3 claims the same slot as item 2 but has no amount, so it doesn't get it.
  Store<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 2, Amount: 3, Set1Pos: 1, Set3Pos: 5}");
  Store<Tables::PlayerItemRef>("{Id: 2, ItemTpl: 5, Amount: 3, Set1Pos: 3, Set2Pos: 4}");
  Store<Tables::PlayerItemRef>("{Id: 3, ItemTpl: 5, Set1Pos: 3}");
  Notify();
  BattleSetsModel& sets = DataRoot.BattleSets();
  BattleSetModel& set = sets.Sets()[0];
  EXPECT_EQ(set.Slots()[0].Item(), Inventory().Find(1));
  EXPECT_EQ(set.Slots()[2].Item(), Inventory().Find(2));
  // Slot indexes count from 0, so this is the second slot, between items 1 and 2.
  EXPECT_EQ(set.GetFirstEmptySlot(), 1);
  // Null clears a slot and is accepted. An item that is already in the set can't be inserted a
  // second time.
  EXPECT_TRUE(set.CanInsertItem(nullptr, 1));
  EXPECT_FALSE(set.CanInsertItem(Inventory().Find(1), 1));
  EXPECT_FALSE(sets.Sets()[2].IsPartOfSet(Inventory().Find(1)));
  EXPECT_TRUE(sets.IsPartOfAnySet(Inventory().Find(1)));

  Server.On("api/items/selectbattleset");
  set.RemoveItem(set.Slots()[0].Item());
  bool isSent = false;
  // The change is only local until it is answered. In between, a rebuild from the records would
  // put item 1 back, as its record still has Set1Pos: 1.
  set.SendStateToServer(Services, false).For(&Services).Then([&] { isSent = true; });
  Receive<Tables::PlayerItemRef>("{Id: 4, ItemTpl: 5, Amount: 1}");
  EXPECT_TRUE(set.Slots()[0].IsEmpty())
      << "another update before the answer must not undo the change";
  Server.AnswerAll();
  EXPECT_TRUE(isSent);
  // The request carries the ids of the stacks, not of their templates: slot3=2 is the record with
  // Id 2, whose template is 5. Empty slots are sent as 0.
  EXPECT_THAT(Server.TakeRequests(),
              ElementsAre("api/items/selectbattleset set_no=1&slot1=0&slot2=0&slot3=2&slot4=0"));
  EXPECT_EQ(set.Slots()[0].Item(), Inventory().Find(1))
      << "the server's record is unchanged, so the item is back";
}

// Even empty settings are enough to make the currencies work: gold is then item 2 and gems are
// item 5.
struct CurrenciesTest : ItemsTest {
  CurrenciesTest() { Receive<Tables::GameSettings>("{}"); }
  uint32_t Gold() const { return Currencies.GetCurrency(CurrencyType::Gold).CurrentAmount(); }
};

TEST_F(CurrenciesTest, AreTheLastStacksOfTheirItems) {
  EXPECT_FALSE(Currencies.HasEnoughCurrency(1, CurrencyType::Gold));
  EXPECT_TRUE(Currencies.HasEnoughCurrency(0, CurrencyType::Unknown));
  Receive<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 2, Amount: 3}");
  Receive<Tables::PlayerItemRef>("{Id: 2, ItemTpl: 2, Amount: 5}");
  // A currency shows one stack and not the sum, so this is 5 and not 8. When the last stack is
  // deleted, the one before it counts again.
  EXPECT_EQ(Gold(), 5U);
  Receive<Tables::PlayerItemRef>("{Id: 2, ItemTpl: 2, Amount: 5, IsDeleted: true}");
  EXPECT_EQ(Gold(), 3U);
  EXPECT_EQ(Currencies.GetCurrencyType(5), CurrencyType::Gems);
  EXPECT_EQ(Currencies.GetCurrencyType(30), CurrencyType::Unknown);
  // The settings give this currency no item, so its id is 0 and a search for 0 finds it.
  EXPECT_EQ(Currencies.GetCurrencyType(0), CurrencyType::PvpEnergy);
  // The settings decide which item is gold, not the item's type. Item 30 isn't owned, so the
  // amount falls to 0 although item 2 still has 3 pieces.
  Receive<Tables::GameSettings>("{ItemGoldId: 30}");
  EXPECT_EQ(Gold(), 0U);
  EXPECT_EQ(Currencies.GetCurrencyType(30), CurrencyType::Gold);
}

TEST_F(CurrenciesTest, PlayASoundWhenTheyAreSpent) {
  // The sound list is reached through the configs object, so both are built from one text. The "."
  // points to a component on the same object, and the references that this test doesn't need are
  // set to none.
  auto& scene = Platform::Template::Read(R"(object "Configs" {
    CurrencyUsedSoundsConfig { _config: [{ Type: Gold  SoundName: "event:/gold" }] }
    ClientConfigs {
      _currencyUsedSoundsConfig: "."
      _dispatcher: none _networkRequestQueueBlocker: none
      _gameReloadPopup: none _privacyPolicyAcceptPanel: none
    }
  })",
                                         "configs")
                    ->Instantiate(nullptr);
  Services.SetClientConfigs(scene.Get<ClientConfigs>());
  // Only a drop makes a sound, here 10 to 4 and 9 to 1. A rise or an equal amount is silent. Gems
  // go through the same amounts but have no sound, so two entries remain.
  for (const int amount : {10, 4, 4, 9, 1}) {
    Store<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 2, Amount: " + std::to_string(amount) + "}");
    Store<Tables::PlayerItemRef>("{Id: 2, ItemTpl: 5, Amount: " + std::to_string(amount) + "}");
    Notify();
  }
  EXPECT_THAT(Audio.Take(), ElementsAre("Play event:/gold", "Play event:/gold"));
}

// Within a section the price rises evenly, is rounded up, and the section's fixed part is added.
// For 71 seconds that is 11 / 100 * 10 = 1.1, so 2, plus 1 makes 3. Only the difference of the two
// values counts, so the second section stays at 0 + 11. Up to 60 seconds are free, and the end of
// a section still belongs to it.
TEST_F(CurrenciesTest, ThePriceOfTimeHasThreeSections) {
  // The game settings, which contain the prices, haven't arrived yet.
  EXPECT_EQ(Currencies.GetGemCostForTime(5), 0);
  Receive<Tables::GameSettings>(R"({
      GemSkipScope11: 60, GemSkipScope12: 160, GemSkipVal11: 0, GemSkipVal12: 10, GemSkipScopeAdd1: 1,
      GemSkipScope21: 160, GemSkipScope22: 260, GemSkipVal21: 5, GemSkipVal22: 5, GemSkipScopeAdd2: 11,
      GemSkipScope31: 260, GemSkipScope32: 260, GemSkipScopeAdd3: 40})");
  const std::vector<std::pair<float, int32_t>> prices = {{60, 0},   {60.1f, 2}, {70, 2},
                                                         {71, 3},   {160, 11},  {200, 11},
                                                         {260, 11}, {261, 40},  {9e9f, 40}};
  for (const auto& [seconds, price] : prices)
    EXPECT_EQ(Currencies.GetGemCostForTime(seconds), price) << seconds;
}

TEST_F(ItemsTest, ComeFromLoots) {
  Receive<Tables::StaticLoots>(R"({Collection: [{Id: 1, Collection: [
      {ItemId: 5, Chance: 0.25}, {ItemId: 5, Chance: 0.5}, {HeroId: 9}, {ItemId: 77, Chance: 1}]}]})");
  const auto loot = DataRoot.Loots().Find(1);
  // Chances of the same item are added up: 0.25 + 0.5 = 0.75. An item without a template keeps its
  // entry.
  EXPECT_THAT(loot->ItemsProbabilities(), ElementsAre(Pair(5, 0.75f), Pair(77, 1.0f)));
  EXPECT_EQ(loot->GetPossibleItems().size(), 2U);
  EXPECT_EQ(loot->GetPossibleHeroes().size(), 1U);
  EXPECT_THAT(Logger->TakeLines(),
              ElementsAre("Warning: Could not find inventory item with given ID | ID: 77",
                          "Warning: Could not find hero template | Hero template ID: 9"));
}

// Both shops have a row with number 1, so a row is only identified by number and type together. A
// row without purchases has no record, and null is returned.
TEST_F(ItemsTest, ShopsCountPurchases) {
  Store<Tables::StaticShopRows>(
      "{Collection: [{Type: MarketPlace, No: 1, Price: 5}, {Type: ArenaShop, No: 1, Price: 6}]}");
  Store<Tables::PlayerShopRowRef>("{Id: 1, Type: ArenaShop, No: 1, BoughtCnt: 2}");
  Notify();
  EXPECT_EQ(DataRoot.ShopItemsSlotsCache().Get(1, Tables::ShopType::ArenaShop)->Data().Price(), 6U);
  EXPECT_EQ(DataRoot.PlayerShopRowsCache().Get(1, Tables::ShopType::MarketPlace), nullptr);
  EXPECT_EQ(DataRoot.PlayerShopRowsCache().Get(1, Tables::ShopType::ArenaShop)->Data().BoughtCnt(),
            2U);
}

TEST_F(ItemsTest, AreAddedUpInListsOfRewards) {
  std::vector<RewardEntrySlot> rewards;
  // An empty reward leaves the list as it is.
  RewardEntrySlot{}.AddTo(rewards);
  RewardEntrySlot{.ItemTemplateId = 2, .Amount = 3, .AmountAdditionalFormatTags = "<b>"}.AddTo(
      rewards);
  RewardEntrySlot{.HeroTemplateId = 2, .Amount = 1}.AddTo(rewards);
  RewardEntrySlot{.HeroTemplateId = 2, .Amount = 1}.AddTo(rewards);
  RewardEntrySlot{.ItemTemplateId = 2, .Amount = 4}.AddTo(rewards);
  const RewardEntrySlot hero{.HeroTemplateId = 2, .Amount = 1};
  // Items of one kind are merged at the place of the first, 3 + 4 = 7, and lose their format tags.
  // Heroes stay separate even when they are equal.
  EXPECT_THAT(rewards, ElementsAre(RewardEntrySlot{.ItemTemplateId = 2, .Amount = 7}, hero, hero));
  EXPECT_EQ(rewards[0].AmountAdditionalFormatTags, "");

  Receive<Tables::PlayerItemRef>("{Id: 8, ItemTpl: 5, Amount: 1}");
  const auto answer = Written<Tables::Rewards>(
      "{Collection: [{ItemRefId: 8, Amount: 6}, {HeroRefId: 8, Amount: 1, HeroTruncated: 4}]}");
  // The reward names the player's stack, which leads to template 5. The amount is the 6 of the
  // reward, not the 1 owned. Hero 8 isn't owned, so the second reward has no template and keeps
  // only the truncated hero's id.
  EXPECT_EQ(RewardEntrySlot::From(*answer.Collection()[0], DataRoot),
            (RewardEntrySlot{.ItemTemplateId = 5, .Amount = 6}));
  EXPECT_EQ(RewardEntrySlot::From(*answer.Collection()[1], DataRoot),
            (RewardEntrySlot{.Amount = 1, .TruncatedHeroId = 4}));
}

}  // namespace
}  // namespace Brannick::Model
