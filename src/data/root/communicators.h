#pragma once

#include <memory>

#include "app/contract/forward.h"
#include "app/contract/game_response.h"
#include "base/callback.h"
#include "framework/core/kernel/call_delayer.h"
#include "net/contract/network_communicator.h"
#include "net/transport/network_communicator.h"

namespace Brannick::Data {

// Builds the stacks through which the game talks to its servers. Each stack has its own timeouts,
// retries, handling of failures and log tag.
class NetworkCommunicatorBuilder {
 public:
  struct Parts {
    std::shared_ptr<Ostrel::Core::ICallDelayer> CallDelayer;
    std::shared_ptr<Net::INetworkRequestFactory> RequestFactory;
    Net::INetworkRequestQueueBlocker* QueueBlocker = nullptr;  // may be null
    // Returns whether the game may be notified of the new tables. It may not if an alert stops the
    // game, for example because the servers are closed.
    Base::Callback<bool(const std::vector<DataUpdatedNotification>&)> HandleAlerts;
  };
  using Failure = Net::RetryingNetworkCommunicator::Failure;

  NetworkCommunicatorBuilder(ServiceLocator& services, Parts parts)
      : _services(services), _parts(std::move(parts)) {}

  // For the game server. If a request fails for good, the game restarts.
  std::unique_ptr<Net::INetworkCommunicator<FlatBuffersNetworkResponse>>
  CreateNetworkCommunicator();
  // For static data. If a request fails for good, the game restarts. If the failure is critical,
  // the client also switches to another address.
  std::unique_ptr<Net::INetworkCommunicator<FlatBuffersNetworkResponse>>
  CreateStaticDataCommunicator();

  // The next three communicators drop a request that fails for good. If they have an `onFailure`
  // parameter, they call it for each dropped request.
  std::unique_ptr<Net::INetworkCommunicator<Net::JsonResponse>> CreateMonitoringNetworkCommunicator(
      Base::Callback<void(const Failure&)> onFailure);
  std::unique_ptr<Net::INetworkCommunicator<Net::EmptyResponse>> CreateNetworkCommunicatorBI();
  std::unique_ptr<Net::INetworkCommunicator<Net::EmptyResponse>> CreateErrorLogNetworkCommunicator(
      Base::Callback<void(const Failure&)> onFailure);

  // For downloads of assets, of which several can run at once.
  std::unique_ptr<Net::INetworkCommunicator<Net::BytesResponse>> CreateAssetsNetworkCommunicator(
      Base::Callback<void(const Failure&, bool isCritical)> onFailure);

 private:
  struct Stack;

  std::unique_ptr<Net::RetryingNetworkCommunicator> CreateRetrying(Stack stack);
  std::unique_ptr<Net::AnyCommunicator> CreateQueued(Stack stack);
  // For reports, which nobody waits for.
  Stack CreateReportStack(std::string tag, std::unique_ptr<Net::IDataParser> parser);
  std::unique_ptr<Net::IDataParser> CreateGameParser(const std::string& tag, bool isStaticData);
  void ReloadAfter(const Failure& failure, Ostrel::Core::IOstrelLogger& logger, bool isStaticData);

  ServiceLocator& _services;
  const Parts _parts;
};

}  // namespace Brannick::Data
