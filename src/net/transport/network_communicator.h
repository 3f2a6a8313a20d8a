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

// The layers of which a stack consists, the lowest first: one sends, one sends again what failed,
// one keeps the order. They pass every kind of answer; TypedCommunicator hands out the one that the
// stack's users expect. All are for the main thread.
namespace Brannick::Net {

using AnyCommunicator = INetworkCommunicator<INetworkResponse>;
using Ostrel::Core::IOstrelLogger;

// Sends requests, each by a job of its own, and hands the answer to the main thread. What comes
// after a failure is the caller's business.
class NetworkCommunicator final : public Base::Living {
 public:
  using Callbacks = AnyCommunicator::Callbacks;
  using Failed = Base::Callback<void(const std::exception_ptr&)>;

  struct Parts {
    // Asked for each request; raises when there is none.
    Base::Callback<std::string(const INetworkRequest&)> ApiUrl;
    std::shared_ptr<const Net::DataReceiver> DataReceiver;
    std::shared_ptr<INetworkRequestFactory> RequestFactory;
    std::shared_ptr<Ostrel::Core::Threading::IBackgroundWorker> BackgroundWorker;
    std::shared_ptr<IOstrelLogger> Logger;
    std::shared_ptr<NetworkDynamicTimeout> Timeout;
    // These may be null.
    Base::Callback<bool()> RefusesPages = nullptr;  // as no answer; else they go to the receiver
    INetworkMonitor* NetworkMonitor = nullptr;
    INetworkRequestQueueBlocker* QueueBlocker = nullptr;
    Ostrel::Core::Utils::ITimestampProvider* ServerTime = nullptr;
    const std::atomic<int32_t>* DelayMilliseconds = nullptr;  // one of those below
    std::shared_ptr<NetworkCommunicatorDebugger> Debugger = nullptr;
  };

  explicit NetworkCommunicator(Parts parts) : _parts(std::move(parts)) {}

  // Exactly one of both is called, unless the application shuts down meanwhile. After a failure the
  // player still waits, until the request is sent again or given up.
  void SendRequest(const RequestPointer& request, Callbacks callbacks, Failed onFailed);
  void OnRequestFinished(const INetworkRequest& request) const;
  bool IsWaitingForResponse() const { return *_exchangesOnTheWire > 0; }

  // How long developers hold up each exchange with the game's servers, and each download of assets.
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

// Sends a request again after each failure, later each time.
class RetryingNetworkCommunicator final : public AnyCommunicator, public Base::Living {
 public:
  struct Failure {
    RequestPointer Request;
    std::exception_ptr Exception;
    int32_t RetryNumber = 0;  // of the retry that follows, from 1
  };
  struct Parts {
    std::unique_ptr<NetworkCommunicator> Sender;
    std::shared_ptr<Ostrel::Core::ICallDelayer> CallDelayer;
    std::vector<int32_t> RetriesDelays;  // in milliseconds
    std::shared_ptr<IOstrelLogger> Logger;
    Base::Callback<void(const Failure&)> OnRetry;
    // When all was in vain. The caller of the request hears nothing.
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

// The entry of a stack: lets one request at a time go down, in the order in which they came. A
// request is over when nobody can answer it any more, however that came about.
class QueuedNetworkCommunicator final : public AnyCommunicator, public Base::Living {
 public:
  struct Parts {
    std::unique_ptr<AnyCommunicator> Parent;
    std::shared_ptr<Ostrel::Core::Threading::IMainThreadChecker> MainThreadChecker;
    std::shared_ptr<IOstrelLogger> Logger;
    // These may be null.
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

// A stack as its users see it. Other answers than theirs reach them as null.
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
