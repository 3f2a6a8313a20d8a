#include "platform/audio/audio_emitter.h"

#include "platform/audio/audio.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Platform {
namespace {

const Registered<AudioEmitter> registered;

}  // namespace

void AudioEmitter::Play() {
  Stop();
  _voice = Audio::Current().Engine().Start(_path);
}

void AudioEmitter::Stop() {
  if (_voice.Id == 0) return;
  Audio::Current().Engine().Stop(std::exchange(_voice, {}));
}

bool AudioEmitter::IsPlaying() const {
  return _voice.Id != 0 && Audio::Current().Engine().IsPlaying(_voice);
}

void AudioEmitter::Describe(Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(_path));
  fields.Call("Play", &AudioEmitter::Play);
  fields.Call("Stop", &AudioEmitter::Stop);
}

void AudioEmitter::OnDestroyed() {
  Stop();
}

}  // namespace Platform
