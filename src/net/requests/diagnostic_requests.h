#pragma once

#include "framework/core/log/logger.h"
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
};

class ReportRequest : public INetworkRequest {
 public:
  std::string Endpoint() const override { return _endpoint; }
  const NameValueCollection& Parameters() const override { return _none; }
  const NameValueCollection& Headers() const override { return _none; }
  const PostBody* PostData() const override { return &_body; }

 protected:
  ReportRequest(std::string endpoint, PostBody body)
      : _endpoint(std::move(endpoint)), _body(std::move(body)) {}

 private:
  const std::string _endpoint;
  const PostBody _body;
  const NameValueCollection _none;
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

struct NetworkMonitorFastSamplesRequest : ReportRequest {
  explicit NetworkMonitorFastSamplesRequest(std::string json)
      : ReportRequest("/network/stats-fast/", PostBody::Json(std::move(json))) {}
};

struct NetworkMonitorSlowSamplesRequest : ReportRequest {
  explicit NetworkMonitorSlowSamplesRequest(std::string json)
      : ReportRequest("/network/stats-slow/", PostBody::Json(std::move(json))) {}
};

// A command word and its arguments, for developers.
struct DevConsoleExecuteCommand : NetworkRequest {
  DevConsoleExecuteCommand(const ILogin& login, std::string_view command)
      : NetworkRequest(login, "/api/player/console/", Blocking::No) {
    Add({{"arg", command}});
  }
};

}  // namespace Brannick::Net
