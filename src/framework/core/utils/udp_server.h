#pragma once

#include <cstdint>
#include <mutex>
#include <span>
#include <thread>
#include <vector>

namespace Ostrel::Network::Udp {

// An IPv4 address and port, both in host byte order.
struct EndPoint {
  uint32_t Address = 0;
  uint16_t Port = 0;

  bool operator==(const EndPoint&) const = default;
};

// Remembers everybody who sends it a datagram as a client, and can send data to one or all clients.
// It ignores the content of the datagrams that it receives.
class UdpServer {
 public:
  UdpServer(int32_t port, uint32_t bufferSize);
  UdpServer(const UdpServer&) = delete;
  UdpServer& operator=(const UdpServer&) = delete;
  ~UdpServer() { Stop(); }

  // Throws std::system_error if the port isn't available.
  void Start();
  // Also forgets all clients.
  void Stop();

  // If sending fails, the client is removed from the list.
  void SendTo(std::span<const uint8_t> data, const EndPoint& clientEp);
  void SendToAll(std::span<const uint8_t> data);

  // In the order of their first datagrams.
  std::vector<EndPoint> Clients() const;
  // Returns the port that the system has chosen if port 0 was requested.
  uint16_t BoundPort() const;

 private:
  void Receive(int serverSocket, int stopEvent);
  void Remember(const EndPoint& client);

  const int32_t _port;
  std::vector<uint8_t> _byteData;
  std::thread _receiver;
  int _stopEvent = -1;

  mutable std::mutex _lock;  // guards the fields below
  int _serverSocket = -1;
  std::vector<EndPoint> _clientList;
};

}  // namespace Ostrel::Network::Udp
