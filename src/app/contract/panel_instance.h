#pragma once

#include <cstdint>
#include <vector>

#include "app/contract/panel_behaviour.h"

namespace Brannick {

// A screen that was created from its template. Shows and hides it in one of two ways: by activating
// and deactivating its whole object, or only the components that draw and take input.
class PanelInstance {
 public:
  enum class SwitchMethod : uint8_t { Activation, CanvasGroups };

  PanelInstance(Brannick::PanelBehaviour& panel, SwitchMethod method)
      : _panel(&panel), _method(method) {}

  PanelType Type() const { return _panel->PanelType(); }
  const PanelConfig& Config() const { return _panel->PanelConfig(); }
  // Null after the screen has been destroyed.
  Brannick::PanelBehaviour* PanelBehaviour() const { return _panel.Get(); }

  bool IsVisible() const { return _isVisible; }
  void SetVisible(bool isVisible);
  // Activates the screen's object if necessary, since inactive objects can't start routines.
  void PrepareSetup() {
    if (_method == SwitchMethod::Activation) SetVisible(true);
  }

 private:
  struct SavedGroup {
    Platform::Handle<Platform::CanvasGroup> Group;
    bool IsInteractable;
    bool BlocksRayCasts;
  };
  struct SavedCaster {
    Platform::Handle<Platform::RayCaster> Caster;
    bool IsEnabled;
  };

  void Show();
  void Hide();
  void FindGroupsAndCasters();
  void Save(Platform::CanvasGroup* group);
  void Save(Platform::RayCaster* caster);
  void ShowMainGroup(bool isVisible);
  void ForgetLost();

  const Platform::Handle<Brannick::PanelBehaviour> _panel;
  const SwitchMethod _method;
  bool _isVisible = false;
  Platform::Handle<Platform::CanvasGroup> _mainGroup;
  // The state of the components before the screen was hidden, which `Show` restores.
  std::vector<SavedGroup> _groups;
  std::vector<SavedCaster> _casters;
};

}  // namespace Brannick
