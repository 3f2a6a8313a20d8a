/*
 * Shares the boot scene's name and declares the registration of the scenes.
 */
#pragma once

#include "platform/scene_loader.h"

namespace Client {

inline constexpr const char* BootSceneName = "Boot";

void RegisterScenes(Platform::SceneLoader& scenes);

}  // namespace Client
