#include "platform/ui/button.h"

#include "platform/fields/class_info.h"

namespace Platform {
namespace {

const Registered<Button> registered;

}  // namespace

void Button::OnPointerClick(PointerEvent&) {
  Press();
}

void Button::Press() {
  if (IsUsable()) _onClick();
}

void Button::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields(FIELDS(_onClick, _look));
  fields.Call("Press", &Button::Press);
}

}  // namespace Platform
