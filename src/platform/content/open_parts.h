#pragma once

#include <set>
#include <string>
#include <unordered_set>
#include <utility>

namespace Platform {

class Component;

class GameObject;

// Objects whose places a text leaves open.
using UnplacedObjects = std::unordered_set<GameObject*>;

// What a text leaves open, to be filled in automatically.
struct OpenParts {
  std::unordered_set<const void*> Emptied;  // references and lists that are empty on purpose
  UnplacedObjects Unplaced;
  std::unordered_set<const GameObject*> Rows;  // made for copies that come later
  // Operations that need no button made for them: the text binds them to an event, or says so.
  std::set<std::pair<const Component*, std::string>> Bound;
};

}  // namespace Platform
