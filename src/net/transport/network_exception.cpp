/*
 * Looks into stored exceptions by rethrowing them, since the content of an exception_ptr can't be
 * read directly. The two tests build on AsNetworkException, which judges the outermost exception
 * and ignores nested ones.
 */
#include "net/transport/network_exception.h"

namespace Brannick::Net {

// The returned pointer stays valid as long as the caller keeps the exception_ptr.
const NetworkRequestException* AsNetworkException(const std::exception_ptr& exception) {
  if (!exception) return nullptr;
  try {
    std::rethrow_exception(exception);
  } catch (const NetworkRequestException& error) {
    return &error;
  } catch (...) {
    return nullptr;
  }
}

bool IsClientNetworkException(const std::exception_ptr& exception) {
  const NetworkRequestException* const error = AsNetworkException(exception);
  return error && error->ExceptionType() == NetworkRequestExceptionType::ClientError;
}

// Null gives true as well, because AsNetworkException returns null for it.
bool IsNotNetworkError(const std::exception_ptr& exception) {
  return !AsNetworkException(exception);
}

std::string MessageOf(const std::exception_ptr& exception) {
  if (!exception) return "null";
  try {
    std::rethrow_exception(exception);
  } catch (const std::exception& error) {
    // Joins the texts from the outside in: "send failed" caused by "no memory" gives "send failed:
    // no memory".
    try {
      std::rethrow_if_nested(error);
    } catch (...) {
      return std::string(error.what()) + ": " + MessageOf(std::current_exception());
    }
    return error.what();
  } catch (...) {
    return "?";
  }
}

}  // namespace Brannick::Net
