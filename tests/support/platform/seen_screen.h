#pragma once

#include <string>
#include <vector>

#include "platform/math/vector.h"

namespace Platform {

class GameObject;

// A thing that a person sees on the screen, with those that are parts of it.
struct SeenObject {
  const GameObject* Object = nullptr;
  std::string Name;
  std::string Text;   // what is written on it, or the name of its picture in brackets
  std::string State;  // what its components say of themselves: "disabled", "1", "30%"
  Rect Place;
  Color Shade{0, 0, 0, 0};
  std::vector<SeenObject> Parts;

  bool operator==(const SeenObject&) const;
};

// Everything that is seen, in the order of the tree.
std::vector<SeenObject> LookAtScreen();

// Whether the object, or a part of it, is among them.
bool IsSeen(const GameObject& object);

// An object a line, each below what it is a part of.
std::string Describe(const std::vector<SeenObject>& seen);

// The path of something that one has and the other has not, or has differently. Empty if they are
// alike.
std::string FindDifference(const std::vector<SeenObject>& a, const std::vector<SeenObject>& b);

}  // namespace Platform
