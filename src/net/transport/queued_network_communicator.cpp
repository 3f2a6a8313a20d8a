/*
 * Lets one request through at a time. SendRequest puts each request into a queue, and the head of
 * the queue goes to the parent as soon as nothing is in flight. The end of a request is tied to a
 * token inside its wrapped callback, and the release of that token on the main thread starts the
 * next request. The queue and _waitingForResponse have no lock, so they rely on the thread checks.
 */
#include "base/format.h"
#include "net/transport/network_communicator.h"
#include "services/log/glog.h"

namespace Brannick::Net {

void QueuedNetworkCommunicator::SendRequest(RequestPointer request, Callbacks callbacks) {
  if (!_parts.MainThreadChecker->AmIOnTheMainThread()) {
    throw std::logic_error(
        "Sending network requests from any thread other than mainthread is not supported yet");
  }
  EnqueueRequest({std::move(request), std::move(callbacks)});
  DequeueNextRequest();
}

// Blocks input already at this point, so a blocking request also holds the player back while it
// waits for its turn.
void QueuedNetworkCommunicator::EnqueueRequest(NetworkRequestQueueEntry entry) {
  const INetworkRequest& request = *entry.Request;
  if (request.IsBlocking() && _parts.QueueBlocker) {
    request.DebugData().Add(
        Base::Format("block input (was blocking enabled: {0})", _parts.QueueBlocker->IsBlocking()));
    _parts.QueueBlocker->Block(request);
  }
  if (_parts.NetworkMonitor) {
    // The request in flight has left the queue but is still ahead: two queued and one in flight
    // give 3.
    const size_t ahead = _requestsQueue.size() + (_waitingForResponse ? 1 : 0);
    _parts.NetworkMonitor->NotifyNewRequestAdded(request, static_cast<int32_t>(ahead));
  }
  if (_parts.Debugger) _parts.Debugger->OnRequestEnqueued(entry.Request);
  _requestsQueue.push_back(std::move(entry));

  const size_t length = _requestsQueue.size();
  _parts.Logger->Info(Base::Format("Enqueueing network request to {0}. Items in queue after: {1}",
                                   request.Endpoint(), length));
  // The length grows by one per call, so a growing queue logs once at 15 and once at 30, and not
  // at 16 or 31.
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
  // The wrapper owns the token, so a request that the caller sends from within `receive` still
  // finds _waitingForResponse set and stays in the queue.
  next.Caller.ResponseReceived =
      [inFlight = MarkRequestInFlight(),
       receive = std::move(next.Caller.ResponseReceived)](const ResponsePointer& response) {
        if (receive) receive(response);
      };
  _parts.Parent->SendRequest(std::move(next.Request), std::move(next.Caller));
}

// Returns a token. When its last copy is destroyed, the next request is sent. If that happens off
// the main thread, the run of the game is over, and nothing is sent.
std::shared_ptr<void> QueuedNetworkCommunicator::MarkRequestInFlight() {
  _waitingForResponse = true;
  // A shared_ptr runs its deleter even if the pointer it holds is null.
  return {nullptr, [self = Base::Weak<QueuedNetworkCommunicator>(this),
                    checker = _parts.MainThreadChecker](void*) {
            if (!checker->AmIOnTheMainThread() || !self) return;
            // Must come before DequeueNextRequest, which returns at once while the flag is set.
            self->_waitingForResponse = false;
            // An exception that leaves a deleter would terminate the process, so it is logged
            // here.
            try {
              self->DequeueNextRequest();
            } catch (...) {
              GLog::Exception(std::current_exception());
            }
          }};
}

}  // namespace Brannick::Net
