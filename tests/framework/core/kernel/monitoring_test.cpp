/*
 * Measures named sections with a clock that the tests move by hand and checks what reaches the
 * receiver. Marking a section returns a handle, and the section ends when the handle is released,
 * so the order of release matters. Single-frame sections form a stack and are reported under the
 * joined names of their parents, while cross-frame sections may overlap. Complaints are read from
 * the last line that the logger wrote.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "framework/core/kernel/clocks.h"
#include "framework/core/kernel/cross_frames_monitoring.h"
#include "framework/core/kernel/monitoring_receivers.h"
#include "framework/core/kernel/single_frame_monitoring.h"
#include "framework/core/kernel/startup_performance.h"
#include "framework/core/log/ostrel_logger.h"
#include "platform/device/log.h"

namespace Ostrel::Core {
namespace {

using testing::ElementsAre;
using testing::Pair;

struct ManualTimestamps : ITimestampGenerator {
  double GetMillisecondsFromStartupDouble() override { return Milliseconds; }
  double GetSecondsFromStartup() override { return Milliseconds / 1000; }
  double Milliseconds = 0;
};

struct Results : IMonitoringReceiver {
  void ReceiveResult(const std::string& section, double elapsed) override {
    All.emplace_back(section, elapsed);
  }
  void DumpCacheTo(IMonitoringReceiver&) override {}
  std::vector<std::pair<std::string, double>> All;
};

struct NoFile : ILogWriter {
  // Keeps just the newest line, so a test has to look right after the step it checks.
  void Add(std::string_view message) override { Last = message; }
  void Shutdown() override {}
  std::string Last;
};

class MonitoringTest : public testing::Test {
 protected:
  const std::shared_ptr<ManualTimestamps> _clock = std::make_shared<ManualTimestamps>();
  const std::shared_ptr<NoFile> _file = std::make_shared<NoFile>();
  // Uses a clock of its own that stays at zero, so log lines begin with [0] however far `_clock`
  // has moved.
  const std::shared_ptr<OstrelLogger> _logger =
      std::make_shared<OstrelLogger>(std::make_shared<ZeroTimestampGenerator>(), _file, nullptr);
  const std::shared_ptr<Results> _results = std::make_shared<Results>();
  const std::shared_ptr<IMonitoringConfiguration> _all =
      std::make_shared<DefaultMonitoringConfiguration>();
  // Both monitors are built from the fields above, which therefore have to be declared first.
  SingleFrameMonitoring _single{_results, _clock, _logger, _all};
  // Begins with a caching receiver, which holds results until a test sets another one.
  const std::shared_ptr<CrossFramesMonitoring> _cross = std::make_shared<CrossFramesMonitoring>(
      std::make_shared<CachedMonitoringReceiver>(), _clock,
      std::make_shared<ZeroTimestampGenerator>(), _all, _logger);
};

TEST_F(MonitoringTest, NestedSectionsAreReportedUnderTheirParents) {
  for (int round = 0; round < 2; ++round) {
    // A opens at 0 ms and B at 1 ms. When the round ends at 3 ms, the handles are destroyed in
    // reverse order, so B is reported first with 2 and then A with 3. The second round shows that
    // the stack was left empty.
    const OpenSection a = _single.MarkSection("A", "");
    _clock->Milliseconds += 1;
    const OpenSection b = _single.MarkSection("B", "part");
    _clock->Milliseconds += 2;
    EXPECT_EQ(a->GetElapsedTime(), 3);
  }
  EXPECT_THAT(_results->All,
              ElementsAre(Pair("A.B:part", 2), Pair("A", 3), Pair("A.B:part", 2), Pair("A", 3)));
}

TEST_F(MonitoringTest, StoppingOutOfOrderClearsTheSections) {
  OpenSection a = _single.MarkSection("A", "");
  OpenSection b = _single.MarkSection("B", "");
  // A ends while B is still on top, which logs an error and clears the whole stack. Stopping B
  // then finds nothing to stop, and neither section is reported.
  a = nullptr;
  EXPECT_EQ(_file->Last,
            "[0] [ERROR] Stopping section, but this is not the last top-most section. Stopping "
            "section: 'A'. Current sections stack: A.B. Clearing all sections.");
  b = nullptr;
  EXPECT_EQ(_file->Last, "[0] [ERROR] Stopping section 'B' but there is no sections on stack.");
  EXPECT_THAT(_results->All, ElementsAre());
}

TEST_F(MonitoringTest, WithoutAReceiverNothingIsMonitored) {
  _single.MonitoringReceiver = nullptr;
  _cross->SetMonitoringReceiver(nullptr);
  EXPECT_EQ(_single.MarkSection("A", ""), nullptr);
  EXPECT_EQ(_cross->MarkSection("A", ""), nullptr);
}

TEST_F(MonitoringTest, CrossFrameSectionsOverlapAndMayHideTheirDuration) {
  OpenSection a = _cross->MarkSection("A", "");
  // The last argument hides the duration, so B is reported with 0 although 5 ms pass.
  OpenSection b = _cross->MarkSection("B", "", false);
  _clock->Milliseconds = 5;
  a = nullptr;
  // A ended while the cache was still in place. Setting the receiver hands the cached result on,
  // so A arrives before B.
  _cross->SetMonitoringReceiver(_results);
  b = nullptr;
  EXPECT_THAT(_results->All, ElementsAre(Pair("A", 5), Pair("B", 0)));
}

TEST_F(MonitoringTest, StartupTimingsWaitForTheMonitoringOfTheRun) {
  const auto root = std::make_shared<StartupPerformance>();
  {
    // Both monitors end with this block, before any monitoring is set, so their timings have to be
    // kept. The inner one is destroyed first and is therefore reported first.
    const auto outer = StartupPerformanceMonitor::CreateMonitor(root, "Outer");
    const auto inner = StartupPerformanceMonitor::CreateMonitor(root, "Inner", outer.get());
  }
  // The kept timings now move on to `_cross`, whose receiver is still the cache. They reach
  // `_results` with the next line.
  root->SetSingleFrameMonitoring(_cross);
  _cross->SetMonitoringReceiver(_results);
  // The returned monitor is dropped at the end of this statement, so its timing is reported
  // immediately. `_clock` isn't given to StartupPerformance, which is why the durations have just
  // a lower bound.
  StartupPerformanceMonitor::CreateMonitor(root, "Later");
  EXPECT_THAT(_results->All,
              ElementsAre(Pair("Outer.Inner", testing::Ge(0)), Pair("Outer", testing::Ge(0)),
                          Pair("Later", testing::Ge(0))));
  EXPECT_EQ(StartupPerformanceMonitor::CreateMonitor(nullptr, "Untimed"), nullptr);
}

TEST_F(MonitoringTest, ExceptionsFromAReceiverAreOnlyLogged) {
  struct : IMonitoringReceiver {
    void ReceiveResult(const std::string&, double) override { throw std::runtime_error("broken"); }
    void DumpCacheTo(IMonitoringReceiver&) override {}
  } broken;
  // Shares ownership with an empty pointer, so it refers to the local object without ever deleting
  // it.
  const std::shared_ptr<IMonitoringReceiver> receiver(std::shared_ptr<void>(), &broken);
  const auto root = std::make_shared<StartupPerformance>();
  root->SetSingleFrameMonitoring(_cross);
  _cross->SetMonitoringReceiver(receiver);
  _single.MonitoringReceiver = receiver;
  int errors = 0;
  const auto log = Platform::Log::Listen([&](auto, auto, auto) { ++errors; });
  // This handle and the next two are dropped at once. Each sends one result to the throwing
  // receiver, which makes three logged errors and lets no exception through.
  StartupPerformanceMonitor::CreateMonitor(root, "Startup");
  _cross->MarkSection("A", "");
  _single.MarkSection("B", "");
  EXPECT_EQ(errors, 3);
}

TEST_F(MonitoringTest, LogsTheSectionAndItsMilliseconds) {
  LoggingMonitoringReceiver(_logger).ReceiveResult("A.B", 0.25);
  EXPECT_EQ(_file->Last, "[0] Section 'A.B' took '0.25'ms");
}

}  // namespace
}  // namespace Ostrel::Core
