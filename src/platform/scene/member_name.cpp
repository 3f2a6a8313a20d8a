/*
 * Finds the component that contains an address and describes the place as a path of fields and
 * list indices. The two NameWithin functions call each other: one examines a single value, the
 * other the fields of a record or component. ThrowMissing passes the address of the handle itself,
 * so the exception tells which member was empty.
 */
#include "platform/scene/member_name.h"

#include "platform/fields/fields.h"
#include "platform/frame/main_thread.h"
#include "platform/frame/runtime.h"
#include "platform/scene/handle.h"

namespace Platform {
namespace {

std::string NameWithin(const Description& description, const void* owner, const void* address);

// Returns the name of the member at this address, relative to the value, such as "._label" or
// "[2]", or nullopt if the address isn't in the value.
std::optional<std::string> NameWithin(const FieldType& type, const void* value,
                                      const void* address) {
  if (type.Kind == FieldKind::Record) {
    std::string name = NameWithin(type.Record(), value, address);
    // An empty name means "not found" here, but "the value itself" in this function's own result,
    // so it must end as nullopt.
    if (!name.empty()) return name;
  } else if (type.Kind == FieldKind::List) {
    for (size_t i = 0; i < type.List->Count(value); ++i) {
      const void* const element = type.List->At(const_cast<void*>(value), i);
      const auto name = NameWithin(*type.Element, element, address);
      // For the third element of a list field _rows, this returns "[2]", which the caller extends
      // to "._rows[2]".
      if (name) return '[' + std::to_string(i) + ']' + *name;
    }
  } else if (value == address) {
    return "";
  }
  return {};
}

std::string NameWithin(const Description& description, const void* owner, const void* address) {
  for (const Field& field : description.Fields) {
    const auto name = NameWithin(*field.Type, field.In(owner), address);
    if (name) return '.' + std::string(field.Name) + *name;
  }
  return {};
}

bool IsPartOf(const Component& component, const void* address) {
  // The cast to a void pointer yields the start of the complete object, from which its size is
  // counted.
  const auto* const begin = static_cast<const std::byte*>(dynamic_cast<const void*>(&component));
  const auto* const place = static_cast<const std::byte*>(address);
  return std::greater_equal<>()(place, begin) &&
         std::less<>()(place, begin + component.Class().Size());
}

}  // namespace

std::string NameOfMember(const void* address) {
  if (!IsMainThread() || !Runtime::Exists()) return {};
  for (const Component* const component : Runtime::Current().FindAll<Component>(true)) {
    const std::string name = NameWithin(component->Description(), component, address);
    // An address inside the component but in no described field still yields the component's name,
    // without a member.
    if (name.empty() && !IsPartOf(*component, address)) continue;
    return std::string(component->Class().ShortName()) + name + " of " + component->Object().Path();
  }
  return {};
}

void HandleBase::ThrowMissing(std::string_view type) const {
  throw MissingReference(type, NameOfMember(this));
}

}  // namespace Platform
