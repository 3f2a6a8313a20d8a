// Players get what they have paid for exactly once, whatever happens in between.
#include <gmock/gmock.h>

#include <algorithm>
#include <csignal>

#include "app/contract/application_controller.h"
#include "app/contract/input_blocker.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "app/contract/tutorial_state.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/game_settings.h"
#include "framework/services/assets/assets_loader.h"
#include "framework/services/ports/device_purchases.h"
#include "framework/services/ports/outside_services.h"
#include "framework/services/store/vantic_store_listener.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/heroes_inventory.h"
#include "model/items/items_inventory.h"
#include "model/offers/offers.h"
#include "platform/scene/game_object.h"
#include "platform/ui/input.h"
#include "services/store/brannick_store.h"
#include "services/store/store_dialog.h"
#include "tests/support/application/running_game.h"
#include "tests/support/paths.h"
#include "tests/support/tables/written_tables.h"
#include "ui/cards/screens.h"

namespace Brannick {
namespace {

using Ostrel::Vantic::Payments::VanticStoreListener;
using Ostrel::Vantic::Ports::DevicePurchases;
using Ostrel::Vantic::Ports::OutsideServices;

// The id of the offer's template, which ChoosePouch looks for among the player's offers.
constexpr uint32_t kPouch = 1002;
constexpr uint32_t kGems = 500;  // gems in the pouch; the first purchase brings 1000
// Used both to count the verification requests and to script the server's answers to them.
constexpr auto kVerify = "api/offers/androidverify";

// Reads the amount that the client knows, not the server's. The services must exist, so it can't
// be called in the middle of a reload.
uint32_t GemsOf(const RunningGame& game) {
  auto& data = *game.Services()->DataRoot();
  return data.CurrentPlayerItemsInventory().GetTotalItemsAmount(data.GameSettings().ItemGemsId());
}

// Asks the listener directly and not through the game's services, so it also works while the game
// reloads.
bool IsAnythingUnconfirmed() {
  return !VanticStoreListener::Current().NotConfirmedTransactions().empty();
}

// The second tap goes to the same position without looking for the button again, so it hits
// whatever is there by then, as a real finger would.
void DoubleTap(RunningGame& game, std::string_view name) {
  ASSERT_TRUE(game.Driver.Tap(name));
  game.Driver.TapAt(Platform::Input::Current().PointerPosition());
}

// Starts to buy an offer, and stops when the device's store asks for confirmation.
void ChoosePouch(RunningGame& game) {
  // Makes the device's store ask before it takes money. Tests that need a purchase without a
  // question clear this again. The cast is unchecked, so the installed service must be a
  // DevicePurchases.
  static_cast<DevicePurchases&>(*OutsideServices::Current().Purchases).Ask = StoreDialog::Ask;
  const Model::OfferInstance* pouch = nullptr;
  for (const auto& [id, offer] : game.Services()->DataRoot()->PlayerOffersCache().Data()) {
    if (offer->Template()->Data().Id() == kPouch) pouch = offer.get();
  }
  // The products of the store may arrive some time after the start, and the purchase has to wait
  // for them.
  ASSERT_TRUE(game.RunUntil([&] { return !game.Services()->Store()->Products().empty(); }));
  game.Services()->Store()->Buy(pouch);
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("StoreDialog/Sheet/Yes"); }));
  DoubleTap(game, "StoreDialog/Sheet/Yes");  // ignored: the dialog has only just opened
  // After this pause the dialog accepts taps, so callers can answer it right away.
  game.Driver.Advance(0.5);
}

// First the player declines, which must leave no blocked input and no request. Then he buys the
// same offer, which shows that declining hasn't used it up.
TEST(PaymentsTest, TheStoreAsksFirst) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  const uint32_t gems = GemsOf(game);
  ChoosePouch(game);
  game.Driver.Picture("store_dialog.png");
  EXPECT_EQ(game.Driver.TextOf("StoreDialog/Sheet/Price"), "€4.99");
  ASSERT_TRUE(game.Driver.Tap("StoreDialog/Sheet/No"));
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  EXPECT_FALSE(game.Services()->PanelsManager()->InputBlocker()->IsBlocking());
  EXPECT_EQ(game.Server.CountRequests(kVerify), 0);

  ChoosePouch(game);
  ASSERT_TRUE(game.Driver.Tap("StoreDialog/Sheet/Yes"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::RewardsPopup));
  EXPECT_EQ(game.Server.CountRequests(kVerify), 1);
  // The first purchase brings double: a player with 200 gems then has 1200.
  EXPECT_EQ(GemsOf(game), gems + 2 * kGems);
  EXPECT_FALSE(IsAnythingUnconfirmed());
}

// Uses the upgrade of a skill as the example of a payment. A second tap during the request must
// not buy another level.
TEST(PaymentsTest, ADoubleTapPaysOnce) {
  RunningGame game({.IsVeteran = true, .SteadyStart = {}});
  ASSERT_TRUE(game.Start());
  // The delay keeps the first request unanswered while the second tap arrives. With an instant
  // answer, the test could miss a double payment.
  game.Server.SetScript("api/heroes/skilllevelup", {.Delay = std::chrono::milliseconds(200)});
  const auto& heroes = game.Services()->DataRoot()->HeroesInventory().Data();
  // The hero must start at skill level 1, because the loop below expects him to reach level 2 and
  // then level 3.
  const auto pupil = std::ranges::find_if(heroes, [](const auto& entry) {
    return entry.second->Stars() >= 4 && entry.second->SkillLevel() == 1;
  });
  ASSERT_NE(pupil, heroes.end());
  const std::shared_ptr<Model::HeroInstance> hero = pupil->second;
  game.Services()->PanelsManager()->Open(Ui::UpgradeSkillPanelConfig{.Hero = hero});
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  for (const int level : {2, 3}) {
    DoubleTap(game, "UpgradeSkillPanel/Upgrade");
    ASSERT_TRUE(game.RunUntil([&] { return hero->SkillLevel() == level; }));
    // The level is checked again after everything has come to rest. A second upgrade would arrive
    // by then and show level 3 instead of 2.
    ASSERT_TRUE(game.Driver.RunUntilIdle());
    EXPECT_EQ(hero->SkillLevel(), level);
  }
}

// The player gets his purchase at once and can play on, however late its pictures arrive.
TEST(PaymentsTest, PurchasesDontWaitForTheirPictures) {
  RunningGame game({.IsGreeted = true, .SteadyStart = {}});
  ASSERT_TRUE(game.Start());
  // Set only after the start, so the pictures that the start itself needs aren't delayed.
  game.Server.SetScript("assets/", {.Delay = std::chrono::minutes(10)});
  ASSERT_TRUE(game.CloseAllPopups());
  const uint32_t gems = GemsOf(game);
  ChoosePouch(game);
  ASSERT_TRUE(game.Driver.Tap("StoreDialog/Sheet/Yes"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::RewardsPopup));
  // Proves that the popup really came before the pictures. Without this check, the test would also
  // pass if nothing had been delayed.
  EXPECT_TRUE(game.Services()->AssetsLoader()->IsLoading());
  EXPECT_EQ(GemsOf(game), gems + 2 * kGems);
  EXPECT_FALSE(IsAnythingUnconfirmed());
  ASSERT_TRUE(game.CloseAllPopups());
  // The tap only succeeds if nothing covers the menu any more, so the player can really go on.
  EXPECT_TRUE(game.Driver.Tap("BottomMenu/Shop"));
}

TEST(PaymentsTest, TheStoresQuestionSurvivesARestart) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  const uint32_t gems = GemsOf(game);
  ChoosePouch(game);
  game.Services()->ApplicationController()->ReloadGame("", true);
  // The services disappear during the reload. Waiting for this keeps the next line from finding
  // the main screen of the old session.
  ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
  // The offer isn't chosen again, so this answers the question that was asked before the reload.
  ASSERT_TRUE(game.Driver.Tap("StoreDialog/Sheet/Yes"));
  EXPECT_TRUE(game.RunUntil([&] { return GemsOf(game) == gems + 2 * kGems; }));
}

// The player reads about the error, and gets his purchase at the next start.
TEST(PaymentsTest, AfterAServerErrorThePurchaseComesLater) {
  // One kind of failure: how the server answers, what the popup must say, and which error the log
  // must contain. An empty last field means that no logged error is announced to the driver.
  struct Trouble {
    Server::Script Script;
    std::string Shown;
    std::string Logged = {};
  };
  // In the first case the server refuses with an error status. In the second, it answers, but the
  // last 20 bytes are missing.
  for (const Trouble& trouble : {Trouble{{.Status = 503}, "server is having problems"},
                                 Trouble{{.MissingBytes = 20}, "is damaged", "length mismatch"}}) {
    RunningGame game;
    ASSERT_TRUE(game.Start());
    const uint32_t gems = GemsOf(game);
    game.Server.SetScript(kVerify, trouble.Script);
    // The error must be announced before it happens, so this comes before the purchase.
    if (!trouble.Logged.empty()) game.Driver.ExpectError(trouble.Logged);
    ChoosePouch(game);
    game.Pace = 20;  // saves time, since the client takes a while to give up
    ASSERT_TRUE(game.Driver.Tap("StoreDialog/Sheet/Yes"));
    ASSERT_TRUE(game.RunUntilShown(PanelType::Reload));
    game.Driver.Advance(0.5);  // until the popup has its full size
    game.Driver.Picture("purchase_reload.png");
    EXPECT_THAT(game.Driver.TextOf("GameReloadPanel/Window/Message"),
                testing::HasSubstr(trouble.Shown));
    // The server has to work again before the game reloads, or the purchase would fail once more.
    game.Server.ClearScripts();
    ASSERT_TRUE(game.Driver.Tap("GameReloadPanel/Window/OkButtonClicked"));
    ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
    ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
    EXPECT_TRUE(game.RunUntil([&] { return !IsAnythingUnconfirmed(); }));
    // A pouch paid twice would bring 1500 gems, 1000 for the first and 500 for the second. The
    // failed attempt must not count.
    EXPECT_EQ(GemsOf(game), gems + 2 * kGems);
  }
}

// After the purchase, the player is asked to protect his account.
TEST(PaymentsTest, AChainOfOffersContinuesAfterTheAccountQuestion) {
  RunningGame game({.IsVeteran = true});
  ASSERT_TRUE(game.Start());
  game.Services()->PanelsManager()->Open(Ui::OffersChainPopupConfig{.ChainId = 1002}, {});
  const auto tap = [&](const char* button) -> testing::AssertionResult {
    const auto isSeen = game.RunUntil([&] { return game.Driver.IsSeen(button); });
    if (!isSeen || !game.Driver.RunUntilIdle()) return isSeen;
    return game.Driver.Tap(button);
  };
  EXPECT_TRUE(tap("OffersChainPopup/OfferInstanceGridCollectionSlot[0]/Buy"));
  EXPECT_TRUE(tap("PurchaseConfirmationPopup/Yes"));
  // Answers the question about the account in the middle of the chain. The rewards and the chain
  // must still follow, and the account panel is closed only after them.
  EXPECT_TRUE(tap("ConfirmationPopup/Right"));
  EXPECT_TRUE(tap("RewardsPopup/Collect"));
  EXPECT_TRUE(tap("OffersChainPopup/Cross"));
  EXPECT_TRUE(tap("AccountManagementPanel/Close"));
}

// Buys an offer that the platform delivers late, as if a bank or a parent had to agree first.
void PayLate(RunningGame& game, const std::string& product, const std::string& offer) {
  auto& store = static_cast<DevicePurchases&>(*OutsideServices::Current().Purchases);
  // Without a question, the purchase goes through with no dialog on the screen.
  store.Ask = {};
  // Buys directly from the device's store and bypasses the game's own, so the game has no purchase
  // of its own under way when this one arrives.
  store.Buy("com.brannick.game.offer." + product, offer);
  // Waits for the purchase to appear and then for its confirmation. Without the first wait, the
  // second would pass at once, because nothing is unconfirmed before the purchase arrives.
  ASSERT_TRUE(game.RunUntil(IsAnythingUnconfirmed));
  ASSERT_TRUE(game.RunUntil([] { return !IsAnythingUnconfirmed(); }));
  // A popup that wrongly interrupts the player would have time to open here.
  game.Driver.Advance(1);
}

// Late purchases don't interrupt the player. Popups show them when he is back at home.
TEST(PaymentsTest, LatePurchasesAreShownAtHome) {
  RunningGame game({.IsGreeted = true, .HasTutorials = true});
  ASSERT_TRUE(game.Start());
  const uint32_t gems = GemsOf(game);
  const auto tap = [&](const char* button) {
    const auto isSeen = game.RunUntil([&] { return game.Driver.IsSeen(button); });
    game.Driver.Advance(1);  // waits, since the button still moves with its popup
    return isSeen ? game.Driver.Tap(button) : isSeen;
  };
  // Compares the whole text of the popup, so a missing, additional or reordered reward fails. The
  // question that follows each popup is answered too, since it would cover the next one.
  const auto collect = [&](const std::string& rewards) {
    ASSERT_TRUE(game.RunUntilShown(PanelType::RewardsPopup)) << rewards;
    game.Driver.Advance(1);
    EXPECT_EQ(game.Driver.TextOf("RewardsPopup"), "Rewards " + rewards + " Collect");
    EXPECT_TRUE(tap("RewardsPopup/Collect"));
    EXPECT_TRUE(tap("ConfirmationPopup/Left"));
  };

  // The first late purchase has to arrive during a tutorial, so the test makes sure that one is
  // running.
  ASSERT_TRUE(IsTutorialActive(*game.Services()));
  PayLate(game, "5", "1002");
  EXPECT_TRUE(tap("TutorialTooltipWithMessage/Bubble/Button"));
  EXPECT_TRUE(tap("PanelsManager/TutorialSkip"));
  collect("1000");
  ASSERT_TRUE(game.CloseAllPopups());

  // Leads from home into a battle and pauses it, which is another place where no popup may appear.
  for (const char* const button : {"Home/Battle", "Foot/Fight", "NewBattleItemPopup/Continue",
                                   "NewBattleItemPopup/Continue", "BattlePanel/Pause"}) {
    ASSERT_TRUE(tap(button));
  }
  PayLate(game, "5", "1002");
  PayLate(game, "20", "1003");
  EXPECT_TRUE(tap("VanticPausePanel/Window/Leave"));
  // Both purchases share one popup. The second pouch brings only 500 gems, while the other offer
  // is bought for the first time and brings 4800.
  collect("500 4800");
  ASSERT_TRUE(game.CloseAllPopups());

  ChoosePouch(game);
  ASSERT_TRUE(tap("StoreDialog/Sheet/Yes"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::RewardsPopup));
  // This purchase arrives while the popup of another one is open. It must get a popup of its own
  // afterwards, and neither may swallow the other.
  PayLate(game, "20", "1003");
  collect("500");
  collect("2400");

  game.Services()->PanelsManager()->Open(PanelType::Quests);
  PayLate(game, "5", "1002");
  game.Services()->ApplicationController()->ReloadGame("", true);
  ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
  // The purchase was confirmed before the reload, but not yet shown. The popup must therefore
  // survive the restart.
  collect("500");
  EXPECT_TRUE(game.CloseAllPopups());
  // The sum is 9700 gems. Each purchase counts once, no matter where or when it was shown.
  EXPECT_EQ(GemsOf(game), gems + 1000 + 500 + 4800 + 500 + 2400 + 500);
}

// A point in the course of a purchase at which the process dies, with what the next start must
// make of it.
struct Moment {
  std::string Name;
  bool IsPaid = true;
  bool IsTold = true;  // whether a popup shows the purchase at the next start
  // Plays the game in the given folder up to this moment and then kills the process. If it returns
  // instead, the death test fails.
  void (*Play)(const std::filesystem::path& device) = nullptr;
};
// GoogleTest finds this function by its name and uses it to print the parameter in its messages.
void PrintTo(const Moment& moment, std::ostream* stream) {
  *stream << moment.Name;
}

// SIGKILL can't be caught, so no destructor or handler runs and nothing gets a last chance to be
// saved.
void Die() {
  std::raise(SIGKILL);
}

// Dies before the question is answered, so nothing has been paid.
void DieWhileAsked(const std::filesystem::path& device) {
  RunningGame game({.Folder = device});
  ASSERT_TRUE(game.Start());
  ChoosePouch(game);
  Die();
}

void DieRightAfterPaying(const std::filesystem::path& device) {
  RunningGame game({.Folder = device});
  ASSERT_TRUE(game.Start());
  // Holds back the request to the server, so the purchase is still unconfirmed when the process
  // dies.
  game.Services()->Store()->SetSendVerificationRequest(false);
  ChoosePouch(game);
  ASSERT_TRUE(game.Driver.Tap("StoreDialog/Sheet/Yes"));
  ASSERT_TRUE(game.RunUntil(IsAnythingUnconfirmed));
  Die();
}

void DieWhileTheServerVerifies(const std::filesystem::path& device) {
  // The server calls this function when it checks the payment, and the process dies inside the
  // call. The return statement is never reached, it only gives the lambda its type.
  RunningGame game({.Folder = device, .CheckPayment = [](const auto&) {
                      Die();
                      return std::nullopt;
                    }});
  ASSERT_TRUE(game.Start());
  ChoosePouch(game);
  ASSERT_TRUE(game.Driver.Tap("StoreDialog/Sheet/Yes"));
  // Keeps the game running until the function above kills the process.
  static_cast<void>(game.RunUntil([] { return false; }));
}

void DieBeforeTheStoreHears(const std::filesystem::path& device) {
  RunningGame game({.Folder = device});
  ASSERT_TRUE(game.Start());
  // The server counts the request, but its answer is held back for a minute. The process dies in
  // between, before the client can learn the result or confirm the purchase.
  game.Server.SetScript(kVerify, {.Delay = std::chrono::minutes(1)});
  ChoosePouch(game);
  ASSERT_TRUE(game.Driver.Tap("StoreDialog/Sheet/Yes"));
  ASSERT_TRUE(game.RunUntil([&] { return game.Server.CountRequests(kVerify) == 1; }));
  Die();
}

// Counts the popups that show rewards.
struct RewardPopupCounter : Base::Living {
  explicit RewardPopupCounter(const RunningGame& game) {
    IPanelsManager& panels = *game.Services()->PanelsManager();
    // On a slow machine, the first popup may be open already.
    if (const auto top = panels.GetTopMostPanel()) CountIfReward(top->Type());
    panels.PanelLoaded.SubscribeOnceAsWeak(
        {this, [this](const IPanelsManager::PanelLoadedEventArgs& loaded) {
           CountIfReward(loaded.LoadedPanel->Type());
         }});
  }
  void CountIfReward(PanelType type) {
    // The comparison adds 0 or 1, so other panels leave the count as it is.
    Count += type == PanelType::RewardsPopup || type == PanelType::CyclicRewardsPopup;
  }
  int Count = 0;
};

// The purchase is verified after the panels manager is created, but before the main screen. The
// main screen then shows the purchase when it opens.
TEST(PaymentsTest, APurchaseVerifiedBeforeTheMainScreenIsShownOnce) {
  for (const bool hasTutorials : {false, true}) {
    RunningGame game({.IsGreeted = hasTutorials, .HasTutorials = hasTutorials});
    ASSERT_TRUE(game.Start());
    const uint32_t gems = GemsOf(game);
    // Without this, the purchase would be verified before the reload, and the test would miss the
    // moment it is about.
    game.Services()->Store()->SetSendVerificationRequest(false);
    auto& store = static_cast<DevicePurchases&>(*OutsideServices::Current().Purchases);
    store.Ask = {};
    store.Buy("com.brannick.game.offer.5", "1002");
    ASSERT_TRUE(game.RunUntil(IsAnythingUnconfirmed));
    game.Services()->ApplicationController()->ReloadGame("", true);
    ASSERT_TRUE(game.RunUntil([&] { return !game.Services(); }));
    // The services are null for a while during the reload, so they are checked before the panels
    // manager.
    ASSERT_TRUE(game.RunUntil([&] { return game.Services() && game.Services()->PanelsManager(); }));
    // Nothing is open yet, which proves that the verification below really happens before the main
    // screen.
    ASSERT_FALSE(game.Services()->PanelsManager()->GetTopMostPanel());
    game.Services()->Store()->CheckUnverifiedTransactions();
    // Finishes the verification before the game goes on, so that the main screen can't open first.
    game.WaitForJobs();
    ASSERT_FALSE(IsAnythingUnconfirmed());

    // Created before the main screen opens, so the counter sees its popups from the beginning.
    RewardPopupCounter rewardPopups(game);
    for (const char* const button :
         {"TutorialTooltipWithMessage/Bubble/Button", "PanelsManager/TutorialSkip"}) {
      if (!hasTutorials) break;
      ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen(button); }));
      game.Driver.Advance(1);
      ASSERT_TRUE(game.Driver.Tap(button));
    }
    // Waits for the first popup and closes all of them before the count is checked. A second popup
    // for the same purchase would be counted by then.
    ASSERT_TRUE(game.RunUntil([&] { return rewardPopups.Count > 0; }));
    ASSERT_TRUE(game.CloseAllPopups());
    EXPECT_EQ(rewardPopups.Count, 1);
    EXPECT_EQ(GemsOf(game), gems + 2 * kGems);
  }
}

class KilledPaymentsTest : public testing::TestWithParam<Moment> {};

// The process is really killed, so the next one only has the files on the disk.
TEST_P(KilledPaymentsTest, TheNextStartFinishesThem) {
  // In this style the child starts the test program again instead of going on as a copy of a
  // process with threads. It repeats the lines above the death test, so the folder's name must be
  // the same in both processes.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto device = BuildFolder() / "killed" / GetParam().Name;
  // Old files would let the purchase of an earlier run count. The child clears the folder too, but
  // before it plays.
  std::filesystem::remove_all(device);
  EXPECT_EXIT(GetParam().Play(device), testing::KilledBySignal(SIGKILL), "");

  RunningGame game({.Folder = device});
  // Some servers already send the status of payments with the login.
  game.Server.SetScript(
      "api/player/init",
      {.Tables = {{"PaymentStatus", WrittenBytes<Tables::PaymentStatus>(
                                        "{Status: \"ok\", ConfirmedProducts: [{}]}")}}});
  ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen))
      << "the policy was accepted before the restart";
  RewardPopupCounter rewardPopups(game);
  constexpr uint32_t kGemsOfNewPlayer = 200;
  // A new player has 200 gems, so 1200 are expected after a paid pouch and still 200 if he was
  // only asked.
  const uint32_t expected = kGemsOfNewPlayer + (GetParam().IsPaid ? 2 * kGems : 0);
  // Both conditions are needed, because the gems may arrive before the store has its confirmation.
  ASSERT_TRUE(game.RunUntil([&] { return GemsOf(game) == expected && !IsAnythingUnconfirmed(); }));
  const int told = GetParam().IsTold ? 1 : 0;
  // Passes at once if no popup is expected. The exact comparison after closing the popups then
  // finds any that came anyway.
  EXPECT_TRUE(game.RunUntil([&] { return rewardPopups.Count >= told; }));
  ASSERT_TRUE(game.CloseAllPopups());
  EXPECT_EQ(GemsOf(game), expected) << "the gems are only paid once";
  EXPECT_EQ(rewardPopups.Count, told);

  ChoosePouch(game);
  ASSERT_TRUE(game.Driver.Tap("StoreDialog/Sheet/Yes"));
  // If the pouch was already paid for, this is the second purchase and brings 500 gems. Otherwise
  // it is the first and brings 1000.
  const uint32_t more = GetParam().IsPaid ? kGems : 2 * kGems;
  EXPECT_TRUE(game.RunUntil([&] { return GemsOf(game) == expected + more; }));
}

// The name of each moment becomes part of the test's name and of its folder, so it must be unique
// and consist of letters, digits or underscores.
INSTANTIATE_TEST_SUITE_P(Moments, KilledPaymentsTest,
                         testing::Values(Moment{"asked", false, false, DieWhileAsked},
                                         Moment{"paid", true, true, DieRightAfterPaying},
                                         Moment{"verifying", true, true, DieWhileTheServerVerifies},
                                         Moment{"given", true, true, DieBeforeTheStoreHears}),
                         [](const auto& info) { return info.param.Name; });

}  // namespace
}  // namespace Brannick
