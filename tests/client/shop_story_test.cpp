// Buys one of everything in the shop, by tapping alone.
#include <gtest/gtest.h>

#include "app/contract/panels_manager.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/tables/player/rewards.h"
#include "framework/services/ports/device_purchases.h"
#include "framework/services/ports/outside_services.h"
#include "model/heroes/heroes_inventory.h"
#include "model/items/items_inventory.h"
#include "model/items/shop_rows.h"
#include "model/offers/offer_templates.h"
#include "model/offers/offers.h"
#include "model/records/reward_entry_slot.h"
#include "platform/scene/game_object.h"
#include "services/store/store_dialog.h"
#include "tests/support/application/steady_player.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Brannick::Ui {
namespace {

// Buys each marketplace row and then each offer that can be bought, and compares the player's
// possessions with a forecast after each purchase. A forecast starts from the possessions before
// the purchase, loses the price of a row and gains the rewards in the server's answer. The account
// is first created by a newcomer and changed in its folder, then a Customer plays it. A second
// Customer on the same folder finally shows that the possessions outlast a restart.
constexpr int64_t kNoon = 1'797'422'400;

// Payments ask through the game's own StoreDialog, so the test can answer them with taps.
class Customer : public SteadyPlayer {
 public:
  explicit Customer(const Options& options) : SteadyPlayer(options) {
    using namespace Ostrel::Vantic::Ports;
    // The cast isn't checked at run time, so the purchases port must already hold a
    // DevicePurchases when this body runs.
    static_cast<DevicePurchases&>(*OutsideServices::Current().Purchases).Ask = StoreDialog::Ask;
  }

  // Amounts by item id, and the number of heroes under `kHeroesKey`.
  using Possessions = std::map<uint32_t, int64_t>;
  // Heroes share the map with the items, so no item template may have the id 0.
  static constexpr uint32_t kHeroesKey = 0;
  Possessions Everything() const {
    Data::DataRoot& data = *Services()->DataRoot();
    Possessions all{{kHeroesKey, std::ssize(data.HeroesInventory().Data())}};
    // Several entries may have the same template, so their amounts are added up: entries of 5 and
    // 7 count as 12.
    for (const auto& [id, item] : data.CurrentPlayerItemsInventory().Data())
      all[item->Data().ItemTpl()] += item->Data().Amount();
    return all;
  }
  // Adds the rewards that the server's last answer lists.
  void AddRewards(Possessions& all) const {
    const Data::DataRoot& data = *Services()->DataRoot();
    for (const auto& entry : data.Table<Tables::Rewards>().Collection()) {
      const auto reward = Model::RewardEntrySlot::From(entry, data);
      // A reward with a hero template counts towards the number of heroes, and its item template
      // is ignored.
      all[reward.HeroTemplateId != 0 ? kHeroesKey : reward.ItemTemplateId] += reward.Amount;
    }
  }
  int CountPayments() const { return Server.CountRequests("api/offers/androidverify"); }
};

TEST(ShopStoryTest, OneOfEverythingIsBoughtAndPaidOnce) {
  const std::filesystem::path folder = SteadyPlayer::FolderFor("shop_story");
  const RunningGame::Options options{.IsVeteran = true, .SteadyStart = kNoon, .Folder = folder};
  { const SteadyPlayer newcomer(options); }
  constexpr uint32_t kUnknown = 17;  // an item of an earlier version
  // The newcomer has already been destroyed at the end of its block, so no running game holds the
  // account while it is changed.
  SteadyPlayer::ChangeAccount(folder, [](auto& account) {
    account.Player->ExtraHeroesCapacity = 1000;  // room for heroes
    auto& items = account.Items;
    items.push_back(std::make_unique<Tables::Schema::PlayerItemRefT>(*items.front()));
    // The copy needs an id of its own, or it would clash with the item it was copied from.
    items.back()->Id = 1'000'000;
    items.back()->ItemTpl = kUnknown;
  });
  Customer::Possessions left;
  {
    Customer player(options);
    // The game must start in spite of the unknown item and leave it out of the inventory.
    EXPECT_FALSE(player.Everything().contains(kUnknown));
    Data::DataRoot& data = *player.Services()->DataRoot();
    EXPECT_TRUE(player.Tap("BottomMenu/Shop"));
    EXPECT_TRUE(player.Tap("Buttons/Daily"));
    player.Driver.Advance(1);
    // Holds shared pointers to the rows, so the loop below doesn't depend on the cache staying
    // unchanged during purchases.
    std::vector<std::shared_ptr<Model::ShopItemSlot>> rows;
    for (const auto& [key, row] : data.ShopItemsSlotsCache().Data()) {
      if (row->Data().Type() == Tables::ShopType::MarketPlace) rows.push_back(row);
    }
    std::ranges::sort(rows, {}, [](const auto& row) { return row->Data().No(); });
    // Stops at the first failure, since a failed EXPECT alone would let the loop go on buying from
    // a state that no longer fits.
    for (size_t i = 0; i < rows.size() && !HasFailure(); ++i) {
      SCOPED_TRACE(i);
      Customer::Possessions expected = player.Everything();
      // With 500 of the currency and a price of 80, 420 remain before the rewards are added.
      expected[rows[i]->Data().Currency()] -= rows[i]->Data().Price();
      // Taps the row's button if the row is visible. Searches for the row's item, since the list
      // reuses its objects for other rows when it scrolls.
      const auto tap = [&]() -> testing::AssertionResult {
        // Ends at the first number without an object, so this relies on the visible objects being
        // numbered from 0 without gaps.
        for (int slot = 0;; ++slot) {
          const std::string name = Base::Format("ShopItemSlotGridCollectionItem[{0}]", slot);
          auto* const object = player.Driver.Find(name);
          if (!object) return testing::AssertionFailure() << "the row isn't visible";
          if (object->Get<BasicGridCollectionSlot<Model::ShopItemSlot>>()->Item() == rows[i]) {
            return player.Driver.Tap(name + "/Buy");
          }
        }
      };
      testing::AssertionResult tapped = tap();
      // Drags the list only after a failed tap and at most ten times, so a row that can't be
      // reached fails the assertion below.
      for (int tries = 0; tries < 10 && !tapped; ++tries) {
        static_cast<void>(player.Driver.Drag("ShopScreenPanel/Sections", {0, 150}));
        player.Driver.Advance(1);
        tapped = tap();
      }
      ASSERT_TRUE(tapped);
      player.Driver.Advance(0.5);  // until the popup has its full size
      EXPECT_TRUE(player.Tap("PurchaseConfirmationPopup/Yes"));
      ASSERT_TRUE(player.RunUntilShown(PanelType::RewardsPopup));
      player.AddRewards(expected);
      // Compares before the rewards are claimed, so the purchase itself must have changed the
      // inventory and not the closing of the popup.
      EXPECT_EQ(player.Everything(), expected);
      player.ClaimRewards();
    }

    // Buys each offer in its own popup. The offers of a chain can only be bought in order.
    std::vector<uint64_t> bought;
    // Each pass buys at most one offer and then starts over. The loop ends after a pass that finds
    // nothing new, so an offer unlocked by an earlier purchase is still found.
    for (bool isAnyLeft = true; isAnyLeft && !HasFailure();) {
      isAnyLeft = false;
      for (const auto& [id, offer] : data.PlayerOffersCache().Data()) {
        if (std::ranges::count(bought, id) != 0 || !offer->CanBeBought()) continue;
        const auto& row = offer->Template()->Data();
        SCOPED_TRACE(row.Name().value_or(""));
        // Noted before the purchase, so an offer that can be bought several times is taken once
        // and the loop must come to an end.
        bought.push_back(id);
        isAnyLeft = true;
        Customer::Possessions expected = player.Everything();
        const int payments = player.CountPayments();
        const int count = offer->Data().Count();
        player.Services()->PanelsManager()->Open(OfferInstancePopupConfig{offer});
        EXPECT_TRUE(player.Tap("OfferInstancePopup/Buy"));
        // Some offers ask for this confirmation and others don't, so it is answered only if it is
        // on top.
        if (player.Top() == PanelType::PurchaseConfirmation) {
          EXPECT_TRUE(player.Tap("PurchaseConfirmationPopup/Yes"));
        }
        if (!offer->IsFree()) {
          player.Driver.Advance(0.5);  // the dialog ignores earlier taps
          EXPECT_TRUE(player.Tap("StoreDialog/Sheet/Yes"));
        }
        ASSERT_TRUE(player.RunUntilShown(PanelType::RewardsPopup));
        player.AddRewards(expected);
        EXPECT_EQ(player.Everything(), expected);
        // The negated flag counts as 0 or 1: after 3 payments, a paid offer must lead to 4 and a
        // free one must leave 3.
        EXPECT_EQ(player.CountPayments(), payments + !offer->IsFree());
        EXPECT_EQ(offer->Data().Count(), count + 1);
        player.ClaimRewards();
        // The offer's popup may still be open under the rewards, and would otherwise cover the
        // next one.
        if (player.Top() == PanelType::OfferInstancePopup) player.Driver.PressBack();
        break;  // starts again, since the purchase has changed the list
      }
    }
    // Without this check, the loop would also pass if there were hardly any offers to buy.
    EXPECT_GT(bought.size(), 10U);
    EXPECT_EQ(player.Server.Complaints(), std::vector<std::string>());
    left = player.Everything();
  }
  // The first customer has ended with its block, so this one has to load the possessions anew.
  EXPECT_EQ(Customer(options).Everything(), left) << "a restart changes no possessions";
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace Brannick::Ui
