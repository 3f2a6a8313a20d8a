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
  std::filesystem::path DataFolder;  // the user's own one when empty
  std::filesystem::path Picture;     // for what the last frame shows
  bool ReportsPlayer = false;        // once he is logged in, and then ends
  bool IsVeteran = false;            // as a player who has played for a long time
  bool HasTutorials = true;          // a new player begins with them
  std::string Server;  // its address; without one the client starts a server of its own
  Base::Callback<void()> AfterFrame = {};  // for who plays by himself
};

// Runs the game until it quits, is interrupted or has run its frames. False when an error was
// logged. Throws what the player shall read when it can't start, for example because another client
// uses the same data.
bool Run(const Options& options);

// Ends the process at once. Jobs may still be at work, such as a download that hangs: nobody waits
// for them, and no library is taken apart while they use it.
[[noreturn]] void Leave(int status);

}  // namespace Client
