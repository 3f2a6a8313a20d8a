#include "platform/scene/unused_assets.h"

namespace Platform {

class UnusedAssets::Unload final : public AsyncOperation {
 public:
  using AsyncOperation::Complete;
};

UnusedAssets::UnusedAssets(Runtime& runtime)
    : _loading(runtime.On(FramePhase::Loading).Subscribe([this] { UnloadRequested(); })) {}

std::shared_ptr<AsyncOperation> UnusedAssets::UnloadAsync() {
  return _requested.emplace_back(std::make_shared<Unload>());
}

void UnusedAssets::UnloadRequested() {
  const auto requested = std::exchange(_requested, {});
  if (requested.empty()) return;
  Unloading.Raise();
  for (const auto& unload : requested)
    unload->Complete();
}

}  // namespace Platform
