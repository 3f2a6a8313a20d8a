#pragma once

#include <memory>
#include <string>

#include "platform/audio/audio_engine.h"
#include "platform/frame/runtime.h"

namespace Platform {

// Has the audio engine of this run. At first it is a RecordingAudio.
class Audio : public RuntimeSystem {
 public:
  explicit Audio(Runtime& runtime);
  static Audio& Current() { return Runtime::Current().System<Audio>(); }

  AudioEngine& Engine() { return *_engine; }
  void Use(std::unique_ptr<AudioEngine> engine) { _engine = std::move(engine); }

 private:
  std::unique_ptr<AudioEngine> _engine;
};

// For sounds that go by themselves, such as a button's. Nothing when there is no such sound.
void PlayAside(const std::string& path);

}  // namespace Platform
