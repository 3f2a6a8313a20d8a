#pragma once

#include <string>
#include <string_view>

#include "platform/frame/routine.h"
#include "platform/scene/scene_loader.h"

namespace Brannick::App {

class SceneManagerWrapper {
 public:
  using Mode = Platform::SceneLoader::Mode;
  // The routine ends when all objects of the scene are awake.
  Platform::Routine LoadSceneAsync(std::string sceneName, Mode mode = Mode::Replace);
  bool IsSceneLoaded(std::string_view sceneName) const;
};

}  // namespace Brannick::App
