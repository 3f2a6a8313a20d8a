#pragma once

#include <memory>
#include <set>
#include <string>

#include "platform/audio/audio_engine.h"
#include "platform/frame/runtime.h"

namespace Platform {

// Owns the audio engine of one run of the game. The default engine is a RecordingAudio, which makes
// no noise.
class Audio : public RuntimeSystem {
 public:
  explicit Audio(Runtime& runtime);
  static Audio& Current() { return Runtime::Current().System<Audio>(); }

  AudioEngine& Engine() { return *_engine; }
  void Use(std::unique_ptr<AudioEngine> engine);

  // Opens a bank from a packed file. The bank stays open when the game restarts, and isn't opened
  // twice.
  AudioResult OpenPackedBank(const std::string& name);

 private:
  std::unique_ptr<AudioEngine> _engine;
  std::set<std::string> _packedBanks;
};

// Plays a sound that nobody controls afterwards, such as a button's. Does nothing if it can't be
// played.
void PlayUnattended(const std::string& path);

}  // namespace Platform
