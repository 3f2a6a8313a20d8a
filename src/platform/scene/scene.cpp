#include "platform/scene/scene.h"

#include "platform/frame/runtime.h"
#include "platform/scene/life_cycle.h"

namespace Platform {

// Callers may still use the objects, so their memory is freed later.
Scene::~Scene() {
  if (Runtime::Exists()) Runtime::Current()._lifeCycle->Abandon(std::move(_roots));
}

void Scene::Wake() {
  if (std::exchange(_isAwake, true)) return;
  Runtime::Current()._lifeCycle->Refresh(_roots);
}

}  // namespace Platform
