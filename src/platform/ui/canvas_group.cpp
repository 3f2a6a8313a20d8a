#include "platform/ui/canvas_group.h"

#include <algorithm>
#include <cmath>

#include "platform/class_info.h"
#include "platform/fields.h"
#include "platform/game_object.h"

namespace Platform {
namespace {

const Registered<CanvasGroup> registered;

}  // namespace

void CanvasGroup::SetAlpha(float alpha) {
  if (!std::isnan(alpha)) _alpha = std::clamp(alpha, 0.0F, 1.0F);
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
