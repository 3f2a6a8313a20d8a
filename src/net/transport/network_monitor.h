#pragma once

#include <cstdint>
#include <optional>

#include "net/contract/network_request.h"
#include "net/transport/network_exception.h"

namespace Brannick::Net {

struct NetworkMonitorInput {
  RequestPointer Request;
  int32_t DataSize = 0;
  std::optional<int> StatusCode;
  int32_t ResponseTimeMs = 0;
  NetworkMonitorErrorStatus ErrorStatus = NetworkMonitorErrorStatus::None;
};

// Collects data about the quality of the connection. Called on the main thread.
class INetworkMonitor {
 public:
  virtual ~INetworkMonitor() = default;
  virtual void NotifyNewRequestAdded(const INetworkRequest& request, int32_t requestsAhead) = 0;
  virtual void OnRequestReceived(const NetworkMonitorInput& input) = 0;
  virtual void OnRequestError(const NetworkMonitorInput& input) = 0;
};

// Keeps the player from acting while a request is on its way. May be called from any thread.
class INetworkRequestQueueBlocker {
 public:
  virtual ~INetworkRequestQueueBlocker() = default;
  // Blocking twice for one request is the same as once.
  virtual void Block(const INetworkRequest& request) = 0;
  virtual void Unblock(const INetworkRequest& request) = 0;
  virtual bool IsBlocking() const = 0;
};

}  // namespace Brannick::Net
