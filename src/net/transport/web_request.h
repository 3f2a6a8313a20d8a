#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/callback.h"
#include "net/contract/network_communicator.h"
#include "net/contract/network_request.h"

namespace Ostrel::Core::Threading {
class IThreadRun;
}

namespace Brannick::Net {

// One request as it is sent to a server.
struct WebRequest {
  std::string Url;
  RequestPointer Request;
  int32_t TimeoutMilliseconds = 0;
  Base::Callback<void(const DownloadProgress&)> OnProgress;
};

struct WebAnswer {
  int StatusCode = 0;
  std::vector<uint8_t> Body;
  std::string Headers;  // one header per line
};

// Sends requests on the calling thread.
class INetworkRequestFactory {
 public:
  virtual ~INetworkRequestFactory() = default;
  // Raises a NetworkRequestException if the exchange fails or the server refuses the request.
  // Returns soon after `run` has been shut down.
  virtual WebAnswer Send(const WebRequest& request, Ostrel::Core::Threading::IThreadRun& run) = 0;
};

}  // namespace Brannick::Net
