#include "server/http_server.h"

#include <poll.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <chrono>

namespace Brannick::Server {
namespace {

using Clock = std::chrono::steady_clock;

constexpr std::size_t kConnections = 64;
// How long a stop of the server may go unnoticed.
constexpr std::chrono::milliseconds kStep{20};

// False when it doesn't come in time, or when the server stops.
bool WaitFor(short event, socket_t socket, const std::atomic<socket_t>& server,
             Clock::time_point end) {
  pollfd state{.fd = socket, .events = event, .revents = 0};
  while (server != INVALID_SOCKET && Clock::now() < end) {
    const int ready = poll(&state, 1, static_cast<int>(kStep.count()));
    if (ready > 0) return (state.revents & event) != 0;
    if (ready < 0 && errno != EINTR) return false;
  }
  return false;
}

// One request and its answer on a connection. What comes too slowly, or is too large, ends like a
// connection that is lost.
class Exchange final : public httplib::Stream {
 public:
  Exchange(socket_t socket, const std::atomic<socket_t>& server, const HttpServer::Limits& limits)
      : _socket(socket), _server(server), _limits(limits) {}

  bool is_readable() const override { return _next < _end || WaitFor(POLLIN, _endOfRequest); }
  bool is_writable() const override {
    return WaitFor(POLLOUT, Clock::now() + _limits.TimeOfAnswer);
  }

  // The library reads headers letter by letter.
  ssize_t read(char* to, std::size_t size) override {
    if (_next == _end) {
      if (_received > _limits.SizeOfRequest || !WaitFor(POLLIN, _endOfRequest)) return -1;
      const ssize_t count = recv(_socket, _buffer.data(), _buffer.size(), 0);
      if (count <= 0) return count;
      _next = 0;
      _end = static_cast<std::size_t>(count);
      _received += _end;
    }
    const std::size_t taken = std::min(size, _end - _next);
    std::copy_n(_buffer.begin() + static_cast<std::ptrdiff_t>(_next), taken, to);
    _next += taken;
    return static_cast<ssize_t>(taken);
  }
  ssize_t write(const char* from, std::size_t size) override {
    if (_endOfAnswer == Clock::time_point()) _endOfAnswer = Clock::now() + _limits.TimeOfAnswer;
    while (WaitFor(POLLOUT, _endOfAnswer)) {
      const ssize_t count = send(_socket, from, size, MSG_NOSIGNAL | MSG_DONTWAIT);
      if (count >= 0 || (errno != EAGAIN && errno != EINTR)) return count;
    }
    return -1;
  }

  // Nobody asks who it is: only this machine can connect.
  void get_remote_ip_and_port(std::string& /*ip*/, int& /*port*/) const override {}
  void get_local_ip_and_port(std::string& /*ip*/, int& /*port*/) const override {}
  socket_t socket() const override { return _socket; }

 private:
  bool WaitFor(short event, Clock::time_point end) const {
    return Server::WaitFor(event, _socket, _server, end);
  }

  const socket_t _socket;
  const std::atomic<socket_t>& _server;
  const HttpServer::Limits& _limits;
  const Clock::time_point _endOfRequest = Clock::now() + _limits.TimeOfRequest;
  Clock::time_point _endOfAnswer;
  std::array<char, 16384> _buffer;
  std::size_t _next = 0;
  std::size_t _end = 0;
  std::size_t _received = 0;
};

}  // namespace

HttpServer::HttpServer(const Limits& limits) : _limits(limits) {
  new_task_queue = [] { return new httplib::ThreadPool(kConnections); };
}

bool HttpServer::process_and_close_socket(socket_t socket) {
  bool isAnswered = false;
  bool isClosed = false;
  for (std::size_t left = keep_alive_max_count_; left > 0 && !isClosed; --left) {
    const auto patience = std::chrono::seconds(keep_alive_timeout_sec_);
    if (!WaitFor(POLLIN, socket, svr_sock_, Clock::now() + patience)) break;
    Exchange exchange(socket, svr_sock_, _limits);
    isAnswered = process_request(exchange, left == 1, isClosed, nullptr);
    isClosed |= !isAnswered;
  }
  shutdown(socket, SHUT_RDWR);
  close(socket);
  return isAnswered;
}

}  // namespace Brannick::Server
