/*
 * Loads scenes by name through the platform and tells which one is active.
 */
#include "app/start/scene_manager_wrapper.h"

#include "platform/frame/runtime.h"
#include "platform/scene/scene.h"
#include "services/log/glog.h"

namespace Brannick::App {

// The name is taken by value because the coroutine can outlive the caller's string.
Platform::Routine SceneManagerWrapper::LoadSceneAsync(std::string sceneName, Mode mode) {
  GLog::Info("Loading scene " + sceneName);
  const auto loading = Platform::SceneLoader::Current().LoadAsync(sceneName, mode);
  co_await loading;
}

// Compares with the active scene only.
bool SceneManagerWrapper::IsSceneLoaded(std::string_view sceneName) const {
  return Platform::Runtime::Current().ActiveScene().Name() == sceneName;
}

}  // namespace Brannick::App
