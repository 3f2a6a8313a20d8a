#include "tests/support/application/running_game.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <ctime>
#include <thread>

#include "app/contract/game_master.h"
#include "app/contract/input_blocker.h"
#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "app/start/dispatcher.h"
#include "client/payments.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/network_settings.h"
#include "data/root/projected_server_time.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/core/kernel/main_thread_dispatcher.h"
#include "framework/core/kernel/process_state.h"
#include "framework/core/threading/thread_pool.h"
#include "framework/core/threading/thread_pool_thread.h"
#include "framework/services/ports/outside_services.h"
#include "framework/services/ports/recording_services.h"
#include "model/events/events.h"
#include "model/offers/offers.h"
#include "model/player/seen_badges.h"
#include "net/contract/network_communicator.h"
#include "platform/device/application.h"
#include "platform/device/host.h"
#include "platform/scene/scene_loader.h"
#include "tests/support/paths.h"

using Ostrel::Kernel::ProcessState;
using namespace Ostrel::Core::Threading;

namespace {

// Returns the server's folder. If `folder` isn't empty, the made-up device keeps its files there,
// too.
std::filesystem::path PrepareFolders(const std::filesystem::path& folder) {
  auto& host = Platform::Host::Current();
  if (folder.empty()) return host.Device().PersistentDataFolder / "players";
  host.UseRealDevice(folder / "device");
  host.Device() = Platform::Device::MakeFixed(folder / "device");
  host.Random().Seed(1);
  return folder / "server";
}

// Returns whether a job is running, waiting for the network, or told to end. Other sleeping jobs
// don't count. Checks the first two states twice, since a job may change from one to the other
// between the checks.
bool IsJobAtWork(const ThreadPool& pool) {
  const auto threads = pool.GetThreadsInfo();
  const auto isEnding = [](const auto& thread) {
    return !thread->IsShutdown() && dynamic_cast<const ThreadPoolThread&>(*thread).IsCancelled();
  };
  const auto isAtWork = [&](const auto& thread) {
    return thread->Status() == ThreadStatus::Running || thread->IsWaitingForNetwork() ||
           thread->Status() == ThreadStatus::Running || thread->IsWaitingForNetwork() ||
           isEnding(thread);
  };
  return std::ranges::any_of(threads.ThreadsInUse, isAtWork) ||
         std::ranges::any_of(threads.FreeThreads, isEnding);
}

// Returns a clock for the server that runs in real time, starting at the default of `SteadyStart`.
std::function<int64_t()> RealTime() {
  return [ahead = *RunningGame::Options().SteadyStart - std::time(nullptr)] {
    return std::time(nullptr) + ahead;
  };
}

// Sets the device's date and returns a clock for the server. The server's clock follows the
// device's uptime, since a test may change the device's date.
std::function<int64_t()> SteadyTime(int64_t start) {
  auto& host = Platform::Host::Current();
  host.ManualClock().SetNow(Platform::Clock::Moment(std::chrono::seconds(start)));
  return [=, clock = host.SharedClock()] {
    using std::chrono::seconds;
    return start + std::chrono::duration_cast<seconds>(clock->UptimeWithSleep()).count();
  };
}

}  // namespace

RunningGame::RunningGame(const Options& options)
    : ServerTime(options.SteadyStart ? SteadyTime(*options.SteadyStart) : RealTime()),
      ServerFolder(PrepareFolders(options.Folder)),
      Server(
          {.Content = BuildFolder() / "content",
           .Players = ServerFolder,
           .Now = [this] { return ServerTime() + ServerAhead; },
           .Seed = 1,
           .EnemyStrength = options.EnemyStrength,
           .IsVeteran = options.IsVeteran,
           .HasTutorials = options.HasTutorials,
           .IsForDevelopers = Ostrel::Core::CodeStatics::EnableDevelopmentTools(),
           .CheckPayment = options.CheckPayment ? options.CheckPayment : Client::CheckWithStore()}),
      _isGreeted(options.IsGreeted),
      _isSteady(options.SteadyStart.has_value()) {
  if (_isSteady) Driver.BeforeFrame = [this] { WaitForJobs(); };
  ProcessState::Reset();
  // There is no account service on the device unless the test adds one.
  const auto account = std::make_shared<Ostrel::Vantic::Ports::RecordingPlatformAccount>();
  account->HasService = false;
  Ostrel::Vantic::Ports::OutsideServices::Current().PlatformAccount = account;
  ProcessState::Current().Slot<Brannick::Data::ServerAddresses>() =
      Brannick::Data::ServerAddresses::Below(Server.Address());
  Platform::Host::Current().UsePackedFiles(BuildFolder() /
                                           Ostrel::Core::CodeStatics::PackedFolder());
  // With TEXTS_IN=ru, for example, tests save their pictures in Russian.
  if (const char* const language = std::getenv("TEXTS_IN")) {
    Platform::Host::Current().Device().LanguageCode = language;
  }
  Platform::SceneLoader::Current().Load(options.FirstScene);
}

// Waits for running jobs, which could otherwise write into the device's folder after it was
// removed.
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

// Runs the actions that jobs have queued for the main thread, between two frames. So it doesn't
// matter how many frames a job would have taken, or which of several jobs ended first. If jobs take
// longer than `JobTimeout`, time goes on until they have ended.
void RunningGame::WaitForJobs() {
  using Clock = std::chrono::steady_clock;
  const auto start = Clock::now();
  while (true) {
    // Between two runs of the game there are no services to ask, but threads may still have to end.
    const auto* const services = Services();
    if (!services) return std::this_thread::sleep_for(std::chrono::milliseconds(16));
    const auto pool = services->ThreadPool();
    const auto dispatcher = std::dynamic_pointer_cast<MainThreadDispatcher>(services->Dispatcher());
    if (!pool || !dispatcher) return;
    // Switches off the game's own dispatcher. It runs actions during a frame, so it would matter
    // whether a job ended before that moment or after it.
    if (_isSteady && !_dispatcher) {
      _dispatcher = Runtime.FindAll<Brannick::App::Dispatcher>().front();
      _dispatcher->SetEnabled(false);
    }
    const bool wasAtWork = IsJobAtWork(*pool);
    bool hasRun = true;  // stays true if an action throws
    Platform::Log::Guard([&] { hasRun = dispatcher->RunQueuedActions(); });
    if (hasRun) continue;
    if (!wasAtWork) {
      _isImpatient = false;
      return;
    }
    // Only yields at first, since most jobs end sooner than a sleeping thread would wake up.
    const std::chrono::duration<double> waited = Clock::now() - start;
    if (!_isImpatient && waited < std::chrono::microseconds(300)) {
      std::this_thread::yield();
    } else {
      std::this_thread::sleep_for(std::chrono::microseconds(_isImpatient ? 16000 : 100));
    }
    _isImpatient |= waited.count() > JobTimeout;
    if (_isImpatient) return;
  }
}

testing::AssertionResult RunningGame::RunUntil(const std::function<bool()>& condition,
                                               double seconds) {
  if (_isSteady) return Driver.RunUntil(condition, seconds);
  using Clock = std::chrono::steady_clock;
  const auto start = Clock::now();
  for (auto last = start; !condition();) {
    std::this_thread::sleep_until(last + Frame);
    const auto now = Clock::now();
    if (std::chrono::duration<double>(now - start).count() > seconds) {
      return testing::AssertionFailure() << "the condition never became true; on the screen:\n"
                                         << Driver.Dump();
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
  // Long enough for a busy machine, in seconds. Until the game's services exist, time passes even
  // while jobs are running.
  constexpr double kLongestStart = 120;
  auto result = RunUntil([&] { return Driver.IsSeen("PrivacyPolicy/Panel"); }, kLongestStart);
  Driver.Picture("privacy_policy.png");
  if (result) result = Driver.Tap("Accept");
  if (result) result = RunUntilShown(Brannick::PanelType::MainScreen);
  if (_isGreeted || !result) return result;
  // Marks all events and offers as seen. Otherwise, each would greet the player when he next opens
  // the main screen.
  for (const auto& event :
       Services()->DataRoot()->EventsCache().GetAllEventsToShow(Services()->ProjectedServerTime()))
    Services()->LocalData()->SeenWelcomePopups.push_back(event->Id());
  for (const auto& [id, offer] : Services()->DataRoot()->PlayerOffersCache().Data())
    Services()->SeenBadges()->SetHomeOfferAsSeen(id);
  return CloseAllPopups();
}

// Waits for some quiet frames, since another popup may follow, also after an answer from the
// server.
testing::AssertionResult RunningGame::CloseAllPopups() {
  int quietFrames = 0;
  return RunUntil([&] {
    const auto* const services = Services();
    const auto* const panels = services ? services->PanelsManager() : nullptr;
    const auto top = panels ? panels->GetTopMostPanel() : nullptr;
    const auto* const home =
        top ? dynamic_cast<const Brannick::IMainScreen*>(top->PanelBehaviour()) : nullptr;
    const bool isQuiet = home && home->AnimationEnd() && !panels->InputBlocker()->IsBlocking() &&
                         !services->NetworkCommunicator()->IsWaitingForResponse();
    quietFrames = isQuiet ? quietFrames + 1 : 0;
    if (top && top->Type() == Brannick::PanelType::IdleRewardsPopup) {
      // The back button doesn't close this popup.
      static_cast<void>(Driver.Tap("IdleRewardsPopup/Collect"));
    } else if (top && top->Type() == Brannick::PanelType::DailyRewardsPopup) {
      // Otherwise the popup opens again.
      static_cast<void>(Driver.Tap("DailyRewardsPopup/Days/Day1"));
    } else if (top && top->Type() == Brannick::PanelType::Dialogue) {
      static_cast<void>(Driver.Tap("DialoguePanel/Skip"));
    } else if (!isQuiet && top && top->Type() != Brannick::PanelType::MainScreen) {
      Driver.PressBack();
    }
    return quietFrames > 400;
  });
}
