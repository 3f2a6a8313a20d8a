#pragma once

#include <string>
#include <string_view>

#include "platform/frame/routine.h"
#include "platform/scene/scene_loader.h"

namespace Brannick::App {

class SceneManagerWrapper {
 public:
  // Done when all of the scene has woken.
  using Mode = Platform::SceneLoader::Mode;
  Platform::Routine LoadSceneAsync(std::string sceneName, Mode mode = Mode::Replace);
  bool IsSceneLoaded(std::string_view sceneName) const;
};

}  // namespace Brannick::App
