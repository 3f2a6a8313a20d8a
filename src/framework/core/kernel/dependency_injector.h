#pragma once

namespace Platform {
class GameObject;
}

namespace Ostrel::Core {

class IDependencyInjector;

struct DependencyInjector {
  // Injects into all components of the object and its descendants, including inactive ones. Does
  // nothing without an injector.
  static void Inject(Platform::GameObject& root, IDependencyInjector* injector);
};

}  // namespace Ostrel::Core
