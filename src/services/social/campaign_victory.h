#pragma once

#include <cstdint>
#include <optional>

#include "app/contract/forward.h"

namespace Brannick {

// Finds out which level of the campaign the player has won when he returns to the main screen.
class CampaignVictory {
 public:
  // Must be called for each screen that is shown.
  void Follow(const PanelInstance& panel);
  std::optional<uint16_t> Level() const { return _hasWon ? _level : std::nullopt; }

 private:
  std::optional<uint16_t> _level;  // of the last battle; null if it wasn't in the campaign
  bool _hasWon = false;
};

}  // namespace Brannick
