#pragma once

#include <memory>

#include "platform/audio/audio_engine.h"

namespace Platform {

// Plays through the machine's sound device, and is silent while the application is paused. Null
// when there is no device.
std::unique_ptr<AudioEngine> OpenSpeaker();

}  // namespace Platform
