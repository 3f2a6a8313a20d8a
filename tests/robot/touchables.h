#pragma once

#include <string>
#include <vector>

#include "platform/math/vector.h"

namespace Platform {
class GameObject;
}

namespace Robot {

// An object that a finger could touch now, and where. Objects of one kind have the same name, such
// as all cards of a list.
struct Touchable {
  Platform::GameObject* Object = nullptr;
  std::string Name;
  Platform::Vector2 Point;  // on the screen, in pixels
};

// Return the objects that can be tapped, and those that can be dragged.
std::vector<Touchable> FindTouchables();
std::vector<Touchable> FindDraggables();

}  // namespace Robot
