#pragma once

#include <optional>
#include <vector>

#include "app/contract/forward.h"
#include "app/contract/panel_config.h"

namespace Brannick::App {

// One opening of a screen, by which it can be shown again when the screen itself is gone.
struct SavedPanelConfig {
  PanelType Type;
  Brannick::PanelConfig PanelConfig;
  PanelSetupConfigPointer SetupConfig;
};

// The way that the player has come: groups of a full screen and the popups over it.
class PanelsGroups {
 public:
  using PanelsGroup = std::vector<SavedPanelConfig>;

  // A full screen begins a group. Popups need one.
  void AddPanel(SavedPanelConfig panel);
  // The newest one of the type, which must lie in the last group. With a full screen all that lies
  // over it goes too.
  std::optional<SavedPanelConfig> RemovePanel(PanelType type);
  void Clear() { _groups.clear(); }

  bool HasPanel(PanelType type) const;
  // Null when there is none.
  const SavedPanelConfig* GetLastPanel() const;
  PanelsGroup LastGroup() const { return _groups.empty() ? PanelsGroup() : _groups.back(); }

 private:
  std::vector<PanelsGroup> _groups;
};

}  // namespace Brannick::App
