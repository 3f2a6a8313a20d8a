#include "client/client.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <optional>
#include <stdexcept>
#include <thread>

#include "client/data_lock.h"
#include "platform/window/window.h"

namespace Client {
namespace {

using testing::AllOf;
using testing::HasSubstr;

// The game looks for its files next to the program, and there are none next to this test.
TEST(ClientTest, NamesMissingFiles) {
  const auto folder =
      std::filesystem::path(testing::TempDir()) / ("without_files_" + std::to_string(getpid()));
  const auto run = [&] { Client::Run({.IsHeadless = true, .Frames = 1, .DataFolder = folder}); };
  EXPECT_THAT(run, testing::ThrowsMessage<std::runtime_error>(
                       AllOf(HasSubstr("The game is incomplete"), HasSubstr("Boot.tree"))));
  std::filesystem::remove_all(folder);
}

// The game only runs without a window if there is no desktop, or if no window is wanted.
TEST(ClientTest, ExplainsWhyNoWindowOpens) {
  const auto open = [](const char* display, const char* driver) {
    for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY"})
      display ? setenv(name, display, 1) : unsetenv(name);
    driver ? setenv("SDL_VIDEODRIVER", driver, 1) : unsetenv("SDL_VIDEODRIVER");
    try {
      Leave(Platform::Window::Open("Brannick") ? 2 : 0);
    } catch (const std::runtime_error& error) {
      std::cerr << error.what();
      Leave(1);
    }
  };
  EXPECT_EXIT(open(nullptr, nullptr), testing::ExitedWithCode(0), "");
  EXPECT_EXIT(open("", nullptr), testing::ExitedWithCode(0), "");
  EXPECT_EXIT(open("nobody", "dummy"), testing::ExitedWithCode(0), "");
  EXPECT_EXIT(open("nobody", nullptr), testing::ExitedWithCode(1), "can't show.*\n.*not available");
}

TEST(ClientTest, WaitsForAnotherClientToEnd) {
  using namespace std::chrono_literals;
  const auto folder =
      std::filesystem::path(testing::TempDir()) / ("twice_" + std::to_string(getpid()));
  std::optional<DataLock> first(folder);
  EXPECT_TRUE(DataLock(folder, 40ms).IsTaken());
  const std::jthread ending([&] {
    std::this_thread::sleep_for(50ms);
    first.reset();
  });
  EXPECT_FALSE(DataLock(folder, 1min).IsTaken());
  std::filesystem::remove_all(folder);
}

TEST(ClientTest, LeavesWithoutCleaningUpLibraries) {
  const auto leave = [] {
    std::atexit([] { std::_Exit(3); });  // stands for a library's cleanup, which must not run
    Leave(0);
  };
  EXPECT_EXIT(leave(), testing::ExitedWithCode(0), "");
}

}  // namespace
}  // namespace Client
