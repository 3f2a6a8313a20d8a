#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

#include "server/account.h"
#include "tests/support/application/running_game.h"

// Plays a steady game by tapping and swiping only.
class SteadyPlayer : public RunningGame {
 public:
  // Returns a folder that only this run of the tests uses.
  static std::filesystem::path FolderFor(std::string_view name);

  // Changes the account of the only player that the server has saved in this folder. No game may be
  // running there.
  static void ChangeAccount(const std::filesystem::path& folder,
                            const std::function<void(Brannick::Server::Account&)>& change);

  // Starts the game and opens the main screen, without popups unless `IsGreeted` is set.
  explicit SteadyPlayer(const Options& options);

  Brannick::PanelType Top() const;
  // Waits long enough for a busy machine.
  testing::AssertionResult Until(const std::function<bool()>& condition) {
    return RunUntil(condition, 120);
  }
  // Waits until the object can be tapped, and taps it.
  testing::AssertionResult Tap(const std::string& name);
  // Takes the rewards that are shown, one popup after the other.
  void ClaimRewards();
  // Plays a battle by auto battle, from its preview until the player has left the result screen.
  // Returns whether he won.
  bool Fight();
};
