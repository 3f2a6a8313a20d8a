/*
 * Helpers for game objects that may be missing, so that callers needn't check for null first.
 */
#include "framework/core/engine/game_object_extensions.h"

#include "platform/scene/game_object.h"

namespace Ostrel::Vantic {

bool GameObjectExtensions::DestroyedOrNull(const Platform::Handle<Platform::GameObject>& object) {
  return !object || object->IsDestroyed();
}

void GameObjectExtensions::ChangeActive(const Platform::Handle<Platform::GameObject>& object,
                                        bool activate) {
  // Objects that already have the wanted state are left alone, so SetActive runs only for a
  // change.
  if (DestroyedOrNull(object) || object->IsActive() == activate) return;
  object->SetActive(activate);
}

std::string GameObjectExtensions::GetHierarchy(const Platform::GameObject* object) {
  if (!object) return {};
  const Platform::GameObject* const parent = object->Parent();
  // Climbs to the root first and adds names on the way back: a Button in Panel in Root gives
  // "Root.Panel.Button".
  return parent ? GetHierarchy(parent) + "." + object->Name() : object->Name();
}

}  // namespace Ostrel::Vantic
