/*
 * Writes into a component's field that is known only by its name: the class description supplies
 * the field's type and its place in the object. Text is parsed according to that type, while an
 * object only fits into a reference field. A failure throws with the class, the field and the
 * reason.
 */
#include "tests/support/platform/set_field.h"

#include <stdexcept>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Platform {
namespace {

[[noreturn]] void Refuse(const Component& component, std::string_view field, const char* reason) {
  throw std::invalid_argument(std::string(component.Class().Name()) + "." + std::string(field) +
                              " " + reason);
}

const Field& Find(const Component& component, std::string_view name) {
  const Field* const field = component.Description().FindField(name);
  if (!field) Refuse(component, name, "does not exist");
  return *field;
}

}  // namespace

void SetField(Component& component, std::string_view name, std::string_view value) {
  const Field& field = Find(component, name);
  if (!ParseValue(*field.Type, value, field.In(&component))) {
    Refuse(component, name, "doesn't accept this value");
  }
}

void SetField(Component& component, std::string_view name, EngineObject& target) {
  const Field& field = Find(component, name);
  // The cast below would accept the address of any field, so the kind is checked first.
  if (field.Type->Kind != FieldKind::Reference) Refuse(component, name, "is not a reference");
  static_cast<HandleBase*>(field.In(&component))->Point(&target);
}

}  // namespace Platform
