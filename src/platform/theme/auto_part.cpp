#include "platform/theme/auto_part.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Platform {
namespace {

const Registered<AutoPart> registered;

}  // namespace

bool IsWayOut(std::string_view name) {
  return name == "Close" || name == "Cross" || name == "Back" || name == "Leave";
}

void AutoPart::Describe(Fields& fields) {
  UiComponent::Describe(fields);
  fields(FIELDS(_kind));
}

}  // namespace Platform
