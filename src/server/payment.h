#pragma once

#include <functional>
#include <optional>
#include <string>

namespace Brannick::Server {

// A purchase in the platform's store, as a client reports it.
struct Payment {
  std::string Order;
  std::string Product;
  std::string Token;
};

// Asks the store what was paid for. Returns the offer's sub id, which distinguishes offers with the
// same product, or nothing if the store hasn't made this sale.
using CheckPayment = std::function<std::optional<std::string>(const Payment& payment)>;

}  // namespace Brannick::Server
