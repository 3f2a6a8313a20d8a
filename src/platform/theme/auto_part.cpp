#include "platform/theme/auto_part.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Platform {
namespace {

const Registered<AutoPart> registered;

}  // namespace

void AutoPart::Set(AutoKind kind, std::string name, bool isInRows) {
  _kind = kind;
  _name = std::move(name);
  _isInRows = isInRows;
}

void AutoPart::Place(Axis axis, float start, float size) {
  if (On(axis, _start) == start && On(axis, _size) == size) return;
  On(axis, _start) = start;
  On(axis, _size) = size;
  Rectangle().PlaceFromCorner(axis, start, size);
}

void AutoPart::Describe(Fields& fields) {
  UiComponent::Describe(fields);
  fields(FIELDS(_kind, _name, _isInRows, _sharesPlace));
}

}  // namespace Platform
