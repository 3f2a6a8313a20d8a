#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

#include "base/callback.h"

namespace Client {

struct Options {
  bool IsHeadless = false;
  std::optional<int64_t> Frames;
  std::filesystem::path DataFolder;  // empty for the user's default folder
  std::filesystem::path Picture;     // file for a picture of the last frame
  bool ReportsPlayer = false;        // prints the player's data after the login, and ends
  bool IsVeteran = false;            // plays as somebody who has played for a long time
  bool HasTutorials = true;          // whether new players begin with the tutorials
  std::string Server;                // address of the server; if empty, the client starts its own
  Base::Callback<void()> AfterFrame = {};  // called after each frame, for code that plays the game
};

// Runs the game until it quits, is interrupted or has run its frames. Returns false if an error was
// logged. If the game can't start, for example because another client uses the same data, it throws
// an exception with a message for the player.
bool Run(const Options& options);

// Ends the process at once. Doesn't wait for jobs that are still running, such as a download that
// hangs, and doesn't destroy anything that they may still use.
[[noreturn]] void Leave(int status);

}  // namespace Client
