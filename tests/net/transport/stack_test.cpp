#include <gmock/gmock.h>

#include "data/tables/binding.h"
#include "net/requests/api_request.h"
#include "net/transport/network_communicator.h"
#include "services/log/glog.h"
#include "tests/support/framework/recording_logger.h"

namespace Brannick::Net {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;
using namespace Ostrel::Core;

struct TestRequest : INetworkRequest {
  explicit TestRequest(std::string endpoint, bool isBlocking = false)
      : _endpoint(std::move(endpoint)), _isBlocking(isBlocking) {}
  std::string Endpoint() const override { return _endpoint; }
  const NameValueCollection& Parameters() const override { return _none; }
  const NameValueCollection& Headers() const override { return _none; }
  bool IsBlocking() const override { return _isBlocking; }

 private:
  std::string _endpoint;
  bool _isBlocking;
  NameValueCollection _none;
};

struct MainThread : Threading::IMainThreadChecker {
  bool AmIOnTheMainThread() override { return true; }
};

// Runs each job on the calling thread, when RunNext is called.
struct Jobs : Threading::IBackgroundWorker {
  std::shared_ptr<Threading::IThreadRun> TryExecuteOnBackgroundThread(
      Threading::BackgroundAction action, std::string_view) override {
    Waiting.push_back(std::move(action));
    return nullptr;
  }
  void RunNext() {
    const auto job = std::move(Waiting.front());
    Waiting.pop_front();
    job(Dispatcher, std::make_shared<Threading::ThreadRun>(
                        std::stop_source(), std::weak_ptr<Threading::IThreadStatusNotifier>()));
  }
  std::deque<Threading::BackgroundAction> Waiting;
  std::shared_ptr<Threading::DispatcherMock> Dispatcher =
      std::make_shared<Threading::DispatcherMock>();
};

struct Delays : ICallDelayer {
  bool TryToDelayCall(int32_t delay, Base::Callback<void()> action) override {
    Seen.push_back(delay);
    Action = std::move(action);
    return true;
  }
  std::vector<int32_t> Seen;
  Base::Callback<void()> Action;
};

struct Blocker : INetworkRequestQueueBlocker {
  void Block(const INetworkRequest& request) override { Blocked = &request; }
  void Unblock(const INetworkRequest& request) override {
    if (Blocked == &request) Blocked = nullptr;
  }
  bool IsBlocking() const override { return Blocked; }
  const INetworkRequest* Blocked = nullptr;
};

struct Server : INetworkRequestFactory {
  WebAnswer Send(const WebRequest& request, Threading::IThreadRun& run) override {
    Urls.push_back(request.Url);
    if (StatusCode == 0) run.Shutdown();  // the game ends during the request
    if (StatusCode == 200) {
      const std::string body = Texts > 0 && Texts-- ? Text : "ok";
      return {200, {body.begin(), body.end()}, ""};
    }
    const auto type = StatusCode < 500 ? NetworkRequestExceptionType::ClientError
                                       : NetworkRequestExceptionType::ServerError;
    throw NetworkRequestException("refused", {.Type = type, .StatusCode = StatusCode});
  }
  int StatusCode = 200;
  int Texts = 0;  // how many of the next answers are replaced by Text
  std::string Text = "busy";
  std::vector<std::string> Urls;
};

struct Parser final : IDataParser {
  ResponsePointer TryParse(AnswerBody& data, const INetworkRequest& request) override {
    if (data.front() == '?') throw Brannick::Tables::DataParsingException("broken");
    return data.front() == 'o' ? JsonParser().TryParse(data, request) : nullptr;
  }
};

class NetworkStack : public testing::Test {
 protected:
  NetworkStack() {
    auto timeout = std::make_shared<NetworkDynamicTimeout>(
        _logger, NetworkDynamicTimeout::Steps{10000, 5000, 5});
    auto sender = std::make_unique<NetworkCommunicator>(NetworkCommunicator::Parts{
        .ApiUrl = [this](const auto&) { return _url.value(); },
        .DataReceiver = std::make_shared<DataReceiver>(std::make_unique<Parser>()),
        .RequestFactory = _server,
        .BackgroundWorker = _jobs,
        .Logger = _logger,
        .Timeout = timeout,
        .RefusesPages = [] { return true; },
        .QueueBlocker = &_blocker,
        .Debugger = _debugger});
    auto retrying =
        std::make_unique<RetryingNetworkCommunicator>(RetryingNetworkCommunicator::Parts{
            .Sender = std::move(sender),
            .CallDelayer = _delays,
            .RetriesDelays = {0, 10, 100},
            .Logger = _logger,
            .OnFinalFailure =
                [this](const auto& failure) {
                  _answers.push_back(failure.Request->Endpoint() + " failed");
                },
            .Debugger = _debugger});
    auto queue = std::make_unique<QueuedNetworkCommunicator>(
        QueuedNetworkCommunicator::Parts{.Parent = std::move(retrying),
                                         .MainThreadChecker = std::make_shared<MainThread>(),
                                         .Logger = _logger,
                                         .QueueBlocker = &_blocker,
                                         .Debugger = _debugger});
    GLog::SetLogger(_logger);
    _stack = std::make_unique<TypedCommunicator<JsonResponse>>(std::move(queue));
  }

  void Send(const std::string& endpoint, bool isBlocking = false) {
    _stack->SendRequest(
        std::make_shared<TestRequest>(endpoint, isBlocking),
        {.ResponseReceived = [this, endpoint](const std::shared_ptr<JsonResponse>& response) {
          _answers.push_back(endpoint + " " + (response ? response->Message : "nothing"));
          if (_throws) throw std::runtime_error("handler");
        }});
  }
  // Runs jobs and delayed calls until none are left.
  void Run() {
    while (!_jobs->Waiting.empty() || _delays->Action) {
      if (_jobs->Waiting.empty()) {
        std::exchange(_delays->Action, nullptr)();
      } else {
        _jobs->RunNext();
      }
    }
  }

  std::optional<std::string> _url = "http://server/";
  std::shared_ptr<RecordingLogger> _logger = std::make_shared<RecordingLogger>();
  std::shared_ptr<Server> _server = std::make_shared<Server>();
  std::shared_ptr<Jobs> _jobs = std::make_shared<Jobs>();
  std::shared_ptr<Delays> _delays = std::make_shared<Delays>();
  std::shared_ptr<NetworkCommunicatorDebugger> _debugger =
      std::make_shared<NetworkCommunicatorDebugger>();
  Blocker _blocker;
  std::vector<std::string> _answers;
  bool _throws = false;
  std::unique_ptr<INetworkCommunicator<JsonResponse>> _stack;
};

TEST_F(NetworkStack, SendsOneRequestAtATimeInOrder) {
  Send(" /api/a/ ", true);
  Send("b");
  EXPECT_EQ(_jobs->Waiting.size(), 1U);
  EXPECT_TRUE(_blocker.IsBlocking());
  Run();
  EXPECT_FALSE(_blocker.IsBlocking());
  EXPECT_THAT(_server->Urls, ElementsAre("http://server/api/a/", "http://server/b/"));
  EXPECT_THAT(_answers, ElementsAre(" /api/a/  ok", "b ok"));
}

TEST_F(NetworkStack, RetriesLaterAndThenSendsTheNextRequest) {
  _server->StatusCode = 503;
  Send("a");
  Send("b");
  Run();
  EXPECT_THAT(_answers, ElementsAre("a failed", "b failed"));
  EXPECT_THAT(_delays->Seen, ElementsAre(0, 10, 100, 0, 10, 100));

  _delays->Seen.clear();
  _server->StatusCode = 404;
  Send("refused");
  Run();
  EXPECT_THAT(_delays->Seen, ElementsAre(0));

  _url = std::nullopt;
  Send("nowhere");
  Run();
  EXPECT_THAT(_delays->Seen, ElementsAre(0, 0));
  EXPECT_EQ(_answers.back(), "nowhere failed");
}

TEST_F(NetworkStack, ReportsDebugDataToTheSender) {
  _server->StatusCode = 404;
  std::vector<std::string> told;
  _stack->SendRequest(std::make_shared<TestRequest>("a"),
                      {.DebugData = [&](std::string_view text) { told.emplace_back(text); }});
  Run();
  EXPECT_THAT(told, IsSupersetOf({"url: http://server/a/", "retrying, number: 1",
                                  "retry reason: refused", "not retrying, client error"}));
}

// The server may already have carried out the request. If the request is repeated, the server
// doesn't carry it out again, but only repeats its answer.
TEST_F(NetworkStack, RepeatsARequestOnceIfATextComesInsteadOfTheAnswer) {
  _server->Texts = 1;
  Send("buy", true);
  _jobs->RunNext();
  EXPECT_TRUE(_blocker.IsBlocking()) << "else he buys it twice";
  Run();
  EXPECT_EQ(_server->Urls.size(), 2U);
  _server->Texts = 2;
  Send("again", true);
  Run();
  EXPECT_THAT(_answers, ElementsAre("buy ok", "again nothing"));
  EXPECT_FALSE(_blocker.IsBlocking());

  _answers.clear();
  _server->Text = "?";  // an answer that is broken
  _server->Texts = 1;
  Send("buy", true);
  _jobs->RunNext();
  EXPECT_TRUE(_blocker.IsBlocking());
  Run();
  _server->Texts = 2;
  Send("again", true);
  Run();
  EXPECT_THAT(_answers, ElementsAre("buy ok", "again failed"));
  EXPECT_FALSE(_blocker.IsBlocking());
}

// The web page comes from a proxy in front of a closed server.
TEST_F(NetworkStack, RetriesWhileAWebPageComesInsteadOfTheAnswer) {
  for (const char* const page :
       {"<!DOCTYPE html><title>Closed</title>", "\xEF\xBB\xBF\r\n<HTML><title>Closed</title>"}) {
    _server->Text = page;
    _server->Texts = 3;
    Send("buy", true);
    _jobs->RunNext();
    EXPECT_TRUE(_blocker.IsBlocking()) << "else he buys it twice";
    Run();
    EXPECT_THAT(_logger->TakeLines(), Contains(HasSubstr("<title>Closed")));
  }
  _server->Text = "<color=red>Sold out</color>";  // the server's own text
  _server->Texts = 3;
  Send("buy", true);
  Run();
  EXPECT_THAT(_answers, ElementsAre("buy ok", "buy ok", "buy nothing"));
}

TEST_F(NetworkStack, LogsEveryStepIfEnabled) {
  const auto log = [&] {
    Send("a");
    Run();
    return _logger->TakeLines();
  };
  const auto step = Contains(HasSubstr("[a] status code: 200"));
  EXPECT_THAT(log(), testing::Not(step));
  NetworkCommunicatorDebugger::ExtensiveNetworkLogging = true;
  EXPECT_THAT(log(), step);
  _server->StatusCode = 404;
  EXPECT_THAT(log(), Contains("Info: [a] Retry number changed to 1"));
  NetworkCommunicatorDebugger::ExtensiveNetworkLogging = false;
}

TEST_F(NetworkStack, KeepsTheLastRequestsForDevelopers) {
  using enum NetworkRequestDebugInfo::State;
  _server->StatusCode = 404;
  Send("refused");
  Run();
  _server->StatusCode = 200;
  _server->Texts = 1;
  Send("a");
  Run();
  const auto first = _debugger->GetRequests();
  ASSERT_EQ(first.size(), 2U);
  EXPECT_EQ(first[0].CurrentState, Error);
  EXPECT_EQ(first[0].RetryNumber, 1);
  EXPECT_THAT(first[0].Errors, ElementsAre("refused", "refused"));
  EXPECT_EQ(first[1].CurrentState, EndedSuccessful);
  EXPECT_EQ(first[1].FullUrl, "http://server/a/");
  EXPECT_THAT(first[1].ErrorsResponses, ElementsAre("busy"));

  for (int i = 0; i < 25; ++i) {
    Send("b");
    Run();
  }
  const auto last = _debugger->GetRequests();
  EXPECT_EQ(last[0].Endpoint, "refused") << "only successful requests are dropped from the list";
  EXPECT_EQ(last[1].Endpoint, "b");
  EXPECT_LE(last.size(), 22U);
}

TEST_F(NetworkStack, HandlersThatThrowDoNotBlockTheQueue) {
  Send("a");
  Send("b");
  _throws = true;
  EXPECT_THROW(_jobs->RunNext(), std::runtime_error);
  _throws = false;
  Run();
  EXPECT_THAT(_answers, ElementsAre("a ok", "b ok"));
}

TEST_F(NetworkStack, CanBeDestroyedDuringARequest) {
  Send("a", true);
  Send("b");
  _stack = nullptr;
  Run();
  EXPECT_THAT(_answers, ElementsAre());
}

TEST_F(NetworkStack, RequestsAbortedByTheEndOfTheGameHaveNotFailed) {
  _server->StatusCode = 0;
  Send("a", true);
  Run();
  EXPECT_FALSE(_blocker.IsBlocking());
  EXPECT_THAT(_delays->Seen, ElementsAre());
  EXPECT_THAT(_answers, ElementsAre());
}

TEST(NetworkDynamicTimeout, FollowsTheSpeedOfTheConnection) {
  NetworkDynamicTimeout timeout(std::make_shared<RecordingLogger>(), {10000, 5000, 5});
  for (int i = 0; i < 6; ++i)
    timeout.Increment();
  EXPECT_EQ(timeout.CurrentTimestampMilliseconds(), 35000);
  timeout.Decrement(31000);
  EXPECT_EQ(timeout.CurrentTimestampMilliseconds(), 35000);
  timeout.Decrement(20000);
  EXPECT_EQ(timeout.CurrentTimestampMilliseconds(), 30000);
}

}  // namespace
}  // namespace Brannick::Net
