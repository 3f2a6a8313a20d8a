#include "server/http_server.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>

#include <thread>

namespace Brannick::Server {
namespace {

class HttpServerTest : public testing::Test {
 protected:
  HttpServerTest() {
    _server.Post("/", [](const auto& request, auto& answer) {
      answer.set_content(std::to_string(request.body.size()), "text/plain");
    });
    _port = _server.bind_to_any_port("127.0.0.1");
    _thread = std::thread([this] { _server.listen_after_bind(); });
    while (!_server.is_running())
      std::this_thread::yield();
  }
  ~HttpServerTest() override {
    _server.stop();
    _thread.join();
  }

  int Connect() const {
    const int connection = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET,
                        .sin_port = htons(static_cast<std::uint16_t>(_port)),
                        .sin_addr = {htonl(INADDR_LOOPBACK)},
                        .sin_zero = {}};
    EXPECT_EQ(connect(connection, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    return connection;
  }

  HttpServer _server{{.TimeOfRequest = std::chrono::milliseconds(1500), .SizeOfRequest = 100'000}};
  int _port = 0;
  std::thread _thread;
};

TEST_F(HttpServerTest, SlowClientsDontBlockOthersAndAreCutOff) {
  std::vector<int> slow;
  for (int i = 0; i < 40; ++i)
    slow.push_back(Connect());
  const auto isAnyOpen = [&] {
    bool isOpen = false;
    for (const int connection : slow)
      isOpen |= send(connection, "P", 1, MSG_NOSIGNAL) == 1;
    return isOpen;
  };
  EXPECT_TRUE(isAnyOpen());
  const auto answer = httplib::Client("127.0.0.1", _port).Post("/", "12345", "text/plain");
  ASSERT_TRUE(answer);
  EXPECT_EQ(answer->body, "5");

  // The server must close the slow connections: their bytes come in time, but their requests never
  // end.
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
  while (isAnyOpen() && std::chrono::steady_clock::now() < end)
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
  EXPECT_FALSE(isAnyOpen());
  for (const int connection : slow)
    close(connection);
}

TEST_F(HttpServerTest, RefusesLargeBodiesEvenWithoutAGivenLength) {
  httplib::Client client("127.0.0.1", _port);
  const auto send = [&](std::size_t pieces) {
    const std::string piece(10'000, 'a');
    const auto answer = client.Post(
        "/",
        [&, left = pieces](std::size_t, httplib::DataSink& sink) mutable {
          if (left-- == 0) {
            sink.done();
            return true;
          }
          return sink.write(piece.data(), piece.size());
        },
        "text/plain");
    return answer && answer->status == 200 ? answer->body : "";
  };
  EXPECT_EQ(send(9), "90000");
  EXPECT_EQ(send(1000), "");
  const auto whole = client.Post("/", std::string(1'000'000, 'a'), "text/plain");
  EXPECT_FALSE(whole && whole->status == 200);
}

}  // namespace
}  // namespace Brannick::Server
