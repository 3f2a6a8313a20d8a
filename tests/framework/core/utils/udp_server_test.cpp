#include "framework/core/utils/udp_server.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

#include <chrono>

namespace Ostrel::Network::Udp {
namespace {

class Peer {
 public:
  Peer() {
    const timeval atMost = {10, 0};
    setsockopt(_socket, SOL_SOCKET, SO_RCVTIMEO, &atMost, sizeof(atMost));
  }
  ~Peer() { close(_socket); }

  void Send(uint16_t port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(port);
    sendto(_socket, "hello", 5, 0, reinterpret_cast<sockaddr*>(&address), sizeof(address));
  }
  std::string Receive() {
    char buffer[16];
    const ssize_t size = recv(_socket, buffer, sizeof(buffer), 0);
    return {buffer, static_cast<size_t>(std::max<ssize_t>(size, 0))};
  }

 private:
  const int _socket = socket(AF_INET, SOCK_DGRAM, 0);
};

void WaitForClients(const UdpServer& server, size_t count) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
  while (server.Clients().size() < count) {
    ASSERT_LT(std::chrono::steady_clock::now(), end);
    std::this_thread::yield();
  }
}

TEST(UdpServerTest, SendsToAllClients) {
  UdpServer server(0, 16);
  const std::vector<uint8_t> data = {'n', 'e', 'w', 's'};
  server.SendToAll(data);
  server.Start();
  Peer first, second;
  first.Send(server.BoundPort());
  first.Send(server.BoundPort());
  WaitForClients(server, 1);
  second.Send(server.BoundPort());
  WaitForClients(server, 2);
  EXPECT_EQ(server.Clients().size(), 2u);
  server.SendToAll(data);
  EXPECT_EQ(first.Receive(), "news");
  EXPECT_EQ(second.Receive(), "news");

  // The data is too long for a datagram, so sending it fails.
  server.SendTo(std::vector<uint8_t>(100'000), server.Clients()[0]);
  EXPECT_EQ(server.Clients().size(), 1u);

  server.Stop();
  server.Stop();
  EXPECT_TRUE(server.Clients().empty());
  server.Start();
  first.Send(server.BoundPort());
  WaitForClients(server, 1);
}

TEST(UdpServerTest, RejectsInvalidPorts) {
  EXPECT_THROW(UdpServer(65536, 16), std::out_of_range);
}

}  // namespace
}  // namespace Ostrel::Network::Udp
