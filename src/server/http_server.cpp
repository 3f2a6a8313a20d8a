#include "server/http_server.h"

#include <poll.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <chrono>

namespace Brannick::Server {
namespace {

using Clock = std::chrono::steady_clock;

constexpr std::size_t kMaxConnections = 64;
// The longest time until a waiting connection notices that the server has stopped.
constexpr std::chrono::milliseconds kStep{20};

// Returns false if the event doesn't come in time, or if the server stops.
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

// One request and its answer on a connection. If they take too long or the request is too large,
// the library sees a lost connection. Versions of the library have different names for some of
// these methods, so none of them says `override`.
class Exchange final : public httplib::Stream {
 public:
  Exchange(socket_t socket, const std::atomic<socket_t>& server, const HttpServer::Limits& limits)
      : _socket(socket), _server(server), _limits(limits) {}

  bool is_readable() const { return _next < _end; }
  bool wait_readable() const { return is_readable() || WaitFor(POLLIN, _endOfRequest); }
  bool is_writable() const { return wait_writable(); }
  bool wait_writable() const { return WaitFor(POLLOUT, Clock::now() + _limits.TimeOfAnswer); }

  // Buffers the received bytes, because the library reads headers byte by byte.
  ssize_t read(char* to, std::size_t size) {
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
  ssize_t write(const char* from, std::size_t size) {
    if (_endOfAnswer == Clock::time_point()) _endOfAnswer = Clock::now() + _limits.TimeOfAnswer;
    while (WaitFor(POLLOUT, _endOfAnswer)) {
      const ssize_t count = send(_socket, from, size, MSG_NOSIGNAL | MSG_DONTWAIT);
      if (count >= 0 || (errno != EAGAIN && errno != EINTR)) return count;
    }
    return -1;
  }

  // The addresses aren't needed, because only this machine can connect.
  void get_remote_ip_and_port(std::string& /*ip*/, int& /*port*/) const {}
  void get_local_ip_and_port(std::string& /*ip*/, int& /*port*/) const {}
  socket_t socket() const { return _socket; }
  time_t duration() const {
    using std::chrono::milliseconds;
    return std::chrono::duration_cast<milliseconds>(Clock::now() - _begin).count();
  }

 private:
  bool WaitFor(short event, Clock::time_point end) const {
    return Server::WaitFor(event, _socket, _server, end);
  }

  const socket_t _socket;
  const std::atomic<socket_t>& _server;
  const HttpServer::Limits& _limits;
  const Clock::time_point _begin = Clock::now();
  const Clock::time_point _endOfRequest = _begin + _limits.TimeOfRequest;
  Clock::time_point _endOfAnswer;
  std::array<char, 16384> _buffer;
  std::size_t _next = 0;
  std::size_t _end = 0;
  std::size_t _received = 0;
};

}  // namespace

std::multimap<std::string, std::string> FormOf(const httplib::Request& request) {
  std::multimap<std::string, std::string> form;
  const auto add = [&](const auto& parts) {
    for (const auto& [name, part] : parts)
      form.emplace(name, part.content);
  };
  // Later versions of the library keep text fields separate from files.
  const auto addAll = [&](const auto& received) {
    if constexpr (requires { received.files; }) {
      add(received.files);
    } else {
      add(received.form.fields);
      add(received.form.files);
    }
  };
  addAll(request);
  return form;
}

HttpServer::HttpServer(const Limits& limits) : _limits(limits) {
  new_task_queue = [] { return new httplib::ThreadPool(kMaxConnections); };
}

bool HttpServer::process_and_close_socket(socket_t socket) {
  bool isAnswered = false;
  bool isClosed = false;
  for (std::size_t left = keep_alive_max_count_; left > 0 && !isClosed; --left) {
    const auto patience = std::chrono::seconds(keep_alive_timeout_sec_);
    if (!WaitFor(POLLIN, socket, svr_sock_, Clock::now() + patience)) break;
    Exchange exchange(socket, svr_sock_, _limits);
    // Later versions of the library also expect the addresses of both sides as arguments.
    const auto process = [&](auto* self) {
      if constexpr (requires { self->process_request(exchange, true, isClosed, nullptr); })
        return self->process_request(exchange, left == 1, isClosed, nullptr);
      else
        return self->process_request(exchange, {}, 0, {}, 0, left == 1, isClosed, nullptr);
    };
    isAnswered = process(this);
    isClosed |= !isAnswered;
  }
  shutdown(socket, SHUT_RDWR);
  close(socket);
  return isAnswered;
}

}  // namespace Brannick::Server
