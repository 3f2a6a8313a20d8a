#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Ostrel::Vantic::Payments {

// The content of a receipt from the platform's store. None of these strings may be logged, because
// anybody who has them can claim the purchase.
struct Receipt {
  // The JSON text that the game server verifies.
  std::string TransactionData;
  // The data that the platform has signed, and the signature.
  std::string SignedData;
  std::string Signature;
  // The payload that was passed to IPurchases::Buy.
  std::string DeveloperPayload;
};

// Returns nullopt if the text isn't a valid receipt.
std::optional<Receipt> ReadReceipt(std::string_view text);

}  // namespace Ostrel::Vantic::Payments
