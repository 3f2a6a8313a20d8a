#include "app/panels/panels_groups.h"

#include "app/contract/panel_type.h"

#include <algorithm>
#include <utility>

namespace Brannick::App {

void PanelsGroups::AddPanel(SavedPanelConfig panel) {
  if (panel.PanelConfig.IsFullScreen) _groups.emplace_back();
  if (!_groups.empty()) _groups.back().push_back(std::move(panel));
}

std::optional<SavedPanelConfig> PanelsGroups::RemovePanel(PanelType type) {
  if (_groups.empty()) return std::nullopt;
  PanelsGroup& group = _groups.back();
  const auto newest =
      std::ranges::find(group.rbegin(), group.rend(), type, &SavedPanelConfig::Type);
  if (newest == group.rend()) return std::nullopt;
  SavedPanelConfig removed = std::move(*newest);
  group.erase(std::next(newest).base());
  if (group.empty() || removed.PanelConfig.IsFullScreen) _groups.pop_back();
  return removed;
}

bool PanelsGroups::HasPanel(PanelType type) const {
  return !_groups.empty() &&
         std::ranges::find(_groups.back(), type, &SavedPanelConfig::Type) != _groups.back().end();
}

const SavedPanelConfig* PanelsGroups::GetLastPanel() const {
  return _groups.empty() || _groups.back().empty() ? nullptr : &_groups.back().back();
}

}  // namespace Brannick::App
