#pragma once

#include <cstdint>
#include <string>

namespace Ostrel::Vantic::Payments {

// A purchase that the game server has confirmed.
struct PurchasedProduct {
  std::string TransactionId;
  std::string ProductId;
  uint32_t SubId = 0;  // id of the offer, because several offers can share one product
  float Price = 0;     // in the server's currency
};

}  // namespace Ostrel::Vantic::Payments
