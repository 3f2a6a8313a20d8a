#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <malloc.h>

#include <algorithm>
#include <filesystem>
#include <thread>

#include "framework/core/kernel/application_behaviour.h"
#include "framework/core/kernel/application_config.h"
#include "framework/core/kernel/container.h"
#include "framework/core/kernel/dependency_injector.h"
#include "framework/core/kernel/game_master_base.h"
#include "framework/core/kernel/kernel.h"
#include "framework/core/kernel/process_state.h"
#include "framework/core/kernel/reload_markers.h"
#include "framework/core/log/log_io.h"
#include "framework/core/log/ostrel_logger.h"
#include "framework/services/analytics/analytics_container.h"
#include "platform/device/application.h"
#include "platform/device/host.h"
#include "platform/scene/scene_loader.h"
#include "tests/support/platform/set_field.h"

namespace Ostrel::Kernel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class TestGameMaster : public GameMasterBase, public Core::IOstrelInject {
 public:
  void LoadGame(Core::IDependencyInjector& injector) override {
    ++Loads;
    Core::DependencyInjector::Inject(Object(), &injector);
    OnLoad();
  }
  void OstrelInject(Core::IContainer& container) override {
    Logger = container.Resolve<Core::OstrelLogger>();
    Log = container.Resolve<Core::LogIO>();
    Analytics = container.Resolve<Analytics::IAnalyticsContainer>();
  }

  std::shared_ptr<Core::OstrelLogger> Logger;
  std::shared_ptr<Core::LogIO> Log;
  std::shared_ptr<Analytics::IAnalyticsContainer> Analytics;

  static inline int Loads = 0;
  static inline std::function<void()> OnLoad;
};

class BootTest : public testing::Test {
 protected:
  BootTest() {
    ProcessState::Reset();
    TestGameMaster::Loads = 0;
    TestGameMaster::OnLoad = [] {};
    auto& scenes = Platform::SceneLoader::Current();
    scenes.Register("Boot", [this](Platform::Scene& scene) {
      auto& boot = Platform::GameObject::Create("Boot", scene);
      boot.Add<DoNotDestroyOnLoad>();
      boot.Add<DoNotDestroyOnKernelReload>();
      auto& config = boot.Add<ApplicationConfig>();
      SetField(config, "_bootSceneName", "Boot");
      SetField(config, "_loadingSceneName", _loadingSceneName);
      SetField(boot.Add<ApplicationBehaviour>(), "_applicationConfig", config);
    });
    scenes.Register("Loading", [](Platform::Scene& scene) {
      Platform::GameObject::Create("GameMaster", scene).Add<TestGameMaster>();
    });
  }
  ~BootTest() override { ProcessState::Reset(); }

  void Step(int frames = 1) {
    for (; frames > 0; --frames)
      _runtime.Step(0.02);
  }
  void Boot() {
    Platform::SceneLoader::Current().Load("Boot");
    StepUntilLoaded(1);
  }
  void StepUntilLoaded(int loads) {
    for (int frame = 0; frame < 100 && TestGameMaster::Loads < loads; ++frame)
      Step();
    ASSERT_EQ(TestGameMaster::Loads, loads);
  }
  static TestGameMaster& Master() {
    return static_cast<TestGameMaster&>(*GameMasterBase::Instance());
  }
  static void Reload() { ApplicationBehaviour::Instance()->Reload(); }
  // Returns the run's log, after all lines have been written.
  static std::string ReadLog() {
    return Master().Log->GetContent(Master().Log->FullPath()).value();
  }
  bool WasLogged(std::string_view message) {
    return std::ranges::any_of(
        _logged, [&](const std::string& line) { return line.find(message) != std::string::npos; });
  }

  std::string _loadingSceneName = "Loading";
  std::vector<std::string> _logged;
  const Platform::Subscription _log =
      Platform::Log::Listen([this](std::string_view message, std::string_view, Platform::LogType) {
        _logged.emplace_back(message);
      });
  Platform::Runtime _runtime;
};

TEST_F(BootTest, StartsTheGameMasterAfterSixFrames) {
  Platform::SceneLoader::Current().Load("Boot");
  Step(6);
  EXPECT_EQ(GameMasterBase::Instance(), nullptr);
  Step();
  EXPECT_EQ(TestGameMaster::Loads, 1);
  EXPECT_EQ(_runtime.ActiveScene().Name(), "Loading");
  EXPECT_TRUE(Master().Logger && Master().Analytics);
}

TEST_F(BootTest, TheLogOfARunBeginsWithItsStartUp) {
  Boot();
  const std::string log = ReadLog();
  size_t position = 0;
  for (const char* text :
       {"LOG ", "] (startup log) Attached VanticStartupLogsCache\n",
        "] (startup log) [TRACE] Attached trace to Vantic log\n",
        "] (startup log) Kernel: first app initialization finished\n",
        "Section 'ApplicationBehaviour.Awake' took '",
        "Section 'Application.InitializeAsync.Application.InitializeAsync:finished_callback' took",
        "Section 'ApplicationBehaviour.Start.ApplicationBehaviour.Initialize' took '",
        "Section 'ApplicationBehaviour.COR_AfterInit.ApplicationBehaviour.InitOstrelCore' took '",
        "Section 'ApplicationBehaviour.COR_AfterInit' took '"}) {
    const size_t found = log.find(text, position);
    ASSERT_NE(found, std::string::npos) << text << " is missing in\n" << log;
    position = found;
  }
}

size_t CountEntries(const char* folder) {
  const std::filesystem::directory_iterator entries(folder);
  return std::distance(begin(entries), end(entries));
}

TEST_F(BootTest, AThousandReloadsLeaveNothingBehind) {
  Boot();
  auto& marked = Platform::GameObject::Create("Marked", _runtime.PersistentScene());
  marked.Add<DoNotDestroyOnKernelReload>();
  ReadLog();
  const size_t threads = CountEntries("/proc/self/task"), files = CountEntries("/proc/self/fd");
  constexpr int kFirst = 200;  // the first reloads create objects that are kept for reuse
  constexpr int kLast = 1000;
  size_t memory = 0;  // bytes in use after the first reloads
  for (int reload = 1; reload <= kLast; ++reload) {
    _logged.clear();
    _runtime.KeepAcrossScenes(Platform::GameObject::Create("Unmarked"));
    const std::weak_ptr<Core::OstrelLogger> logger = Master().Logger;
    const ApplicationBehaviour* const boot = ApplicationBehaviour::Instance();
    Reload();
    StepUntilLoaded(reload + 1);

    EXPECT_TRUE(logger.expired());
    EXPECT_EQ(ApplicationBehaviour::Instance(), boot);
    std::vector<std::string> roots;
    for (const auto& scene : _runtime.Scenes()) {
      for (const auto& root : scene->Roots())
        roots.push_back(root->Name());
    }
    EXPECT_THAT(roots, ElementsAre("Boot", "Marked", "GameMaster"));
    ReadLog();
    EXPECT_EQ(CountEntries("/proc/self/fd"), files);
    if (reload == kFirst) memory = mallinfo2().uordblks;
  }
  // A thread that has just ended may still be listed.
  EXPECT_LE(CountEntries("/proc/self/task"), threads + 1);
  // The memory in use includes freed blocks that threads keep for reuse. Their number grows
  // slightly over time.
  constexpr size_t kMaxBytes = 50;  // for each reload
  EXPECT_LT(mallinfo2().uordblks, memory + kMaxBytes * (kLast - kFirst));
  EXPECT_TRUE(WasLogged("Found 4 GameObjects. 1 of them are visible on Hierarchy."));
}

struct ReloadsInItsHook : Platform::Component {
  void OnUpdate() override {
    SetEnabled(false);
    ApplicationBehaviour::Instance()->Reload();
  }
};

Platform::Routine ReloadInARoutine() {
  co_await Platform::NextFrame();
  ApplicationBehaviour::Instance()->Reload();
}

TEST_F(BootTest, CanReloadFromAnywhereOnTheMainThread) {
  Boot();
  Master().Object().Add<ReloadsInItsHook>();
  StepUntilLoaded(2);

  Master().StartRoutine(ReloadInARoutine());
  StepUntilLoaded(3);

  Platform::Event<> event;
  const Platform::Subscription handler = event.Subscribe([] { Reload(); });
  event.Raise();
  StepUntilLoaded(4);

  // A reload may begin while another one is still running. The first time, it begins in `OnLoad`.
  // The second time, it begins before `OnLoad`.
  TestGameMaster::OnLoad = [] {
    if (TestGameMaster::Loads == 5) Reload();
  };
  Reload();
  StepUntilLoaded(6);
  Reload();
  Step(8);
  Reload();
  Step(30);
  EXPECT_EQ(TestGameMaster::Loads, 7);
}

TEST_F(BootTest, AJobCannotReload) {
  Boot();
  std::thread([] { EXPECT_THROW(Reload(), KernelFatalErrorException); }).join();
  Step(30);
  EXPECT_EQ(TestGameMaster::Loads, 1);
}

TEST_F(BootTest, KnowsWhenTheGameQuits) {
  Boot();
  EXPECT_FALSE(GameMasterBase::IsExiting());
  Platform::Application::Current().Quit();
  Step();
  EXPECT_TRUE(GameMasterBase::IsExiting());
}

TEST_F(BootTest, ReportsAMissingSceneAndGameMaster) {
  _loadingSceneName = "";
  Platform::SceneLoader::Current().Load("Boot");
  Step(10);
  EXPECT_TRUE(WasLogged("_loadingSceneName is not defined"));
  EXPECT_TRUE(
      WasLogged("KernelFatalErrorException: Could not load game: could not find GameMasterBase"));
  EXPECT_EQ(TestGameMaster::Loads, 0);
}

}  // namespace
}  // namespace Ostrel::Kernel
