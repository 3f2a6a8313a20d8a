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

// Loads scenes by name, each when the next frame begins. What cannot be loaded is logged, and the
// scenes stay as they are.
class SceneLoader : public RuntimeSystem {
 public:
  // Puts the objects of a scene into it; throws when it can't.
  using Builder = Base::Callback<void(Scene& scene)>;
  enum class Mode : uint8_t { Replace, Add };

  explicit SceneLoader(Runtime& runtime);
  static SceneLoader& Current() { return Runtime::Current().System<SceneLoader>(); }

  // What the name stands for from now on. Without it, it is a packed file: see ReadPackedScene.
  void Register(std::string name, Builder builder);

  // The scenes that it replaces leave with their last hooks before the first object of the new one
  // wakes. Done when all of it has woken.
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
