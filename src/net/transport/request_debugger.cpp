/*
 * Keeps a record for each request and fills it in as the request moves through the layers. The
 * event methods change the record under _sync, mostly through Change, which creates it on first
 * use, and they log outside the lock. Records of requests that ended successfully are trimmed when
 * a new record is added, so their number can exceed the limit until then.
 */
#include "net/transport/request_debugger.h"

#include <algorithm>

#include "base/format.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/core/kernel/process_state.h"
#include "net/transport/request_text.h"
#include "services/log/glog.h"

namespace Brannick::Net {
namespace {

// The type by which Current finds its slot in the process state. It is in an unnamed namespace, so
// no other source file can ask for this slot.
struct DebuggerOfTheProcess {
  std::shared_ptr<NetworkCommunicatorDebugger> Debugger =
      std::make_shared<NetworkCommunicatorDebugger>();
};

}  // namespace

std::shared_ptr<NetworkCommunicatorDebugger> NetworkCommunicatorDebugger::Current() {
  if (!Ostrel::Core::CodeStatics::EnableDevelopmentTools()) return nullptr;
  return Ostrel::Kernel::ProcessState::Current().Slot<DebuggerOfTheProcess>().Debugger;
}

// Callers build the text before this check, so its cost arises even if logging is off.
void NetworkCommunicatorDebugger::Log(const INetworkRequest& request, std::string_view text) {
  if (ExtensiveNetworkLogging) GLog::Info(Base::Format("[{0}] {1}", request.Endpoint(), text));
}

// Changes the stored data of a request. The lock is only held during the change. Logging may wait
// for the main thread, so callers log afterwards.
template <class Action>
void NetworkCommunicatorDebugger::Change(const RequestPointer& request, const Action& change) {
  const std::lock_guard lock(_sync);
  change(GetOrCreateRequestInfo(request));
}

void NetworkCommunicatorDebugger::ChangeState(const RequestPointer& request, State state) {
  Change(request, [&](auto& info) { info.CurrentState = state; });
  Log(*request, Base::Format("State changed to {0}", state));
}

void NetworkCommunicatorDebugger::OnRequestEnqueued(const RequestPointer& request) {
  ChangeState(request, State::Queued);
}

void NetworkCommunicatorDebugger::SetFullUrl(const RequestPointer& request,
                                             const std::string& fullUrl) {
  Change(request, [&](auto& info) { info.FullUrl = fullUrl; });
  Log(*request, "Set full URL: " + fullUrl);
}

void NetworkCommunicatorDebugger::OnRequestSent(const RequestPointer& request) {
  Log(*request, "Headers: " + GetParametersString(request->Headers()));
  Log(*request, "Parameters: " + GetParametersString(request->Parameters()));
  ChangeState(request, State::Sent);
}

void NetworkCommunicatorDebugger::OnRequestResponseReceived(const RequestPointer& request,
                                                            int64_t milliseconds) {
  Change(request, [&](auto& info) { info.ResponseTimeInMilliseconds = milliseconds; });
  ChangeState(request, State::EndedSuccessful);
  Log(*request, Base::Format("Response time: {0} ms", milliseconds));
}

void NetworkCommunicatorDebugger::OnRequestException(const RequestPointer& request,
                                                     const std::string& error) {
  Change(request, [&](auto& info) { info.Errors.push_back(error); });
  ChangeState(request, State::Error);
  Log(*request, "Error logged: " + error);
}

// Leaves CurrentState alone, unlike OnRequestException, so the text is just added to whatever step
// the request is in.
void NetworkCommunicatorDebugger::OnRequestErrorResponse(const RequestPointer& request,
                                                         const std::string& text) {
  Change(request, [&](auto& info) { info.ErrorsResponses.push_back(text); });
  Log(*request, "Error response received: " + text);
}

// Overwrites the number and the delay, while Errors keeps growing. So the record shows the latest
// retry, but the errors of all earlier tries.
void NetworkCommunicatorDebugger::SetWaitingForRetry(const RequestPointer& request,
                                                     int32_t retryNumber,
                                                     int32_t delayMilliseconds) {
  Change(request, [&](auto& info) {
    info.RetryNumber = retryNumber;
    info.DelayToNextRetry = delayMilliseconds;
  });
  ChangeState(request, State::WaitingForRetry);
  Log(*request, Base::Format("Retry number changed to {0}", retryNumber));
  Log(*request, Base::Format("Next retry delay: {0}", delayMilliseconds));
}

// A new record needs a shared pointer, and this method has just a reference. So a request without
// a record is logged but not stored.
void NetworkCommunicatorDebugger::OnDataReceived(const INetworkRequest& request,
                                                 const std::string& name, bool isKnown) {
  {
    const std::lock_guard lock(_sync);
    if (auto* const info = Find(request)) {
      (isKnown ? info->ReceivedDataKnown : info->ReceivedDataUnknown).push_back(name);
    }
  }
  Log(request, Base::Format("Received data. Type: {0}. Is known: {1}", name, isKnown));
}

// Returns a copy, so the caller can read it without the lock while other threads go on changing
// the records.
std::vector<NetworkRequestDebugInfo> NetworkCommunicatorDebugger::GetRequests() const {
  const std::lock_guard lock(_sync);
  return _requests;
}

// Call this with _sync held, and drop the pointer before _requests changes again. An expired
// weak_ptr yields null, which equals no request's address, so a new request that reuses the memory
// of a destroyed one doesn't get the old record.
NetworkRequestDebugInfo* NetworkCommunicatorDebugger::Find(const INetworkRequest& request) {
  const auto found = std::ranges::find_if(
      _requests, [&](const auto& info) { return info.Request.lock().get() == &request; });
  return found == _requests.end() ? nullptr : &*found;
}

// Call this with _sync held, and use the reference no longer than the lock. The mutex isn't
// recursive, so this function and its helpers must not lock it themselves.
NetworkRequestDebugInfo& NetworkCommunicatorDebugger::GetOrCreateRequestInfo(
    const RequestPointer& request) {
  if (auto* const known = Find(*request)) return *known;
  // Must come before the new record is added, since erasing elements afterwards could invalidate
  // the returned reference.
  ClearExcessRequests();
  return _requests.emplace_back(
      NetworkRequestDebugInfo{.Request = request, .Endpoint = request->Endpoint()});
}

// Removes the oldest requests that ended successfully. All others stay.
void NetworkCommunicatorDebugger::ClearExcessRequests() {
  const auto hasEnded = [](const auto& info) {
    return info.CurrentState == State::EndedSuccessful;
  };
  size_t excess = static_cast<size_t>(std::ranges::count_if(_requests, hasEnded));
  // With a limit of 20, 23 ended requests leave an excess of 3, and 7 leave 0. Without the min, 7
  // - 20 would wrap around to a huge unsigned number.
  excess -= std::min(excess, MaxFinishedRequestsCount);
  // New records are added at the end, so the first matches are the oldest. The predicate captures
  // `excess` by reference, so copies of it share one count.
  std::erase_if(_requests, [&](const auto& info) {
    if (excess == 0 || !hasEnded(info)) return false;
    --excess;
    return true;
  });
}

}  // namespace Brannick::Net
