#include "framework/services/performance/performance_monitor.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/json.h"
#include "framework/core/kernel/process_state.h"
#include "framework/services/performance/fps_monitor.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "tests/support/framework/application_events.h"
#include "tests/support/framework/held_jobs.h"
#include "tests/support/framework/recording_logger.h"

namespace Ostrel::Vantic::Performance {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::MatchesRegex;

struct TestClock final : Core::ITimestampGenerator, Core::IUnixTimeProvider {
  double GetMillisecondsFromStartupDouble() override { return Seconds * 1000; }
  double GetSecondsFromStartup() override { return Seconds; }
  int64_t GetUnixTimeSeconds() override { return 1'700'000'000; }
  double Seconds = 2.5;
};

struct MonitoringServer final : PerformanceMonitor::Communicator {
  using INetworkCommunicator::SendRequest;
  void SendRequest(Brannick::Net::RequestPointer request, Callbacks callbacks) override {
    Received.push_back(request->Endpoint() + " " + request->PostData()->Text);
    if (IsAnswering) callbacks.ResponseReceived(nullptr);
  }
  bool IsWaitingForResponse() const override { return false; }

  std::vector<std::string> Received;
  bool IsAnswering = true;
};

struct PerformanceMonitorTest : testing::Test {
  PerformanceMonitorTest() {
    Platform::Host::Current().Device().MemoryInUse = [] {
      return Platform::MemoryInUse{3 << 20, 8 << 20};
    };
    Platform::Host::Current().Device().Battery = [this] { return Battery; };
  }
  ~PerformanceMonitorTest() override { Kernel::ProcessState::Reset(); }

  std::unique_ptr<PerformanceMonitor> Start() {
    return std::make_unique<PerformanceMonitor>(
        PerformanceMonitor::Services{
            .Logger = Logger,
            .UnixTimeProvider = Clock,
            .TimestampGenerator = Clock,
            .BackgroundWorker = Jobs,
            .ThreadPool = std::make_shared<Core::Threading::ThreadPool>(false, Logger, Clock),
            .FileStorage = Files,
            .DeviceInfo = std::make_shared<Vantic::DeviceInfo>(Logger),
            .ApplicationController = &Application,
            .CoroutineRunner = &Runner,
            .Communicator = &Server},
        PerformanceMonitor::Game{.Version = "1.2.3",
                                 .MemoryCleanFrequency = 2,
                                 .GetServerTimestamp = [this] { return ServerTime; },
                                 .GetAccountId = [] { return ""; }});
  }
  std::vector<std::string> FileNames(std::string_view folder) {
    std::vector<std::string> names;
    for (const std::string& path : Files->GetAllFilesInDirectory(folder, false))
      names.push_back(std::filesystem::path(path).filename());
    std::ranges::sort(names);
    return names;
  }
  std::string Text(const std::string& path) { return Files->LoadText(path).value_or("none"); }

  Platform::Runtime Runtime;
  Platform::Battery Battery{0.5F, Platform::BatteryStatus::Discharging};
  std::shared_ptr<Core::RecordingLogger> Logger = std::make_shared<Core::RecordingLogger>();
  std::shared_ptr<TestClock> Clock = std::make_shared<TestClock>();
  std::shared_ptr<Core::Threading::HeldJobs> Jobs = std::make_shared<Core::Threading::HeldJobs>();
  std::shared_ptr<FileStorage> Files =
      std::make_shared<FileStorage>(Platform::Host::Current().Device().PersistentDataFolder);
  Core::ApplicationEvents Application;
  Wrappers::DefaultCoroutineRunner& Runner =
      Platform::GameObject::Create("runner").Add<Wrappers::DefaultCoroutineRunner>();
  MonitoringServer Server;
  int64_t ServerTime = 0;
};

TEST_F(PerformanceMonitorTest, RecordsEachSection) {
  auto monitor = Start();
  Jobs->RunAll();
  EXPECT_THAT(
      Text("perf/mem/1700000000_0"),
      MatchesRegex(R"re(\{"sid":"[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}","ver":"1.2.3",)re"
                   R"re("ts":1700000000,"platform":"Android","device":"Test device",)re"
                   R"re("model":"Test model","memory":4096,"gpu":"Test graphics",)re"
                   R"re("account_id":null,"device_id":"0+1","total_sec":0.00,)re"
                   R"re("reload":false,"data":\[\]\}.)re"));

  ServerTime = 1'800'000'000;
  for (int i = 0; i < 65; ++i)
    Runtime.Step(1.0 / 64);
  Battery = {0.25F, Platform::BatteryStatus::Charging};
  monitor->GamePaused(true);
  monitor->Mark("gui.panel.main_screen");
  Battery.Status = Platform::BatteryStatus::Discharging;
  monitor->Stop();
  EXPECT_THAT(Text("perf/mem/1700000000_0"), HasSubstr(R"("ts":1800000000,)"));
  EXPECT_THAT(Text("perf/mem/1700000000_0"),
              HasSubstr(R"("total_memory":8.00,"total_memory_gc":3.00,"total_memory_vantic":5.00,)"
                        R"("data":[["core.init",2.50,3.00,"GC",3.00,1],)"
                        R"(["core.init",2.50,5.00,"Vantic",5.00,1],)"
                        R"(["gui.panel.main_screen",2.50,3.00,"GC",0.00,2],)"));
  EXPECT_THAT(Text("perf/fps/1700000000_0"),
              HasSubstr(R"("avg_fps":0.00,"data":[["core.init",64.00,64.00,64.00,)"));
  EXPECT_THAT(Text("perf/battery/1700000000_0"),
              HasSubstr(R"("discharging":false,"init_pct":0.25,"last_pct":0.25,"data":[)"
                        R"(["core.init",0.25,0.00,"Charging",true,0.00],)"
                        R"(["gui.panel.main_screen",0.25,0.00,"Discharging",false,0.00]]})"));

  monitor = nullptr;
  Runtime.Step(1);
  EXPECT_EQ(Runtime.Find<FpsMonitor>(), nullptr) << "the monitor ends with its run";
}

TEST_F(PerformanceMonitorTest, BeginsANewFileWhenTheCurrentOneIsFull) {
  const auto monitor = Start();
  for (int i = 0; i < 27; ++i) {
    Jobs->RunAll();
    monitor->Mark("section");
  }
  Jobs->RunAll();
  EXPECT_THAT(FileNames("perf/mem"), ElementsAre("1700000000_0", "1700000000_1"));
  EXPECT_THAT(FileNames("perf/fps"), ElementsAre("1700000000_0"));
  const Base::JsonDocument full(Text("perf/mem/1700000000_0"));
  EXPECT_EQ(std::ranges::distance(*full.Root().Find("data")), 50);

  const auto nextRun = Start();  // starts in the same second as the last run
  Jobs->RunAll();
  EXPECT_THAT(FileNames("perf/fps"), ElementsAre("1700000000_0", "1700000000_1"));
  EXPECT_THAT(Text("perf/mem/1700000000_2"), HasSubstr(R"("reload":true)"));
}

TEST_F(PerformanceMonitorTest, SendsFinishedFilesAndDeletesThemAfterTheAnswer) {
  Files->SaveFile("perf/fps/1600000000_0", R"({"a":1})");
  Files->SaveFile("perf/fps/1600000000_1", R"({"a":)");
  Files->SaveFile("perf/fps/1600000000_2", "");
  Files->SaveFile("perf/fps/1600000000_3", R"({"a":3})");
  const auto monitor = Start();
  Jobs->RunAll(9);
  EXPECT_THAT(Server.Received, ElementsAre(R"(/fps/stats/ {"a":1})", R"(/fps/stats/ {"a":3})"));
  EXPECT_THAT(FileNames("perf/fps"), ElementsAre("1700000000_0"))
      << "the current file is still being written";

  Files->SaveFile("perf/mem/1600000000_0", "{}");
  Server.IsAnswering = false;
  const auto nextRun = Start();
  Jobs->RunAll(9);
  EXPECT_EQ(Server.Received.size(), 2 + 3) << "each recorder sends one file at a time";
  EXPECT_EQ(FileNames("perf/mem").size(), 3);
}

TEST_F(PerformanceMonitorTest, NothingIsSentAfterTheEndOfTheRun) {
  Files->SaveFile("perf/fps/1600000000_0", "{}");
  Start();  // the returned monitor is destroyed at once, which ends the run
  Jobs->RunAll(9);
  EXPECT_THAT(Server.Received, IsEmpty());
  EXPECT_EQ(FileNames("perf/fps").size(), 2) << "the files are kept for the next run";
}

TEST_F(PerformanceMonitorTest, RetriesFilesThatCantBeWritten) {
  Files->SaveFile("perf/battery", "a file where the folder must be");
  const auto monitor = Start();
  Jobs->RunAll();
  monitor->Mark("lost for now");
  Jobs->RunAll();
  EXPECT_EQ(std::ranges::count_if(Logger->TakeLines(),
                                  [](const std::string& line) {
                                    return line.starts_with(
                                        "Warning: [PERF] [BATTERY] Exception during saving "
                                        "recordable markers | reason: ");
                                  }),
            2);
  Files->RemoveFile("perf/battery");
  monitor->Stop();
  EXPECT_THAT(Text("perf/battery/1700000000_0"), HasSubstr("lost for now"));
}

TEST_F(PerformanceMonitorTest, MemoryDeterminesTheSettingsForTheDevice) {
  const struct {
    int Megabytes;
    DeviceGraphicsQuality Quality;
    int CacheSize;
  } cases[] = {{1024, DeviceGraphicsQuality::Quality50, 8},
               {1536, DeviceGraphicsQuality::Quality75, 8},
               {2048, DeviceGraphicsQuality::Quality75, 16},
               {2049, DeviceGraphicsQuality::Quality100, 16}};
  for (const auto& [megabytes, quality, cacheSize] : cases) {
    Platform::Host::Current().Device().SystemMemoryMegabytes = megabytes;
    const auto monitor = Start();
    EXPECT_EQ(monitor->GraphicQuality(), quality);
    EXPECT_EQ(monitor->FixCacheSizeMB(8), cacheSize);
    EXPECT_EQ(monitor->MemoryCleanFrequency(), cacheSize / 4u);
  }
}

}  // namespace
}  // namespace Ostrel::Vantic::Performance
