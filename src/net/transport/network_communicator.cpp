#include "net/transport/network_communicator.h"

#include <algorithm>
#include <array>
#include <chrono>

#include "base/format.h"
#include "base/text.h"
#include "data/tables/binding.h"
#include "framework/core/kernel/clocks.h"
#include "net/transport/request_text.h"

namespace Brannick::Net {

using Ostrel::Core::Threading::IDispatcher;
using Ostrel::Core::Threading::IThreadRun;

namespace {

// Whether the error means that the answer itself was broken. Game code that reacts to the new data
// may fail, too, but its errors don't count.
bool IsOfBrokenAnswer(const std::exception_ptr& error) {
  using Tables::DataParsingException;
  try {
    std::rethrow_exception(error);
  } catch (const DataParsingException& raised) {
    try {
      std::rethrow_if_nested(raised);
    } catch (const DataParsingException&) {
      return true;
    } catch (...) {
      return false;
    }
  } catch (...) {
    return false;
  }
  return false;
}

// Web pages never come from the game's servers, but from something in front of them, such as a
// proxy. Texts from the game's servers may begin with other tags, such as "<color=red>".
bool IsPage(std::string_view text) {
  static constexpr auto beginnings =
      std::to_array<std::string_view>({"<!", "<?", "<html", "<head", "<title", "<meta", "<script",
                                       "<body", "<center", "<div", "<h1", "<h2", "<p>"});
  constexpr std::string_view skipped = "\xEF\xBB\xBF \t\r\n";  // UTF-8 byte order mark, white space
  const size_t first = std::min(text.find_first_not_of(skipped), text.size());
  const std::string begin = Base::ToLower(text.substr(first, 8));
  return std::ranges::any_of(beginnings, [&](auto tag) { return begin.starts_with(tag); });
}

// Returns the error if the answer is a web page, otherwise null. Even a page with status 200 means
// that the game's server has not answered.
std::exception_ptr FailureByPage(std::span<const uint8_t> body) {
  static constexpr size_t longest = 300;  // enough for the title of the page
  const std::string_view text(reinterpret_cast<const char*>(body.data()), body.size());
  if (!IsPage(text)) return nullptr;
  return std::make_exception_ptr(
      NetworkRequestException("Received a web page instead of an answer: " +
                                  ErrorText(body.first(std::min(body.size(), longest))),
                              {.Type = NetworkRequestExceptionType::ServerError,
                               .StatusCode = 200,
                               .ResponseData = std::string(text.substr(text.find('<')))}));
}

}  // namespace

struct NetworkCommunicator::Exchange {
  WebRequest Web;
  Callbacks Caller;
  Failed OnFailed;
  NetworkMonitorInput Monitored;
  std::shared_ptr<NetworkCommunicatorDebugger> Debugger;  // may be null
  int64_t LocalTime = 0;
  std::string ServerTime;  // empty if it is unknown

  void Debug(const std::string& text) const {
    if (Caller.DebugData) Caller.DebugData(text);
    NetworkCommunicatorDebugger::Log(*Web.Request, text);
  }
};

// The part of an exchange that runs on a pool thread. It may outlive the communicator, so it shares
// ownership of everything that it uses. Without a communicator, the outcome is reported to nobody.
class NetworkCommunicator::Job {
 public:
  Job(NetworkCommunicator& communicator, std::shared_ptr<Exchange> exchange)
      : _factory(communicator._parts.RequestFactory),
        _logger(communicator._parts.Logger),
        _timeout(communicator._parts.Timeout),
        _exchangesOnTheWire(communicator._exchangesOnTheWire),
        _delay(communicator._parts.DelayMilliseconds),
        _exchange(std::move(exchange)),
        _communicator(&communicator) {}

  void operator()(const std::shared_ptr<IDispatcher>& dispatcher,
                  const std::shared_ptr<IThreadRun>& run) {
    const auto start = std::chrono::steady_clock::now();
    const auto elapsed = [&] {
      return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
          .count();
    };
    WebAnswer answer;
    try {
      LogSending();
      if (const int32_t delay = _delay ? _delay->load() : 0; delay > 0) {
        run->Wait(delay, "network delay");
      }
      if (!run->IsShutdown()) answer = Send(*run);
    } catch (...) {
      if (!run->IsShutdown()) return Fail(*dispatcher, std::current_exception(), elapsed());
    }
    if (run->IsShutdown()) return Finish(*dispatcher);
    Accept(answer, elapsed());
    if (dispatcher->IsAppShuttingDown()) return;
    dispatcher->TryExecuteOnMainThread([&] {
      if (_communicator) _communicator->OnAnswer(*_exchange, answer);
    });
  }

 private:
  WebAnswer Send(IThreadRun& run) {
    struct Wait {
      explicit Wait(IThreadRun& run, std::atomic<int>& count) : Run(run), Count(count) {
        ++Count;
        Run.NetworkRequestWait();
      }
      ~Wait() {
        Run.NetworkRequestResume();
        --Count;
      }
      IThreadRun& Run;
      std::atomic<int>& Count;
    };
    const Wait wait(run, *_exchangesOnTheWire);
    return _factory->Send(_exchange->Web, run);
  }

  void LogSending() const {
    const INetworkRequest& request = *_exchange->Web.Request;
    if (_exchange->Debugger) _exchange->Debugger->OnRequestSent(_exchange->Web.Request);
    const PostBody* const body = request.PostData();
    std::string text = body ? "Sending POST" : "Sending GET";
    text.append(" request to '").append(_exchange->Web.Url).append("'");
    text.append("\nLocal Timestamp: ").append(std::to_string(_exchange->LocalTime));
    text.append("\nServer Timestamp: ").append(_exchange->ServerTime);
    text.append("\nHeaders: ").append(GetParametersString(request.Headers()));
    text.append("\nParameters: ").append(GetParametersString(request.Parameters()));
    if (body) text.append("\nPost:\n").append(GetContentAsText(*body));
    _logger->Info(text);
  }

  void Accept(const WebAnswer& answer, double milliseconds) {
    _logger->Info(Base::Format(
        "Response received from '{0}' in '{1:0} ms, with code: {2}\nsize: "
        "{3}\nresponse headers:\n{4}",
        _exchange->Web.Url, milliseconds, answer.StatusCode, answer.Body.size(), answer.Headers));
    _exchange->Debug(Base::Format("status code: {0}", answer.StatusCode));
    _exchange->Debug(Base::Format("response time duration: {0}", milliseconds));
    _exchange->Debug("response headers: " + answer.Headers);
    _exchange->Debug(Base::Format("response size: {0}", answer.Body.size()));
    if (_exchange->Debugger) {
      _exchange->Debugger->OnRequestResponseReceived(_exchange->Web.Request,
                                                     static_cast<int64_t>(milliseconds));
    }
    _exchange->Monitored.DataSize = static_cast<int32_t>(answer.Body.size());
    _exchange->Monitored.StatusCode = answer.StatusCode;
    _exchange->Monitored.ResponseTimeMs = static_cast<int32_t>(milliseconds);
    if (answer.StatusCode == 200) _timeout->Decrement(static_cast<int64_t>(milliseconds));
  }

  void Fail(IDispatcher& dispatcher, const std::exception_ptr& exception, double milliseconds) {
    NetworkMonitorInput& monitored = _exchange->Monitored;
    monitored.ResponseTimeMs = static_cast<int32_t>(milliseconds);
    if (const NetworkRequestException* const error = AsNetworkException(exception)) {
      monitored.StatusCode = error->StatusCode();
      monitored.ErrorStatus = error->ErrorStatus();
    }
    if (monitored.StatusCode == 408 ||
        monitored.ErrorStatus == NetworkMonitorErrorStatus::Timeout) {
      _timeout->Increment();
    }
    _exchange->Debug("send exception:\n" + MessageOf(exception));
    _exchange->Debug(Base::Format("response time (milliseconds): {0}", milliseconds));
    dispatcher.TryExecuteOnMainThread([&] {
      if (_communicator) _communicator->OnFailure(*_exchange, exception);
    });
  }

  // Called when the thread pool shuts down. Neither an answer nor a failure is reported then.
  void Finish(IDispatcher& dispatcher) {
    _exchange->Debug("thread shut down");
    dispatcher.TryExecuteOnMainThreadAsync(
        [communicator = _communicator, request = _exchange->Web.Request] {
          if (communicator) communicator->OnRequestFinished(*request);
        });
  }

  const std::shared_ptr<INetworkRequestFactory> _factory;
  const std::shared_ptr<IOstrelLogger> _logger;
  const std::shared_ptr<NetworkDynamicTimeout> _timeout;
  const std::shared_ptr<std::atomic<int>> _exchangesOnTheWire;
  const std::atomic<int32_t>* const _delay;
  const std::shared_ptr<Exchange> _exchange;
  const Base::Weak<NetworkCommunicator> _communicator;  // only dereferenced on the main thread
};

void NetworkCommunicator::SendRequest(const RequestPointer& request, Callbacks callbacks,
                                      Failed onFailed) {
  BlockInput(*request);
  const auto exchange = std::make_shared<Exchange>();
  exchange->Web.Request = request;
  exchange->Caller = std::move(callbacks);
  exchange->OnFailed = std::move(onFailed);
  exchange->Monitored.Request = request;
  exchange->Debugger = _parts.Debugger;
  try {
    exchange->Web.Url = GetFullUrl(*request);
    if (_parts.Debugger) _parts.Debugger->SetFullUrl(request, exchange->Web.Url);
    exchange->Web.TimeoutMilliseconds = _parts.Timeout->CurrentTimestampMilliseconds();
    if (exchange->Caller.OnProgress) exchange->Web.OnProgress = exchange->Caller.OnProgress;
    exchange->LocalTime = Ostrel::Core::UnixTimeProvider().GetUnixTimeSeconds();
    if (_parts.ServerTime) {
      exchange->ServerTime = std::to_string(_parts.ServerTime->GetTimeSeconds());
    }
    exchange->Debug("url: " + exchange->Web.Url);
    _parts.BackgroundWorker->TryExecuteOnBackgroundThread(
        Job(*this, exchange), "Network request to '" + request->Endpoint() + "'");
  } catch (...) {
    exchange->Monitored.ErrorStatus = NetworkMonitorErrorStatus::NoResponse;
    OnFailure(*exchange, std::current_exception());
  }
}

std::string NetworkCommunicator::GetFullUrl(const INetworkRequest& request) const {
  std::string url = _parts.ApiUrl(request);
  const auto replacements = request.UrlPartReplacements();
  if (!replacements.empty()) {
    for (const auto& [part, value] : replacements)
      url = Base::ReplaceAll(url, part, value);
    return url;
  }
  constexpr std::string_view trimmed = "/ ";
  const std::string endpoint = request.Endpoint();
  const size_t first = endpoint.find_first_not_of(trimmed);
  if (first != endpoint.npos) {
    url.append(endpoint, first, endpoint.find_last_not_of(trimmed) + 1 - first);
  }
  return url + "/";
}

// Takes the callbacks out of the exchange, so that they are destroyed when this function returns,
// even if the exchange still exists.
void NetworkCommunicator::OnAnswer(Exchange& exchange, WebAnswer& answer) {
  if (_parts.RefusesPages && _parts.RefusesPages()) {
    if (const auto failure = FailureByPage(answer.Body)) return OnFailure(exchange, failure);
  }
  const Callbacks caller = std::exchange(exchange.Caller, {});
  const Failed onFailed = std::exchange(exchange.OnFailed, {});
  const RequestPointer request = exchange.Web.Request;
  if (_parts.NetworkMonitor) _parts.NetworkMonitor->OnRequestReceived(exchange.Monitored);
  OnRequestFinished(*request);
  ResponsePointer response;
  try {
    response = _parts.DataReceiver->DataReceived(std::move(answer.Body), *request);
  } catch (...) {
    const std::exception_ptr error = std::current_exception();
    if (!onFailed || !IsOfBrokenAnswer(error)) throw;
    BlockInput(*request);
    return onFailed(error);
  }
  const auto* const text = dynamic_cast<const NetworkErrorResponse*>(response.get());
  if (text && _parts.Debugger) {
    static constexpr size_t longest = 1000;
    _parts.Debugger->OnRequestErrorResponse(request, text->Message.substr(0, longest));
  }
  if (caller.ResponseReceived) caller.ResponseReceived(response);
}

void NetworkCommunicator::OnFailure(Exchange& exchange, const std::exception_ptr& exception) {
  exchange.Caller = {};
  const Failed onFailed = std::exchange(exchange.OnFailed, {});
  if (_parts.Debugger) {
    _parts.Debugger->OnRequestException(exchange.Web.Request, MessageOf(exception));
  }
  if (_parts.NetworkMonitor) _parts.NetworkMonitor->OnRequestError(exchange.Monitored);
  if (onFailed) onFailed(exception);
}

void NetworkCommunicator::BlockInput(const INetworkRequest& request) const {
  if (request.IsBlocking() && _parts.QueueBlocker) _parts.QueueBlocker->Block(request);
}

void NetworkCommunicator::OnRequestFinished(const INetworkRequest& request) const {
  if (!request.IsBlocking() || !_parts.QueueBlocker) return;
  request.DebugData().Add(
      Base::Format("unblocking (was blocker active: {0})", _parts.QueueBlocker->IsBlocking()));
  _parts.QueueBlocker->Unblock(request);
}

}  // namespace Brannick::Net
