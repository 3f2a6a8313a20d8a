#include "services/store/brannick_store.h"

#include <algorithm>
#include <array>
#include <utility>

#include "app/contract/application_controller.h"
#include "app/contract/input_blocker.h"
#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "app/contract/store_page.h"
#include "app/contract/tutorial_state.h"
#include "base/format.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/tables/player/rewards.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/core/kernel/process_state.h"
#include "framework/core/threading/coroutine_runner.h"
#include "framework/services/ports/outside_services.h"
#include "framework/services/store/vantic_store_listener.h"
#include "model/actions/offer_actions.h"
#include "model/offers/offers.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/records/rewards_popup_config.h"
#include "net/requests/diagnostic_requests.h"
#include "net/requests/event_requests.h"
#include "services/social/social_manager.h"

namespace Brannick {
namespace {

using Ostrel::Core::CodeStatics;
using Ostrel::Vantic::Payments::PaymentTotals;
using Ostrel::Vantic::Payments::PurchasedProduct;
using Ostrel::Vantic::Payments::VanticStoreListener;
using Ostrel::Vantic::Ports::OutsideServices;
using Ostrel::Vantic::Ports::PurchaseFailureReason;

// The product ids of development builds have kDevSegment in place of kSegment.
constexpr std::string_view kSegment = ".game.";
constexpr std::string_view kDevSegment = ".gamedev.";

constexpr auto kOfferNumbers = std::to_array({1, 2, 3, 4, 5, 8, 10, 20, 25, 30, 50, 100});

std::string Replaced(std::string_view text, std::string_view from, std::string_view to) {
  std::string result(text);
  const size_t start = result.find(from);
  if (start != std::string::npos) result.replace(start, from.size(), to);
  return result;
}

std::string ConvertToDevProduct(std::string_view productId) {
  return Replaced(productId, kSegment, kDevSegment);
}
std::string ConvertToProdProduct(std::string_view productId) {
  return Replaced(productId, kDevSegment, kSegment);
}
// Converts the game server's id of a product to the one in this build's store.
std::string ToStoreProduct(std::string_view productId) {
  return CodeStatics::IsDevelopmentBuild() ? ConvertToDevProduct(productId)
                                           : std::string(productId);
}

std::vector<Ostrel::Vantic::Ports::ProductDefinition> MakeProducts() {
  std::vector<Ostrel::Vantic::Ports::ProductDefinition> products;
  for (const int number : kOfferNumbers)
    products.push_back({ToStoreProduct(Base::Format("{0}.offer.{1}", kPackageId, number))});
  return products;
}

bool IsPending(std::string_view transactionId) {
  const auto& pending = VanticStoreListener::Current().NotConfirmedTransactions();
  return std::ranges::find(pending, transactionId,
                           &Ostrel::Vantic::Ports::Purchase::TransactionId) != pending.end();
}

}  // namespace

BrannickStore::BrannickStore(ServiceLocator& services,
                             std::shared_ptr<Ostrel::Core::IOstrelLogger> logger,
                             IApplicationController& application)
    : _services(services),
      _logger(logger, "QZ"),
      _store({.Logger = std::move(logger),
              .Analytics = services.Analytics(),
              .Purchases = OutsideServices::Current().Purchases}),
      _tracker(services) {
  services.DataRoot()->DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, &BrannickStore::OnTransactionResult});
  application.AddOnApplicationReload(
      {this, [this](const Ostrel::Core::EventArgs&) { _store.Shutdown(); }});
  if (!_store.SubscribeForInitialization({this, &BrannickStore::OnStoreInitialized})) {
    OnStoreInitialized();
  }
}

void BrannickStore::Initialize() {
  _store.Initialize(
      {.Products = MakeProducts(),
       .Callbacks = {
           .TransactionStart = [this] { Block(); },
           .TransactionEnd =
               [this] {
                 if (!_purchase) Unblock();
               },
           .StoreDialogClosed = [this](const auto& result) { OnDialogClosed(result); },
           .BuyVerification = [this](const auto& paid, const auto& data,
                                     const auto& subIds) { Verify(paid, data, subIds); },
           .CannotVerify =
               [this] {
                 End();
                 Toast("I_ALERT_CANT_VERIFY_TRANSACTION");
               },
           .FakeBuy = [this](const auto& productId, uint32_t subId,
                             const auto& completed) { FakeBuy(productId, subId, completed); }},
       .Storage = _services.LocalData(),
       .CoroutineRunner = _services.CoroutineRunner()});
  _store.SetCanProcessPurchases(true);
  if (!LateRewards().empty()) WaitForHome();
}

const BrannickStore::Product* BrannickStore::GetProduct(std::string_view productId) const {
  return _store.GetProduct(ToStoreProduct(productId));
}

std::optional<std::string> BrannickStore::PriceOf(std::string_view productId) const {
  const Product* const product = GetProduct(productId);
  return product ? std::optional(product->FormattedPrice) : std::nullopt;
}

void BrannickStore::Buy(const Model::OfferInstance* offer, Base::Callback<void()> onBought) {
  if (!offer) return _logger.Error("cannot buy null offer");
  const auto offerTemplate = offer->Template();
  const Tables::StaticOfferEntity& row = offerTemplate->Data();
  if (row.Id() == 0) {
    return _logger.Error(Base::Format("cannot buy offer {0} null template", offer->Data().Id()));
  }
  if (_purchase) return _logger.Info("another purchase is running");
  const bool isFree = offer->IsFree();
  const std::string productId = ToStoreProduct(row.ProductId().value_or(""));
  if (isFree ? !offer->CanBeBought() : productId.empty() || !_store.IsInitialized()) {
    return _logger.Info(Base::Format("offer {0} can't be bought now", offer->Data().Id()));
  }
  _purchase = {.OnBought = std::move(onBought), .TransactionId = {}};
  if (isFree) return ClaimFree(*offer);
  _tracker.SetTransaction(offer, productId);
  Buy(productId, row.SubId());
}

void BrannickStore::Buy(const std::string& productId, uint32_t subId) {
  _store.Buy(productId, subId);
}

void BrannickStore::ClaimFree(const Model::OfferInstance& offer) {
  _services.CurrentPlayer()->PlayerOffersActions().ClaimFreeOffer(
      offer, {this, [this](const Update& update) { HandOver(End(), update); }},
      {this, [this] { End(); }});
}

void BrannickStore::FakeBuy(const std::string& productId, uint32_t subId,
                            const Base::Callback<void()>& completed) {
  Send<Net::DevConsoleExecuteCommand>(
      _services, this, Base::Format("addoffer {0} {1}", ConvertToProdProduct(productId), subId))
      .Then([this](const FlatBuffersNetworkResponse& answer) {
        HandOver(End(), Update(answer.Notifications()));
      })
      .Else([this] { End(); })
      .Finally(completed);
}

void BrannickStore::OnDialogClosed(const DialogResult& result) {
  _tracker.UpdateTransactionDataAfterPurchase(result);
  if (result.FailureReason.empty()) {
    // The store may also report a purchase of an earlier run. Then the product isn't the one that
    // the player has just chosen.
    const bool isChosen = result.ProductId == result.Product->Definition.Id;
    if (_purchase && isChosen) _purchase->TransactionId = result.TransactionId;
    return;
  }
  End();
  if (result.FailureReason != Base::EnumText(PurchaseFailureReason::UserCancelled)) {
    Toast("I_PURCHASE_FAILED");
  }
}

// The result of the verification is a table in the answer. If it is missing, or only contains other
// purchases, the purchase was refused. It then stays pending, and the next run asks again.
void BrannickStore::Verify(const PaidPurchase& paid, const std::string& transactionData,
                           const SubIds& subIds) {
  const auto asked = std::make_shared<const PaidPurchase>(paid);
  _asked.push_back(asked);
  Send<Net::VerifyPaymentRequest>(_services, this, transactionData, subIds)
      .Finally([this, asked](const FlatBuffersNetworkResponse& answer) {
        const bool hasVerdict = answer.WasTypeUpdated<Tables::PaymentStatus>();
        if (_purchase ? IsRunning(asked->TransactionId) : !hasVerdict) OnRefused();
      });
}

void BrannickStore::OnTransactionResult(const Update& update) {
  // Ignores results that come with the login, because the store isn't ready yet. The game requests
  // them again right after the login.
  if (!_store.CanProcessPurchases() || !update.WasTypeUpdated<Tables::PaymentStatus>()) return;
  const Tables::PaymentStatus payment = _services.DataRoot()->PaymentStatus();
  for (const auto& confirmed : payment.ConfirmedProducts())
    TrackVerification(confirmed.TransactionId().value_or(""), true);
  bool isMeant = !_purchase;
  for (const std::string& transactionId : payment.ErrorTransactionIds()) {
    TrackVerification(transactionId, false);
    isMeant |= IsRunning(transactionId);
  }

  const std::string status(payment.Status().value_or(""));
  if (status == "ok") return OnConfirmed(payment, update);
  if (status == "fixall") {
    _store.ConfirmAllTransactions();
    if (!_purchase || _purchase->TransactionId.empty()) return;
    End();  // all purchases are confirmed, including the running one
    return Unblock();
  }
  if (status != "error" && status != "empty") {
    _logger.Error(Base::Format("unknown transaction status: {0}", status));
  }
  // If the result is about other purchases, the running one only ends with the answer to its own
  // request.
  if (isMeant) OnRefused();
}

void BrannickStore::TrackVerification(std::string_view transactionId, bool isConfirmed) {
  _tracker.UpdateTransactionDataAfterVerification(transactionId, isConfirmed ? "ok" : "error");
  _tracker.UpdateTransactionDataSummary(isConfirmed, transactionId);
}

// Returns the transaction id of the confirmed purchase. If the server's answer has no id or one
// that the store doesn't know, returns the id of the purchase that the server was asked to verify.
std::string BrannickStore::TransactionOf(const Tables::ConfirmedProduct& confirmed) {
  const std::string id(confirmed.TransactionId().value_or(""));
  if (VanticStoreListener::Current().HasDelivered(id)) return id;
  std::erase_if(_asked, [](const auto& question) { return question.expired(); });
  const auto asked = _asked.empty() ? nullptr : _asked.front().lock();
  const bool isMeant =
      asked && asked->Product.Definition.Id == ToStoreProduct(confirmed.ProductId().value_or(""));
  return isMeant ? asked->TransactionId : id;
}

void BrannickStore::OnConfirmed(const Tables::PaymentStatus& payment, const Update& update) {
  std::vector<PurchasedProduct> products;
  // A purchase may be confirmed twice. The second confirmation brings nothing new.
  bool isNews = false;
  bool isOfBuyer = false;
  for (const auto& confirmed : payment.ConfirmedProducts()) {
    const std::string transactionId = TransactionOf(confirmed);
    isNews |= IsPending(transactionId);
    isOfBuyer |= IsRunning(transactionId);
    products.push_back({.TransactionId = transactionId,
                        .ProductId = ToStoreProduct(confirmed.ProductId().value_or("")),
                        .SubId = confirmed.SubId(),
                        .Price = confirmed.Price()});
  }
  auto onBought = isOfBuyer ? End() : Base::Callback<void()>();
  _store.OnTransactionSuccess(products, {.SpentSum = payment.CurrentSpentSum(),
                                         .BoughtOfferCount = payment.BoughtOfferCount()});
  if (!isNews) return;
  if (isOfBuyer) return HandOver(std::move(onBought), update);
  HandOverAtHome(update);
}

void BrannickStore::OnRefused() {
  End();
  _store.OnTransactionFails();
  Toast("I_ALERT_CANT_VERIFY_TRANSACTION");
}

void BrannickStore::HandOver(Base::Callback<void()> onBought, const Update& update) {
  const bool hasGoods = update.WasTypeUpdated<Tables::Rewards>();
  const bool showsRewards = !onBought && hasGoods && _services.PanelsManager();
  const Base::Callback<void()> goOn(
      this, [this, next = std::move(onBought)] { AskToProtectAccount(next); });
  if (!showsRewards) return goOn();
  _services.PanelsManager()->Open(Model::RewardsPopupConfig{.OnRewardsClaimed = goOn});
}

// Late rewards must not replace others that a screen is waiting for. So they are kept until the
// player is on the main screen. If they arrive while the game is loading, the main screen shows
// them itself.
void BrannickStore::HandOverAtHome(const Update& update) {
  if (!_services.PanelsManager()) return;
  if (update.WasTypeUpdated<Tables::Rewards>()) {
    for (const Tables::RewardEntry& entry : _services.DataRoot()->Rewards().Collection())
      LateRewards().push_back(Model::RewardEntrySlot::From(entry, *_services.DataRoot()));
    // If the main screen hasn't opened yet, its popup for cyclic rewards would show these rewards a
    // second time. So this popup is skipped.
    if (_services.LocalData()->HomeReveal) _services.LocalData()->CyclicRewardsHadChance = true;
  }
  WaitForHome();
}

std::vector<Model::RewardEntrySlot>& BrannickStore::LateRewards() const {
  struct Kept {
    uint32_t PlayerId = 0;
    std::vector<Model::RewardEntrySlot> Rewards;
  };
  auto& kept = Ostrel::Kernel::ProcessState::Current().Slot<Kept>();
  const uint32_t player = _services.DataRoot()->CurrentPlayer().Get().Id();
  if (std::exchange(kept.PlayerId, player) != player) kept.Rewards.clear();
  return kept.Rewards;
}

void BrannickStore::WaitForHome() {
  if (_waitingForHome.IsRunning()) return;
  _waitingForHome = _services.CoroutineRunner()->Run(ShowLateRewards());
}

Platform::Routine BrannickStore::ShowLateRewards() {
  co_await Platform::WaitUntil([this] { return IsPlayerAtHome(); });
  if (LateRewards().empty()) co_return AskToProtectAccount({});
  _services.PanelsManager()->Open(
      Model::RewardsPopupConfig{.OnRewardsClaimed = {this, [this] { AskToProtectAccount({}); }},
                                .Rewards = std::exchange(LateRewards(), {}),
                                .UseServerRewards = false});
}

// Whether the main screen is on top, and no animation, tutorial or blocked input keeps the player
// busy.
bool BrannickStore::IsPlayerAtHome() const {
  const auto* const panels = _services.PanelsManager();
  const auto top = panels ? panels->GetTopMostPanel() : nullptr;
  const auto* const blocker = panels ? panels->InputBlocker() : nullptr;
  const auto* const home = top ? dynamic_cast<const IMainScreen*>(top->PanelBehaviour()) : nullptr;
  return home && home->AnimationEnd() && !(blocker && blocker->IsBlocking()) &&
         !IsTutorialActive(_services);
}

// A player who has bought something should protect his account.
void BrannickStore::AskToProtectAccount(Base::Callback<void()> onAsked) const {
  auto* const social = _services.SocialManager();
  if (social && !social->HasConnectedPlatformAccount()) {
    return social->AskForAccountConnect(std::move(onAsked));
  }
  onAsked();
}

// Ends the purchase. Returns the callback that must be called if it was successful.
Base::Callback<void()> BrannickStore::End() {
  return _purchase ? std::move(std::exchange(_purchase, {})->OnBought) : Base::Callback<void()>();
}

void BrannickStore::CheckUnverifiedTransactions() {
  if (_hasCheckedTransactions || _store.Products().empty()) return;
  _hasCheckedTransactions = true;
  _store.CheckUnverifiedTransactions();
}

void BrannickStore::Block() const {
  auto* const panels = _services.PanelsManager();
  if (!panels || !panels->InputBlocker()) return;
  panels->InputBlocker()->Block(InputBlockReason::Payment, *this);
}

void BrannickStore::Unblock() const {
  auto* const panels = _services.PanelsManager();
  if (panels && panels->InputBlocker()) panels->InputBlocker()->Unblock(*this);
}

void BrannickStore::Toast(std::string_view tag) const {
  if (_services.PanelsManager()) _services.PanelsManager()->Toast(tag);
}

}  // namespace Brannick
