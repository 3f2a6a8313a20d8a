#pragma once

#include <string>
#include <string_view>

#include "platform/content/open_parts.h"

namespace Platform {

class ClassInfo;
class Component;
class TreeReader;

// What has been drawn once for all screens: "SettingsRow" has the packed file
// "templates/Parts/SettingsRow.tree". That of a class has its name, and says how each of it looks.
class DrawnParts {
 public:
  static std::string FileOf(std::string_view part);
  static std::string FileOf(const ClassInfo& type);

  // Gives a bare object all that the part has. False when there is no such file, or it is being
  // read by those that ask. Throws ContentError when it is wrong.
  static bool AddTo(GameObject& object, std::string_view part, OpenParts& open,
                    const TreeReader* asking);
  // The same for a class, whose component it returns.
  static Component* AddTo(GameObject& object, const ClassInfo& type, OpenParts& open,
                          const TreeReader* asking = nullptr);
};

}  // namespace Platform
