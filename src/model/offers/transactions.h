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

// Reports one step of a purchase. The answer is empty, and nobody waits for it. The request is
// defined here because the layer of the other requests doesn't know TransactionEventData.
struct TransactionEventRequest final : Net::ApiGetRequest {
  TransactionEventRequest(const Net::ILogin& login, const TransactionEventData& transaction);
};

// Stores unfinished purchases: in memory until the platform's store has accepted them, and then on
// the device until the server has completed them.
class TransactionDataStorage final {
 public:
  explicit TransactionDataStorage(ServiceLocator& services) : _services(services) {}

  // The product id and the sub id together identify an offer.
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

// Tracks each purchase from the tap on the offer to the server's final answer, and reports every
// step to the server.
class TransactionDataCollector final {
 public:
  using DialogResult = Ostrel::Vantic::Payments::VanticStore::DialogResult;

  explicit TransactionDataCollector(ServiceLocator& services)
      : _services(services), _storage(services) {}

  // Called when the player wants to buy an offer. The offer may be null.
  void SetTransaction(const OfferInstance* offer, const std::string& storeProductId);
  void UpdateTransactionDataAfterPurchase(const DialogResult& result);
  // `status` comes from the server: "ok" or "error".
  void UpdateTransactionDataAfterVerification(std::string_view transactionId,
                                              const std::string& status);
  void UpdateTransactionDataSummary(bool isSuccess, std::string_view transactionId);

 private:
  std::optional<TransactionEventData> FindStored(std::string_view transactionId) const;
  // Adds a step to the purchase, stores it and reports it.
  void Advance(TransactionEventData transaction, TransactionState step);
  // Does nothing if the state hasn't changed.
  void SendTransactionEvent(const TransactionEventData& transaction,
                            TransactionState previousState) const;

  ServiceLocator& _services;
  TransactionDataStorage _storage;
};

}  // namespace Brannick::Model
