#pragma once

#include <atomic>
#include <memory>
#include <optional>
#include <string>

#include "app/contract/forward.h"
#include "base/weak.h"
#include "framework/core/threading/background_worker.h"
#include "framework/services/storage/file_storage.h"
#include "net/requests/diagnostic_requests.h"

namespace Brannick {

// Sends the stored reports to the game server, one after another, and deletes what has arrived.
// What fails stays on the device and is tried again.
class ErrorSender final : public Base::Living {
 public:
  using Communicator = Net::INetworkCommunicator<Net::EmptyResponse>;

  ErrorSender(std::shared_ptr<Ostrel::Vantic::FileStorage> fileStorage, int32_t checkDelaySeconds,
              Ostrel::Core::Threading::IBackgroundWorker& worker);
  ~ErrorSender();

  // Also for the reports of testers.
  void SetCommunicator(Communicator* communicator) { _communicator = communicator; }
  // The stack has given up a request.
  void HandleError();
  bool IsSending() const { return _state->IsSending; }

 private:
  // Shared with the job, which may outlive the run.
  struct State {
    std::shared_ptr<Ostrel::Vantic::FileStorage> FileStorage;
    int32_t CheckDelayMilliseconds = 1000;
    std::atomic<bool> IsSending = false;
  };
  struct Report {
    std::string Path;
    Net::ErrorInfo Info;
  };
  using Dispatcher = std::shared_ptr<Ostrel::Core::Threading::IDispatcher>;
  using Run = std::shared_ptr<Ostrel::Core::Threading::IThreadRun>;

  static void SendAll(const std::shared_ptr<State>& state, const Base::Weak<ErrorSender>& sender,
                      const Dispatcher& dispatcher, const Run& run);
  static std::optional<Report> TryGetLogData(State& state);
  void Send(const Report& report);

  const std::shared_ptr<State> _state;
  Communicator* _communicator = nullptr;
  Run _run;
};

}  // namespace Brannick
