#include "base/format.h"
#include "net/transport/network_communicator.h"
#include "services/log/glog.h"

namespace Brannick::Net {

struct QueuedNetworkCommunicator::BlockingRequest {
  RequestPointer Request;
  std::vector<Callbacks> Callers;  // empty once they are being told
};

void QueuedNetworkCommunicator::SendRequest(RequestPointer request, Callbacks callbacks) {
  if (!_parts.MainThreadChecker->AmIOnTheMainThread()) {
    throw std::logic_error(
        "Sending network requests from any thread other than mainthread is not supported yet");
  }
  if (request->IsBlocking()) {
    if (JoinRequestUnderWay(*request, callbacks)) return;
    callbacks = Share(request, std::move(callbacks));
  }
  EnqueueRequest({std::move(request), std::move(callbacks)});
  DequeueNextRequest();
}

bool QueuedNetworkCommunicator::JoinRequestUnderWay(const INetworkRequest& request,
                                                    Callbacks& callbacks) const {
  for (const auto& each : _blockingRequests) {
    const auto underWay = each.lock();
    if (!underWay || underWay->Callers.empty() || !underWay->Request->IsSameAs(request)) continue;
    _parts.Logger->Info("Already under way: " + request.Endpoint());
    underWay->Callers.push_back(std::move(callbacks));
    return true;
  }
  return false;
}

// What comes before the answer is only told to the first caller.
QueuedNetworkCommunicator::Callbacks QueuedNetworkCommunicator::Share(const RequestPointer& request,
                                                                      Callbacks callbacks) {
  Callbacks shared{.DebugData = callbacks.DebugData, .OnProgress = callbacks.OnProgress};
  const auto underWay = std::make_shared<BlockingRequest>();
  underWay->Request = request;
  underWay->Callers.push_back(std::move(callbacks));
  shared.ResponseReceived = [underWay](const ResponsePointer& response) {
    for (const Callbacks& caller : std::exchange(underWay->Callers, {}))
      caller.ResponseReceived(response);
  };
  std::erase_if(_blockingRequests, [](const auto& each) { return each.expired(); });
  _blockingRequests.push_back(underWay);
  return shared;
}

void QueuedNetworkCommunicator::EnqueueRequest(NetworkRequestQueueEntry entry) {
  const INetworkRequest& request = *entry.Request;
  if (request.IsBlocking() && _parts.QueueBlocker) {
    request.DebugData().Add(
        Base::Format("block input (was blocking enabled: {0})", _parts.QueueBlocker->IsBlocking()));
    _parts.QueueBlocker->Block(request);
  }
  if (_parts.NetworkMonitor) {
    const size_t ahead = _requestsQueue.size() + (_waitingForResponse ? 1 : 0);
    _parts.NetworkMonitor->NotifyNewRequestAdded(request, static_cast<int32_t>(ahead));
  }
  if (_parts.Debugger) _parts.Debugger->OnRequestEnqueued(entry.Request);
  _requestsQueue.push_back(std::move(entry));

  const size_t length = _requestsQueue.size();
  _parts.Logger->Info(Base::Format("Enqueueing network request to {0}. Items in queue after: {1}",
                                   request.Endpoint(), length));
  if (length == kQueueLengthErrorThreshold) {
    _parts.Logger->Error("Queue length exceeded the error threshold number",
                         {Base::Format("Threshold: {0}", length)});
  } else if (length == kQueueLengthWarningThreshold) {
    _parts.Logger->Warning("Queue length exceeded the warning threshold number",
                           {Base::Format("Threshold: {0}", length)});
  }
}

void QueuedNetworkCommunicator::DequeueNextRequest() {
  if (_requestsQueue.empty() || _waitingForResponse) return;
  NetworkRequestQueueEntry next = std::move(_requestsQueue.front());
  _requestsQueue.pop_front();
  _parts.Logger->Info(Base::Format("Dequeuing network request to {0}. Items left in queue: {1}",
                                   next.Request->Endpoint(), _requestsQueue.size()));
  _parts.Logger->Info("Sending request immediately: " + next.Request->Endpoint());
  next.Caller.ResponseReceived =
      [inFlight = MarkRequestInFlight(),
       receive = std::move(next.Caller.ResponseReceived)](const ResponsePointer& response) {
        if (receive) receive(response);
      };
  _parts.Parent->SendRequest(std::move(next.Request), std::move(next.Caller));
}

// Off the main thread the last copy only goes when the run is over.
std::shared_ptr<void> QueuedNetworkCommunicator::MarkRequestInFlight() {
  _waitingForResponse = true;
  return {nullptr, [self = Base::Weak<QueuedNetworkCommunicator>(this),
                    checker = _parts.MainThreadChecker](void*) {
            if (!checker->AmIOnTheMainThread() || !self) return;
            self->_waitingForResponse = false;
            try {
              self->DequeueNextRequest();
            } catch (...) {
              GLog::Exception(std::current_exception());
            }
          }};
}

}  // namespace Brannick::Net
