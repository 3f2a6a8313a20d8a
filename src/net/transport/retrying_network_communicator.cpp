/*
 * Sends a request through Sender, and after a failure sends it again when the next delay has
 * passed. All tries of a request share one Attempt, which the callbacks given to Sender and to the
 * call delayer keep alive. Answers reach the caller through it, while failures go to
 * OnParentException, which schedules the next try or gives up. A text in place of an answer is
 * handled apart from that and doesn't use up a retry.
 */
#include "base/format.h"
#include "net/transport/network_communicator.h"

namespace Brannick::Net {

// Owns the caller's callbacks while a try is pending. When it is destroyed, ResponseReceived goes
// with it, and that is how a queue above learns that the request is finished, even after a final
// failure.
struct RetryingNetworkCommunicator::Attempt {
  RequestPointer Request;
  Callbacks Caller;
  int32_t Retries = 0;
  bool HasSeenText = false;  // whether a text has come instead of an answer
};

void RetryingNetworkCommunicator::SendRequest(RequestPointer request, Callbacks callbacks) {
  const auto attempt = std::make_shared<Attempt>(Attempt{std::move(request), std::move(callbacks)});
  Send(attempt, attempt->Caller);
}

void RetryingNetworkCommunicator::Send(const std::shared_ptr<Attempt>& attempt,
                                       Callbacks callbacks) {
  // Replaces the callback in this copy. The caller's own one stays in the attempt, where later
  // tries find it too.
  callbacks.ResponseReceived = [self = Base::Weak<RetryingNetworkCommunicator>(this),
                                attempt](const ResponsePointer& response) {
    if (self && self->MustAskAgain(*attempt, *response)) {
      self->_parts.Sender->BlockInput(*attempt->Request);  // as before every other retry
      return self->Retry(attempt, 0);
    }
    if (attempt->Caller.ResponseReceived) attempt->Caller.ResponseReceived(response);
  };
  _parts.Sender->SendRequest(
      attempt->Request, std::move(callbacks),
      [this, attempt](const auto& error) { OnParentException(attempt, error); });
}

// If a text came instead of the server's answer, a proxy may have sent it. So send the request once
// more, to get the real answer. The server doesn't carry out a repeated request again, but only
// repeats its answer.
bool RetryingNetworkCommunicator::MustAskAgain(Attempt& attempt,
                                               const INetworkResponse& response) const {
  if (!dynamic_cast<const NetworkErrorResponse*>(&response)) return false;
  // std::exchange returns the old value, so the first text gives true, and a second one gives
  // false and is passed on to the caller. If no delays are set, the first text is passed on as
  // well.
  return !_parts.RetriesDelays.empty() && !std::exchange(attempt.HasSeenText, true);
}

void RetryingNetworkCommunicator::Retry(const std::shared_ptr<Attempt>& attempt, int32_t delay) {
  // The callbacks are empty here, so the caller's OnProgress and DebugData go to Sender with the
  // first try only.
  _parts.CallDelayer->TryToDelayCall(delay, {this, [this, attempt] { Send(attempt, {}); }});
}

void RetryingNetworkCommunicator::OnParentException(const std::shared_ptr<Attempt>& attempt,
                                                    const std::exception_ptr& exception) {
  // Increments first, so the numbers start with 1. With delays of {500, 2000}, the first failure
  // waits 500 ms, the second 2000 ms, and the third is final.
  const Failure failure{attempt->Request, exception, ++attempt->Retries};
  if (!MayRetry(failure, attempt->Caller)) {
    // No further try follows that could end the blocking of input, so it must be ended here.
    _parts.Sender->OnRequestFinished(*attempt->Request);
    return _parts.OnFinalFailure(failure);
  }

  const int32_t delay = _parts.RetriesDelays[failure.RetryNumber - 1];
  attempt->Request->DebugData().Add(Base::Format("retry number: {0}", failure.RetryNumber));
  if (const auto& debug = attempt->Caller.DebugData) {
    debug(Base::Format("retrying, number: {0}", failure.RetryNumber));
    debug("retry reason: " + MessageOf(exception));
  }
  if (_parts.Debugger) {
    _parts.Debugger->SetWaitingForRetry(attempt->Request, failure.RetryNumber, delay);
  }
  if (_parts.OnRetry) _parts.OnRetry(failure);
  _parts.Logger->Info(
      Base::Format("Retrying call in {0} ms. Reason: {1}", delay, MessageOf(exception)));
  Retry(attempt, delay);
}

// If the server refuses the request or the client is at fault, retry only once.
bool RetryingNetworkCommunicator::MayRetry(const Failure& failure,
                                           const Callbacks& callbacks) const {
  const auto refuse = [&](const std::string& reason) {
    if (callbacks.DebugData) callbacks.DebugData("not retrying, " + reason);
    return false;
  };
  // The number counts failures of every kind. So a refusal that follows a lost connection has
  // number 2 and isn't retried.
  if (failure.RetryNumber > 1 && IsClientNetworkException(failure.Exception)) {
    _parts.Logger->Info("Not retrying request more then one on client error");
    return refuse("client error");
  }
  if (failure.RetryNumber > 1 && IsNotNetworkError(failure.Exception)) {
    _parts.Logger->Info("Not retrying request more then one on non-network error");
    return refuse("not network error");
  }
  // Keeps the index RetryNumber - 1 in OnParentException within RetriesDelays. An empty list means
  // that there are no retries.
  if (static_cast<size_t>(failure.RetryNumber) > _parts.RetriesDelays.size()) {
    return refuse(Base::Format("too much retries count: {0}", failure.RetryNumber));
  }
  return true;
}

}  // namespace Brannick::Net
