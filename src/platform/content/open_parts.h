#pragma once

#include <unordered_set>

namespace Platform {

class GameObject;

// Objects whose places a text leaves open.
using UnplacedObjects = std::unordered_set<GameObject*>;

// What a text leaves open, to be filled in automatically.
struct OpenParts {
  std::unordered_set<const void*> Emptied;  // references and lists that are empty on purpose
  UnplacedObjects Unplaced;
  std::unordered_set<const GameObject*> Rows;  // made for copies that come later
};

}  // namespace Platform
