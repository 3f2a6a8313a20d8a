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

// A named part of a form. Files have a FileName and a ContentType, texts have neither.
struct HttpFormPart {
  std::string Name;
  std::string Value;
  std::string FileName = {};
  std::string ContentType = {};
};

// A POST is never redirected. Requests with headers are only redirected to the same server, since
// headers may contain secrets.
struct HttpRequest {
  std::string Url;  // including the query
  std::string UserAgent = {};
  std::vector<HttpHeader> Headers = {};
  bool IsPost = false;
  // The content of a POST: a form, or a text with its type.
  std::vector<HttpFormPart> Form = {};
  std::string Body = {};
  std::string ContentType = {};
  // The longest time until the answer begins, including the wait for other exchanges with the host,
  // and then between two pieces of the answer.
  std::chrono::milliseconds Timeout{30'000};
};

struct HttpAnswer {
  int StatusCode = 0;
  std::string Reason;  // such as "Not Found"
  std::vector<HttpHeader> Headers;
  std::vector<uint8_t> Body;  // decompressed
};

// Thrown if there is no complete answer. The message contains no more of the address than the host.
class HttpError : public std::runtime_error {
 public:
  enum class Cause : uint8_t { Timeout, UnknownHost, NoConnection, Aborted, BadAnswer };

  HttpError(Cause cause, const std::string& message) : std::runtime_error(message), Reason(cause) {}

  const Cause Reason;
};

constexpr auto EnumNames(HttpError::Cause) {
  using enum HttpError::Cause;
  return std::to_array<Base::EnumEntry>({{Timeout, "Timeout"},
                                         {UnknownHost, "UnknownHost"},
                                         {NoConnection, "NoConnection"},
                                         {Aborted, "Aborted"},
                                         {BadAnswer, "BadAnswer"}});
}

// Functions that are called during an exchange, on its thread.
struct HttpWatcher {
  std::function<bool()> IsAborted = {};
  std::function<void(int64_t received, int64_t total)> OnProgress = {};  // 0 for an unknown total
};

// Sends a request and waits for the answer, so it is best called in a job. If the server answers
// with an error, that answer is returned, too.
HttpAnswer SendHttp(const HttpRequest& request, const HttpWatcher& watcher = {});

// Escapes one value of a query.
std::string EscapeForUrl(std::string_view text);

}  // namespace Platform
