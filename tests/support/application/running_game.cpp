#include "tests/support/application/running_game.h"

#include <chrono>
#include <ctime>
#include <thread>

#include "app/contract/game_master.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/network_settings.h"
#include "data/root/projected_server_time.h"
#include "framework/core/kernel/process_state.h"
#include "framework/core/threading/thread_pool.h"
#include "model/events/events.h"
#include "net/contract/network_communicator.h"
#include "platform/device/application.h"
#include "platform/device/host.h"
#include "platform/scene/scene_loader.h"
#include "tests/support/paths.h"

using Ostrel::Kernel::ProcessState;

namespace {

std::filesystem::path DataFolder() {
  return Platform::Host::Current().Device().PersistentDataFolder;
}

// The server's clock begins at noon of a Wednesday, so that no test meets a midnight or another
// day's shop.
constexpr int64_t kStart = 1797422400;

}  // namespace

RunningGame::RunningGame(const Options& options)
    : Server({.Content = BuildFolder() / "content",
              .Players = DataFolder() / "players",
              .Now =
                  [this, begin = std::time(nullptr)] {
                    return kStart + std::time(nullptr) - begin + ServerAhead;
                  },
              .Seed = 1,
              .EnemyStrength = options.EnemyStrength,
              .IsFarOn = options.IsFarOn}),
      _isGreeted(options.IsGreeted) {
  ProcessState::Reset();
  ProcessState::Current().Slot<Brannick::Data::ServerAddresses>() =
      Brannick::Data::ServerAddresses::Below(Server.Address());
  Platform::Host::Current().UsePackedFiles(BuildFolder() / "packed");
  Platform::SceneLoader::Current().Load(options.FirstScene);
}

// Jobs that are still at work would write into the device's folder when it is gone.
RunningGame::~RunningGame() {
  if (const auto* const services = Services()) {
    const auto threads = services->ThreadPool();
    Platform::Application::Current().Quit();
    threads->Shutdown();
    static_cast<void>(RunUntil([&] { return !threads->IsRunning(true); }, 2));
  }
  ProcessState::Reset();
}

Brannick::ServiceLocator* RunningGame::Services() const {
  const auto* const game = Brannick::IGameMaster::FindGameMaster();
  return game ? game->ServiceLocator() : nullptr;
}

testing::AssertionResult RunningGame::RunUntil(const std::function<bool()>& condition,
                                               double seconds) {
  using Clock = std::chrono::steady_clock;
  const auto start = Clock::now();
  for (auto last = start; !condition();) {
    std::this_thread::sleep_until(last + Frame);
    const auto now = Clock::now();
    if (std::chrono::duration<double>(now - start).count() > seconds) {
      return testing::AssertionFailure() << "it never came to that:\n" << Driver.Dump();
    }
    Runtime.Step(std::chrono::duration<double>(now - std::exchange(last, now)).count() * Pace);
  }
  return testing::AssertionSuccess();
}

testing::AssertionResult RunningGame::RunUntilShown(Brannick::PanelType panel) {
  return RunUntil([&] {
    const auto* const services = Services();
    return services && services->PanelsManager() && services->PanelsManager()->IsVisible(panel);
  });
}

testing::AssertionResult RunningGame::Start() {
  auto result = RunUntil([&] { return Driver.IsSeen("PrivacyPolicy/Panel"); });
  Driver.Picture("privacy_policy.png");
  if (result) result = Driver.Tap("Accept");
  if (result) result = RunUntilShown(Brannick::PanelType::MainScreen);
  if (_isGreeted || !result) return result;
  // Each event would greet him the next time he comes home.
  for (const auto& event :
       Services()->DataRoot()->EventsCache().GetAllEventsToShow(Services()->ProjectedServerTime()))
    Services()->LocalData()->SeenWelcomePopups.push_back(event->Id());
  return CloseAllPopups();
}

// One may follow the other, also after the server has been asked.
testing::AssertionResult RunningGame::CloseAllPopups() {
  int quietFrames = 0;
  return RunUntil([&] {
    const auto* const services = Services();
    const auto* const panels = services ? services->PanelsManager() : nullptr;
    const auto top = panels ? panels->GetTopMostPanel() : nullptr;
    const bool isQuiet = top && top->Type() == Brannick::PanelType::MainScreen &&
                         !services->NetworkCommunicator()->IsWaitingForResponse();
    quietFrames = isQuiet ? quietFrames + 1 : 0;
    if (!isQuiet && top && top->Type() != Brannick::PanelType::MainScreen) Driver.PressBack();
    return quietFrames > 60;
  });
}
