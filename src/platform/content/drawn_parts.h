#pragma once

#include <string>
#include <string_view>

#include "platform/content/open_parts.h"

namespace Platform {

class ClassInfo;
class Component;
class TreeReader;

// Parts that are drawn once for all screens. The part "SettingsRow" is in the packed file
// "templates/Parts/SettingsRow.tree". A part with the name of a class says how all components of
// that class look.
class DrawnParts {
 public:
  static std::string FileOf(std::string_view part);
  static std::string FileOf(const ClassInfo& type);

  // Adds everything that the part has to a bare object. Returns false if there is no such file, or
  // if `asking` is reading it, directly or for another part. Throws ContentError if the file has a
  // mistake.
  static bool AddTo(GameObject& object, std::string_view part, OpenParts& open,
                    const TreeReader* asking);
  // The same for the part of a class. Returns the component of that class, or null.
  static Component* AddTo(GameObject& object, const ClassInfo& type, OpenParts& open,
                          const TreeReader* asking = nullptr);
};

}  // namespace Platform
