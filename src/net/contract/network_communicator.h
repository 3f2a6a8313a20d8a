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

// The entry of a stack of layers that sends requests. For the main thread only. What fails goes to
// the stack's own handler, not to the caller.
template <class Response>
class INetworkCommunicator {
 public:
  struct Callbacks {
    // On the main thread; null when the server answered something else.
    Base::Callback<void(const std::shared_ptr<Response>&)> ResponseReceived = {};
    // On any thread.
    Base::Callback<void(std::string_view)> DebugData = {};
    Base::Callback<void(const DownloadProgress&)> OnProgress = {};
  };

  virtual ~INetworkCommunicator() = default;

  virtual void SendRequest(RequestPointer request, Callbacks callbacks) = 0;
  void SendRequest(RequestPointer request) { SendRequest(std::move(request), {}); }
  // The next layer down; null for the lowest one.
  virtual INetworkCommunicator* Parent() { return nullptr; }
  virtual bool IsWaitingForResponse() const = 0;
};

}  // namespace Brannick::Net
