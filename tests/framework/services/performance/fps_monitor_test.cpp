#include "framework/services/performance/fps_monitor.h"

#include <gtest/gtest.h>

#include "platform/device/application.h"
#include "platform/frame/idle_wait.h"

namespace Ostrel::Vantic::Performance {
namespace {

struct FpsMonitorTest : testing::Test {
  void Step(double seconds, int times) {
    for (int i = 0; i < times; ++i)
      Runtime.Step(seconds);
  }

  Platform::Runtime Runtime;
  OwnFpsMonitor Owner{"monitor"};
  FpsMonitor& Monitor = *Owner.Get();
};

TEST_F(FpsMonitorTest, AveragesTheLatestFramesOncePerInterval) {
  EXPECT_EQ(Monitor.GetCurrentAverageFps(), 0);
  EXPECT_EQ(Monitor.GetTotalAverageFps(), 0);
  Monitor.SetInterval(0.5F);
  Step(1.0 / 64, 64);
  EXPECT_DOUBLE_EQ(Monitor.GetCurrentAverageFps(), 64);
  Step(1.0 / 16, 7);
  EXPECT_DOUBLE_EQ(Monitor.GetCurrentAverageFps(), 64);  // a new average isn't due yet
  Monitor.ForceRecalculate();
  EXPECT_LT(Monitor.GetCurrentAverageFps(), 64);
  EXPECT_EQ(Monitor.MaxAvgFps, 64);
  EXPECT_EQ(Monitor.MinAvgFps, Monitor.GetCurrentAverageFps());
  EXPECT_NEAR(Monitor.TotalDurationSeconds(), 1.4, 0.4);

  Monitor.Restart();
  Step(1, 1);  // the first frame only starts the measurement
  Monitor.ForceRecalculate();
  EXPECT_EQ(Monitor.GetCurrentAverageFps(), 0);
  EXPECT_FALSE(Monitor.MinAvgFps);
}

TEST_F(FpsMonitorTest, IgnoresTimeInTheBackground) {
  Step(0.25, 4);
  for (const bool isAway : {true, false}) {
    Platform::Application::Current().ReportPause(isAway);
    Step(1000, 1);
  }
  Step(0.25, 4);
  Monitor.ForceRecalculate();
  EXPECT_DOUBLE_EQ(Monitor.GetCurrentAverageFps(), 4);
}

TEST_F(FpsMonitorTest, IgnoresWaitsWhileNothingMoves) {
  Step(0.25, 4);
  Runtime.System<Platform::IdleWait>().WasBeforeThisFrame = true;
  Step(10, 4);
  Runtime.System<Platform::IdleWait>().WasBeforeThisFrame = false;
  Step(0.25, 4);
  Monitor.ForceRecalculate();
  EXPECT_DOUBLE_EQ(Monitor.GetCurrentAverageFps(), 4);
  EXPECT_DOUBLE_EQ(Monitor.GetTotalAverageFps(), 4);
}

}  // namespace
}  // namespace Ostrel::Vantic::Performance
