#pragma once

#include <vector>

#include "battle/engine/core/point2int.h"
#include "battle/scene/forward.h"
#include "platform/scene/handle.h"

namespace Platform {
class GameObject;
}

namespace Brannick::BattleScene {

// Lifts items on the grid above a tutorial's input blocker until the player acts.
class VanticBattleTutorialHighlight {
 public:
  explicit VanticBattleTutorialHighlight(VanticGrid& vanticGrid) : _vanticGrid(vanticGrid) {}
  VanticBattleTutorialHighlight(const VanticBattleTutorialHighlight&) = delete;
  VanticBattleTutorialHighlight& operator=(const VanticBattleTutorialHighlight&) = delete;
  ~VanticBattleTutorialHighlight() { DisableHighlight(); }

  // Highlights the item at this point. For a tile, highlights its whole group.
  void HighlightItems(Battle::Point2Int point);
  void DisableHighlight();

 private:
  void Lift(Platform::GameObject& object, bool isTouched);

  VanticGrid& _vanticGrid;
  std::vector<Platform::Handle<Platform::GameObject>> _lifted;
};

}  // namespace Brannick::BattleScene
