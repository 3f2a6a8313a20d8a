#include <gtest/gtest.h>

#include "framework/core/kernel/process_state.h"
#include "framework/services/assets/assets_loader.h"
#include "framework/services/assets/resource_cleaner_heavy.h"
#include "platform/scene/unused_assets.h"
#include "tests/framework/services/assets/started_requests.h"

namespace Ostrel::Vantic::Assets {
namespace {

struct TestClock final : Core::ITimestampGenerator {
  double GetMillisecondsFromStartupDouble() override { return Seconds * 1000; }
  double GetSecondsFromStartup() override { return Seconds; }
  std::atomic<double> Seconds = 100;
};

struct ResourceCleanerTest : testing::Test, AssetWorld {
  ResourceCleanerTest() { Kernel::ProcessState::Reset(); }

  void StepFrames(int count) {
    for (int i = 0; i < count; ++i)
      Step();
  }
  void StepToTheEnd() {
    Step();
    StepUntil([&] { return !Cleaner.IsCleaning(); });
  }
  // Starts a request, for which the cleaner then waits.
  void StartLoading() {
    Loader.LoadAssetAsync(1);
    StepUntil([&] { return Provider->Started.Count() > 0; });
  }

  TestFiles Files;
  const std::shared_ptr<StartedRequests> Provider = std::make_shared<StartedRequests>(*this);
  AssetsLoader Loader{{.Logger = Logger,
                       .BackgroundWorker = Worker,
                       .AssetProvider = Provider,
                       .Converter = Files}};
  const std::shared_ptr<TestClock> Time = std::make_shared<TestClock>();
  ResourceCleanerHeavy Cleaner{{.Logger = Logger,
                                .CoroutineRunner = Services.CoroutineRunner,
                                .Dispatcher = Dispatcher,
                                .BackgroundWorker = Worker,
                                .TimestampGenerator = Time,
                                .AssetsLoader = &Loader,
                                .UnloadAssetsFrequency = 3},
                               Application};
  int Unloads = 0;
  int Finished = 0;
  const Base::Callback<void()> Finish{[this] { ++Finished; }};
  const Platform::Subscription Unloading =
      Platform::UnusedAssets::Current().Unloading.Subscribe([this] { ++Unloads; });
};

TEST_F(ResourceCleanerTest, OneCleanServesAllRequests) {
  Cleaner.Clean(Finish, {});
  Step();
  EXPECT_EQ(Finished, 1) << "nothing is cleaned unless it is forced";
  EXPECT_FALSE(Cleaner.IsCleaning());

  Cleaner.Clean(Finish, {.Force = true, .ForceUnload = true});
  Cleaner.Clean(Finish, {.Force = true, .ForceUnload = true});
  Step();
  EXPECT_TRUE(Cleaner.IsCleaning());
  EXPECT_EQ(Finished, 1);
  StepToTheEnd();
  EXPECT_EQ(Finished, 3);
  EXPECT_EQ(Unloads, 1);
}

TEST_F(ResourceCleanerTest, UnusedAssetsAreUnloadedAtEveryThirdClean) {
  std::vector<int> unloads;
  for (int i = 0; i < 5; ++i) {
    Cleaner.Clean({.Force = true});
    StepToTheEnd();
    unloads.push_back(Unloads);
  }
  EXPECT_EQ(unloads, (std::vector{0, 1, 1, 1, 2}));
}

TEST_F(ResourceCleanerTest, WaitsForRunningRequestsButNotForLong) {
  StartLoading();
  Cleaner.Clean(Finish, {.Force = true});
  Step();
  Time->Seconds = 104;
  StepFrames(5);
  EXPECT_EQ(Finished, 0);
  Application.NotifyApplicationPaused(false);  // the player has come back to the game
  StepFrames(2);
  Time->Seconds = 108;
  StepFrames(5);
  EXPECT_EQ(Finished, 0);
  Time->Seconds = 109.5;
  StepToTheEnd();
  EXPECT_EQ(Finished, 1);
}

TEST_F(ResourceCleanerTest, LoadingIsPausedDuringTheUnloading) {
  Cleaner.Clean({.Force = true, .ForceUnload = true});
  bool hasPaused = false;
  const auto unloading = Platform::UnusedAssets::Current().Unloading.Subscribe([&] {
    Loader.LoadAssetAsync(2);
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    hasPaused = Loader.LoadingCount() == 1;
  });
  StepToTheEnd();
  EXPECT_TRUE(hasPaused);
  Provider->CompleteNext();
}

TEST_F(ResourceCleanerTest, CanBePausedForAFewSecondsAtMost) {
  Cleaner.PauseCleaning();
  Cleaner.Clean(Finish, {.Force = true, .ForceUnload = true});
  StepFrames(10);
  EXPECT_EQ(Finished, 1) << "callers don't wait for a paused cleaning";
  EXPECT_EQ(Unloads, 0);
  Time->Seconds = 106;
  StepToTheEnd();
  EXPECT_EQ(Unloads, 1);
  Provider->Count = 0;
  Loader.LoadAssetAsync(1);
  StepUntil([&] { return Provider->Count == 1; });
}

TEST_F(ResourceCleanerTest, EndsWithItsRoutineAndTheGame) {
  StartLoading();
  Cleaner.Clean({.Force = true});
  StepFrames(3);
  EXPECT_TRUE(Cleaner.IsCleaning());
  Configs.SetActive(false);
  EXPECT_FALSE(Cleaner.IsCleaning());
  Configs.SetActive(true);

  Application.Reload.Invoke({});
  Cleaner.Clean(Finish, {.Force = true});
  StepFrames(3);
  EXPECT_FALSE(Cleaner.IsCleaning());
  EXPECT_EQ(Finished, 0);
}

}  // namespace
}  // namespace Ostrel::Vantic::Assets
