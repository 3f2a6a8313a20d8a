#pragma once

#include <cstdint>
#include <optional>

#include "app/contract/forward.h"

namespace Brannick {

// Remembers the level of the campaign that the player has won when he comes back to the main
// screen.
class CampaignVictory {
 public:
  // To be called with each screen that is shown.
  void Follow(const PanelInstance& panel);
  std::optional<uint16_t> Level() const { return _hasWon ? _level : std::nullopt; }

 private:
  std::optional<uint16_t> _level;  // that was fought last
  bool _hasWon = false;
};

}  // namespace Brannick
