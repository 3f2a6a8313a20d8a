#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/callback.h"
#include "platform/frame/async_operation.h"
#include "platform/frame/event.h"
#include "platform/frame/runtime.h"

namespace Platform {

// Loads scenes by name at the beginning of the next frame. If a scene can't be loaded, an error is
// logged and the existing scenes stay.
class SceneLoader : public RuntimeSystem {
 public:
  // Fills a new scene with its objects. Throws if that fails.
  using Builder = Base::Callback<void(Scene& scene)>;
  enum class Mode : uint8_t { Replace, Add };

  explicit SceneLoader(Runtime& runtime);
  static SceneLoader& Current() { return Runtime::Current().System<SceneLoader>(); }

  // Sets the builder for a scene name. Scenes without a builder are read from packed files: see
  // ReadPackedScene.
  void Register(std::string name, Builder builder);

  // Replaced scenes are removed, and their OnDestroyed hooks called, before the first object of the
  // new scene wakes. The operation is done when the whole scene is awake, or when loading has
  // failed.
  std::shared_ptr<AsyncOperation> LoadAsync(std::string name, Mode mode = Mode::Replace);
  void Load(std::string name, Mode mode = Mode::Replace) { LoadAsync(std::move(name), mode); }

  Event<Scene&> SceneLoaded;

 private:
  class Loading;

  void LoadRequested();
  void Load(const Loading& request);
  Builder FindBuilder(const std::string& name) const;
  Scene& Build(const std::string& name, const Builder& build);

  Runtime& _runtime;
  std::map<std::string, Builder> _builders;
  std::vector<std::shared_ptr<Loading>> _requested;
  Subscription _loading;
};

}  // namespace Platform
