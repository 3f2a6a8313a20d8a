#pragma once

#include "net/transport/web_request.h"

namespace Brannick::Net {

// Exchanges over HTTP. Without the net, which developers can have, every answer is empty.
class WebClientRequestFactory final : public INetworkRequestFactory {
 public:
  explicit WebClientRequestFactory(bool isOffline) : _isOffline(isOffline) {}

  bool IsOffline() const { return _isOffline; }
  WebAnswer Send(const WebRequest& request, Ostrel::Core::Threading::IThreadRun& run) override;

 private:
  const bool _isOffline;
};

}  // namespace Brannick::Net
