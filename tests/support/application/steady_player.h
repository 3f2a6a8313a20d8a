#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

#include "server/account.h"
#include "tests/support/application/running_game.h"

// Somebody who plays a steady game by tapping and swiping alone.
class SteadyPlayer : public RunningGame {
 public:
  // Of this run of the tests alone.
  static std::filesystem::path FolderFor(std::string_view name);

  // What the server has saved of the only player in that folder, while nobody plays.
  static void ChangeAccount(const std::filesystem::path& folder,
                            const std::function<void(Brannick::Server::Account&)>& change);

  // He stands on the main screen, without popups unless he wants to be greeted.
  explicit SteadyPlayer(const Options& options);

  Brannick::PanelType Top() const;
  // A busy machine takes its time.
  testing::AssertionResult Until(const std::function<bool()>& condition) {
    return RunUntil(condition, 120);
  }
  // Waits until it can be tapped.
  testing::AssertionResult Tap(const std::string& name);
  // Takes the rewards that are shown, one popup after the other.
  void ClaimRewards();
  // From the battle's preview until he has left its result, by auto battle. Tells whether he won.
  bool Fight();
};
