#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "base/callback.h"
#include "base/weak.h"
#include "framework/core/kernel/clocks.h"
#include "framework/core/threading/background_worker.h"
#include "framework/services/storage/file_storage.h"
#include "net/contract/network_communicator.h"

namespace Brannick {

// Keeps samples of one kind in a file, a line each, and sends them in batches. They leave the file
// when the server has them; what is left is sent in the next run.
class NetworkMonitorSender final : public Base::Living {
 public:
  using SamplesStack = Net::INetworkCommunicator<Net::JsonResponse>;

  struct Settings {
    std::string Name;
    int32_t SendIntervalSeconds = 0;
    size_t SamplesLimit = 0;  // of a batch; as many are sent before the interval is over
    Base::Callback<Net::RequestPointer(std::string json)> GetNetworkMonitorRequest;
  };
  struct Parts {
    std::shared_ptr<Ostrel::Vantic::FileStorage> FileStorage;
    std::shared_ptr<Ostrel::Core::ITimestampGenerator> Timestamps;
    std::shared_ptr<Ostrel::Core::Threading::IBackgroundWorker> Worker;
    SamplesStack* Communicator = nullptr;
  };

  NetworkMonitorSender(Settings settings, const Parts& parts);
  ~NetworkMonitorSender();

  // A JSON array.
  void AddNewSample(std::string sample);
  // The stack has given up a request. If it was this sender's, its samples are sent again later.
  void HandleError(const Net::INetworkRequest& request);

 private:
  class Samples;
  using Dispatcher = std::shared_ptr<Ostrel::Core::Threading::IDispatcher>;
  using Run = std::shared_ptr<Ostrel::Core::Threading::IThreadRun>;

  static void SendAll(const std::shared_ptr<Samples>& samples,
                      const Base::Weak<NetworkMonitorSender>& sender, const Dispatcher& dispatcher,
                      const Run& run);
  void Send(const std::string& json);
  void EndSending();

  const Settings _settings;
  const std::shared_ptr<Ostrel::Core::Threading::IBackgroundWorker> _worker;
  SamplesStack* const _communicator;
  const std::shared_ptr<Samples> _samples;  // shared with the jobs, which may outlive the run
  std::weak_ptr<const Net::INetworkRequest> _request;
  Run _run;
};

}  // namespace Brannick
