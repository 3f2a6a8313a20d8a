/*
 * Unpacks a store receipt, which is JSON nested in JSON, and builds from it the text that the
 * server verifies. Each layer is parsed from a string field of the layer around it. A JSON error
 * in any layer makes the whole receipt unreadable.
 */
#include "framework/services/store/receipt.h"

#include <array>

#include "base/json.h"

namespace Ostrel::Vantic::Payments {
namespace {

// The JSON text of a receipt contains other JSON texts as strings.
struct VanticReceipt {
  std::string Payload;
  RECORD(Payload);
};

struct Payload {
  std::string Data;
  std::string Signature;
  RECORD(Data, Signature);
  // In the receipt, Data is called "json" and Signature is called "signature".
  static constexpr auto JsonNames() {
    return std::to_array<std::string_view>({"json", "signature"});
  }
};

struct AndroidSignedDataResponse {
  std::string purchaseToken;
  std::string orderId;
  std::string productId;
  int64_t purchaseTime = 0;  // milliseconds
  std::string developerPayload;
  RECORD(purchaseToken, orderId, productId, purchaseTime, developerPayload);
};

struct AndroidPurchaseVerificationObject {
  std::string orderId;
  std::string productId;
  int64_t purchaseTime = 0;
  std::string signature;
  std::string purchaseToken;
  RECORD(orderId, productId, purchaseTime, signature, purchaseToken);
};

}  // namespace

std::optional<Receipt> ReadReceipt(std::string_view text) {
  try {
    const auto payload = Base::FromJson<Payload>(Base::FromJson<VanticReceipt>(text).Payload);
    const auto data = Base::FromJson<AndroidSignedDataResponse>(payload.Data);
    // The signature comes from the layer around the signed data, and the other fields come from
    // the signed data itself. SignedData keeps that text exactly as received, because a signature
    // matches only the bytes that were signed, and writing the parsed fields again could change
    // them.
    return Receipt{.TransactionData = Base::ToJson(
                       AndroidPurchaseVerificationObject{.orderId = data.orderId,
                                                         .productId = data.productId,
                                                         .purchaseTime = data.purchaseTime,
                                                         .signature = payload.Signature,
                                                         .purchaseToken = data.purchaseToken}),
                   .SignedData = payload.Data,
                   .Signature = payload.Signature,
                   .DeveloperPayload = data.developerPayload};
  } catch (const Base::JsonError&) {
    return std::nullopt;
  }
}

}  // namespace Ostrel::Vantic::Payments
