#pragma once

#include <memory>
#include <vector>

#include "platform/frame/async_operation.h"
#include "platform/frame/event.h"
#include "platform/frame/runtime.h"

namespace Platform {

// An asset is freed when its last user lets go of it. Whoever keeps assets for later use subscribes
// here, and then drops those that nobody else holds.
class UnusedAssets : public RuntimeSystem {
 public:
  explicit UnusedAssets(Runtime& runtime);
  static UnusedAssets& Current() { return Runtime::Current().System<UnusedAssets>(); }

  // When the next frame begins.
  std::shared_ptr<AsyncOperation> UnloadAsync();

  Event<> Unloading;

 private:
  class Unload;

  void UnloadRequested();

  std::vector<std::shared_ptr<Unload>> _requested;
  Subscription _loading;
};

}  // namespace Platform
