/*
 * Shows and hides a created screen while keeping its object. With SwitchMethod::Activation only
 * the object is switched; otherwise the first Show collects the canvas groups and ray casters
 * below the panel, Hide records their state and turns them off, and the next Show restores it.
 * Components can be destroyed in between, so both drop lost handles before going through the
 * lists.
 */
#include "app/contract/panel_instance.h"

#include "app/contract/panel_type.h"
#include "base/format.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "services/log/glog.h"

namespace Brannick {

void PanelInstance::SetVisible(bool isVisible) {
  if (_isVisible == isVisible) return;
  // Set before Show or Hide runs, so a handler they call that asks for the same state again
  // returns early.
  _isVisible = isVisible;
  if (!_panel) return;
  if (_method == SwitchMethod::Activation) return _panel->Object().SetActive(isVisible);
  isVisible ? Show() : Hide();
}

void PanelInstance::Show() {
  const bool isNew = !_mainGroup;
  if (isNew) FindGroupsAndCasters();
  ForgetLost();
  for (const SavedGroup& saved : _groups) {
    saved.Group->SetInteractable(saved.IsInteractable);
    saved.Group->SetBlocksRayCasts(saved.BlocksRayCasts);
  }
  for (const SavedCaster& saved : _casters)
    saved.Caster->SetEnabled(saved.IsEnabled);
  if (!isNew) ShowMainGroup(true);  // would end the fade-in of a new screen
  _panel->OnPanelShow();
}

void PanelInstance::Hide() {
  if (_mainGroup) {
    const auto extra = _panel->GetComponentsToHide();
    for (Platform::CanvasGroup* const group : extra.CanvasGroups)
      Save(group);
    for (Platform::RayCaster* const caster : extra.RayCasters)
      Save(caster);
  }
  _panel->OnPanelHide();
  // OnPanelHide invokes handlers, and the panel may be gone afterwards.
  if (!_panel) return;
  ForgetLost();
  ShowMainGroup(false);
  for (SavedGroup& saved : _groups) {
    // Read after OnPanelHide, so changes made by it are kept. A group that was not interactable is
    // saved as false and stays so after the next Show.
    saved.IsInteractable = saved.Group->IsInteractable();
    saved.BlocksRayCasts = saved.Group->BlocksRayCasts();
    saved.Group->SetInteractable(false);
    saved.Group->SetBlocksRayCasts(false);
  }
  for (SavedCaster& saved : _casters) {
    saved.IsEnabled = saved.Caster->IsEnabled();
    saved.Caster->SetEnabled(false);
  }
}

void PanelInstance::FindGroupsAndCasters() {
  Platform::GameObject& root = _panel->Object();
  if (!root.Get<Platform::CanvasGroup>()) {
    GLog::Info(Base::Format("PANEL INSTANCE: adding canvas group to panel: {0}", Type()));
  }
  _mainGroup = &root.GetOrAdd<Platform::CanvasGroup>();
  for (Platform::CanvasGroup* const group : root.GetAllInChildren<Platform::CanvasGroup>(true))
    Save(group);
  for (Platform::RayCaster* const caster : root.GetAllInChildren<Platform::RayCaster>(true))
    Save(caster);
}

void PanelInstance::Save(Platform::CanvasGroup* group) {
  if (!group || _mainGroup == group) return;
  // A group must be listed only once. With two entries, Hide would save true in the first, switch
  // the group off, then save false in the second, and Show would end with false.
  std::erase_if(_groups, [&](const SavedGroup& saved) { return saved.Group == group; });
  _groups.push_back({group, group->IsInteractable(), group->BlocksRayCasts()});
}

void PanelInstance::Save(Platform::RayCaster* caster) {
  if (!caster) return;
  std::erase_if(_casters, [&](const SavedCaster& saved) { return saved.Caster == caster; });
  _casters.push_back({caster, caster->IsEnabled()});
}

void PanelInstance::ShowMainGroup(bool isVisible) {
  if (!_mainGroup) return;
  _mainGroup->SetInteractable(isVisible);
  _mainGroup->SetBlocksRayCasts(isVisible);
  _mainGroup->SetAlpha(isVisible ? 1 : 0);
}

void PanelInstance::ForgetLost() {
  std::erase_if(_groups, [](const SavedGroup& saved) { return !saved.Group; });
  std::erase_if(_casters, [](const SavedCaster& saved) { return !saved.Caster; });
}

}  // namespace Brannick
