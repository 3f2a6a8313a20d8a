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

// Stores samples of one kind in a file, one in each line, and sends them in batches. Samples are
// removed from the file when the server has received them. The next run sends those that are left.
class NetworkMonitorSender final : public Base::Living {
 public:
  using SamplesStack = Net::INetworkCommunicator<Net::JsonResponse>;

  struct Settings {
    std::string Name;
    int32_t SendIntervalSeconds = 0;
    size_t SamplesLimit = 0;  // of a batch; a full one is sent before the interval ends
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

  // `sample` is a JSON array.
  void AddNewSample(std::string sample);
  // Called when the communicator has given up on a request. If it was this sender's, the samples
  // are sent again later.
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
