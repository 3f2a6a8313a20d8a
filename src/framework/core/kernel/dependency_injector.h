#pragma once

namespace Platform {
class GameObject;
}

namespace Ostrel::Core {

class IDependencyInjector;

struct DependencyInjector {
  // Fills the components of the object and of all below it, inactive ones too. Without an injector
  // it does nothing.
  static void Inject(Platform::GameObject& root, IDependencyInjector* injector);
};

}  // namespace Ostrel::Core
