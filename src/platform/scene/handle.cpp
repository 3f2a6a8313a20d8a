/*
 * Turns access to a missing target into an exception whose message contains the type's name.
 */
#include "platform/scene/handle.h"

#include <string>

namespace Platform {

MissingReference::MissingReference(std::string_view type)
    : std::runtime_error("The " + std::string(type) + " that is asked for is missing") {}

void HandleBase::ThrowMissing(std::string_view type) {
  throw MissingReference(type);
}

}  // namespace Platform
