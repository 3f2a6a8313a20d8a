#include "platform/ui/button.h"

#include "platform/audio/audio.h"
#include "platform/fields/class_info.h"
#include "platform/scene/game_object.h"
#include "platform/theme/theme.h"

namespace Platform {
namespace {

const Registered<Button> registered;

const std::string& SoundOf(const Button& button) {
  const Theme& theme = Theme::Current();
  const std::string& name = button.Object().Name();
  if (name == "Close" || name == "Back" || name == "Leave") return theme.BackSound;
  const bool isTab = button.Look() == ButtonLook::Tab || button.Look() == ButtonLook::OpenTab;
  return isTab ? theme.TabSound : theme.ButtonSound;
}

}  // namespace

void Button::OnPointerClick(PointerEvent&) {
  Press();
}

void Button::Press() {
  if (!IsUsable()) return;
  PlayUnattended(_sound.empty() ? SoundOf(*this) : _sound);
  _onClick();
}

void Button::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields(FIELDS(_onClick, _look, _sound));
  fields.Call("Press", &Button::Press);
}

}  // namespace Platform
