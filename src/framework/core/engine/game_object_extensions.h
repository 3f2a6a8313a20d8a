#pragma once

#include <string>

#include "platform/scene/handle.h"

namespace Platform {
class GameObject;
}

namespace Ostrel::Vantic::GameObjectExtensions {

// Also returns true if the object was destroyed in this frame, although it still exists until the
// end of the frame.
bool DestroyedOrNull(const Platform::Handle<Platform::GameObject>& object);

// Activates or deactivates the object, if it exists.
void ChangeActive(const Platform::Handle<Platform::GameObject>& object, bool activate);

// Returns the names from the root of the scene down to the object, joined by dots.
std::string GetHierarchy(const Platform::GameObject* object);

}  // namespace Ostrel::Vantic::GameObjectExtensions
