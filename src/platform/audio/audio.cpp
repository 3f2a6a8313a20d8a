#include "platform/audio/audio.h"

#include "platform/audio/recording_audio.h"

namespace Platform {

Audio::Audio(Runtime& runtime) : _engine(std::make_unique<RecordingAudio>(runtime.Time())) {}

void PlayAside(const std::string& path) {
  if (path.empty()) return;
  try {
    Audio::Current().Engine().Start(path);
  } catch (const AudioError&) {  // the game is the same without it
  }
}

}  // namespace Platform
