/*
 * Collects the targets below the root once, then hands them to the injector one by one in the
 * order found.
 */
#include "framework/core/kernel/dependency_injector.h"

#include "framework/core/kernel/container.h"
#include "platform/scene/game_object.h"

namespace Ostrel::Core {

void DependencyInjector::Inject(Platform::GameObject& root, IDependencyInjector* injector) {
  if (!injector) return;
  for (IOstrelInject* target : root.GetAllInChildren<IOstrelInject>(true))
    injector->Inject(*target);
}

}  // namespace Ostrel::Core
