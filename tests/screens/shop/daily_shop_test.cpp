/*
 * Checks buying in the daily shop: the confirmation, the state of the buttons, the currency
 * symbols and what happens when the server changes a row meanwhile. The fixture gives the player
 * gold but no other currency, marks row 5 as bought, logs in and walks to the daily section
 * through the menu. Tests then tap slots, which count from 0, while the rows behind them count
 * from 1. Rows that arrive through Bought() stand for news from the server and need no request.
 */
#include <gmock/gmock.h>

#include "app/contract/panel_type.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/player.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/social_and_shop.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/offers.h"
#include "model/items/currencies.h"
#include "platform/effects/texture.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "tests/support/app/screen_test.h"

namespace Brannick::Ui {
namespace {

class DailyShopTest : public ScreenTest {
 protected:
  DailyShopTest() {
    ReceiveSample<Tables::StaticItems>();
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticShopRows>();
    Store<Tables::PlayerItemRef>(Base::Format("{{Id: 1, ItemTpl: {0}, Amount: 10000}}",
                                              DataRoot.GameSettings().ItemGoldId()));
    // Row 5 is slot 4, the one that the tests expect to be sold out after this single purchase.
    Bought(5, 1);
    LogIn(Base::Format("{{Id: 1, NextDailyJobsTs: {0}}}",
                       static_cast<int64_t>(Services.ProjectedServerTime()->Now()) + 50'000));
    EXPECT_TRUE(Driver.Tap("BottomMenu/Shop"));
    EXPECT_TRUE(Driver.RunUntilIdle());
    EXPECT_TRUE(Driver.Tap("Buttons/Daily"));
    EXPECT_TRUE(Driver.RunUntilIdle());
  }
  // Uses the row number as both Id and No, so a second call for the same row replaces its count.
  // The count is the new total, not an addition.
  void Bought(int row, int count) {
    Receive<Tables::PlayerShopRowRef>(
        Base::Format("{{Id: {0}, Type: MarketPlace, No: {0}, BoughtCnt: {1}}}", row, count));
  }
};

TEST_F(DailyShopTest, AsksForConfirmationBeforeAPurchase) {
  Driver.Picture("daily_shop.png");
  EXPECT_TRUE(Driver.Tap("ShopItemSlotGridCollectionItem[0]/Buy"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("daily_shop_question.png");
  EXPECT_TRUE(Driver.Tap("PurchaseConfirmationPopup/No"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  // Opening the question and declining it must not reach the server.
  EXPECT_THAT(Server.TakeRequests(), testing::IsEmpty());

  // The answer says 3 pieces although the player confirmed one purchase. The label must therefore
  // follow the server's row and show 0/3, where counting locally would give 2/3.
  Server.On("api/shops/buy", {AnsweringCommunicator::Written<Tables::PlayerShopRowRef>(
                                  "{Id: 1, Type: MarketPlace, No: 1, BoughtCnt: 3}"),
                              AnsweringCommunicator::Written<Tables::Rewards>("{}")});
  EXPECT_TRUE(Driver.Tap("ShopItemSlotGridCollectionItem[0]/Buy"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_TRUE(Driver.Tap("PurchaseConfirmationPopup/Yes"));
  Server.AnswerAll();
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_THAT(Server.TakeRequests(), testing::ElementsAre("api/shops/buy type=MarketPlace&no=1"));
  EXPECT_TRUE(Screens().IsVisible(PanelType::RewardsPopup));
  EXPECT_EQ(Driver.TextOf("ShopItemSlotGridCollectionItem[0]/Left"), "0/3");
}

TEST_F(DailyShopTest, SoldOutAndUnaffordableItemsCannotBeBought) {
  EXPECT_TRUE(Driver.IsSeen("ShopItemSlotGridCollectionItem[0]/Buy/Gold"));
  EXPECT_TRUE(Driver.IsSeen("ShopItemSlotGridCollectionItem[2]/Buy/Grey"))
      << "the button is grey because the gems don't suffice";
  EXPECT_FALSE(Driver.Tap("ShopItemSlotGridCollectionItem[4]/Buy"))
      << "sold out items can't be tapped";
  EXPECT_TRUE(Driver.Tap("ShopItemSlotGridCollectionItem[2]/Buy"))
      << "unaffordable items can still be tapped";
  EXPECT_TRUE(Driver.RunUntilIdle());
  // The price of a sold out slot reacts to taps even though its Buy button doesn't. The message is
  // looked for right after the tap, before the screen runs on.
  EXPECT_TRUE(Driver.Tap("ShopItemSlotGridCollectionItem[4]/SoldOut/Price"));
  EXPECT_THAT(Driver.Dump(), testing::HasSubstr("Sold out until tomorrow."));
  Driver.Picture("daily_shop_sold_out.png");
  EXPECT_TRUE(Driver.RunUntilIdle());
  // Covers both taps above: neither the unaffordable item nor the sold out one may lead to a
  // question.
  EXPECT_FALSE(Screens().IsVisible(PanelType::PurchaseConfirmation));
}

// Servers may use any currency in the daily shop, not only those of the sample game.
TEST_F(DailyShopTest, EachCurrencyHasASymbolEvenInGrey) {
  for (const auto& [number, name] : Base::kEnumEntries<Model::CurrencyType>) {
    const auto currency = static_cast<Model::CurrencyType>(number);
    if (currency == Model::CurrencyType::Unknown) continue;
    // Replaces the whole shop with a single row, so the path below needs no index. The currency's
    // own item serves as the goods, too.
    Receive<Tables::StaticShopRows>(Base::Format(
        "{{Collection: [{{Type: MarketPlace, No: 1, Currency: {0}, BuyLimit: 1, Item: {0}}}]}}",
        Services.Currencies()->GetCurrency(currency).ItemTemplateId()));
    // With a BuyLimit of 1, count 0 leaves the row for sale and count 1 sells it out. Starting
    // with 0 also undoes the purchase left over from the previous currency.
    for (const int count : {0, 1}) {
      Bought(1, count);
      const auto* const price = Driver.Find("ShopItemSlotGridCollectionItem/Buy/Price");
      const auto& signs = price->Get<Platform::Label>()->Sprites();
      // Must stop the test on failure, since signs[0] is read next.
      ASSERT_EQ(signs.size(), 1U) << name;
      EXPECT_TRUE(Platform::NamedAssets::Get<Platform::Sprite>(signs[0].Name)->Texture())
          << signs[0].Name;
    }
  }
}

// The player may have bought the last piece on another device.
TEST_F(DailyShopTest, TheConfirmationClosesOnceTheItemIsSoldOut) {
  EXPECT_TRUE(Driver.Tap("ShopItemSlotGridCollectionItem[0]/Buy"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  // Three pieces reach the limit of row 1, so the open question has to close without a tap.
  Bought(1, 3);
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_FALSE(Screens().IsVisible(PanelType::PurchaseConfirmation));
}

}  // namespace
}  // namespace Brannick::Ui
