#pragma once

#include "base/record.h"
#include "framework/core/log/logger.h"
#include "net/contract/report_request.h"
#include "net/requests/api_request.h"

// What the client reports about itself. Reports and samples carry none of the common headers.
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
  // The server's severity, 0 being the gravest.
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
    int32_t StageNo = -1;    // below 1 for none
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

// A command word and its arguments, for developers.
struct DevConsoleExecuteCommand : NetworkRequest {
  DevConsoleExecuteCommand(const ILogin& login, std::string_view command)
      : NetworkRequest(login, "/api/player/console/", Blocking::No) {
    Add({{"arg", command}});
  }
};

}  // namespace Brannick::Net
