#pragma once

#include <memory>
#include <string>

#include "app/contract/forward.h"
#include "base/ordered_map.h"

namespace Platform {
class Template;
}

namespace Brannick::App {

// The templates of all screens. Each template has the name of the screen's class.
class PanelsSettings {
 public:
  static constexpr std::string_view RESOURCES_DIR = "UI/Panels/";

  PanelsSettings();

  // Returns an empty string if there is no class for the type.
  std::string GetPanelAssetPath(PanelType type) const;
  // Loads the template on the first call. Returns null if there is no class for the type.
  std::shared_ptr<Platform::Template> GetTemplate(PanelType type);

 private:
  Base::OrderedMap<PanelType, std::string> _paths;
  Base::OrderedMap<PanelType, std::shared_ptr<Platform::Template>> _templates;
};

}  // namespace Brannick::App
