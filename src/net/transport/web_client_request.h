#pragma once

#include <atomic>

#include "net/transport/web_request.h"

namespace Brannick::Net {

// Sends requests over HTTP. Developers can turn the network off, and then every answer is empty.
class WebClientRequestFactory final : public INetworkRequestFactory {
 public:
  explicit WebClientRequestFactory(bool isOffline) : _isOffline(isOffline) {}

  bool IsOffline() const { return _isOffline; }
  void SetOffline(bool isOffline) { _isOffline = isOffline; }
  WebAnswer Send(const WebRequest& request, Ostrel::Core::Threading::IThreadRun& run) override;

 private:
  std::atomic<bool> _isOffline;  // atomic, since background jobs read it
};

}  // namespace Brannick::Net
