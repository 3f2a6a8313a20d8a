#include "ui/toolkit/popups/volatile_popup.h"

#include <algorithm>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphic.h"
#include "platform/ui/input.h"
#include "platform/ui/ray_casts.h"
#include "services/log/glog.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<VolatilePopup> registered;

}  // namespace

void VolatilePopup::CustomAwake() {
  ExtendedBehaviour::CustomAwake();
  if (_graphicRaycaster) return;
  GLog::Warning(
      "No Graphic Raycaster assigned to Volatile Popup. This object won't have any functionality",
      this);
  SetEnabled(false);
}

void VolatilePopup::CustomOnEnable() {
  ExtendedBehaviour::CustomOnEnable();
  _activated = false;
}

void VolatilePopup::IgnoreObject(Platform::GameObject* object) {
  if (object &&
      std::ranges::find(_additionalIgnoringItems, object) == _additionalIgnoringItems.end()) {
    _additionalIgnoringItems.emplace_back(object);
  }
}

bool VolatilePopup::IsIgnored(const Platform::GameObject& touched) const {
  const auto hasTouched = [&](const auto& object) { return object && touched.IsBelow(*object); };
  return std::ranges::any_of(_objectsToIgnore, hasTouched) ||
         std::ranges::any_of(_additionalIgnoringItems, hasTouched);
}

void VolatilePopup::OnUpdate() {
  const auto& input = Platform::Input::Current();
  if (!input.WasPressed()) {
    _activated = true;
    return;
  }
  if (!_activated || !_graphicRaycaster) return;
  const auto hits =
      Platform::RayCasts::Current().Cast(input.PointerPosition(), _graphicRaycaster.Get());
  if (!hits.empty() && IsIgnored(hits.front()->Object())) return;
  _closingPress = input.PressNumber();
  Close();
}

void VolatilePopup::Close() {
  _onDisableAction ? _onDisableAction() : Object().SetActive(false);
}

bool VolatilePopup::CloseOverlay() {
  if (!IsActiveAndEnabled()) return false;
  Close();
  return true;
}

bool VolatilePopup::CanBeToggled() const {
  return _closingPress != Platform::Input::Current().PressNumber();
}

void VolatilePopup::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.Above(FIELDS(_graphicRaycaster));
  fields.Optional(FIELDS(_objectsToIgnore));
}

}  // namespace Brannick::Ui
