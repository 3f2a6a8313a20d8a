#include <gtest/gtest.h>

#include <latch>

#include "framework/services/performance/anr_detector.h"
#include "framework/services/performance/thread_pool_monitor.h"
#include "platform/device/application.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "tests/support/framework/application_events.h"
#include "tests/support/framework/recording_logger.h"

namespace Ostrel::Vantic::Performance {
namespace {

// Writes reports as the game does. The test can run a function after each report.
struct ReportSaver final : ANR::IAnrSaver {
  explicit ReportSaver(std::shared_ptr<FileStorage> files) : Files(std::move(files)) {}
  std::string SaveANR(std::string_view folder) override {
    const std::string path = std::string(folder) + "/" + std::to_string(++Reports);
    Files->SaveFile(path, "report");
    if (Meanwhile) Meanwhile();
    return path;
  }
  const std::shared_ptr<FileStorage> Files;
  std::function<void()> Meanwhile;
  int Reports = 0;
};

struct ANRDetectorTest : testing::Test {
  void StandStill(int milliseconds) {
    for (int i = 0; i < milliseconds / ANR::ANRDetector::STEP; ++i)
      Detector.Check();
  }
  size_t StoredReports() { return Files->GetAllFilesInDirectory("anr", true).size(); }

  Platform::Runtime Runtime;
  std::shared_ptr<FileStorage> Files =
      std::make_shared<FileStorage>(Platform::Host::Current().Device().PersistentDataFolder);
  std::shared_ptr<ReportSaver> Saver = std::make_shared<ReportSaver>(Files);
  ANR::ANRDetector Detector{Files};
};

TEST_F(ANRDetectorTest, KeepsAReportOnlyWhileTheMainThreadIsStalled) {
  StandStill(6000);
  Detector.SetSaver(Saver);
  StandStill(3000);
  EXPECT_EQ(Saver->Reports, 1) << "there is one report for each stall";
  EXPECT_EQ(StoredReports(), 1);
  Detector.TickOnMainThread();
  EXPECT_EQ(StoredReports(), 0);

  StandStill(4900);
  EXPECT_EQ(Saver->Reports, 1);
  StandStill(100);
  EXPECT_EQ(Saver->Reports, 2);
  Detector.TickOnMainThread();
  Saver->Meanwhile = [this] { Detector.TickOnMainThread(); };
  StandStill(5000);
  EXPECT_EQ(Saver->Reports, 3);
  EXPECT_EQ(StoredReports(), 0)
      << "the stall ended while the report was written, so the report is deleted";
}

TEST_F(ANRDetectorTest, TimeInTheBackgroundIsNoStall) {
  Detector.SetSaver(Saver);
  StandStill(4000);
  Detector.Pause();
  StandStill(60'000);
  Detector.Resume();
  StandStill(4900);
  EXPECT_EQ(Saver->Reports, 0);
  StandStill(100);
  EXPECT_EQ(Saver->Reports, 1);
}

TEST_F(ANRDetectorTest, LoaderWatchesTheFrames) {
  auto& loader = Platform::GameObject::Create("anr").Add<ANR::ANRDetectorLoader>();
  loader.SetSaver(Saver);
  Runtime.Step(1);
  Platform::Application::Current().ReportFocus(false);
  Runtime.Step(1);
  EXPECT_EQ(Saver->Reports, 0);
}

class TestClock final : public Core::ITimestampGenerator {
 public:
  double GetMillisecondsFromStartupDouble() override { return Milliseconds; }
  double GetSecondsFromStartup() override { return Milliseconds / 1000; }
  std::atomic<double> Milliseconds = 0;
};

TEST(ThreadPoolMonitorTest, LogsJobsThatRunTooLong) {
  Platform::Runtime runtime;
  Core::ApplicationEvents application;
  const auto logger = std::make_shared<Core::RecordingLogger>();
  const auto clock = std::make_shared<TestClock>();
  const auto pool = std::make_shared<Core::Threading::ThreadPool>(false, logger, clock);
  Threading::ThreadPoolMonitor monitor(
      logger, Platform::GameObject::Create("runner").Add<Wrappers::DefaultCoroutineRunner>(),
      application, pool);
  const auto linesAfter = [&](double seconds) {
    runtime.Step(seconds);
    return logger->TakeLines().size();
  };

  std::latch hasBegun(1), mayEnd(1);
  pool->ExecuteActionInBackground(
      std::make_shared<Core::Threading::DispatcherMock>(),
      [&](const auto&, const auto&) {
        hasBegun.count_down();
        mayEnd.wait();
      },
      "slow job");
  hasBegun.wait();
  clock->Milliseconds = 4999;
  EXPECT_EQ(linesAfter(2), 0);
  clock->Milliseconds = 5000;
  runtime.Step(2);
  EXPECT_EQ(logger->TakeLines(),
            Core::IOstrelLogger::Lines{"Error: [THREAD_POOL] thread slow job is running for over "
                                       "5000 [ms] | ThreadRun constructor"});
  application.NotifyApplicationFocus(true);
  EXPECT_EQ(linesAfter(2), 0) << "the first check after the game gets the focus is skipped";
  EXPECT_EQ(linesAfter(2), 1);
  application.Reload.Invoke({});
  EXPECT_EQ(linesAfter(2), 0);

  mayEnd.count_down();
  pool->Shutdown();
  while (pool->IsRunning(true))
    std::this_thread::yield();
}

}  // namespace
}  // namespace Ostrel::Vantic::Performance
