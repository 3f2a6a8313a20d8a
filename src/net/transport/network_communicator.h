#pragma once

#include <atomic>
#include <deque>
#include <exception>
#include <memory>
#include <string>
#include <vector>

#include "base/callback.h"
#include "base/weak.h"
#include "framework/core/kernel/call_delayer.h"
#include "framework/core/threading/background_worker.h"
#include "framework/core/threading/timestamp_provider.h"
#include "net/answers/data_receiver.h"
#include "net/contract/network_communicator.h"
#include "net/transport/dynamic_timeout.h"
#include "net/transport/network_monitor.h"
#include "net/transport/request_debugger.h"
#include "net/transport/web_request.h"

// The layers that handle requests, the lowest first: NetworkCommunicator sends them,
// RetryingNetworkCommunicator repeats failed ones, and QueuedNetworkCommunicator keeps their order.
// These three pass on responses of any type. TypedCommunicator converts each response to the type
// that the caller expects. All of them are for the main thread only.
namespace Brannick::Net {

using AnyCommunicator = INetworkCommunicator<INetworkResponse>;
using Ostrel::Core::IOstrelLogger;

// Sends each request in a job of its own, and handles the answer on the main thread. The caller
// decides what happens after a failure.
class NetworkCommunicator final : public Base::Living {
 public:
  using Callbacks = AnyCommunicator::Callbacks;
  using Failed = Base::Callback<void(const std::exception_ptr&)>;

  struct Parts {
    // Called for each request. Raises an exception if there is no address.
    Base::Callback<std::string(const INetworkRequest&)> ApiUrl;
    std::shared_ptr<const Net::DataReceiver> DataReceiver;
    std::shared_ptr<INetworkRequestFactory> RequestFactory;
    std::shared_ptr<Ostrel::Core::Threading::IBackgroundWorker> BackgroundWorker;
    std::shared_ptr<IOstrelLogger> Logger;
    std::shared_ptr<NetworkDynamicTimeout> Timeout;
    // All following members may be null.
    Base::Callback<bool()> RefusesPages = nullptr;  // whether web pages count as failures
    INetworkMonitor* NetworkMonitor = nullptr;
    INetworkRequestQueueBlocker* QueueBlocker = nullptr;
    Ostrel::Core::Utils::ITimestampProvider* ServerTime = nullptr;
    const std::atomic<int32_t>* DelayMilliseconds = nullptr;  // one of the delays in this class
    std::shared_ptr<NetworkCommunicatorDebugger> Debugger = nullptr;
  };

  explicit NetworkCommunicator(Parts parts) : _parts(std::move(parts)) {}

  // Calls either ResponseReceived or `onFailed`, but neither if the application shuts down
  // meanwhile or if game code throws while it handles new data. After a failure, a blocking request
  // still blocks input, so the caller must send it again or call OnRequestFinished.
  void SendRequest(const RequestPointer& request, Callbacks callbacks, Failed onFailed);
  // These two functions do nothing if the request doesn't block input.
  void BlockInput(const INetworkRequest& request) const;
  void OnRequestFinished(const INetworkRequest& request) const;
  bool IsWaitingForResponse() const { return *_exchangesOnTheWire > 0; }

  // Delays that developers can set, before each request to the game's servers and each download of
  // assets.
  static inline std::atomic<int32_t> RequestsDelayMilliseconds = 0;
  static inline std::atomic<int32_t> AssetsDelayMilliseconds = 0;

 private:
  struct Exchange;
  class Job;

  std::string GetFullUrl(const INetworkRequest& request) const;
  void OnAnswer(Exchange& exchange, WebAnswer& answer);
  void OnFailure(Exchange& exchange, const std::exception_ptr& exception);

  const Parts _parts;
  const std::shared_ptr<std::atomic<int>> _exchangesOnTheWire =
      std::make_shared<std::atomic<int>>(0);
};

// Repeats failed requests. The delays before the retries are in RetriesDelays.
class RetryingNetworkCommunicator final : public AnyCommunicator, public Base::Living {
 public:
  struct Failure {
    RequestPointer Request;
    std::exception_ptr Exception;
    int32_t RetryNumber = 0;  // number of the next retry, starting with 1
  };
  struct Parts {
    std::unique_ptr<NetworkCommunicator> Sender;
    std::shared_ptr<Ostrel::Core::ICallDelayer> CallDelayer;
    std::vector<int32_t> RetriesDelays;  // in milliseconds
    std::shared_ptr<IOstrelLogger> Logger;
    Base::Callback<void(const Failure&)> OnRetry;
    // Called when there are no retries left. The sender of the request isn't notified.
    Base::Callback<void(const Failure&)> OnFinalFailure;
    std::shared_ptr<NetworkCommunicatorDebugger> Debugger = nullptr;  // may be null
  };

  explicit RetryingNetworkCommunicator(Parts parts) : _parts(std::move(parts)) {}

  void SendRequest(RequestPointer request, Callbacks callbacks) override;
  bool IsWaitingForResponse() const override { return _parts.Sender->IsWaitingForResponse(); }

 private:
  struct Attempt;

  void Send(const std::shared_ptr<Attempt>& attempt, Callbacks callbacks);
  bool MustAskAgain(Attempt& attempt, const INetworkResponse& response) const;
  void Retry(const std::shared_ptr<Attempt>& attempt, int32_t delay);
  void OnParentException(const std::shared_ptr<Attempt>& attempt,
                         const std::exception_ptr& exception);
  bool MayRetry(const Failure& failure, const Callbacks& callbacks) const;

  const Parts _parts;
};

// Sends one request at a time through another communicator, in the order in which they came. A
// request is finished when its ResponseReceived callback is destroyed, whether it was called or
// not.
class QueuedNetworkCommunicator final : public AnyCommunicator, public Base::Living {
 public:
  struct Parts {
    std::unique_ptr<AnyCommunicator> Parent;
    std::shared_ptr<Ostrel::Core::Threading::IMainThreadChecker> MainThreadChecker;
    std::shared_ptr<IOstrelLogger> Logger;
    // All following members may be null.
    INetworkMonitor* NetworkMonitor = nullptr;
    INetworkRequestQueueBlocker* QueueBlocker = nullptr;
    std::shared_ptr<NetworkCommunicatorDebugger> Debugger = nullptr;
  };

  explicit QueuedNetworkCommunicator(Parts parts) : _parts(std::move(parts)) {}

  void SendRequest(RequestPointer request, Callbacks callbacks) override;
  AnyCommunicator* Parent() override { return _parts.Parent.get(); }
  bool IsWaitingForResponse() const override { return _parts.Parent->IsWaitingForResponse(); }

 private:
  static constexpr size_t kQueueLengthWarningThreshold = 15;
  static constexpr size_t kQueueLengthErrorThreshold = 30;

  struct NetworkRequestQueueEntry {
    RequestPointer Request;
    Callbacks Caller;
  };

  void EnqueueRequest(NetworkRequestQueueEntry entry);
  void DequeueNextRequest();
  std::shared_ptr<void> MarkRequestInFlight();

  const Parts _parts;
  std::deque<NetworkRequestQueueEntry> _requestsQueue;
  bool _waitingForResponse = false;
};

// Converts the responses of a stack of communicators to the type that the stack's users expect.
// Responses of other types become null.
template <class Response>
class TypedCommunicator final : public INetworkCommunicator<Response> {
 public:
  using Callbacks = typename INetworkCommunicator<Response>::Callbacks;

  explicit TypedCommunicator(std::unique_ptr<AnyCommunicator> stack) : _stack(std::move(stack)) {}

  void SendRequest(RequestPointer request, Callbacks callbacks) override {
    AnyCommunicator::Callbacks any{.DebugData = std::move(callbacks.DebugData),
                                   .OnProgress = std::move(callbacks.OnProgress)};
    any.ResponseReceived =
        [receive = std::move(callbacks.ResponseReceived)](const ResponsePointer& response) {
          if (receive) receive(std::dynamic_pointer_cast<Response>(response));
        };
    _stack->SendRequest(std::move(request), std::move(any));
  }
  bool IsWaitingForResponse() const override { return _stack->IsWaitingForResponse(); }

 private:
  const std::unique_ptr<AnyCommunicator> _stack;
};

}  // namespace Brannick::Net
