/*
 * Builds the complete core and checks how its container connects the services: one log object
 * stands behind three types, while the two monitors have separate receivers.
 */
#include "framework/core/kernel/ostrel_core.h"

#include <gtest/gtest.h>

#include "framework/core/kernel/container.h"
#include "framework/core/kernel/single_frame_monitoring.h"
#include "framework/core/log/log_io.h"
#include "platform/frame/runtime.h"

namespace Ostrel::Core {
namespace {

TEST(OstrelCore, SharesTheLogFileButNotTheCachesOfTheMonitors) {
  // Declared before the core, so it is destroyed after it.
  const Platform::Runtime runtime;
  const OstrelCore core(nullptr);
  IContainer& container = core.DiContainer();
  EXPECT_EQ(container.Resolve<IDependencyInjector>().get(), &container);

  const auto log = container.Resolve<LogIO>();
  EXPECT_EQ(container.Resolve<ILogWriter>(), log);
  EXPECT_EQ(container.Resolve<ILogReader>(), log);

  // This cast isn't checked at run time, so the interface has to stay bound to
  // SingleFrameMonitoring.
  const auto single =
      std::static_pointer_cast<SingleFrameMonitoring>(container.Resolve<ISingleFrameMonitoring>());
  const auto cross = container.Resolve<ICrossFramesMonitoring>();
  EXPECT_TRUE(single->MonitoringReceiver && cross->MonitoringReceiver());
  EXPECT_NE(single->MonitoringReceiver, cross->MonitoringReceiver());
  // Adding or removing a bound type in the core changes this number.
  EXPECT_EQ(container.GetAllBindTypes().size(), 16u);
}

}  // namespace
}  // namespace Ostrel::Core
