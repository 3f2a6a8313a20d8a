#pragma once

#include <cstdint>
#include <mutex>
#include <span>
#include <thread>
#include <vector>

namespace Ostrel::Network::Udp {

// An IPv4 address and port, both in the order of the host.
struct EndPoint {
  uint32_t Address = 0;
  uint16_t Port = 0;

  bool operator==(const EndPoint&) const = default;
};

// Remembers everybody who sends it a datagram, and sends to one or all of them. What the datagrams
// hold is not looked at.
class UdpServer {
 public:
  UdpServer(int32_t port, uint32_t bufferSize);
  UdpServer(const UdpServer&) = delete;
  UdpServer& operator=(const UdpServer&) = delete;
  ~UdpServer() { Stop(); }

  // A std::system_error when the port can't be had.
  void Start();
  // Forgets everybody.
  void Stop();

  // A peer to whom nothing can be sent is forgotten.
  void SendTo(std::span<const uint8_t> data, const EndPoint& clientEp);
  void SendToAll(std::span<const uint8_t> data);

  // In the order in which they first wrote.
  std::vector<EndPoint> Clients() const;
  // The port that the system chose when port 0 was asked for.
  uint16_t BoundPort() const;

 private:
  void Receive(int serverSocket, int stopEvent);
  void Remember(const EndPoint& client);

  const int32_t _port;
  std::vector<uint8_t> _byteData;
  std::thread _receiver;
  int _stopEvent = -1;

  mutable std::mutex _lock;  // guards what follows
  int _serverSocket = -1;
  std::vector<EndPoint> _clientList;
};

}  // namespace Ostrel::Network::Udp
