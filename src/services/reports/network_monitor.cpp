/*
 * Turns each finished request into a sample and passes it to one of two senders, one for slow and
 * failed requests and one for fast ones. The queue length noted when a request is added is kept by
 * the request's address until its sample is made. A failure may start a background test of another
 * page, and samples of failures are then held back until OnTested has stored the result. The test
 * job works on copies and returns its result through the main thread.
 */
#include "services/reports/network_monitor.h"

#include <system_error>
#include <utility>

#include "app/contract/input_blocker.h"
#include "app/contract/panels_manager.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "base/json.h"
#include "data/root/player_profile.h"
#include "framework/core/kernel/code_statics.h"
#include "net/requests/diagnostic_requests.h"
#include "platform/network/http_client.h"
#include "platform/network/local_address.h"

namespace Brannick {
namespace {

constexpr std::chrono::milliseconds AVAILABLE_URL_TIMEOUT_MS{2000};
// Counted from the end of the last test, or from startup if there was none. A failure at 100 s
// starts no test, but one at 121 s does. If that test ends at 123 s, the next can start after 243
// s.
constexpr double AVAILABLE_URL_TIME_INTERVAL_SEC = 120;
constexpr double LOCAL_ADDRESS_INTERVAL_SEC = 10;
// A response after 300 ms still counts as fast, one after 301 ms as slow.
constexpr int32_t GOOD_REQUEST_MAX_MS = 300;
constexpr int32_t SEND_SLOW_SAMPLES_INTERVAL_SECONDS = 30;
constexpr int32_t SEND_FAST_SAMPLES_INTERVAL_SECONDS = 60;
// Also the names of the files in which the senders keep their samples. After a change, samples
// left by an earlier run would no longer be found.
constexpr auto FILE_NAME_SLOW_SAMPLES = "samples_slow";
constexpr auto FILE_NAME_FAST_SAMPLES = "samples_fast";
constexpr size_t REQUESTS_LIMIT = 50;

// Samples contain this in place of the path of a file, since the names of files say nothing.
constexpr std::string_view kFiles = "/unlogged/files/";

// Gives an empty text for any other status, including that of requests without an error.
std::string NameOf(Net::NetworkMonitorErrorStatus status) {
  using enum Net::NetworkMonitorErrorStatus;
  return status == Timeout ? "timeout" : status == NoResponse ? "no_response" : "";
}

template <class Request>
Net::RequestPointer Make(std::string json) {
  return std::make_shared<Request>(std::move(json));
}

}  // namespace

// The values are sent without names, so their order is their meaning. ToArray has to keep the
// order that the server expects.
struct NetworkMonitor::NetworkMonitorSample {
  uint64_t PlayerID = 0;
  std::string IP;
  std::string NetworkType;
  int32_t ResponseCode = 0;
  int32_t ResponseSize = 0;
  std::string Endpoint;
  int32_t ResponseTime = 0;
  int32_t TestTime = 0;
  int32_t WaitingVisible = 0;
  std::string NetworkError;
  int32_t QueueCount = 0;
  RECORD(PlayerID, IP, NetworkType, ResponseCode, ResponseSize, Endpoint, ResponseTime, TestTime,
         WaitingVisible, NetworkError, QueueCount);

  std::string ToArray() const {
    Base::JsonWriter writer;
    writer.BeginArray();
    const auto write = [&](const auto&... values) { (writer.Write(values), ...); };
    write(PlayerID, IP, NetworkType, ResponseCode, ResponseSize, Endpoint, ResponseTime, TestTime,
          WaitingVisible, NetworkError, QueueCount);
    writer.EndArray();
    return writer.Take();
  }
};

NetworkMonitor::NetworkMonitor(ServiceLocator& services, const Parts& parts)
    : _services(services),
      _logger(std::make_shared<Ostrel::Core::OstrelLoggerWrapper>(parts.Logger, "NETWORK_MONITOR")),
      _timestamps(parts.Timestamps),
      _availableUrl(parts.AvailableUrl),
      _slowSamples({.Name = FILE_NAME_SLOW_SAMPLES,
                    .SendIntervalSeconds = SEND_SLOW_SAMPLES_INTERVAL_SECONDS,
                    .SamplesLimit = REQUESTS_LIMIT,
                    .GetNetworkMonitorRequest = Make<Net::NetworkMonitorSlowSamplesRequest>},
                   {.FileStorage = services.FileStorage(),
                    .Timestamps = parts.Timestamps,
                    .Worker = services.BackgroundWorker(),
                    .Communicator = parts.Communicator}),
      _fastSamples({.Name = FILE_NAME_FAST_SAMPLES,
                    .SendIntervalSeconds = SEND_FAST_SAMPLES_INTERVAL_SECONDS,
                    .SamplesLimit = REQUESTS_LIMIT,
                    .GetNetworkMonitorRequest = Make<Net::NetworkMonitorFastSamplesRequest>},
                   {.FileStorage = services.FileStorage(),
                    .Timestamps = parts.Timestamps,
                    .Worker = services.BackgroundWorker(),
                    .Communicator = parts.Communicator}) {}

void NetworkMonitor::NotifyNewRequestAdded(const Net::INetworkRequest& request,
                                           int32_t requestsAhead) {
  _logger->Info(Base::Format("new request: {0} queue: {1}", request.Endpoint(), requestsAhead));
  // Replaces an entry left under the same address by an earlier request that never got a sample.
  _queueCount[&request] = requestsAhead;
}

void NetworkMonitor::OnRequestReceived(const Net::NetworkMonitorInput& input) {
  Add(MakeSample(input), input.ResponseTimeMs > GOOD_REQUEST_MAX_MS);
}

void NetworkMonitor::OnRequestError(const Net::NetworkMonitorInput& input) {
  // Made at once, even if it has to wait for a test, since it copies what it needs from the
  // request and records the state of the game at the time of the failure.
  NetworkMonitorSample sample = MakeSample(input);
  const double now = _timestamps->GetSecondsFromStartup();
  if (!_isTesting && !_availableUrl.empty() &&
      now - _lastAvailableUrlPingTime > AVAILABLE_URL_TIME_INTERVAL_SEC) {
    StartTest();
  }
  // Also reached if the test couldn't be started. The sample then uses the result of the last test
  // instead of waiting for one that never comes.
  if (!_isTesting) return AddFailed(std::move(sample));
  // Failures during a running test join the same list and don't start a second test.
  _waitingForTest.emplace_back([this, sample = std::move(sample)] { AddFailed(sample); });
}

void NetworkMonitor::HandleError(const Net::INetworkRequest& request) {
  // Both senders are asked, as each ignores requests that aren't its own.
  _slowSamples.HandleError(request);
  _fastSamples.HandleError(request);
}

NetworkMonitor::NetworkMonitorSample NetworkMonitor::MakeSample(
    const Net::NetworkMonitorInput& input) {
  const Net::INetworkRequest& request = *input.Request;
  const auto* const screens = _services.PanelsManager();
  const auto* const blocker = screens ? screens->InputBlocker() : nullptr;
  const auto* const profile = _services.PlayerProfile();
  const std::string endpoint = request.Endpoint();
  const std::string& address = LocalAddress();
  // Removes the entry, so the map doesn't grow and a later request at the same address can't
  // inherit the number. A request that was never announced gets 0.
  const auto queued = _queueCount.extract(&request);
  // Without an address the network type is "none", otherwise "wifi". An endpoint such as
  // "/unlogged/files/a/b" is shortened to "/unlogged/files/".
  return {.PlayerID = profile ? profile->PlayerID() : 0,
          .IP = address,
          .NetworkType = address.empty() ? "none" : "wifi",
          .ResponseCode = input.StatusCode.value_or(0),
          .ResponseSize = input.DataSize,
          .Endpoint = endpoint.starts_with(kFiles) ? std::string(kFiles) : endpoint,
          .ResponseTime = input.ResponseTimeMs,
          .WaitingVisible =
              request.IsBlocking() && blocker && blocker->IsWaitingForServerResponseVisible(),
          .NetworkError = NameOf(input.ErrorStatus),
          .QueueCount = queued ? queued.mapped() : 0};
}

void NetworkMonitor::AddFailed(NetworkMonitorSample sample) {
  // Code 0 means that there was no status code. Only then does the test result tell something,
  // namely whether another page could be reached. If the server answered with an error code,
  // TestTime stays 0.
  if (sample.ResponseCode == 0) sample.TestTime = _availableUrlPing;
  Add(sample, true);
}

void NetworkMonitor::Add(const NetworkMonitorSample& sample, bool isSlow) {
  if (Ostrel::Core::CodeStatics::EnableDevelopmentTools()) {
    _logger->Info("added sample:\n" + Base::ToJson(sample, {.Indented = true}));
  }
  (isSlow ? _slowSamples : _fastSamples).AddNewSample(sample.ToArray());
}

// Tests whether another page can be reached. The samples of failed requests wait for the result.
void NetworkMonitor::StartTest() {
  const Base::Callback<void(std::optional<int32_t>)> tested(this, &NetworkMonitor::OnTested);
  // Copies the address of the page and shares the clock, so the job never touches the monitor's
  // own members.
  const auto job = [url = _availableUrl, timestamps = _timestamps, tested](const auto& dispatcher,
                                                                           const auto& run) {
    const double start = timestamps->GetMillisecondsFromStartupDouble();
    // In milliseconds, or 0 if the page can't be reached. Null if it answers with an error, so that
    // the last result is kept.
    std::optional<int32_t> ping;
    try {
      const auto answer = Platform::SendHttp({.Url = url, .Timeout = AVAILABLE_URL_TIMEOUT_MS},
                                             {.IsAborted = [&run] { return run->IsShutdown(); }});
      const double end = timestamps->GetMillisecondsFromStartupDouble();
      // The fraction is cut off, so a start at 1000.0 and an end at 1085.7 give 85.
      if (answer.StatusCode == 200) ping = static_cast<int32_t>(end - start);
    } catch (const Platform::HttpError&) {
      ping = 0;
    }
    dispatcher->TryExecuteOnMainThreadAsync([tested, ping] { tested(ping); });
  };
  // Stays false if the job can't be started, since OnTested would then never release waiting
  // samples.
  _isTesting = _services.BackgroundWorker()->TryExecuteOnBackgroundThread(
                   job, "Network monitor test request") != nullptr;
}

void NetworkMonitor::OnTested(std::optional<int32_t> ping) {
  // Has to come before the waiting samples are added, because AddFailed reads it.
  _availableUrlPing = ping.value_or(_availableUrlPing);
  _lastAvailableUrlPingTime = _timestamps->GetSecondsFromStartup();
  _isTesting = false;
  // The list is emptied before the calls, so each sample is added once and the loop doesn't depend
  // on the member.
  for (const auto& add : std::exchange(_waitingForTest, {}))
    add();
}

// Looking up the device's address would double the work for each response, and the address hardly
// ever changes. So it is only looked up now and then.
const std::string& NetworkMonitor::LocalAddress() {
  const double now = _timestamps->GetSecondsFromStartup();
  if (now < _nextAddressLookup) return _localAddress;
  // Set before the lookup, so a failed one isn't repeated for each request either. After a lookup
  // at 5 s, the result is used until 15 s, even if it is empty.
  _nextAddressLookup = now + LOCAL_ADDRESS_INTERVAL_SEC;
  try {
    _localAddress = Platform::FindLocalAddress();
  } catch (const std::system_error& error) {
    _logger->Warning("cannot get ip address", {error.what()});
    _localAddress.clear();
  }
  return _localAddress;
}

}  // namespace Brannick
