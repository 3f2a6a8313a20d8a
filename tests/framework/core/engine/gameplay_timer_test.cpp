#include "framework/core/engine/gameplay_timer.h"

#include <gtest/gtest.h>

#include "platform/device/application.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"

namespace Ostrel::Vantic {
namespace {

TEST(GameplayTimerTest, LeavesOutPausesAndTimeInTheBackground) {
  Platform::Runtime runtime;
  runtime.SetTimeScale(0);
  auto& timer = Platform::GameObject::Create("timer").Add<GameplayTimer>();
  const auto data = std::make_shared<Core::Utils::GameplayTimerData>();
  runtime.Step(1);
  timer.StartTimer(data);
  runtime.Step(2);
  timer.PauseTimer();
  runtime.Step(3);
  timer.ResumeTimer();
  EXPECT_EQ(data->DurationWithPause, 5);
  EXPECT_EQ(data->DurationWithoutPause, 2);

  Platform::Application::Current().ReportPause(true);
  runtime.Step(1);
  Platform::Application::Current().ReportPause(false);
  Platform::Application::Current().ReportFocus(true);
  runtime.Step(1000);
  runtime.Step(1);
  timer.StopTimer();
  runtime.Step(1);
  EXPECT_EQ(data->DurationWithPause, 7);
  EXPECT_EQ(data->DurationWithoutPause, 4);

  timer.StartTimer();
  runtime.Step(1);
  EXPECT_EQ(timer.TimerData()->DurationWithPause, 1);
  EXPECT_EQ(data->DurationWithPause, 7);
}

}  // namespace
}  // namespace Ostrel::Vantic
