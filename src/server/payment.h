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

// Asks the store what was paid for, and returns the sub id of the offer. Returns nothing if the
// store hasn't sold it.
using CheckPayment = std::function<std::optional<std::string>(const Payment& payment)>;

}  // namespace Brannick::Server
