#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "app/contract/forward.h"
#include "base/callback.h"
#include "base/weak.h"
#include "framework/core/threading/background_worker.h"
#include "framework/services/storage/file_storage.h"
#include "net/requests/diagnostic_requests.h"

namespace Brannick {

// Sends the stored reports to the game server, one after the other, and deletes those that have
// arrived. Those that fail stay on the device and are tried again.
class ErrorSender final : public Base::Living {
 public:
  using Communicator = Net::INetworkCommunicator<Net::EmptyResponse>;

  ErrorSender(std::shared_ptr<Ostrel::Vantic::FileStorage> fileStorage, int32_t checkDelaySeconds,
              Ostrel::Core::Threading::IBackgroundWorker& worker);
  ~ErrorSender();

  // The sender of the current run, or null if there is none yet.
  static ErrorSender* Current();

  void SetCommunicator(Communicator* communicator) { _communicator = communicator; }
  // Sends another request in the same way, such as a tester's report. `ended` receives whether it
  // has arrived.
  void Send(Net::RequestPointer request, Base::Callback<void(bool hasArrived)> ended);
  // Called when the communicator has given up on a request.
  void HandleError(const Net::INetworkRequest& request);
  bool IsSending() const { return _state->IsSending; }

 private:
  // Shared with the job, which may outlive the run.
  struct State {
    std::shared_ptr<Ostrel::Vantic::FileStorage> FileStorage;
    int32_t CheckDelayMilliseconds = 1000;
    std::atomic<bool> IsSending = false;
    // Set if a report can't be deleted. It would be sent again and again, so this run stops
    // sending.
    std::atomic<bool> IsStuck = false;
    std::set<std::string> Tried;  // only used by the job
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
  static void Remove(State& state, const std::string& path);
  static void EndSending(State& state, const Run& run);
  void EndOther(const Net::INetworkRequest& request, bool hasArrived);

  const std::shared_ptr<State> _state;
  Communicator* _communicator = nullptr;
  std::weak_ptr<const Net::INetworkRequest> _request;  // the request with a stored report
  std::map<const Net::INetworkRequest*, Base::Callback<void(bool)>> _others;
  Run _run;
};

}  // namespace Brannick
