#pragma once

#include <memory>
#include <set>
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
  void Use(std::unique_ptr<AudioEngine> engine);

  // From a packed file. It stays there when the game restarts, and isn't opened twice.
  AudioResult OpenPackedBank(const std::string& name);

 private:
  std::unique_ptr<AudioEngine> _engine;
  std::set<std::string> _packedBanks;
};

// For sounds that go by themselves, such as a button's. Nothing when there is no such sound.
void PlayAside(const std::string& path);

}  // namespace Platform
