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

// The whole game, with a server of its own, on a made-up device. It is steady: its time passes with
// the frames alone, also for the server, and stands still while a job is at work. So whoever does
// the same twice sees the same twice, and nobody waits.
class RunningGame {
 public:
  struct Options {
    double EnemyStrength = 1;
    std::string FirstScene = "Boot";
    bool IsVeteran = false;  // the player has nearly everything
    bool IsGreeted = false;  // the popups that greet him on the main screen stay
    bool HasTutorials = false;
    // The date at which it begins, in seconds since 1970: noon of a Wednesday, so that no test
    // meets a midnight or another day's shop. Without one real time passes, for tests of slow
    // answers and threads.
    std::optional<int64_t> SteadyStart = 1'797'422'400;
    // Where "device" and "server" keep their files for the next game; else they go with this one.
    std::filesystem::path Folder = {};
    Brannick::Server::CheckPayment CheckPayment = {};  // else the device's store says it
  };
  RunningGame() : RunningGame(Options()) {}
  explicit RunningGame(const Options& options);
  ~RunningGame();

  // Until the condition holds, or so many seconds have gone in vain.
  testing::AssertionResult RunUntil(const std::function<bool()>& condition, double seconds = 60);
  testing::AssertionResult RunUntilShown(Brannick::PanelType panel);
  // Accepts the privacy policy, waits for the main screen and closes the popups that greet the
  // player there unless a test wants them.
  testing::AssertionResult Start();
  testing::AssertionResult CloseAllPopups();
  // A steady game does it before each frame. Only then is it certain whether it waits for anything.
  void WaitForJobs();

  // Null while the game restarts.
  Brannick::ServiceLocator* Services() const;

  // How much faster the game's time passes than that of its jobs and of the server.
  double Pace = 1;
  // From one frame to the next.
  std::chrono::milliseconds Frame{1};
  Platform::Runtime Runtime;
  // How long a steady game's time stands still for one job, in seconds.
  double Patience = 5;
  // How far the server's clock is ahead of the machine's, or of a steady game's, in seconds.
  std::atomic<int64_t> ServerAhead = 0;
  const std::function<int64_t()> ServerTime;
  const std::filesystem::path ServerFolder;
  Brannick::Server::GameServer Server;
  Platform::TestDriver Driver{Runtime};

 private:
  Platform::Handle<Brannick::App::Dispatcher> _dispatcher;  // of this run
  const bool _isGreeted;
  const bool _isSteady;
  bool _isImpatient = false;
};
