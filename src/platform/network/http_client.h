#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "base/enum_names.h"

namespace Platform {

struct HttpHeader {
  std::string Name;
  std::string Value;
};

// A named part of a form; a file has a name and a type, a text neither.
struct HttpFormPart {
  std::string Name;
  std::string Value;
  std::string FileName = {};
  std::string ContentType = {};
};

struct HttpRequest {
  std::string Url;  // with its parameters
  std::string UserAgent = {};
  std::vector<HttpHeader> Headers = {};
  bool IsPost = false;
  // What a POST carries: a form, or a text of some type.
  std::vector<HttpFormPart> Form = {};
  std::string Body = {};
  std::string ContentType = {};
  // Otherwise the answer that redirects comes back. A POST is never redirected, and headers are
  // sent to the same server only: they may hold secrets.
  bool FollowsRedirects = true;
  // How long it may take until the answer begins, also by waiting for other exchanges with the
  // host, and then between two pieces of it.
  std::chrono::milliseconds Timeout{30'000};
};

struct HttpAnswer {
  int StatusCode = 0;
  std::string Reason;  // "Not Found"
  std::vector<HttpHeader> Headers;
  std::vector<uint8_t> Body;  // unpacked
};

// There is no answer, or no whole one. Its text never has more of the address than the host.
class HttpError : public std::runtime_error {
 public:
  enum class Cause : uint8_t { Timeout, UnknownHost, NoConnection, Aborted, BadAnswer };

  HttpError(Cause cause, const std::string& message) : std::runtime_error(message), Why(cause) {}

  const Cause Why;
};

constexpr auto EnumNames(HttpError::Cause) {
  using enum HttpError::Cause;
  return std::to_array<Base::EnumEntry>({{Timeout, "Timeout"},
                                         {UnknownHost, "UnknownHost"},
                                         {NoConnection, "NoConnection"},
                                         {Aborted, "Aborted"},
                                         {BadAnswer, "BadAnswer"}});
}

// What an exchange tells meanwhile. Both are called on its thread.
struct HttpWatcher {
  std::function<bool()> IsAborted = {};
  std::function<void(int64_t received, int64_t total)> OnProgress = {};  // 0 for an unknown total
};

// One exchange over HTTP, on the calling thread; best in a job. Whatever the server answers comes
// back, errors too.
HttpAnswer SendHttp(const HttpRequest& request, const HttpWatcher& watcher = {});

// For one value of a query.
std::string EscapeForUrl(std::string_view text);

}  // namespace Platform
