/*
 * Checks how `NetworkMonitor` writes a sample for each finished request to a file, and how it
 * later sends the samples of the last run in batches. A test leaves a file, calls `Start`, and
 * runs the held jobs, so that background work happens at a known moment. It then compares the
 * batch sizes that `SamplesServer` counted with the lines that are still in the file. The clock
 * stands still, so work that waits for the next interval does not run.
 */
#include "services/reports/network_monitor.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "base/json.h"
#include "net/transport/web_client_request.h"
#include "platform/device/log.h"
#include "tests/support/data_root/data_services.h"
#include "tests/support/framework/held_jobs.h"
#include "tests/support/platform/locked_folder.h"

using namespace Brannick;
using Ostrel::Core::Threading::HeldJobs;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// Takes failed requests too, however quickly they failed.
constexpr auto kSlow = "perf/network/samples_slow";
constexpr auto kFast = "perf/network/samples_fast";

struct TestClock final : Ostrel::Core::ITimestampGenerator {
  double GetMillisecondsFromStartupDouble() override { return Seconds * 1000; }
  double GetSecondsFromStartup() override { return Seconds; }
  double Seconds = 1;
};

// A request that has nothing but an endpoint, which is what the samples are told apart by.
struct Asking final : Net::INetworkRequest {
  explicit Asking(std::string endpoint) : _endpoint(std::move(endpoint)) {}
  std::string Endpoint() const override { return _endpoint; }
  const Net::NameValueCollection& Parameters() const override { return _none; }
  const Net::NameValueCollection& Headers() const override { return _none; }

 private:
  const std::string _endpoint;
  const Net::NameValueCollection _none;
};

// Accepts samples, or fails as if there were no network.
struct SamplesServer final : NetworkMonitorSender::SamplesStack {
  void SendRequest(Net::RequestPointer request, Callbacks callbacks) override {
    const std::string& json = request->PostData()->Text;
    // Counted before the request can fail, so `Batches` contains failed attempts as well.
    Batches.push_back(Base::FromJson<std::vector<std::vector<std::string>>>(json).size());
    if (IsClosed) return OnFailure(*request);
    callbacks.ResponseReceived(std::make_shared<Net::JsonResponse>());
  }
  bool IsWaitingForResponse() const override { return false; }

  std::vector<size_t> Batches;
  bool IsClosed = false;
  std::function<void(const Net::INetworkRequest&)> OnFailure;
};

class NetworkMonitorTest : public testing::Test, protected DataServices {
 protected:
  NetworkMonitorTest() {
    Services.SetBackgroundWorker(Jobs);
    // Looks up `Monitor` when a request fails and not now, so it also works for a monitor that a
    // later `Start` creates.
    SampleServer.OnFailure = [this](const auto& request) { Monitor->HandleError(request); };
  }

  void Start() {
    Monitor.emplace(Services,
                    NetworkMonitor::Parts{
                        .Logger = Logger, .Timestamps = Clock, .Communicator = &SampleServer});
  }
  // Creates a file of the last run. To be called before `Start`.
  void Leave(const std::string& text) { Services.FileStorage()->SaveFile(kSlow, text); }
  // A missing file and an empty one both give an empty text, so the tests don't distinguish them.
  std::string Text(const char* file) const {
    return Services.FileStorage()->FileExists(file) ? *Services.FileStorage()->LoadText(file) : "";
  }
  // `Lines(1, 2)` gives `["1"]` and `["2"]`, each on its own line and with a line break at the
  // end.
  static std::string Lines(int from, int to) {
    std::string lines;
    for (int i = from; i <= to; ++i)
      lines += "[\"" + std::to_string(i) + "\"]\n";
    return lines;
  }

  std::shared_ptr<HeldJobs> Jobs = std::make_shared<HeldJobs>();
  std::shared_ptr<TestClock> Clock = std::make_shared<TestClock>();
  SamplesServer SampleServer;
  // Declared last so that it is destroyed first: it uses the address of `SampleServer`.
  std::optional<NetworkMonitor> Monitor;
};

TEST_F(NetworkMonitorTest, SlowAndFailedRequestsAreStoredSeparately) {
  Start();
  Jobs->RunAll();
  const auto files = std::make_shared<Asking>("/unlogged/files/7/abc");
  const auto player = std::make_shared<Asking>("/api/player");
  Monitor->NotifyNewRequestAdded(*files, 3);
  // 300 ms still counts as fast, while the 301 ms of the next request are slow. The sample keeps
  // `/unlogged/files/` without the rest of the path, and ends with the 3 given to
  // `NotifyNewRequestAdded`.
  Monitor->OnRequestReceived(
      {.Request = files, .DataSize = 90, .StatusCode = 200, .ResponseTimeMs = 300});
  Monitor->OnRequestReceived({.Request = player, .StatusCode = 200, .ResponseTimeMs = 301});
  Monitor->OnRequestError({.Request = player,
                           .ResponseTimeMs = 20,
                           .ErrorStatus = Net::NetworkMonitorErrorStatus::Timeout});
  Jobs->RunAll();
  EXPECT_THAT(Text(kFast), HasSubstr(",200,90,\"/unlogged/files/\",300,0,0,\"\",3]\n"));
  EXPECT_THAT(Text(kSlow), HasSubstr(",200,0,\"/api/player\",301,0,0,\"\",0]\n"));
  EXPECT_THAT(Text(kSlow), HasSubstr(",0,0,\"/api/player\",20,0,0,\"timeout\",0]\n"));
}

TEST_F(NetworkMonitorTest, SamplesOfTheLastRunAreSentInBatches) {
  Leave(Lines(1, 120));
  Start();
  Jobs->RunAll(10);
  EXPECT_THAT(SampleServer.Batches, ElementsAre(50, 50)) << "the rest is sent after the interval";
  EXPECT_EQ(Text(kSlow), Lines(101, 120));
}

TEST_F(NetworkMonitorTest, SamplesThatFailAreKeptForLater) {
  Leave(Lines(1, 60));
  SampleServer.IsClosed = true;
  Start();
  Jobs->RunAll(10);
  EXPECT_THAT(SampleServer.Batches, ElementsAre(50)) << "the next attempt comes after the interval";
  // The failed batch must stay in the file, in its old order, or its samples would be lost.
  EXPECT_EQ(Text(kSlow), Lines(1, 60));
}

TEST_F(NetworkMonitorTest, AFullDiskDoesNotStopTheSending) {
  Leave(Lines(1, 60));
  Start();
  const std::filesystem::path unfinished = Services.FileStorage()->GetAbsolutePath("unfinished");
  std::filesystem::remove_all(unfinished);
  // A plain file now has the name of a folder, so nothing can be written below it and the 10
  // samples left after the first batch can't be saved. They are given up, because keeping the old
  // file would send the first 50 again.
  std::ofstream(unfinished) << "no file can be made below this one";
  Jobs->RunAll(10);
  EXPECT_THAT(SampleServer.Batches, ElementsAre(50));
  EXPECT_EQ(Text(kSlow), "");
}

TEST_F(NetworkMonitorTest, FilesThatCannotBeDeletedAreSentOnce) {
  const auto silence = Platform::Log::Listen([](auto, auto, auto) {});
  // In the first case the 50 sent lines can't be removed from the file, so the other 10 are not
  // sent either. In the second case there is no readable sample, and thus no batch.
  for (const auto& [text, batches] :
       {std::pair(Lines(1, 60), std::vector<size_t>{50}), {"nothing\n", {}}}) {
    Leave(text);
    const LockedFolder folder(Services.FileStorage()->GetAbsolutePath("perf/network"));
    Start();
    Jobs->RunAll(10);
    EXPECT_EQ(std::exchange(SampleServer.Batches, {}), batches);
    // Ends the monitor before the lock is released and the next round writes the file anew.
    Monitor.reset();
  }
}

TEST_F(NetworkMonitorTest, UnreadableSamplesAreRemoved) {
  // Two of the four lines are samples; one is empty and one is not valid JSON.
  Leave("[\"1\"]\n\n[broken]\n[\"2\"]\n");
  Start();
  Jobs->RunAll(10);
  EXPECT_THAT(SampleServer.Batches, ElementsAre(2));
  EXPECT_EQ(Text(kSlow), "") << "unreadable lines are removed together with the sent ones";

  Leave("[\"1\"]\nnothing\n");
  Monitor.reset();
  Start();
  // No job has run since `Start`, so the file must be gone from its place before the sending
  // begins.
  EXPECT_EQ(Text(kSlow), "");
}

}  // namespace
