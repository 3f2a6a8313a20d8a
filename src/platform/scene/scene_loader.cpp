#include "platform/scene/scene_loader.h"

#include "platform/content/content.h"
#include "platform/device/log.h"

namespace Platform {

class SceneLoader::Loading final : public AsyncOperation {
 public:
  Loading(std::string name, Mode mode) : Name(std::move(name)), Mode(mode) {}
  using AsyncOperation::Complete;

  const std::string Name;
  const SceneLoader::Mode Mode;
};

SceneLoader::SceneLoader(Runtime& runtime)
    : _runtime(runtime),
      _loading(runtime.On(FramePhase::Loading).Subscribe([this] { LoadRequested(); })) {}

void SceneLoader::Register(std::string name, Builder builder) {
  _builders[std::move(name)] = std::move(builder);
}

std::shared_ptr<AsyncOperation> SceneLoader::LoadAsync(std::string name, Mode mode) {
  return _requested.emplace_back(std::make_shared<Loading>(std::move(name), mode));
}

void SceneLoader::LoadRequested() {
  const auto requested = std::exchange(_requested, {});
  for (const auto& request : requested) {
    Log::Guard([&] { Load(*request); });
    request->Complete();
  }
}

SceneLoader::Builder SceneLoader::FindBuilder(const std::string& name) const {
  const auto builder = _builders.find(name);
  if (builder != _builders.end()) return builder->second;
  return HasPackedScene(name) ? ReadPackedScene : Builder();
}

void SceneLoader::Load(const Loading& request) {
  const Builder build = FindBuilder(request.Name);
  if (!build) return Log::Error("There is no scene '" + request.Name + "'");
  std::vector<Scene*> replaced;
  if (request.Mode == Mode::Replace) {
    for (const auto& scene : _runtime.Scenes().subspan(1))
      replaced.push_back(scene.get());
  }
  Scene& scene = Build(request.Name, build);
  for (Scene* old : replaced)
    _runtime.RemoveScene(*old);
  scene.Wake();
  SceneLoaded.Raise(scene);
}

// The new scene is made active before it is built, so that its builder can create roots as usual.
Scene& SceneLoader::Build(const std::string& name, const Builder& build) {
  Scene& active = _runtime.ActiveScene();
  Scene& scene = _runtime.AddScene(name);
  _runtime.SetActiveScene(scene);
  try {
    build(scene);
  } catch (...) {
    _runtime.SetActiveScene(active);
    _runtime.RemoveScene(scene);
    throw;
  }
  return scene;
}

}  // namespace Platform
