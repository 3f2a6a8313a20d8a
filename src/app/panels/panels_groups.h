#pragma once

#include <optional>
#include <vector>

#include "app/contract/forward.h"
#include "app/contract/panel_config.h"

namespace Brannick::App {

// One opening of a screen, with all that is needed to show it again after the screen was destroyed.
struct SavedPanelConfig {
  PanelType Type;
  Brannick::PanelConfig PanelConfig;
  PanelSetupConfigPointer SetupConfig;
};

// The history of opened screens, in groups of a full screen and the popups over it.
class PanelsGroups {
 public:
  using PanelsGroup = std::vector<SavedPanelConfig>;

  // A full screen begins a group. Popups are ignored if there is no group yet.
  void AddPanel(SavedPanelConfig panel);
  // Removes the newest panel of the type if it is in the last group. Removing a full screen also
  // removes the popups over it.
  std::optional<SavedPanelConfig> RemovePanel(PanelType type);
  void Clear() { _groups.clear(); }

  bool HasPanel(PanelType type) const;
  // Null if the history is empty.
  const SavedPanelConfig* GetLastPanel() const;
  PanelsGroup LastGroup() const { return _groups.empty() ? PanelsGroup() : _groups.back(); }

 private:
  std::vector<PanelsGroup> _groups;
};

}  // namespace Brannick::App
