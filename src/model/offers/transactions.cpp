/*
 * Follows a purchase through its steps and reports each new one. SetTransaction creates the entry
 * in memory, where the store's answer finds it by store product id and sub id. Once bought, it
 * moves to the device and is found by transaction id, which the verification and the summary use.
 * Every step goes through Advance, which adds it to the state, saves the entry and sends an event.
 * The calls must come in this order, because each one looks for the entry that the one before has
 * left.
 */
#include "model/offers/transactions.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "base/number_text.h"
#include "data/root/local_data_manager.h"
#include "data/root/player_login_manager.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/player.h"
#include "framework/core/utils/crypto.h"
#include "framework/services/ports/purchases.h"
#include "model/offers/offers.h"
#include "model/player/current_player.h"
#include "net/contract/network_communicator.h"
#include "net/contract/network_response.h"
#include "services/log/glog.h"

namespace Brannick::Model {
namespace {

using enum TransactionState;

// Steps are combined as bits, so a state remembers all steps that the purchase has been through.
constexpr TransactionState operator|(TransactionState a, TransactionState b) {
  return static_cast<TransactionState>(static_cast<uint8_t>(a) | static_cast<uint8_t>(b));
}
// True if adding the step changes nothing. State 3 has step 2, since 3 | 2 is 3, but state 1
// doesn't, since 1 | 2 is 3.
constexpr bool Has(TransactionState state, TransactionState step) {
  return (state | step) == state;
}

// Turns an empty text into nullopt, so that the request can tell a missing value from a given one.
std::optional<std::string> Filled(const std::string& text) {
  return text.empty() ? std::nullopt : std::optional(text);
}

// Choice can't be deduced, so callers must name the enum. That also keeps this overload apart from
// the one for texts.
template <class Choice>
std::optional<std::string> Filled(int8_t choice) {
  const auto value = static_cast<Choice>(choice);
  return value == Choice::None ? std::nullopt : std::optional(Base::EnumText(value));
}

// Returns a copy, which stays valid when the list is changed afterwards.
std::optional<TransactionEventData> First(const std::vector<TransactionEventData>& transactions,
                                          const auto& fits) {
  const auto found = std::ranges::find_if(transactions, fits);
  return found == transactions.end() ? std::nullopt : std::optional(*found);
}

// The predicate only holds a view of the product id, so it must not outlive that text. The same
// goes for HasId.
auto IsOf(std::string_view productId, uint32_t subId) {
  return [=](const TransactionEventData& transaction) {
    return transaction.StoreId == productId && transaction.SubId == subId;
  };
}

auto HasId(std::string_view transactionId) {
  return [=](const TransactionEventData& transaction) {
    return transaction.TransactionId == transactionId;
  };
}

}  // namespace

TransactionEventRequest::TransactionEventRequest(const Net::ILogin& login,
                                                 const TransactionEventData& transaction)
    : ApiGetRequest(
          login, "/bi/logpayment/",
          {{"event_name", Filled(transaction.EventName)},
           {"bought_id", Filled(transaction.BoughtId)},
           {"product_id", Filled(transaction.ProductId)},
           {"product_name", Filled(transaction.ProductName)},
           {"currency", Filled(transaction.LocalCurrency)},
           {"localized_price", Filled(transaction.LocalPrice)},
           {"status", Filled(transaction.Status)},
           {"message", Filled(transaction.StoreMessage)},
           {"transaction_id", Filled(transaction.TransactionId)},
           {"product_price", Filled<Tables::OfferPrice>(transaction.OfferPrice)},
           {"product_type", Filled<Tables::OfferType>(transaction.OfferType)},
           {"icon_id", transaction.OfferFileId == 0 ? std::nullopt
                                                    : std::optional(transaction.OfferFileId)}}) {}

std::optional<TransactionEventData> TransactionDataStorage::TryGetWithOfferId(
    std::string_view productId, uint32_t subId) const {
  return First(_volatileData, IsOf(productId, subId));
}

std::optional<TransactionEventData> TransactionDataStorage::TryGetWithTransactionId(
    std::string_view transactionId) const {
  return First(_services.LocalData()->TransactionsEventData().Get(), HasId(transactionId));
}

void TransactionDataStorage::RemoveVolatileData(std::string_view productId, uint32_t subId) {
  std::erase_if(_volatileData, IsOf(productId, subId));
}

// `previousState` decides where the entry is now, and `transaction` already has the new state. It
// must not refer to an element of the stored lists, since they are changed while it is read.
void TransactionDataStorage::SaveTransactionProgress(const TransactionEventData& transaction,
                                                     TransactionState previousState) {
  // A new purchase has no transaction id yet, so it stays in memory.
  if (previousState == None) return _volatileData.push_back(transaction);
  // The store has answered, so the entry leaves memory whether the purchase succeeded or not.
  if (previousState == Clicked) RemoveVolatileData(transaction.StoreId, transaction.SubId);
  // A canceled purchase has no further steps to wait for and never reaches the device.
  if (Has(transaction.State, Canceled)) return;
  _services.LocalData()->TransactionsEventData().Modify([&](auto& stored) {
    // Removing the old entry first keeps one entry for each transaction id. A completed purchase
    // is removed and not added again.
    std::erase_if(stored, HasId(transaction.TransactionId));
    if (!Has(transaction.State, Complete)) stored.push_back(transaction);
  });
}

void TransactionDataCollector::SetTransaction(const OfferInstance* offer,
                                              const std::string& storeProductId) {
  if (!offer) {
    return GLog::Warning(
        "Tired to send transaction started event, but OfferInstance is null, aborting");
  }
  const auto offerTemplate = offer->Template();
  const Tables::StaticOfferEntity& row = offerTemplate->Data();
  const std::string productId = row.ProductId().value_or("");
  // Another tap on the same offer may follow one that never got an answer. Without the removal,
  // two entries would match and the lookup would return the older one.
  if (_storage.TryGetWithOfferId(storeProductId, row.SubId())) {
    GLog::Warning(
        Base::Format("Had to remove volatile transaction data to avoid any ambiguities. "
                     "ProductId: {0}, SubId: {1}",
                     productId, row.SubId()));
    _storage.RemoveVolatileData(storeProductId, row.SubId());
  }
  const uint64_t playerId = _services.DataRoot()->CurrentPlayer().Get().Id();
  // The entry starts without a step, so saving puts it in memory. BoughtId stays the same in all
  // later steps, which links the events of one attempt.
  Advance({.EventName = "product_buy",
           .BoughtId = Ostrel::Core::Utils::Crypto::GenerateMD5(
               std::to_string(playerId) + productId +
               Base::ToText(_services.ProjectedServerTime()->Now())),
           .ProductId = std::to_string(row.Id()),
           .ProductName = row.Name().value_or(""),
           .OfferPrice = static_cast<int8_t>(row.Price()),
           .OfferType = static_cast<int8_t>(row.Type()),
           .OfferFileId = row.Image(),
           .SubId = row.SubId(),
           .StoreId = storeProductId},
          Clicked);
}

// An empty FailureReason means success. Without a product or a matching entry, this only logs, and
// nothing is saved or sent.
void TransactionDataCollector::UpdateTransactionDataAfterPurchase(const DialogResult& result) {
  const bool isSuccess = result.FailureReason.empty();
  if (!result.Product) {
    return GLog::Info(
        Base::Format("Tired to send purchase event, but Product is null, aborting. Status: {0}, "
                     "message: {1}",
                     isSuccess, result.FailureReason));
  }
  const auto transaction = _storage.TryGetWithOfferId(result.ProductId, result.SubId);
  if (!transaction) {
    return GLog::Info(Base::Format(
        "Tired to send purchase event, but TransactionEventData was not initialized, aborting. "
        "Status: {0}, message: {1}",
        isSuccess, result.FailureReason));
  }
  TransactionEventData changed = *transaction;
  changed.EventName = "payment";
  changed.LocalPrice = Base::ToText(result.Product->LocalizedPrice.ToDouble());
  changed.LocalCurrency = result.Product->IsoCurrencyCode;
  // From here on the entry is found by this id, as the memory entry is dropped when the step is
  // saved.
  changed.TransactionId = result.TransactionId;
  changed.StoreMessage = result.FailureReason;
  // Leaves the icon out of this event and, since the change is saved, out of the later ones too.
  changed.OfferFileId = 0;
  changed.Status = isSuccess ? "auth" : "rejected";
  Advance(std::move(changed), isSuccess ? Bought : Canceled);
}

// Logs if there is no entry on the device, for example because the purchase was canceled or has
// already been completed.
std::optional<TransactionEventData> TransactionDataCollector::FindStored(
    std::string_view transactionId) const {
  auto transaction = _storage.TryGetWithTransactionId(transactionId);
  if (!transaction) {
    GLog::Info(
        "Tired to send transaction verification event, butTransactionEventData was not "
        "initialized, aborting");
  }
  return transaction;
}

// Any status other than exactly "ok" counts as rejected.
void TransactionDataCollector::UpdateTransactionDataAfterVerification(
    std::string_view transactionId, const std::string& status) {
  auto transaction = FindStored(transactionId);
  if (!transaction) return;
  transaction->EventName = "payment_verify";
  transaction->Status = status;
  // Keeps the store's message out of the verification event.
  transaction->StoreMessage.clear();
  Advance(*std::move(transaction), status == "ok" ? Verified : Rejected);
}

// Success removes the entry from the device, so a second call for the same transaction finds
// nothing and stops. After a failure the entry stays stored.
void TransactionDataCollector::UpdateTransactionDataSummary(bool isSuccess,
                                                            std::string_view transactionId) {
  auto transaction = FindStored(transactionId);
  if (!transaction) return;
  transaction->EventName = "payment";
  transaction->Status = isSuccess ? "accepted" : "rejected";
  Advance(*std::move(transaction), isSuccess ? Complete : Failed);
}

// Takes its own copy, so saving can change the lists freely. The old state is read first, because
// both calls below need it: one to find where the entry is, the other to see whether the step is
// new.
void TransactionDataCollector::Advance(TransactionEventData transaction, TransactionState step) {
  const TransactionState previousState = transaction.State;
  transaction.State = previousState | step;
  _storage.SaveTransactionProgress(transaction, previousState);
  SendTransactionEvent(transaction, previousState);
}

void TransactionDataCollector::SendTransactionEvent(const TransactionEventData& transaction,
                                                    TransactionState previousState) const {
  // If the same verification result arrives twice, the second one adds no new bit. The entry is
  // saved again, but no second event is sent.
  if (transaction.State == previousState) return;
  _services.NetworkCommunicatorBI()->SendRequest(
      std::make_shared<TransactionEventRequest>(*_services.LoginManager(), transaction));
}

}  // namespace Brannick::Model
