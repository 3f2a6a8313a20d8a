#pragma once

#include <string_view>

#include "platform/math/vector.h"
#include "platform/ui/alignment.h"

namespace Platform {

class Drawing;

// A text that belongs to the look of a thing, not to the scene.
struct Caption {
  std::string_view Text;
  Rect Place;
  float Size = 0;
  float SmallestSize = 0;  // that it may shrink to
  bool IsBold = false;
  Platform::Alignment Alignment = Platform::Alignment::MiddleCenter;
  Platform::Color Color;

  void Draw(Drawing& drawing) const;
  // As one line.
  static float WidthOf(std::string_view text, float size, bool isBold);
};

// "_rewardIconImage", "RewardIconImage" and "OnClickRewardIcon" are shown as "Reward Icon".
std::string ShownName(std::string_view name);

}  // namespace Platform
