#pragma once

#include <string>

#include "platform/audio/audio_engine.h"
#include "platform/scene/component.h"

namespace Platform {

// Plays one sound at a time from its object. Playing and stopping may throw an AudioError.
class AudioEmitter : public Component {
 public:
  const std::string& Path() const { return _path; }
  // A new path is used from the next Play on.
  void SetPath(std::string path) { _path = std::move(path); }

  // Plays the sound from the beginning, even if it is already playing.
  void Play();
  void Stop();
  bool IsPlaying() const;

  void Describe(Fields& fields) override;
  void OnDestroyed() override;

 private:
  std::string _path;
  AudioEngine::Voice _voice;
};

}  // namespace Platform
