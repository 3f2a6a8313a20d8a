#pragma once

#include <string_view>

#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "platform/ui/rect_transform.h"
#include "tests/support/application/running_game.h"

namespace Brannick {

// As somebody does who is in a hurry.
inline void DoubleTap(RunningGame& game, std::string_view name) {
  const auto& place = *game.Driver.Find(name)->Transform().AsRectangle();
  const auto point =
      Platform::Camera::Main().WorldToScreenPoint(place.ToWorld(place.Rect().Center())).Flat();
  game.Driver.TapAt(point);
  game.Driver.TapAt(point);
}

}  // namespace Brannick
