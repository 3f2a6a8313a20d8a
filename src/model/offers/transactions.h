#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/contract/forward.h"
#include "data/root/local_data_types.h"
#include "framework/services/store/vantic_store.h"
#include "net/requests/api_request.h"

namespace Brannick::Model {

class OfferInstance;
using Data::TransactionEventData;
using Data::TransactionState;

// Tells one step of a purchase. Nobody waits for the answer, which is empty. It stands here because
// the layer of the other requests doesn't know the record.
struct TransactionEventRequest final : Net::ApiGetRequest {
  TransactionEventRequest(const Net::ILogin& login, const TransactionEventData& transaction);
};

// The purchases on their way: in memory until the platform's store has accepted them, and then on
// the device until the server has completed them.
class TransactionDataStorage final {
 public:
  explicit TransactionDataStorage(ServiceLocator& services) : _services(services) {}

  // The offer's product and sub id together name it.
  std::optional<TransactionEventData> TryGetWithOfferId(std::string_view productId,
                                                        uint32_t subId) const;
  std::optional<TransactionEventData> TryGetWithTransactionId(std::string_view transactionId) const;
  void RemoveVolatileData(std::string_view productId, uint32_t subId);
  void SaveTransactionProgress(const TransactionEventData& transaction,
                               TransactionState previousState);

 private:
  ServiceLocator& _services;
  std::vector<TransactionEventData> _volatileData;
};

// Follows each purchase from the tap on the offer to the server's last word, and tells the server
// of every step.
class TransactionDataCollector final {
 public:
  using DialogResult = Ostrel::Vantic::Payments::VanticStore::DialogResult;

  explicit TransactionDataCollector(ServiceLocator& services)
      : _services(services), _storage(services) {}

  // The player wants to buy the offer, which may be null.
  void SetTransaction(const OfferInstance* offer, const std::string& storeProductId);
  void UpdateTransactionDataAfterPurchase(const DialogResult& result);
  // What the server says: "ok" or "error".
  void UpdateTransactionDataAfterVerification(std::string_view transactionId,
                                              const std::string& status);
  void UpdateTransactionDataSummary(bool isSuccess, std::string_view transactionId);

 private:
  std::optional<TransactionEventData> FindVerified(std::string_view transactionId) const;
  // Keeps the purchase with one more step.
  void Advance(TransactionEventData transaction, TransactionState step);
  // Unless it had taken all its steps before.
  void SendTransactionEvent(const TransactionEventData& transaction,
                            TransactionState previousState) const;

  ServiceLocator& _services;
  TransactionDataStorage _storage;
};

}  // namespace Brannick::Model
