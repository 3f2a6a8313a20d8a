#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Ostrel::Vantic::Payments {

// What a receipt of the platform's store tells. Neither of these texts may get into a log: whoever
// has them can claim the purchase.
struct Receipt {
  // What the game server verifies; JSON.
  std::string TransactionData;
  // What the platform has signed, and its signature.
  std::string SignedData;
  std::string Signature;
  // The text that was handed over when the product was bought.
  std::string DeveloperPayload;
};

// Nothing when the text is no receipt.
std::optional<Receipt> ReadReceipt(std::string_view text);

}  // namespace Ostrel::Vantic::Payments
