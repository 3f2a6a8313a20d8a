#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "app/contract/forward.h"
#include "base/callback.h"
#include "base/weak.h"
#include "framework/core/log/logger.h"
#include "net/transport/network_monitor.h"
#include "services/reports/network_monitor_sender.h"

namespace Brannick {

// Reports to the server how well the game can reach it, with a sample for each request that has
// ended. Samples of failed and slow requests are sent separately from the others. After failures,
// this tests whether another page can be reached.
class NetworkMonitor final : public Net::INetworkMonitor, public Base::Living {
 public:
  struct Parts {
    std::shared_ptr<Ostrel::Core::IOstrelLogger> Logger;
    std::shared_ptr<Ostrel::Core::ITimestampGenerator> Timestamps;
    NetworkMonitorSender::SamplesStack* Communicator = nullptr;
    std::string AvailableUrl;  // page that a test requests; if empty, there are no tests
  };

  NetworkMonitor(ServiceLocator& services, const Parts& parts);

  void NotifyNewRequestAdded(const Net::INetworkRequest& request, int32_t requestsAhead) override;
  void OnRequestReceived(const Net::NetworkMonitorInput& input) override;
  void OnRequestError(const Net::NetworkMonitorInput& input) override;
  // Called when the communicator has given up sending samples.
  void HandleError(const Net::INetworkRequest& request);

 private:
  // The server expects a sample as an array of its values, without names.
  struct NetworkMonitorSample;

  NetworkMonitorSample MakeSample(const Net::NetworkMonitorInput& input);
  void Add(const NetworkMonitorSample& sample, bool isSlow);
  void AddFailed(NetworkMonitorSample sample);
  void StartTest();
  void OnTested(std::optional<int32_t> ping);
  const std::string& LocalAddress();

  ServiceLocator& _services;
  const std::shared_ptr<Ostrel::Core::IOstrelLogger> _logger;
  const std::shared_ptr<Ostrel::Core::ITimestampGenerator> _timestamps;
  const std::string _availableUrl;
  NetworkMonitorSender _slowSamples;
  NetworkMonitorSender _fastSamples;
  std::unordered_map<const Net::INetworkRequest*, int32_t> _queueCount;
  std::vector<Base::Callback<void()>> _waitingForTest;
  bool _isTesting = false;
  double _lastAvailableUrlPingTime = 0;  // in seconds since startup
  int32_t _availableUrlPing = 0;         // in milliseconds
  std::string _localAddress;
  double _nextAddressLookup = 0;
};

}  // namespace Brannick
