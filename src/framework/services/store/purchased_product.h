#pragma once

#include <cstdint>
#include <string>

namespace Ostrel::Vantic::Payments {

// A purchase that the game server has confirmed.
struct PurchasedProduct {
  std::string TransactionId;
  std::string ProductId;
  uint32_t SubId = 0;  // of the offer: several of them share one product
  float Price = 0;     // in the currency in which the server counts
};

}  // namespace Ostrel::Vantic::Payments
