#pragma once

#include <string>
#include <vector>

#include "platform/math/vector.h"

namespace Platform {

class GameObject;

// An object that a person sees on the screen, with its visible children.
struct SeenObject {
  const GameObject* Object = nullptr;
  std::string Name;
  std::string Text;   // what is written on it, or the name of its picture in brackets
  std::string State;  // what its components report: "disabled", "1", "30%"
  Rect Place;
  Color Shade{0, 0, 0, 0};
  std::vector<SeenObject> Parts;

  bool operator==(const SeenObject&) const;
};

// Returns all visible objects, in the order of the tree.
std::vector<SeenObject> LookAtScreen();

// Returns whether the object or something inside it is visible.
bool IsSeen(const GameObject& object);

// Lists one object per line, indented below its parent.
std::string Describe(const std::vector<SeenObject>& seen);

// Returns the path of the first object in which the two lists differ. Empty if they are equal.
std::string FindDifference(const std::vector<SeenObject>& a, const std::vector<SeenObject>& b);

}  // namespace Platform
