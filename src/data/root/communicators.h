#pragma once

#include <memory>

#include "app/contract/forward.h"
#include "app/contract/game_response.h"
#include "base/callback.h"
#include "framework/core/kernel/call_delayer.h"
#include "net/contract/network_communicator.h"
#include "net/transport/network_communicator.h"

namespace Brannick::Data {

// Builds the stacks through which the game talks to its servers. Each waits, repeats and gives up
// in its own way, and has its own tag in the log.
class NetworkCommunicatorBuilder {
 public:
  struct Parts {
    std::shared_ptr<Ostrel::Core::ICallDelayer> CallDelayer;
    std::shared_ptr<Net::INetworkRequestFactory> RequestFactory;
    Net::INetworkRequestQueueBlocker* QueueBlocker = nullptr;  // may be null
    // Whether an answer may be shown to the game. One that stops it, such as the news that the
    // servers are closed, takes its own way.
    Base::Callback<bool(const std::vector<DataUpdatedNotification>&)> HandleAlerts;
  };
  using Failure = Net::RetryingNetworkCommunicator::Failure;

  NetworkCommunicatorBuilder(ServiceLocator& services, Parts parts)
      : _services(services), _parts(std::move(parts)) {}

  // The game server. What fails for good restarts the game.
  std::unique_ptr<Net::INetworkCommunicator<FlatBuffersNetworkResponse>>
  CreateNetworkCommunicator();
  // The same for the files of static data; another address is tried after the restart.
  std::unique_ptr<Net::INetworkCommunicator<FlatBuffersNetworkResponse>>
  CreateStaticDataCommunicator();

  // These lose what fails; some tell of it.
  std::unique_ptr<Net::INetworkCommunicator<Net::JsonResponse>> CreateMonitoringNetworkCommunicator(
      Base::Callback<void(const Failure&)> onFailure);
  std::unique_ptr<Net::INetworkCommunicator<Net::EmptyResponse>> CreateNetworkCommunicatorBI();
  std::unique_ptr<Net::INetworkCommunicator<Net::EmptyResponse>> CreateErrorLogNetworkCommunicator(
      Base::Callback<void(const Failure&)> onFailure);

  // Several downloads at once.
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
