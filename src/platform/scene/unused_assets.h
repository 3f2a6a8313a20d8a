#pragma once

#include <memory>
#include <vector>

#include "platform/frame/async_operation.h"
#include "platform/frame/event.h"
#include "platform/frame/runtime.h"

namespace Platform {

// Assets are freed when their last user releases them. Caches subscribe to `Unloading`, and then
// release the assets that nobody else uses.
class UnusedAssets : public RuntimeSystem {
 public:
  explicit UnusedAssets(Runtime& runtime);
  static UnusedAssets& Current() { return Runtime::Current().System<UnusedAssets>(); }

  // Raises `Unloading` when the next frame begins.
  std::shared_ptr<AsyncOperation> UnloadAsync();

  Event<> Unloading;

 private:
  class Unload;

  void UnloadRequested();

  std::vector<std::shared_ptr<Unload>> _requested;
  Subscription _loading;
};

}  // namespace Platform
