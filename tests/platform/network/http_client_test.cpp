#include "platform/network/http_client.h"

#include <gtest/gtest.h>
#include <httplib.h>

#include <atomic>
#include <set>
#include <thread>

namespace Platform {
namespace {

using namespace std::chrono_literals;
using Cause = HttpError::Cause;

class HttpClientTest : public testing::Test {
 protected:
  HttpClientTest() {
    _server.Get("/missing", [](const auto&, auto& answer) {
      answer.status = 404;
      answer.set_content(std::string(5000, 'x'), "text/plain");  // the server compresses it
    });
    _server.Get("/refused", [](const auto&, auto& answer) {
      answer.status = 403;
      answer.set_content_provider(9, "x/y", [](size_t, size_t, auto&) { return false; });
    });
    _server.Post("/echo", [](const auto& request, auto& answer) {
      answer.set_content(request.get_header_value("a") + "|" + request.get_header_value("b") + "|" +
                             request.get_header_value("Content-Type") + "|" + request.body,
                         "text/plain");
    });
    // Answers only after Release.
    _server.Get("/slow", [this](const auto&, auto& answer) {
      ++_slow;
      _isReleased.wait(false);
      answer.set_content("late", "text/plain");
    });
    // Sends ten pieces with pauses of a fifth of a second.
    _server.Get("/pieces", [](const auto&, auto& answer) {
      answer.set_content_provider(10, "x/y", [](size_t, size_t, httplib::DataSink& sink) {
        std::this_thread::sleep_for(200ms);
        return sink.write("x", 1);
      });
    });
    // Sends no body before Release.
    _server.Get("/stuck", [this](const auto&, auto& answer) {
      answer.set_content_provider(1, "x/y", [this](size_t, size_t, auto&) {
        _isReleased.wait(false);
        return false;
      });
    });
    _server.Get("/endless", [](const auto&, auto& answer) {
      answer.set_chunked_content_provider("x/y", [](size_t, httplib::DataSink& sink) {
        const std::string piece(1 << 20, 'x');
        return sink.write(piece.data(), piece.size());
      });
    });
    _server.Get("/packed", [](const auto&, auto& answer) {
      answer.set_content(std::string(110 << 20, 'x'), "text/plain");
    });
    _server.Get("/away", [](const auto&, auto& answer) { answer.set_redirect("/missing"); });
    _server.Get("/abroad", [this](const auto&, auto& answer) {
      answer.set_redirect("http://localhost:" + std::to_string(_port) + "/missing");
    });
    _server.set_keep_alive_max_count(1);  // an open connection would delay stopping the server
    _server.new_task_queue = [] { return new httplib::ThreadPool(20); };
    _port = _server.bind_to_any_port("127.0.0.1");
    _thread = std::thread([this] { _server.listen_after_bind(); });
    while (!_server.is_running())
      std::this_thread::yield();
  }
  ~HttpClientTest() override {
    Release();
    _server.stop();
    _thread.join();
  }

  void Release() {
    _isReleased = true;
    _isReleased.notify_all();
  }
  std::string Url(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(_port) + path;
  }
  static std::optional<Cause> FailureOf(const HttpRequest& request,
                                        const HttpWatcher& watcher = {}) {
    try {
      SendHttp(request, watcher);
    } catch (const HttpError& error) {
      return error.Reason;
    }
    return std::nullopt;
  }

  httplib::Server _server;
  int _port = 0;
  std::thread _thread;
  std::atomic<int> _slow = 0;
  std::atomic<bool> _isReleased = false;
};

TEST_F(HttpClientTest, ReturnsAnswersAndErrorsUnpacked) {
  const HttpAnswer missing = SendHttp({.Url = Url("/missing")});
  EXPECT_EQ(missing.StatusCode, 404);
  EXPECT_EQ(missing.Reason, "Not Found");
  EXPECT_EQ(missing.Body, std::vector<uint8_t>(5000, 'x'));
  EXPECT_EQ(SendHttp({.Url = Url("/refused")}).StatusCode, 403)
      << "the status counts even if the text is cut off";

  const HttpAnswer echo = SendHttp({.Url = Url("/echo"),
                                    .Headers = {{"a", "1\r\nb: forged"}, {"b", ""}},
                                    .IsPost = true,
                                    .Body = std::string("x\0y", 3),
                                    .ContentType = "x/z"});
  EXPECT_EQ(std::string(echo.Body.begin(), echo.Body.end()),
            std::string("1b: forged||x/z|x\0y", 19));
  EXPECT_EQ(FailureOf({.Url = "http://127.0.0.1:1/"}), Cause::NoConnection);
}

TEST_F(HttpClientTest, TheTimeoutLimitsPausesNotTheWholeAnswer) {
  EXPECT_EQ(FailureOf({.Url = Url("/slow"), .Timeout = 100ms}), Cause::Timeout);
  EXPECT_EQ(FailureOf({.Url = Url("/stuck"), .Timeout = 100ms}), Cause::Timeout);
  EXPECT_EQ(FailureOf({.Url = Url("/pieces"), .Timeout = 1800ms}), std::nullopt);
}

TEST_F(HttpClientTest, RefusesAnswersThatAreTooLarge) {
  EXPECT_EQ(FailureOf({.Url = Url("/endless")}), Cause::BadAnswer);
  EXPECT_EQ(FailureOf({.Url = Url("/packed")}), Cause::BadAnswer)
      << "the limit applies to the unpacked size";
}

TEST_F(HttpClientTest, WaitingForOtherExchangesCountsTowardsTheTimeout) {
  std::thread others[8];
  for (std::thread& other : others)
    other = std::thread([this] { SendHttp({.Url = Url("/slow")}); });
  while (_slow < 8)
    std::this_thread::yield();
  EXPECT_EQ(FailureOf({.Url = Url("/missing"), .Timeout = 100ms}), Cause::Timeout);
  Release();
  for (std::thread& other : others)
    other.join();
  EXPECT_EQ(FailureOf({.Url = Url("/missing")}), std::nullopt);
}

TEST_F(HttpClientTest, ConnectionsAreUsedAgainExceptForPosts) {
  std::vector<int> ports;
  const auto note = [&](const auto& request, auto&) { ports.push_back(request.remote_port); };
  _server.Get("/port", note);
  _server.Post("/port", note);
  _server.set_keep_alive_max_count(9);
  _server.set_keep_alive_timeout(6);
  for (const bool isPost : {false, false, true})
    SendHttp({.Url = Url("/port"), .IsPost = isPost});
  EXPECT_EQ(ports[0], ports[1]);
  EXPECT_NE(ports[1], ports[2]) << "posts need a new connection, or they could arrive twice";
  _server.set_keep_alive_max_count(1);
  std::this_thread::sleep_for(5s);
  SendHttp({.Url = Url("/port")});
  EXPECT_EQ(std::set(ports.begin(), ports.end()).size(), 3) << "old connections aren't reused";
  // The server closes all connections and starts again.
  _server.stop();
  _thread.join();
  ASSERT_TRUE(_server.bind_to_port("127.0.0.1", _port));
  _thread = std::thread([this] { _server.listen_after_bind(); });
  while (!_server.is_running())
    std::this_thread::yield();
  EXPECT_EQ(SendHttp({.Url = Url("/port")}).StatusCode, 200);
}

TEST_F(HttpClientTest, LocalServersNeedNoProxy) {
  setenv("http_proxy", Url("").c_str(), 1);
  EXPECT_EQ(SendHttp({.Url = "http://elsewhere.test/missing"}).StatusCode, 404);
  for (const char* const device : {"localhost", "127.0.0.1", "[::1]"})
    EXPECT_EQ(FailureOf({.Url = std::string("http://") + device + ":1/missing"}),
              Cause::NoConnection)
        << device;
  unsetenv("http_proxy");
}

TEST_F(HttpClientTest, CanBeAborted) {
  const HttpWatcher watcher{.IsAborted = [this] { return _slow > 0; }};
  EXPECT_EQ(FailureOf({.Url = Url("/slow")}, watcher), Cause::Aborted);
}

TEST_F(HttpClientTest, HeadersAreNotRedirectedToOtherServers) {
  const std::vector<HttpHeader> secret = {{"token", "x"}};
  EXPECT_EQ(SendHttp({.Url = Url("/away"), .Headers = secret}).StatusCode, 404);
  EXPECT_EQ(SendHttp({.Url = Url("/abroad")}).StatusCode, 404);
  EXPECT_EQ(SendHttp({.Url = Url("/abroad"), .Headers = secret}).StatusCode, 302);
}

}  // namespace
}  // namespace Platform
