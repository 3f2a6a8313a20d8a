#include "framework/core/utils/udp_server.h"

#include <netinet/in.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <stdexcept>
#include <system_error>
#include <utility>

namespace Ostrel::Network::Udp {
namespace {

sockaddr_in ToSystemAddress(const EndPoint& endPoint) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(endPoint.Address);
  address.sin_port = htons(endPoint.Port);
  return address;
}

EndPoint FromSystemAddress(const sockaddr_in& address) {
  return {ntohl(address.sin_addr.s_addr), ntohs(address.sin_port)};
}

int OpenSocket(uint16_t port) {
  const int opened = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  const int yes = 1;
  const sockaddr_in address = ToSystemAddress({INADDR_ANY, port});
  if (opened >= 0 && setsockopt(opened, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof(yes)) == 0 &&
      bind(opened, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0) {
    return opened;
  }
  const int error = errno;
  if (opened >= 0) close(opened);
  throw std::system_error(error, std::generic_category(), "Cannot listen on a port");
}

}  // namespace

UdpServer::UdpServer(int32_t port, uint32_t bufferSize) : _port(port), _byteData(bufferSize) {
  if (port < 0 || port > UINT16_MAX) throw std::out_of_range("Invalid port");
}

void UdpServer::Start() {
  const std::lock_guard lock(_lock);
  if (_serverSocket >= 0) return;
  const int opened = OpenSocket(static_cast<uint16_t>(_port));
  _stopEvent = eventfd(0, EFD_CLOEXEC);
  try {
    if (_stopEvent < 0) throw std::system_error(errno, std::generic_category());
    _receiver = std::thread(&UdpServer::Receive, this, opened, _stopEvent);
  } catch (...) {
    close(opened);
    if (_stopEvent >= 0) close(_stopEvent);
    throw;
  }
  _serverSocket = opened;
}

void UdpServer::Stop() {
  if (!_receiver.joinable()) return;
  eventfd_write(_stopEvent, 1);
  _receiver.join();
  close(_stopEvent);
  const std::lock_guard lock(_lock);
  close(std::exchange(_serverSocket, -1));
  _clientList.clear();
}

// Runs on its own thread until the stop event is set.
void UdpServer::Receive(int serverSocket, int stopEvent) {
  pollfd waitFor[] = {{serverSocket, POLLIN, 0}, {stopEvent, POLLIN, 0}};
  while (true) {
    poll(waitFor, std::size(waitFor), -1);
    if (waitFor[1].revents) return;
    if (!waitFor[0].revents) continue;
    sockaddr_in sender{};
    socklen_t senderSize = sizeof(sender);
    if (recvfrom(serverSocket, _byteData.data(), _byteData.size(), MSG_DONTWAIT,
                 reinterpret_cast<sockaddr*>(&sender), &senderSize) >= 0) {
      Remember(FromSystemAddress(sender));
    } else if (errno != EAGAIN && errno != EINTR) {
      std::printf("Cannot receive a datagram: %s\n", std::strerror(errno));
    }
  }
}

void UdpServer::Remember(const EndPoint& client) {
  const std::lock_guard lock(_lock);
  if (std::ranges::find(_clientList, client) == _clientList.end()) _clientList.push_back(client);
}

void UdpServer::SendTo(std::span<const uint8_t> data, const EndPoint& clientEp) {
  const sockaddr_in address = ToSystemAddress(clientEp);
  const std::lock_guard lock(_lock);
  if (sendto(_serverSocket, data.data(), data.size(), 0,
             reinterpret_cast<const sockaddr*>(&address), sizeof(address)) < 0) {
    std::erase(_clientList, clientEp);
  }
}

void UdpServer::SendToAll(std::span<const uint8_t> data) {
  for (const EndPoint& client : Clients())
    SendTo(data, client);
}

std::vector<EndPoint> UdpServer::Clients() const {
  const std::lock_guard lock(_lock);
  return _clientList;
}

uint16_t UdpServer::BoundPort() const {
  const std::lock_guard lock(_lock);
  sockaddr_in address{};
  socklen_t size = sizeof(address);
  getsockname(_serverSocket, reinterpret_cast<sockaddr*>(&address), &size);
  return FromSystemAddress(address).Port;
}

}  // namespace Ostrel::Network::Udp
