#include "platform/audio/audio.h"

#include "platform/audio/recording_audio.h"

namespace Platform {

Audio::Audio(Runtime& runtime) : _engine(std::make_unique<RecordingAudio>(runtime.Time())) {}

}  // namespace Platform
