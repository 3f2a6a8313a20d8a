#pragma once

#include <string>

#include "platform/audio/audio_engine.h"
#include "platform/scene/component.h"

namespace Platform {

// Plays one sound at a time from its object. Playing and stopping may throw an AudioError.
class AudioEmitter : public Component {
 public:
  const std::string& Path() const { return _path; }
  // Counts from the next playing on.
  void SetPath(std::string path) { _path = std::move(path); }

  // From the beginning, also when it plays already.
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
