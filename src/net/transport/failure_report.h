#pragma once

#include <string>

#include "framework/core/log/logger.h"
#include "net/transport/network_communicator.h"

namespace Brannick::Net {

// What a final failure comes down to.
struct FailureReport {
  std::string Message;        // the server's own words if it has said any
  bool IsFromServer = false;  // these are words for a player
  bool IsCritical = false;    // the request or the client is wrong, not the net
};

enum class LogErrors : bool { No, Yes };

// Logs the failure, and what is known about the request where that helps to understand it. A
// critical one becomes an error, and so a report to the server, unless that is what has failed.
FailureReport ParseError(const RetryingNetworkCommunicator::Failure& failure,
                         Ostrel::Core::IOstrelLogger& logger, LogErrors logErrors);

}  // namespace Brannick::Net
