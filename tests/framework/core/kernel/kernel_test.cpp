/*
 * Drives one kernel through starting, replacing and stopping an application whose answers each
 * test chooses. The kernel gets a factory for the application and a callback that counts completed
 * starts. An answer is given either at once or later through a stored callback, so a test can look
 * at the kernel between a request and its completion. Failures arrive as
 * KernelFatalErrorException, and several tests compare the described text, nested causes included.
 */
#include "framework/core/kernel/kernel.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/device/log.h"
#include "platform/device/trace.h"

namespace Ostrel::Kernel {
namespace {

// Reports the result that the test sets, either during the call or later through `Pending`.
struct TestApplication : IApplication {
  void InitializeAsync(Finished finished) override { Answer(Initialized, std::move(finished)); }
  void ShutDownAsync(Finished finished) override { Answer(ShutDown, std::move(finished)); }
  // An empty optional keeps the callback for later. There is one slot for both starting and
  // stopping, so a second unanswered call overwrites the first.
  void Answer(std::optional<bool> now, Finished finished) {
    if (now) return finished(*now);
    Pending = std::move(finished);
  }

  std::optional<bool> Initialized = true;
  std::optional<bool> ShutDown = true;
  Finished Pending;
};

class KernelTest : public testing::Test {
 protected:
  void Restart() {
    // The factory reads the field when it is called, so a test swaps the application by assigning
    // `_application` before the restart.
    _kernel.RestartApplication([this] { return _application; }, [this] { ++_started; });
  }
  std::string RestartError() {
    try {
      Restart();
    } catch (const KernelFatalErrorException&) {
      return Platform::DescribeException(std::current_exception());
    }
    return "none";
  }

  Kernel _kernel;
  std::shared_ptr<TestApplication> _application = std::make_shared<TestApplication>();
  int _started = 0;
};

TEST_F(KernelTest, ReplacesTheRunningApplication) {
  Restart();
  // Once the fixture's pointer is replaced below, only a reference kept elsewhere, such as in the
  // kernel, could keep the first application alive.
  const std::weak_ptr<TestApplication> first = _application;
  _application = std::make_shared<TestApplication>();
  Restart();
  EXPECT_EQ(_started, 2);
  EXPECT_TRUE(first.expired());
}

TEST_F(KernelTest, RejectsARestartWhileStartingOrStopping) {
  _application->Initialized = std::nullopt;
  Restart();
  EXPECT_EQ(RestartError(),
            "KernelFatalErrorException: Cannot perform application restart: app is during startup");
  _application->Pending(true);
  EXPECT_EQ(_started, 1);

  _application->ShutDown = std::nullopt;
  Restart();
  EXPECT_EQ(
      RestartError(),
      "KernelFatalErrorException: Cannot perform application restart: app is during shut down");
  // The same object starts again as soon as its shutdown is answered, and its start would
  // otherwise still be left pending from the first part of the test.
  _application->Initialized = true;
  _application->Pending(true);
  EXPECT_EQ(_started, 2);
}

TEST_F(KernelTest, ReportsFailuresAndCanStartAgain) {
  _application->Initialized = false;
  EXPECT_EQ(RestartError(),
            "KernelFatalErrorException: Exception caught when calling InitializeAsync ---> "
            "KernelFatalErrorException: Application initialization failed");

  _application->Initialized = std::nullopt;
  Restart();
  // The start was left pending, so the failure is thrown to whoever reports the result, not to the
  // caller of the restart.
  EXPECT_THROW(_application->Pending(false), KernelFatalErrorException);

  _application = nullptr;
  EXPECT_EQ(RestartError(), "KernelFatalErrorException: Created Application is null");
  EXPECT_THROW(_kernel.RestartApplication(nullptr), KernelFatalErrorException);

  _application = std::make_shared<TestApplication>();
  _application->ShutDown = false;
  Restart();
  // A refused shutdown makes the restart throw and leaves the count at 1. The same restart
  // succeeds once the application agrees to stop.
  EXPECT_THROW(Restart(), KernelFatalErrorException);
  EXPECT_EQ(_started, 1);
  _application->ShutDown = true;
  Restart();
  EXPECT_EQ(_started, 2);
}

TEST_F(KernelTest, RestartsOnlyOnItsOwnThread) {
  std::string error;
  // RestartError catches the exception inside the thread, since one that leaves a thread's
  // function ends the process. The join makes it safe to read `error` afterwards.
  std::thread([&] { error = RestartError(); }).join();
  EXPECT_EQ(error,
            "KernelFatalErrorException: Called Kernel method using different thread then one that "
            "created the Kernel.");
  Restart();
  EXPECT_EQ(_started, 1);
}

TEST_F(KernelTest, ShutsDownWithoutRestarting) {
  int finished = 0;
  // The callback is called even though no application has been started yet.
  _kernel.ShutdownApplicationDev([&] { ++finished; });
  Restart();
  _kernel.ShutdownApplicationDev([&] { ++finished; });
  EXPECT_EQ(finished, 2);
  // A running application with this answer would make the restart throw, so a second start shows
  // that nobody was asked.
  _application->ShutDown = false;
  Restart();
  EXPECT_EQ(_started, 2) << "the kernel had no running application to shut down";
}

}  // namespace
}  // namespace Ostrel::Kernel
