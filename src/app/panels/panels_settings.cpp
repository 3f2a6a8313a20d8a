#include "app/panels/panels_settings.h"

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "platform/content/content.h"
#include "platform/fields/class_info.h"

namespace Brannick::App {

PanelsSettings::PanelsSettings() {
  for (const Platform::ClassInfo* const info : Platform::ClassInfo::All()) {
    if (!info->IsPanel() || info->IsAbstract()) continue;
    // Only an instance knows the panel's type.
    const auto component = info->Create();
    const auto& panel = static_cast<const PanelBehaviour&>(*component);
    _paths.Set(panel.PanelType(), std::string(RESOURCES_DIR).append(info->ShortName()));
  }
}

std::string PanelsSettings::GetPanelAssetPath(PanelType type) const {
  const std::string* const path = _paths.Find(type);
  return path ? *path : "";
}

std::shared_ptr<Platform::Template> PanelsSettings::GetTemplate(PanelType type) {
  auto& known = _templates[type];
  const std::string path = GetPanelAssetPath(type);
  if (!known && !path.empty()) known = Platform::Template::Load(path);
  return known;
}

}  // namespace Brannick::App
