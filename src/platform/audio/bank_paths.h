#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "platform/audio/audio_engine.h"

namespace Platform {

// The paths of all sounds in each bank. A bank that is loaded again after a restart of the game
// keeps its Id.
class BankPaths {
 public:
  AudioEngine::Bank Add(std::vector<std::string> paths) {
    const auto repeated = std::ranges::unique(paths);
    paths.erase(repeated.begin(), repeated.end());
    auto found = std::ranges::find(_banks, paths);
    if (found == _banks.end()) found = _banks.insert(found, std::move(paths));
    return {static_cast<uint32_t>(found - _banks.begin()) + 1};
  }
  AudioResult List(AudioEngine::Bank bank, std::vector<std::string>& paths) const {
    if (bank.Id == 0 || bank.Id > _banks.size()) return AudioResult::NotFound;
    paths = _banks[bank.Id - 1];
    return AudioResult::Ok;
  }

 private:
  std::vector<std::vector<std::string>> _banks;
};

}  // namespace Platform
