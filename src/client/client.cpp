#include "client/client.h"

#include <algorithm>
#include <cctype>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <thread>

#include "app/contract/game_master.h"
#include "app/contract/service_locator.h"
#include "client/console.h"
#include "client/data_lock.h"
#include "client/payments.h"
#include "client/player_report.h"
#include "data/root/network_settings.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/core/kernel/process_state.h"
#include "framework/core/threading/thread_pool.h"
#include "framework/services/ports/device_account.h"
#include "framework/services/ports/outside_services.h"
#include "platform/audio/audio.h"
#include "platform/device/application.h"
#include "platform/device/game_folder.h"
#include "platform/device/host.h"
#include "platform/device/log.h"
#include "platform/frame/idle_wait.h"
#include "platform/frame/steady_time.h"
#include "platform/picture/screen_picture.h"
#include "platform/scene/scene_loader.h"
#include "platform/window/speaker.h"
#include "platform/window/window.h"
#include "server/game_server.h"
#include "services/social/copying_share_sheet.h"
#include "services/social/sign_in_dialog.h"
#include "services/store/store_dialog.h"

namespace Client {
namespace {

using Brannick::Server::GameServer;
using Clock = std::chrono::steady_clock;
using Platform::GameFolder;
using namespace std::chrono_literals;

constexpr double kHeadlessFrame = 1.0 / 60;
constexpr int kPictureWidth = 540;
constexpr std::string_view kIconFile = "pictures/icon.png";
// The game checks these files before it starts, because without them no screen could tell the
// player what else is missing.
constexpr std::string_view kFirstFiles[] = {"scenes/Boot.tree", "scenes/GameLoading.tree",
                                            "scenes/Main.tree"};
// The built-in server takes this long to answer a payment, as a distant one would. Until then, the
// screen is blocked, so a hasty second tap on a price does nothing.
constexpr auto kPaymentDelay = 200ms;
// In seconds. Longer frames are cut to this, such as the first one after the computer has slept.
constexpr double kLongestFrame = 0.3;

volatile std::sig_atomic_t isInterrupted = 0;

// The first signal quits the game, a second one ends a process that no longer reacts.
void QuitWhenInterrupted() {
  struct sigaction action = {};
  action.sa_handler = [](int) { isInterrupted = 1; };
  action.sa_flags = SA_RESETHAND;
  sigaction(SIGINT, &action, nullptr);
  sigaction(SIGTERM, &action, nullptr);
  // The terminal was closed. The shell and the system may both send this signal, so a second one
  // doesn't end the process. Programs started with nohup keep running.
  struct sigaction hangUp = {};
  sigaction(SIGHUP, nullptr, &hangUp);
  action.sa_flags = 0;
  if (hangUp.sa_handler != SIG_IGN) sigaction(SIGHUP, &action, nullptr);
}

// Waits for the time of the next frame, and returns how many seconds the last one took.
class FramePace {
 public:
  double WaitForNext(int framesPerSecond) {
    std::this_thread::sleep_until(_last +
                                  std::chrono::duration_cast<Clock::duration>(
                                      std::chrono::duration<double>(1.0 / framesPerSecond)));
    const Clock::time_point now = Clock::now();
    const double seconds = std::chrono::duration<double>(now - std::exchange(_last, now)).count();
    return std::min(seconds, kLongestFrame);
  }

 private:
  Clock::time_point _last = Clock::now();
};

// Returns the folder for the player's data. Runs without a window are tests and must not change the
// player's own data. A login is only valid for one server and must stay unknown to others, so each
// server has its own folder. The advanced player of `--veteran` has his own folder, too.
std::filesystem::path DataFolder(const Options& options) {
  const std::filesystem::path folder =
      options.DataFolder.empty()
          ? Platform::Device::UserDataFolder(options.IsHeadless ? "brannick-headless" : "brannick")
          : std::filesystem::absolute(options.DataFolder);
  if (options.IsVeteran) return folder / "far_on";
  if (options.Server.empty()) return folder;
  std::string name = options.Server;
  std::ranges::replace_if(
      name, [](unsigned char letter) { return !std::isalnum(letter) && letter != '.'; }, '_');
  return folder / "servers" / name;
}

std::unique_ptr<Platform::Window> OpenWindow() {
  auto window = Platform::Window::Open("Brannick");
  if (!window) Platform::Log::Info("There is no display, so the game runs without a window");
  const auto icon = window ? Platform::DecodePng(Platform::Host::Current().Packed().Read(kIconFile))
                           : std::nullopt;
  if (icon) window->SetIcon(*icon);
  auto speaker = window ? Platform::OpenSpeaker() : nullptr;
  if (speaker) Platform::Audio::Current().Use(std::move(speaker));
  return window;
}

// Whether background jobs of the game are running. They may wait for the server or the disk, so a
// game without a window runs in real time until they have ended.
bool IsSomethingAwaited() {
  const auto* const game = Brannick::IGameMaster::FindGameMaster();
  const auto* const services = game ? game->ServiceLocator() : nullptr;
  return services && services->ThreadPool() && services->ThreadPool()->IsRunning(true);
}

// Whether a background job is working or waits for the network. Its result may change the screen.
bool IsJobAtWork() {
  const auto* const game = Brannick::IGameMaster::FindGameMaster();
  const auto* const services = game ? game->ServiceLocator() : nullptr;
  if (!services || !services->ThreadPool()) return false;
  return std::ranges::any_of(
      services->ThreadPool()->GetThreadsInfo().ThreadsInUse, [](const auto& thread) {
        return thread->Status() == Ostrel::Core::Threading::ThreadStatus::Running ||
               thread->IsWaitingForNetwork();
      });
}

// Returns the length of the next frame in seconds, for a game without a window. Such a game runs as
// fast as it can, unless jobs are running.
double NextHeadlessFrame(FramePace& pace) {
  static constexpr int framesPerSecondWhileWaiting = 1000;
  const double passed = pace.WaitForNext(framesPerSecondWhileWaiting);
  return IsSomethingAwaited() ? passed : kHeadlessFrame;
}

// Returns the frame rate. It is higher while the game starts, because loading only advances by one
// step in each frame.
int FramesPerSecond(const Platform::Runtime& runtime) {
  static constexpr int atStart = 250;
  // In seconds. After this time, the frame rate is the usual one, even if the game is still
  // starting.
  static constexpr double longestStart = 5;
  const auto* const game = Brannick::IGameMaster::FindGameMaster();
  const auto state = game ? game->LastLoadingState() : std::nullopt;
  const bool isStarting =
      !state || state->State < Brannick::GameLoadingState::WaitingForPrivacyPolicyAccept;
  const Platform::FrameTime& time = runtime.Time();
  return isStarting && time.UnscaledTime < longestStart ? atStart : time.TargetFrameRate;
}

// Shows only a few frames per second while nothing moves on the screen, until something happens.
class Rest {
 public:
  // Returns whether it has waited.
  bool ShowAndWait(Platform::Window& window) {
    const Clock::time_point now = Clock::now();
    if (window.Show() || IsJobAtWork()) _lastMovement = now;
    const bool isStill = now - _lastMovement > std::chrono::seconds(1);
    if (!isStill && (window.IsVisible() || _lastMovement == now)) return false;
    if (window.WaitForEvent(kLongestWait)) _lastMovement = Clock::now();
    return true;
  }

 private:
  static constexpr double kLongestWait = 0.1;

  Clock::time_point _lastMovement = Clock::now();
};

bool TryReportPlayer() {
  const auto* const game = Brannick::IGameMaster::FindGameMaster();
  if (!game || !game->ServiceLocator() || !game->LastLoadingState() ||
      game->LastLoadingState()->State <= Brannick::GameLoadingState::PlayerLogIn) {
    return false;
  }
  std::fputs(ReportPlayer(*game->ServiceLocator()).c_str(), stdout);
  return true;
}

void RunFrames(Platform::Runtime& runtime, const Options& options) {
  const auto window = options.IsHeadless ? nullptr : OpenWindow();
  auto& application = Platform::Application::Current();
  FramePace pace;
  Platform::SteadyTime time;
  Rest rest;
  bool awaitsPlayer = options.ReportsPlayer;
  for (int64_t frame = 0; !application.HasQuit(); ++frame) {
    if (isInterrupted || frame == options.Frames) application.Quit();
    if (window) window->TakeEvents();
    runtime.Step(options.IsHeadless ? NextHeadlessFrame(pace)
                                    : time.Take(pace.WaitForNext(FramesPerSecond(runtime))));
    if (window) {
      runtime.System<Platform::IdleWait>().WasBeforeThisFrame = rest.ShowAndWait(*window);
    }
    if (options.AfterFrame) options.AfterFrame();
    if (awaitsPlayer && TryReportPlayer()) {
      awaitsPlayer = false;
      application.Quit();
    }
  }
}

// Returns null if the game is played on another server.
std::unique_ptr<GameServer> StartServer(const Options& options,
                                        const std::filesystem::path& dataFolder) {
  std::unique_ptr<GameServer> server;
  std::string address = options.Server;
  if (address.empty()) {
    server = std::make_unique<GameServer>(
        GameServer::Options{.Content = GameFolder() / "content",
                            .Players = dataFolder / "server",
                            .IsVeteran = options.IsVeteran,
                            .HasTutorials = options.HasTutorials,
                            .IsForDevelopers = Ostrel::Core::CodeStatics::EnableDevelopmentTools(),
                            .CheckPayment = CheckWithStore(),
                            .PaymentDelay = options.IsHeadless ? 0ms : kPaymentDelay});
    address = server->Address();
    // The sample game's own web site doesn't exist, so the built-in server provides its pages.
    Platform::Host::Current().ReplaceSite("https://brannick.example/", address);
  }
  Ostrel::Kernel::ProcessState::Current().Slot<Brannick::Data::ServerAddresses>() =
      Brannick::Data::ServerAddresses::Below(address);
  return server;
}

// Tells the player that one of the game's own files is missing, or that his data can't be stored.
std::string Explain(const std::filesystem::filesystem_error& error) {
  const std::string trouble = error.code().message() + "\n" + error.path1().string();
  const auto own = error.path1().lexically_relative(GameFolder());
  if (!own.empty() && *own.begin() != "..") {
    return "The game is incomplete. It can't read this file:\n" + trouble;
  }
  return "The game can't save its data:\n" + trouble + "\nUse --data to choose another folder.";
}

bool SavePicture(const std::filesystem::path& file) {
  return Platform::Log::Guard(
      [&] { Platform::ScreenPicture::Current().Save(file, kPictureWidth); });
}

bool RunGame(const Options& options) {
  const std::filesystem::path dataFolder = DataFolder(options);
  const DataLock lock(dataFolder);
  if (lock.IsTaken()) {
    throw std::runtime_error("The game is already running with the data in\n" +
                             dataFolder.string() + "\nUse --data to choose another folder.");
  }
  QuitWhenInterrupted();
  const Console console;
  {
    Platform::Runtime runtime;
    auto& host = Platform::Host::Current();
    host.UseRealDevice(dataFolder);
    if (!options.IsHeadless) host.UseRealClock();
    using namespace Ostrel::Vantic::Ports;
    const auto account = std::make_shared<DeviceAccount>(dataFolder);
    if (!options.IsHeadless) {
      account->Ask = Brannick::SignInDialog::Ask;
      OutsideServices::Current().ShareSheet =
          std::make_shared<Brannick::CopyingShareSheet>(Platform::Window::CopyText);
    }
    OutsideServices::Current().PlatformAccount = account;
    const auto purchases = std::make_shared<DevicePurchases>();
    purchases->Ask = Brannick::StoreDialog::Ask;
    OutsideServices::Current().Purchases = purchases;
    host.UsePackedFiles(GameFolder() / Ostrel::Core::CodeStatics::PackedFolder());
    for (const std::string_view file : kFirstFiles)
      host.Packed().ReadBeginning(file, 1);
    const auto server = StartServer(options, dataFolder);
    Platform::SceneLoader::Current().Load("Boot");
    RunFrames(runtime, options);
    if (!options.Picture.empty() && !SavePicture(options.Picture)) return false;
  }
  return !console.HasSeenErrors();
}

}  // namespace

bool Run(const Options& options) {
  try {
    return RunGame(options);
  } catch (const std::filesystem::filesystem_error& error) {
    throw std::runtime_error(Explain(error));
  }
}

void Leave(int status) {
  std::fflush(stdout);
  std::_Exit(status);
}

}  // namespace Client
