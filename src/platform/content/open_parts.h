#pragma once

#include <set>
#include <string>
#include <unordered_map>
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
  std::unordered_set<const GameObject*> Sized;  // of them, those that somebody drew in one size
  std::unordered_set<const GameObject*> Plain;  // that have only got a graphic automatically
  std::unordered_set<const GameObject*> Pages;  // of which a switch shows one at a time
  // Made for copies that come later, each with the object that is copied, if that is known.
  std::unordered_map<const GameObject*, const GameObject*> Rows;
  // Operations that need no button made for them: the text binds them to an event, or says so.
  std::set<std::pair<const Component*, std::string>> Bound;

  void Add(OpenParts other) {
    Emptied.merge(other.Emptied);
    Unplaced.merge(other.Unplaced);
    Sized.merge(other.Sized);
    Plain.merge(other.Plain);
    Pages.merge(other.Pages);
    Rows.merge(other.Rows);
    Bound.merge(other.Bound);
  }
};

}  // namespace Platform
