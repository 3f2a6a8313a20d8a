#pragma once

#include <cstdint>
#include <exception>
#include <optional>
#include <stdexcept>
#include <string>

namespace Brannick::Net {

enum class NetworkRequestExceptionType : int32_t {
  Unknown,
  ServerError,
  ClientError,
  DomainResolveError
};

enum class NetworkMonitorErrorStatus : int32_t { None, Timeout, NoResponse };

// Thrown if a request or its answer got lost, or if the server refused the request.
class NetworkRequestException : public std::runtime_error {
 public:
  struct Details {
    NetworkRequestExceptionType Type = NetworkRequestExceptionType::Unknown;
    std::optional<int> StatusCode = std::nullopt;
    NetworkMonitorErrorStatus ErrorStatus = NetworkMonitorErrorStatus::None;
    std::string ResponseData = {};  // the body of an error answer
  };

  NetworkRequestException(const std::string& message, Details details)
      : std::runtime_error(message), _details(std::move(details)) {}

  NetworkRequestExceptionType ExceptionType() const { return _details.Type; }
  const std::optional<int>& StatusCode() const { return _details.StatusCode; }
  NetworkMonitorErrorStatus ErrorStatus() const { return _details.ErrorStatus; }
  const std::string& ResponseData() const { return _details.ResponseData; }

 private:
  const Details _details;
};

// Returns null if the exception is of another type.
const NetworkRequestException* AsNetworkException(const std::exception_ptr& exception);
// Whether the server refused the request, so that sending it again won't help.
bool IsClientNetworkException(const std::exception_ptr& exception);
// Whether the error happened inside the client, and not in the exchange with the server.
bool IsNotNetworkError(const std::exception_ptr& exception);
std::string MessageOf(const std::exception_ptr& exception);

}  // namespace Brannick::Net
