#include "platform/device/application.h"

#include <gtest/gtest.h>

#include <stdexcept>

namespace Platform {
namespace {

std::string story;

struct Witness : Component {
  void OnApplicationPause(bool isPaused) override { story += isPaused ? "P" : "R"; }
  void OnApplicationFocus(bool) override { throw std::runtime_error("x"); }
  void OnApplicationQuit() override { story += "Q"; }
};

TEST(ApplicationTest, ReportsAreRaisedInOrderInTheNextFrame) {
  const auto silence = Log::Listen([](auto, auto, LogType) {});
  Runtime runtime;
  Application& application = Application::Current();
  GameObject::Create("active").Add<Witness>();
  GameObject::Create("inactive", nullptr, false).Add<Witness>();
  const Subscription all[] = {
      application.Paused.Subscribe([&](bool paused) { story += paused ? "paused " : "resumed "; }),
      application.FocusChanged.Subscribe([&](bool focus) { story += focus ? "focus " : "blur "; }),
      application.LowMemory.Subscribe([&] {
        story += "memory ";
        application.Quit();  // `Quitting` is raised in the next frame
      }),
      application.Quitting.Subscribe([&] { story += "quit "; }),
  };
  application.ReportFocus(true);  // no change
  application.ReportFocus(false);
  application.ReportPause(true);
  application.ReportPause(false);
  application.ReportLowMemory();
  EXPECT_EQ(story, "");
  runtime.Step(1);
  EXPECT_EQ(std::exchange(story, {}), "blur Ppaused Rresumed memory ");
  EXPECT_FALSE(application.HasQuit());
  application.Quit();
  runtime.Step(1);
  EXPECT_EQ(std::exchange(story, {}), "Qquit ");
  EXPECT_TRUE(application.HasQuit());
}

}  // namespace
}  // namespace Platform
