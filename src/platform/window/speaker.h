#pragma once

#include <memory>

#include "platform/audio/audio_engine.h"

namespace Platform {

// Plays through the computer's sound device, and is silent while the application is paused. Returns
// null if there is no device.
std::unique_ptr<AudioEngine> OpenSpeaker();

}  // namespace Platform
