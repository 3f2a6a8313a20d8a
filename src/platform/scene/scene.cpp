#include "platform/scene/scene.h"

#include "platform/frame/runtime.h"
#include "platform/scene/life_cycle.h"

namespace Platform {
namespace {

GameObject* FindIn(std::span<const std::unique_ptr<GameObject>> objects, std::string_view name) {
  for (const auto& object : objects) {
    if (object->Name() == name) return object.get();
    if (GameObject* const found = FindIn(object->Children(), name)) return found;
  }
  return nullptr;
}

}  // namespace

// Callers may still use the objects, so their memory is freed later.
Scene::~Scene() {
  if (Runtime::Exists()) Runtime::Current()._lifeCycle->Abandon(std::move(_roots));
}

GameObject& Scene::CreateRoot(std::string name, bool isActive) {
  return GameObject::Create(std::move(name), *this, isActive);
}

GameObject* Scene::Find(std::string_view name) const {
  return FindIn(_roots, name);
}

void Scene::Wake() {
  if (std::exchange(_isAwake, true)) return;
  Runtime::Current()._lifeCycle->Refresh(_roots);
}

}  // namespace Platform
