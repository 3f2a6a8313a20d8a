#pragma once

#include <cstdint>
#include <optional>

namespace Client {

struct Options {
  bool IsHeadless = false;
  std::optional<int64_t> Frames;
};

// Runs the game until it quits, is interrupted or has run its frames. False when an error was
// logged.
bool Run(const Options& options);

}  // namespace Client
