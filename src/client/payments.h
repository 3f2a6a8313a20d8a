#pragma once

#include "framework/services/ports/device_purchases.h"
#include "server/payment.h"

namespace Client {

// Lets the built-in server check payments with this device's store.
inline Brannick::Server::CheckPayment CheckWithStore() {
  return [tokens = Ostrel::Vantic::Ports::DevicePurchases::Tokens()](
             const Brannick::Server::Payment& payment) {
    return tokens.Read({payment.Order, payment.Product}, payment.Token);
  };
}

}  // namespace Client
