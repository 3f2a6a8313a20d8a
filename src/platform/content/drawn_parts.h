#pragma once

#include <string>
#include <string_view>

#include "platform/content/open_parts.h"

namespace Platform {

class ClassInfo;
class Component;
class TreeReader;

// Parts of screens that are designed once and used by many layouts. The part "SettingsRow" is in
// the packed file "templates/Parts/SettingsRow.tree". A part with the name of a class says how all
// components of that class look.
class DrawnParts {
 public:
  static std::string FileOf(std::string_view part);
  static std::string FileOf(const ClassInfo& type);

  // Gives the content of the part to an object that has only a transform. Returns false if the part
  // has no file or contains itself. Throws ContentError if the file has a mistake.
  static bool AddTo(GameObject& object, std::string_view part, OpenParts& open,
                    const TreeReader* asking);
  // Gives the object the content of the part that is named after a class. Returns the component of
  // that class, or null if the part has no file or contains itself. Throws ContentError if the file
  // has a mistake.
  static Component* AddTo(GameObject& object, const ClassInfo& type, OpenParts& open,
                          const TreeReader* asking = nullptr);
};

}  // namespace Platform
