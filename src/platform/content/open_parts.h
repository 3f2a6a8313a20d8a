#pragma once

#include <set>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <utility>

namespace Platform {

class Component;
class GameObject;

// Objects whose positions a layout leaves open.
using UnplacedObjects = std::unordered_set<GameObject*>;

// Everything that a layout leaves open, to be filled in automatically.
struct OpenParts {
  std::unordered_set<const void*> Emptied;  // references and lists that are empty on purpose
  UnplacedObjects Unplaced;
  std::unordered_set<const GameObject*> Sized;  // unplaced objects whose size is known
  std::unordered_set<const GameObject*> Plain;  // objects whose graphic was added automatically
  // Lists that are filled with copies of an object later, each with this object, or null if it
  // isn't known.
  std::unordered_map<const GameObject*, const GameObject*> Rows;
  // Operations that need no automatic button: the layout binds them to an event, or says `none`.
  std::set<std::pair<const Component*, std::string>> Bound;

  void Add(OpenParts other) {
    Emptied.merge(other.Emptied);
    Unplaced.merge(other.Unplaced);
    Sized.merge(other.Sized);
    Plain.merge(other.Plain);
    Rows.merge(other.Rows);
    Bound.merge(other.Bound);
  }
};

}  // namespace Platform
