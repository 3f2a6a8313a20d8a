#pragma once

#include <string>
#include <string_view>

#include "platform/frame/routine.h"

namespace Brannick::App {

class SceneManagerWrapper {
 public:
  // Done when all of the scene has woken.
  Platform::Routine LoadSceneAsync(std::string sceneName);
  bool IsSceneLoaded(std::string_view sceneName) const;
};

}  // namespace Brannick::App
