/*
 * Performs one HTTP exchange per call of Send, which returns when the exchange is over.
 * MakeRequest translates the request for the platform's client, and the answer comes back as a
 * status, a body and the headers joined into one text. Errors of the client and statuses outside
 * 200 to 299 become a NetworkRequestException, whose type influences how often the retrying layer
 * repeats the request.
 */
#include "net/transport/web_client_request.h"

#include "base/format.h"
#include "framework/core/threading/thread_run.h"
#include "net/transport/network_exception.h"
#include "platform/network/http_client.h"

namespace Brannick::Net {
namespace {

// Expects a URL without a query, as the first parameter gets the '?'. For "/a" with v=1 and l=en,
// the result is "/a?v=1&l=en". Values are escaped, while names are inserted as they are.
std::string CreateUriWithParameters(std::string url, const NameValueCollection& parameters) {
  char separator = '?';
  for (const auto& [name, value] : parameters.Entries()) {
    url.append(1, separator).append(name).append("=").append(Platform::EscapeForUrl(value));
    separator = '&';
  }
  return url;
}

Platform::HttpRequest MakeRequest(const WebRequest& web) {
  const INetworkRequest& request = *web.Request;
  Platform::HttpRequest http{.Url = web.Url,
                             .UserAgent = "Brannick HttpClientRequest 1.0",
                             .Timeout = std::chrono::milliseconds(web.TimeoutMilliseconds)};
  for (const auto& [name, value] : request.Headers().Entries())
    http.Headers.push_back({name, value});
  const PostBody* const body = request.PostData();
  // The parameters go into the URL only if there is no body.
  if (!body) {
    http.Url = CreateUriWithParameters(std::move(http.Url), request.Parameters());
    return http;
  }
  http.IsPost = true;
  http.Body = body->Text;
  http.ContentType = body->ContentType;
  for (const PostBody::Part& part : body->Form)
    http.Form.push_back({part.Name, part.Value, part.FileName, part.ContentType});
  return http;
}

std::string Describe(std::string_view errorType, int statusCode, std::string_view description) {
  return Base::Format(
      "Request send error. Error type: '{0}' status code: '{1}' status description: '{2}' ",
      errorType, statusCode, description);
}

// Raises the exception for an answer with an error status.
[[noreturn]] void Refuse(const Platform::HttpAnswer& answer) {
  using enum NetworkRequestExceptionType;
  // 503 gives 5 and so ServerError. 404 gives 4 and so ClientError, which the retrying layer
  // repeats at most once. 304 gives Unknown.
  const int kind = answer.StatusCode / 100;
  throw NetworkRequestException(
      Describe("ProtocolError", answer.StatusCode, answer.Reason),
      {.Type = kind == 5   ? ServerError
               : kind == 4 ? ClientError
                           : Unknown,
       .StatusCode = answer.StatusCode,
       .ResponseData = std::string(answer.Body.begin(), answer.Body.end())});
}

// Must be called while the error is being handled, so that the new exception contains it.
[[noreturn]] void Fail(const Platform::HttpError& error) {
  using enum Platform::HttpError::Cause;
  using Type = NetworkRequestExceptionType;
  // No status is known here, so StatusCode stays empty, and the 0 appears in the message alone.
  // MessageOf later appends the text of the nested error.
  std::throw_with_nested(NetworkRequestException(
      Describe(Base::EnumName(error.Reason), 0, ""),
      {.Type = error.Reason == UnknownHost ? Type::DomainResolveError : Type::Unknown,
       .ErrorStatus = error.Reason == Timeout ? NetworkMonitorErrorStatus::Timeout
                                              : NetworkMonitorErrorStatus::NoResponse}));
}

// A total of 0 or less gives 0 percent, which avoids a division by zero. Otherwise, 50 of 200
// bytes give 25.
DownloadProgress MakeProgress(int64_t received, int64_t total) {
  return {.DownloadedBytes = received,
          .TotalBytesToDownload = total,
          .Pct = total > 0 ? static_cast<int32_t>(received * 100 / total) : 0};
}

}  // namespace

WebAnswer WebClientRequestFactory::Send(const WebRequest& request,
                                        Ostrel::Core::Threading::IThreadRun& run) {
  // While offline, a request succeeds at once with an empty body, and the client isn't called.
  if (_isOffline) return {.StatusCode = 200};
  // The functions in the watcher refer to `run` and `request`, so they must not be called after
  // Send has returned.
  Platform::HttpWatcher watcher{.IsAborted = [&run] { return run.IsShutdown(); }};
  if (request.OnProgress) {
    watcher.OnProgress = [&](int64_t received, int64_t total) {
      request.OnProgress(MakeProgress(received, total));
    };
  }
  Platform::HttpAnswer answer;
  try {
    // MakeRequest runs inside the try block too, so running out of memory while copying the body
    // is also reported as a network error.
    answer = Platform::SendHttp(MakeRequest(request), watcher);
  } catch (const Platform::HttpError& error) {
    Fail(error);
  } catch (const std::exception&) {
    // Treated as a network error, since the device may lack memory or another resource for the
    // moment.
    std::throw_with_nested(NetworkRequestException("Unknown exception while sending request", {}));
  }
  // Must stay outside the try block. Inside it, the exception from Refuse would be caught as a
  // std::exception and wrapped in one that lacks its type and status.
  if (answer.StatusCode / 100 != 2) Refuse(answer);
  std::string headers;
  for (const auto& [name, value] : answer.Headers)
    headers.append(name).append(": ").append(value).append("\n");
  return {answer.StatusCode, std::move(answer.Body), std::move(headers)};
}

}  // namespace Brannick::Net
