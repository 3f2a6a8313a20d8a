/*
 * Holds a replaceable sound engine and remembers which packed banks were opened in it.
 */
#include "platform/audio/audio.h"

#include "platform/audio/recording_audio.h"
#include "platform/device/host.h"

namespace Platform {

Audio::Audio(Runtime& runtime) : _engine(std::make_unique<RecordingAudio>(runtime.Time())) {}

void Audio::Use(std::unique_ptr<AudioEngine> engine) {
  _engine = std::move(engine);
  // The names belong to the old engine. One left here would make OpenPackedBank return Ok without
  // opening the bank in the new engine.
  _packedBanks.clear();
}

AudioResult Audio::OpenPackedBank(const std::string& name) {
  if (_packedBanks.contains(name)) return AudioResult::Ok;
  AudioEngine::Bank bank;
  const AudioResult result = _engine->OpenBank(Host::Current().Packed().Folder() / name, bank);
  // A bank that failed to open isn't remembered, so a later call tries again.
  if (result == AudioResult::Ok) _packedBanks.insert(name);
  return result;
}

void PlayUnattended(const std::string& path) {
  if (path.empty()) return;
  try {
    Audio::Current().Engine().Start(path);
  } catch (const AudioError&) {  // the game works without this sound
  }
}

}  // namespace Platform
