#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "base/enum_names.h"
#include "net/contract/network_request.h"

namespace Brannick::Net {

// The progress of a request.
struct NetworkRequestDebugInfo {
  enum class State : int8_t {
    Unknown,
    Queued,
    Sent,
    WaitingForRetry,
    Error,
    CallbackError,
    EndedSuccessful
  };

  std::weak_ptr<const INetworkRequest> Request;
  std::string Endpoint;
  std::string FullUrl;
  State CurrentState = State::Unknown;
  int64_t ResponseTimeInMilliseconds = 0;
  int32_t RetryNumber = 0;
  int32_t DelayToNextRetry = 0;  // in milliseconds
  std::vector<std::string> Errors;
  std::vector<std::string> ErrorsResponses;  // texts that came instead of an answer
  std::vector<std::string> ReceivedDataKnown;
  std::vector<std::string> ReceivedDataUnknown;
};

constexpr auto EnumNames(NetworkRequestDebugInfo::State) {
  using enum NetworkRequestDebugInfo::State;
  return std::to_array<Base::EnumEntry>({{Unknown, "Unknown"},
                                         {Queued, "Queued"},
                                         {Sent, "Sent"},
                                         {WaitingForRetry, "WaitingForRetry"},
                                         {Error, "Error"},
                                         {CallbackError, "CallbackError"},
                                         {EndedSuccessful, "EndedSuccessful"}});
}

// Keeps the last requests for developers. It may be used from any thread.
class NetworkCommunicatorDebugger {
 public:
  // There is one debugger for the whole process, so it still has the requests that led to a restart
  // of the game. Null in builds for players.
  static std::shared_ptr<NetworkCommunicatorDebugger> Current();

  // Whether Log writes every step of every request into the log.
  static inline std::atomic<bool> ExtensiveNetworkLogging = false;
  static void Log(const INetworkRequest& request, std::string_view text);

  void OnRequestEnqueued(const RequestPointer& request);
  void SetFullUrl(const RequestPointer& request, const std::string& fullUrl);
  void OnRequestSent(const RequestPointer& request);
  void OnRequestResponseReceived(const RequestPointer& request, int64_t milliseconds);
  void OnRequestException(const RequestPointer& request, const std::string& error);
  void OnRequestErrorResponse(const RequestPointer& request, const std::string& text);
  void SetWaitingForRetry(const RequestPointer& request, int32_t retryNumber,
                          int32_t delayMilliseconds);
  void OnDataReceived(const INetworkRequest& request, const std::string& name, bool isKnown);

  // The oldest first.
  std::vector<NetworkRequestDebugInfo> GetRequests() const;

 private:
  static constexpr size_t MaxFinishedRequestsCount = 20;

  using State = NetworkRequestDebugInfo::State;

  template <class Action>
  void Change(const RequestPointer& request, const Action& change);
  void ChangeState(const RequestPointer& request, State state);
  NetworkRequestDebugInfo* Find(const INetworkRequest& request);
  NetworkRequestDebugInfo& GetOrCreateRequestInfo(const RequestPointer& request);
  void ClearExcessRequests();

  mutable std::mutex _sync;
  std::vector<NetworkRequestDebugInfo> _requests;
};

}  // namespace Brannick::Net
