#include "net/requests/diagnostic_requests.h"

#include "base/format.h"
#include "services/log/glog.h"

namespace Brannick::Net {

DevVanticErrorRequest::DevVanticErrorRequest(const ErrorInfo& info)
    : ReportRequest("/dev/vantic/error",
                    {.Form = {{"timestamp", info.Timestamp, "", ""},
                              {"severity", std::to_string(ConvertPriority(info.Priority)), "", ""},
                              {"platform", info.Platform, "", ""},
                              {"crc", info.Crc, "", ""},
                              {"ip", info.IP, "", ""},
                              {"userId", info.UserId, "", ""},
                              {"token", info.UserToken, "", ""},
                              {"deviceType", info.DeviceType, "", ""},
                              {"gameVersion", info.GameVersion, "", ""},
                              {"logs", info.Logs, "", ""},
                              {"message", info.Message, "", ""}}}) {}

int32_t DevVanticErrorRequest::ConvertPriority(Ostrel::Core::Priority priority) {
  using enum Ostrel::Core::Priority;
  switch (priority) {
    case Exception:
      return 0;
    case Error:
      return 1;
    case Warning:
      return 2;
    case Info:
    case Trace:
    case Debug:
      return 3;
    default:
      GLog::Warning(Base::Format("unknown priority to convert {0}", static_cast<int>(priority)));
      return 3;
  }
}

namespace {

PostBody BugReport(const ReportBugRequest::Report& report) {
  PostBody body{.Form = {{"reporter", report.Reporter, "", ""},
                         {"title", report.Title, "", ""},
                         {"description", report.Description, "", ""},
                         {"priority", report.Priority, "", ""},
                         {"components", report.Component, "", ""},
                         {"files", report.ZippedLogs, "log_data.zip", "application/zip"},
                         {"files", report.Screenshot, "screenshot.png", "image/png"}}};
  if (report.StageNo >= 1) {
    body.Form.push_back({"stage_abs_no", std::to_string(report.StageNo), "", ""});
  }
  return body;
}

}  // namespace

ReportBugRequest::ReportBugRequest(const Report& report)
    : ReportRequest("/dev/reportbug/", BugReport(report)) {}

}  // namespace Brannick::Net
