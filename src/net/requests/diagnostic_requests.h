#pragma once

#include "base/record.h"
#include "framework/core/log/logger.h"
#include "net/contract/report_request.h"
#include "net/requests/api_request.h"

// Reports that the client sends about itself, and console commands. Error reports, bug reports and
// network samples have none of the common headers.
namespace Brannick::Net {

// A stored report of an error or of a stall.
struct ErrorInfo {
  std::string Platform;
  std::string Timestamp;
  std::string Message;
  Ostrel::Core::Priority Priority = Ostrel::Core::Priority::Error;
  std::string Crc;
  std::string Logs;
  std::string IP;
  std::string UserId;
  std::string UserToken;
  std::string DeviceType;
  std::string DeviceId;
  std::string GameVersion;
  std::string Quality;
  bool IsANR = false;
  RECORD(Platform, Timestamp, Message, Priority, Crc, Logs, IP, UserId, UserToken, DeviceType,
         DeviceId, GameVersion, Quality, IsANR);
};

class DevVanticErrorRequest : public ReportRequest {
 public:
  explicit DevVanticErrorRequest(const ErrorInfo& info);
  // Returns the server's number for the severity. 0 is the most severe.
  static int32_t ConvertPriority(Ostrel::Core::Priority priority);
};

struct ReportBugRequest : ReportRequest {
  struct Report {
    std::string Reporter;
    std::string Title;
    std::string Description;
    std::string Priority;
    std::string Component;
    std::string ZippedLogs;
    std::string Screenshot;  // a PNG file
    int32_t StageNo = -1;    // no stage if less than 1
  };
  explicit ReportBugRequest(const Report& report);
};

struct NetworkMonitorFastSamplesRequest : JsonSendRequest {
  explicit NetworkMonitorFastSamplesRequest(std::string json)
      : JsonSendRequest("/network/stats-fast/", std::move(json)) {}
};

struct NetworkMonitorSlowSamplesRequest : JsonSendRequest {
  explicit NetworkMonitorSlowSamplesRequest(std::string json)
      : JsonSendRequest("/network/stats-slow/", std::move(json)) {}
};

// Sends a developer's command with its arguments to the server's console.
struct DevConsoleExecuteCommand : NetworkRequest {
  DevConsoleExecuteCommand(const ILogin& login, std::string_view command)
      : NetworkRequest(login, "/api/player/console/", Blocking::No) {
    Add({{"arg", command}});
  }
};

}  // namespace Brannick::Net
