/*
 * Feeds messages to an `ErrorLogger` and checks which of them become stored reports, and what the
 * log of recent lines contains. The sending tests then hand the stored files to an `ErrorSender`,
 * whose work waits in `HeldJobs` until `RunAll` is called. Logger and sender meet in the folder
 * `ErrorLogger::PATH`: an accepted report has to disappear from it, a refused one has to stay.
 */
#include <gmock/gmock.h>

#include "base/json.h"
#include "base/text.h"
#include "net/contract/network_communicator.h"
#include "platform/device/host.h"
#include "platform/device/log.h"
#include "platform/network/http_client.h"
#include "services/reports/error_logger.h"
#include "services/reports/error_sender.h"
#include "tests/support/framework/held_jobs.h"
#include "tests/support/platform/locked_folder.h"

namespace Brannick {
namespace {

using Ostrel::Core::Priority;
using Ostrel::Core::Threading::HeldJobs;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class ErrorReportsTest : public testing::Test {
 protected:
  // After this call, messages written through `Platform::Log` reach `Errors` as well. Tests that
  // need an exact text or priority call `OnMessageReceived` directly.
  ErrorReportsTest() { Errors->Listen(); }

  // Returns the priority and message of each report that waits to be sent, sorted.
  std::vector<std::string> Stored() const {
    std::vector<std::string> reports;
    for (const std::string& file : Files->GetAllFilesInDirectory(ErrorLogger::PATH, false)) {
      const auto report = Base::FromJson<Net::ErrorInfo>(*Files->LoadText(file));
      reports.push_back(std::to_string(static_cast<int>(report.Priority)) + " " + report.Message);
    }
    // The order of files in a folder is not fixed, so the reports are sorted to be comparable with
    // a fixed list. The priority comes first in the text: 3 is a warning and 4 an error.
    std::ranges::sort(reports);
    return reports;
  }

  Platform::Runtime Runtime;
  std::shared_ptr<Ostrel::Vantic::FileStorage> Files =
      std::make_shared<Ostrel::Vantic::FileStorage>(
          Platform::Host::Current().Device().PersistentDataFolder);
  // The limits are 50 lines and 16384 characters of log.
  std::shared_ptr<ErrorLogger> Errors = std::make_shared<ErrorLogger>(50, 16384);
};

TEST_F(ErrorReportsTest, EachProblemIsReportedOnce) {
  Errors->SetCurrentPlayerToken("secret");
  Platform::Log::Info("nothing special");
  Platform::Log::Warning("3 files are missing for secret");
  // Differs from the warning before it only in the number, so it adds no second report.
  Platform::Log::Warning("41 files are missing for secret");
  Platform::Log::Error("Server command execution failed: 500");
  // The time and level in front of the message are not stored. The next message names another file
  // at another time, but still counts as the same problem.
  Errors->OnMessageReceived(Priority::Error,
                            "[12.5] [ERROR] No such file or directory a1-f.vantic3d");
  Errors->OnMessageReceived(Priority::Error,
                            "[13.5] [ERROR] No such file or directory b2-e.vantic3d");
  EXPECT_THAT(Stored(), ElementsAre("3 3 files are missing for <removed>",
                                    "4 No such file or directory a1-f.vantic3d"));
  EXPECT_THAT(Errors->GetLogs(), HasSubstr("nothing special\n"));
  EXPECT_THAT(Errors->GetLogs(), Not(HasSubstr("secret")));
}

TEST_F(ErrorReportsTest, AMissingNetworkIsNotReported) {
  try {
    // Nothing is expected to listen on this port of the local machine, so the request fails
    // without needing an outside network. If it did not throw, no warning would be logged and the
    // first check below would fail.
    Platform::SendHttp({.Url = "http://127.0.0.1:1/"});
  } catch (const Platform::HttpError& error) {
    Platform::Log::Warning(error.what());
  }
  EXPECT_THAT(Errors->GetLogs(), HasSubstr("[WARNING]"));
  EXPECT_THAT(Stored(), ElementsAre());
}

TEST_F(ErrorReportsTest, ReportsOfExhaustedMemoryOmitTheCallStack) {
  Platform::Log::Exception(std::bad_alloc());
  EXPECT_THAT(Stored(), ElementsAre("5 bad_alloc: std::bad_alloc"));
  EXPECT_THAT(Errors->GetLogs(), HasSubstr("EXCEPTION INFO: hidden stacktrace\n"));
}

TEST_F(ErrorReportsTest, ReportsContainTheLastLines) {
  for (int i = 1; i <= 60; ++i)
    Errors->OnMessageReceived(Priority::Info, "line " + std::to_string(i));
  // Of 60 lines the last 50 remain, which are 11 to 60.
  EXPECT_THAT(Errors->GetLogs(), testing::StartsWith("line 11\n"));
  // With their line breaks these 50 lines have 50 * 501 = 25050 characters, so here the limit on
  // characters applies before the one on lines.
  for (int i = 0; i < 50; ++i)
    Errors->OnMessageReceived(Priority::Info, std::string(500, 'a'));
  EXPECT_EQ(Errors->GetLogs().size(), 16384);
}

TEST_F(ErrorReportsTest, AStallIsReportedByTheNextRun) {
  const std::string path = Errors->SaveANR("anr");
  EXPECT_NE(path, "");
  EXPECT_EQ(Errors->SaveANR("anr"), "") << "each run saves only one stall report";
  EXPECT_THAT(Stored(), ElementsAre());
  // Stands in for the start of the next run: it turns the saved stall into a report of priority 5
  // and removes the saved file.
  Errors->CheckANRCrashes();
  EXPECT_THAT(Stored(), ElementsAre("5 ANR"));
  EXPECT_FALSE(Files->FileExists(path));
}

// Accepts all reports except those that contain the text `Refused`.
struct ReportsServer final : ErrorSender::Communicator {
  void SendRequest(Net::RequestPointer request, Callbacks callbacks) override {
    // A report arrives either as plain text in the body or as a form, of which only the field
    // `message` counts.
    std::string text = request->PostData()->Text;
    for (const auto& part : request->PostData()->Form) {
      if (part.Name == "message") text += part.Value;
    }
    const bool isTaken = text.find(Refused) == std::string::npos;
    Received += request->Endpoint() + (isTaken ? " took " : " refused ") + text + "\n";
    // The answer comes before `SendRequest` returns, so the sender must cope with a result while
    // it is still sending.
    isTaken ? callbacks.ResponseReceived(nullptr) : Fail(*request);
  }
  bool IsWaitingForResponse() const override { return false; }

  std::string Refused = "nothing";
  // Must be set before a request is refused, since calling an empty `std::function` throws.
  std::function<void(const Net::INetworkRequest&)> Fail;
  std::string Received;
};

TEST_F(ErrorReportsTest, ARefusedReportDoesNotHoldUpOthers) {
  for (const char* const trouble : {"first", "second", "third"})
    Platform::Log::Error(trouble);
  // Puts the stall report among the ordinary ones. The sender has to recognize it and use its own
  // endpoint.
  Errors->SaveANR(ErrorLogger::PATH);
  // The JSON breaks off after the key. Such a file must not keep the sender from the reports
  // around it.
  Files->SaveFile("stored_logs/0_damaged", std::string("{\"Message\": "));
  ReportsServer server;
  server.Refused = "second";
  HeldJobs jobs;
  ErrorSender sender(Files, 0, jobs);
  sender.SetCommunicator(&server);
  server.Fail = [&](const auto& request) { sender.HandleError(request); };
  jobs.RunAll(8);
  EXPECT_THAT(Stored(), ElementsAre("4 second"));
  EXPECT_THAT(server.Received, HasSubstr("/dev/vantic/error took first\n"));
  EXPECT_THAT(server.Received, HasSubstr("/anr/stats/ took {\"device\":"));
  EXPECT_FALSE(sender.IsSending());
}

TEST_F(ErrorReportsTest, ReportsThatCannotBeDeletedAreSentOnce) {
  Platform::Log::Error("trouble");
  // Locked after the report is stored and before the sender runs, so the report can be read and
  // sent but its file stays. The sender must remember what it has sent, or it would send the same
  // file again.
  const LockedFolder folder(Files->GetAbsolutePath(ErrorLogger::PATH));
  ReportsServer server;
  HeldJobs jobs;
  ErrorSender sender(Files, 0, jobs);
  sender.SetCommunicator(&server);
  jobs.RunAll(8);
  EXPECT_EQ(server.Received, "/dev/vantic/error took trouble\n");
  EXPECT_THAT(Stored(), ElementsAre("4 trouble"));
}

TEST_F(ErrorReportsTest, MessagesThatDifferInNumbersAndGeneratedNamesAreTheSame) {
  const auto store = [&](const char* message) {
    return Errors->StoreLog(Priority::Error, message);
  };
  EXPECT_THAT(store("call <Run>m__7"), HasSubstr("_728e7a32"))
      << "the number must be the same as in other clients";
  // An empty result means that the problem was reported before. `m__8` equals `m__7`, and further
  // down `m__12 of Bo` equals `m__7 of Ada`, but adding `of Ada` to the bare call makes a new
  // problem.
  EXPECT_EQ(store("call <Run>m__8"), "");
  EXPECT_NE(store("call <Run>m__7 of Ada"), "");
  EXPECT_EQ(store("call <Run>m__12 of Bo"), "");
}

}  // namespace
}  // namespace Brannick
