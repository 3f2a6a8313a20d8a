#pragma once

#include <string>
#include <string_view>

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
  // there is no such file, or it is the one that asks. Throws ContentError when it is wrong.
  static Component* AddTo(GameObject& object, const ClassInfo& type, OpenParts& open,
                          std::string_view askingFile = {});
};

}  // namespace Platform
