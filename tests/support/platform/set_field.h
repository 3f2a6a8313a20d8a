#pragma once

#include <string_view>

namespace Platform {

class Component;
class EngineObject;

// Sets a field that the component's class describes, for scenes that are built in code. Throws
// std::invalid_argument if there is no such field or it doesn't take the value.
void SetField(Component& component, std::string_view field, std::string_view value);
void SetField(Component& component, std::string_view field, EngineObject& target);

}  // namespace Platform
