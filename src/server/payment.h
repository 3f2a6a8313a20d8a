#pragma once

#include <functional>
#include <optional>
#include <string>

namespace Brannick::Server {

// A purchase in the platform's store, as a client tells of it.
struct Payment {
  std::string Order;
  std::string Product;
  std::string Token;
};

// Asks that store what was paid for: the offer's sub id. Nothing for what it never sold.
using CheckPayment = std::function<std::optional<std::string>(const Payment& payment)>;

}  // namespace Brannick::Server
