#pragma once

#include "net/requests/api_request.h"

namespace Brannick::Net {

// Takes something from the player for good. He waits for it, and then he sees what it has brought
// before he can press anything again.
class PaymentRequest : public ApiGetRequest {
 protected:
  PaymentRequest(const ILogin& login, std::string endpoint, const ParameterList& parameters = {})
      : ApiGetRequest(login, std::move(endpoint), parameters, Blocking::Yes) {}
};

}  // namespace Brannick::Net
