#pragma once

#include <string_view>

#include "platform/math/vector.h"
#include "platform/ui/alignment.h"

namespace Platform {

class Drawing;

// A text that is part of an object's look, not an object of the scene.
struct Caption {
  std::string_view Text;
  Rect Place;
  float Size = 0;
  float SmallestSize = 0;  // the text may shrink to this size
  bool IsBold = false;
  Platform::Alignment Alignment = Platform::Alignment::MiddleCenter;
  Platform::Color Color;

  void Draw(Drawing& drawing) const;
  // Returns the width of the text on a single line.
  static float WidthOf(std::string_view text, float size, bool isBold);
};

// "_rewardIconImage", "RewardIconImage" and "OnClickRewardIcon" are shown as "Reward Icon".
std::string ShownName(std::string_view name);

}  // namespace Platform
