#include "platform/ui/canvas_group.h"

#include <algorithm>
#include <cmath>

#include "platform/device/log.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/selectable.h"

namespace Platform {
namespace {

const Registered<CanvasGroup> registered;

}  // namespace

void CanvasGroup::SetAlpha(float alpha) {
  if (!std::isnan(alpha)) _alpha = std::clamp(alpha, 0.0F, 1.0F);
}

void CanvasGroup::SetInteractable(bool isInteractable) {
  if (std::exchange(_isInteractable, isInteractable) != isInteractable) TellControls();
}

void CanvasGroup::OnEnabled() {
  if (!_isInteractable || _ignoresParentGroups) TellControls();
}

// Notifies all controls in the group. Collects them first, since they may change the tree.
void CanvasGroup::TellControls() const {
  std::vector<Handle<Selectable>> controls;
  for (Selectable* const control : Object().GetAllInChildren<Selectable>())
    controls.emplace_back(control);
  for (const Handle<Selectable>& control : controls) {
    if (control && control->IsActiveAndEnabled()) {
      Log::Guard([&] { control->OnGroupChanged(); }, control.Get());
    }
  }
}

CanvasGroup::Effect CanvasGroup::On(const GameObject& object) {
  Effect effect;
  for (const GameObject* each = &object; each; each = each->Parent()) {
    const CanvasGroup* const group = each->Get<CanvasGroup>();
    if (!group || !group->IsEnabled() || group->IsDestroyed()) continue;
    effect.Alpha *= group->_alpha;
    effect.IsInteractable &= group->_isInteractable;
    effect.BlocksRayCasts &= group->_blocksRayCasts;
    if (group->_ignoresParentGroups) break;
  }
  return effect;
}

void CanvasGroup::Describe(Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(_alpha, _isInteractable, _blocksRayCasts, _ignoresParentGroups));
  fields.Animated<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>("alpha");
}

}  // namespace Platform
