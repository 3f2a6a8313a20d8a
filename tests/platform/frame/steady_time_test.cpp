#include "platform/frame/steady_time.h"

#include <gtest/gtest.h>

namespace Platform {
namespace {

TEST(SteadyTimeTest, ShortensOneOrTwoLongFrames) {
  SteadyTime time;
  for (int frame = 0; frame < 60; ++frame)
    EXPECT_EQ(time.Take(1.0 / 60), 1.0 / 60);
  EXPECT_LT(time.Take(0.3), 0.05) << "animations must not jump to their end after a long frame";
  EXPECT_LT(time.Take(0.2), 0.05);
  EXPECT_EQ(time.Take(1.0 / 60), 1.0 / 60);

  double passed = 0;
  for (int frame = 0; frame < 20; ++frame)
    passed += time.Take(0.1);
  EXPECT_GT(passed, 1.8) << "a slow device must still play at normal speed";
}

}  // namespace
}  // namespace Platform
