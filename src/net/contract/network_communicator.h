#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "base/callback.h"
#include "net/contract/network_request.h"
#include "net/contract/network_response.h"

namespace Brannick::Net {

struct DownloadProgress {
  bool Completed = false;
  int64_t DownloadedBytes = 0;
  int64_t TotalBytesToDownload = 0;
  int32_t Pct = 0;

  std::string ToString() const;
};

// The top of a stack of layers that sends requests. For the main thread only. Failures are reported
// to the stack's own handler, not to the sender of the request.
template <class Response>
class INetworkCommunicator {
 public:
  struct Callbacks {
    // Called on the main thread. The response is null if the server's answer has another type.
    Base::Callback<void(const std::shared_ptr<Response>&)> ResponseReceived = {};
    // DebugData and OnProgress may be called on any thread.
    Base::Callback<void(std::string_view)> DebugData = {};
    Base::Callback<void(const DownloadProgress&)> OnProgress = {};
  };

  virtual ~INetworkCommunicator() = default;

  virtual void SendRequest(RequestPointer request, Callbacks callbacks) = 0;
  void SendRequest(RequestPointer request) { SendRequest(std::move(request), {}); }
  // Returns the next layer down, or null if the class gives no access to it.
  virtual INetworkCommunicator* Parent() { return nullptr; }
  virtual bool IsWaitingForResponse() const = 0;
};

}  // namespace Brannick::Net
