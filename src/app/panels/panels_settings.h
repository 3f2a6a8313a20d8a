#pragma once

#include <memory>
#include <string>

#include "app/contract/forward.h"
#include "base/ordered_map.h"

namespace Platform {
class Template;
}

namespace Brannick::App {

// The templates of all screens. Each is named like the class that says it is that screen.
class PanelsSettings {
 public:
  static constexpr std::string_view RESOURCES_DIR = "UI/Panels/";

  PanelsSettings();

  // Empty when there is no class for it.
  std::string GetPanelAssetPath(PanelType type) const;
  // Read when it is first asked for; null when there is no class for it.
  std::shared_ptr<Platform::Template> GetTemplate(PanelType type);

 private:
  Base::OrderedMap<PanelType, std::string> _paths;
  Base::OrderedMap<PanelType, std::shared_ptr<Platform::Template>> _templates;
};

}  // namespace Brannick::App
