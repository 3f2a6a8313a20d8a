/*
 * Stands in for the game's audio in tests: it plays nothing and notes each request to play, stop
 * or preload as a line of text. The calls go through `Add` to one list in the order in which they
 * came, and `Take` hands that list over and empties it. The switches for sound and music are fixed
 * to on, so code under test doesn't skip its calls.
 */
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "app/contract/audio.h"
#include "base/liveness.h"

// Records the calls as text: "Play 17", "Stop 17", "Play event:/coins", "Music 4",
// "Preload 17".
class RecordingAudio final : public Brannick::IAudioManager, public Base::Living {
 public:
  void SetServices(Brannick::IAudioLocalStorage*, Ostrel::Vantic::Assets::AssetsLoader*) override {}
  bool Enabled() const override { return true; }
  void SetEnabled(bool) override {}
  bool MusicEnabled() const override { return true; }
  void SetMusicEnabled(bool) override {}
  bool SoundsEffectsEnabled() const override { return true; }
  void SetSoundsEffectsEnabled(bool) override {}

  using Resource = Brannick::AudioResource;
  void PlaySound(const Resource& sound, Context) override { Add("Play", NameOf(sound)); }
  void StopSound(const Resource& sound, Context) override { Add("Stop", NameOf(sound)); }
  void PlayMusic(const Resource& music, Context) override { Add("Music", NameOf(music)); }
  void PlaySound(uint64_t fileId, Context) override { Add("Play", std::to_string(fileId)); }
  void StopSound(uint64_t fileId, Context) override { Add("Stop", std::to_string(fileId)); }
  void PlayMusic(uint64_t fileId, Context) override { Add("Music", std::to_string(fileId)); }
  // Zero stands for no sound. Any other number counts as an existing file.
  bool HasSoundFile(uint64_t fileId) const override { return fileId != 0; }
  std::shared_ptr<Ostrel::Vantic::Assets::AssetHandle> PreloadSound(uint64_t fileId,
                                                                    Context) override {
    Add("Preload", std::to_string(fileId));
    // Callers get no handle, so they must cope with null.
    return nullptr;
  }

  void NotifyPanelSwitch(Brannick::PanelType) override {}
  // The override is kept and given back, but leaves no line in the record.
  const std::string& MainMusicOverride() const override { return _mainMusicOverride; }
  void SetMainMusicOverride(std::string path) override { _mainMusicOverride = std::move(path); }

  // Returns what was recorded since the last call.
  std::vector<std::string> Take() { return std::exchange(_played, {}); }

 private:
  static const std::string& NameOf(const Resource& resource) {
    // An emitter's path takes precedence over the sound's name, which gives "Play event:/coins",
    // for example.
    return resource.Emitter ? resource.Emitter->Path() : resource.SoundName;
  }
  void Add(const std::string& what, const std::string& sound) {
    _played.push_back(what + " " + sound);
  }

  std::vector<std::string> _played;
  std::string _mainMusicOverride;
};
