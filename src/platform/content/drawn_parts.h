#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "platform/content/content_syntax.h"
#include "platform/content/open_parts.h"

namespace Platform {

class ClassInfo;
class Component;

// Classes that have been drawn once for all screens: ItemCard has the packed file
// "templates/Parts/ItemCard.tree".
class DrawnParts {
 public:
  static std::string FileOf(const ClassInfo& type);

  // Gives a bare object all that has been drawn for the class, and returns the component. Null when
  // there is no such file. Throws ContentError when it is wrong.
  Component* AddTo(GameObject& object, const ClassInfo& type, OpenParts& open);

 private:
  const std::vector<ContentObject>& Parse(const ClassInfo& type);

  std::unordered_map<const ClassInfo*, std::vector<ContentObject>> _parsed;  // empty without a file
};

}  // namespace Platform
