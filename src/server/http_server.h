#pragma once

#include <httplib.h>

#include <chrono>
#include <cstddef>
#include <map>
#include <string>

namespace Brannick::Server {

// Returns the parts of a submitted form by name.
std::multimap<std::string, std::string> FormOf(const httplib::Request& request);

// The library's server with limits. Without them, its timeout would start again with each byte, so
// a few slow clients could keep all others out, and it would accept requests of any size.
class HttpServer final : public httplib::Server {
 public:
  // Far more than any client on the same machine needs.
  struct Limits {
    std::chrono::milliseconds TimeOfRequest{10'000};
    std::chrono::milliseconds TimeOfAnswer{30'000};
    std::size_t SizeOfRequest = 16 << 20;
  };

  HttpServer() : HttpServer(Limits()) {}
  explicit HttpServer(const Limits& limits);

 private:
  bool process_and_close_socket(socket_t socket) override;

  const Limits _limits;
};

}  // namespace Brannick::Server
