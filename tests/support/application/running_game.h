#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "app/contract/forward.h"
#include "app/contract/service_locator.h"
#include "platform/frame/runtime.h"
#include "platform/scene/handle.h"
#include "server/game_server.h"
#include "tests/support/platform/test_driver.h"

namespace Brannick::App {
class Dispatcher;
}

// Runs the whole game with its own server, on a made-up device. By default the game is steady: its
// time and the server's time pass only with frames, and stand still while a job is running. So the
// same actions always have the same result, and tests needn't wait.
class RunningGame {
 public:
  struct Options {
    double EnemyStrength = 1;
    std::string FirstScene = "Boot";
    bool IsVeteran = false;  // the player has nearly everything
    bool IsGreeted = false;  // keeps the popups that greet the player on the main screen
    bool HasTutorials = false;
    // The date at which the game begins, in seconds since 1970. It is noon on a Wednesday, so that
    // no test meets midnight or another day's shop. If null, real time passes, for tests of slow
    // answers and threads.
    std::optional<int64_t> SteadyStart = 1'797'422'400;
    // The folder that keeps the files of the device and of the server for the next game, in
    // "device" and "server". If empty, the files are removed with this game.
    std::filesystem::path Folder = {};
    Brannick::Server::CheckPayment CheckPayment = {};  // null: the device's store checks payments
  };
  RunningGame() : RunningGame(Options()) {}
  explicit RunningGame(const Options& options);
  ~RunningGame();

  // Runs until the condition holds. Fails after this many seconds.
  testing::AssertionResult RunUntil(const std::function<bool()>& condition, double seconds = 60);
  testing::AssertionResult RunUntilShown(Brannick::PanelType panel);
  // Accepts the privacy policy, waits for the main screen and closes the popups that greet the
  // player there unless a test wants them.
  testing::AssertionResult Start();
  testing::AssertionResult CloseAllPopups();
  // Waits until no job is running. A steady game does this before each frame. Call it before you
  // check what the game is waiting for, since running jobs may change that.
  void WaitForJobs();

  // Null while the game restarts.
  Brannick::ServiceLocator* Services() const;

  // How much faster the game's time passes than that of its jobs and of the server.
  double Pace = 1;
  // The real time from one frame to the next.
  std::chrono::milliseconds Frame{1};
  Platform::Runtime Runtime;
  // How long a steady game waits for running jobs before its time goes on, in seconds.
  double JobTimeout = 5;
  // How far the server's clock is ahead of the machine's, or of a steady game's, in seconds.
  std::atomic<int64_t> ServerAhead = 0;
  const std::function<int64_t()> ServerTime;
  const std::filesystem::path ServerFolder;
  Brannick::Server::GameServer Server;
  Platform::TestDriver Driver{Runtime};

 private:
  Platform::Handle<Brannick::App::Dispatcher> _dispatcher;  // of the current run
  const bool _isGreeted;
  const bool _isSteady;
  bool _isImpatient = false;
};
