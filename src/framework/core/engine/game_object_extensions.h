#pragma once

#include <string>

#include "platform/scene/handle.h"

namespace Platform {
class GameObject;
}

namespace Ostrel::Vantic::GameObjectExtensions {

// Also true for an object that has been told to go but is still there until the frame ends.
bool DestroyedOrNull(const Platform::Handle<Platform::GameObject>& object);

// Shows or hides the object, if there is one.
void ChangeActive(const Platform::Handle<Platform::GameObject>& object, bool activate);

// The names from the root of the scene down to the object, joined by points.
std::string GetHierarchy(const Platform::GameObject* object);

}  // namespace Ostrel::Vantic::GameObjectExtensions
