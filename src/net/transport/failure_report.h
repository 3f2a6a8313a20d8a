#pragma once

#include <string>

#include "framework/core/log/logger.h"
#include "net/transport/network_communicator.h"

namespace Brannick::Net {

// A summary of the final failure of a request.
struct FailureReport {
  std::string Message;        // the server's own message if there is one
  bool IsFromServer = false;  // whether Message is a text for the player
  // Whether the fault lies with the request or the client, not the connection.
  bool IsCritical = false;
};

enum class LogErrors : bool { No, Yes };

// Logs the failure, with details of the request where they help to understand it. Critical failures
// are logged as errors, and the client reports errors to the server. If the failed request was such
// a report itself, pass LogErrors::No, so that its failure isn't reported in turn.
FailureReport ParseError(const RetryingNetworkCommunicator::Failure& failure,
                         Ostrel::Core::IOstrelLogger& logger, LogErrors logErrors);

}  // namespace Brannick::Net
