#pragma once

#include <string>
#include <vector>

#include "platform/math/vector.h"

namespace Platform {
class GameObject;
}

namespace Robot {

// A thing that a finger could touch now, and where. Things of one kind have the same name, such as
// all cards of a list.
struct Touchable {
  Platform::GameObject* Object = nullptr;
  std::string Name;
  Platform::Vector2 Point;  // of the screen
};

// What can be tapped, and what can be dragged about.
std::vector<Touchable> FindTouchables();
std::vector<Touchable> FindDraggables();

}  // namespace Robot
