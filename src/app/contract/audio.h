#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "app/contract/forward.h"
#include "platform/audio/audio_emitter.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic {
template <class T>
class LocalDataSetting;
namespace Assets {
class AssetHandle;
class AssetsLoader;
}  // namespace Assets
}  // namespace Ostrel::Vantic

namespace Brannick {

// The player's audio settings.
class IAudioLocalStorage {
 public:
  template <class T>
  using Setting = Ostrel::Vantic::LocalDataSetting<T>;

  virtual ~IAudioLocalStorage() = default;
  virtual Setting<bool>& AudioEnabled() = 0;
  virtual Setting<bool>& MusicEnabled() = 0;
  virtual Setting<bool>& SoundEffectsEnabled() = 0;
  // True when the main screen appears for the first time after loading. The intro music then
  // replaces the main music.
  virtual bool PlaysIntroMusic() const = 0;
};

// A sound that isn't a downloaded file: an event, given by its path, or the sound of an emitter in
// a scene.
struct AudioResource {
  explicit AudioResource(std::string soundName) : SoundName(std::move(soundName)) {}
  explicit AudioResource(Platform::AudioEmitter* emitter) : Emitter(emitter) {}

  std::string SoundName;
  Platform::Handle<Platform::AudioEmitter> Emitter;
};

// Plays all sounds and music. Any number of sounds can play at once, but only one piece of music,
// which the topmost screen determines. `Context` is the object to name in log lines.
class IAudioManager {
 public:
  using Context = const Platform::EngineObject*;

  virtual ~IAudioManager() = default;
  virtual void SetServices(IAudioLocalStorage* storage,
                           Ostrel::Vantic::Assets::AssetsLoader* assetsLoader) = 0;

  // The next six functions read and change the player's audio settings, which are stored on the
  // device.
  virtual bool Enabled() const = 0;
  virtual void SetEnabled(bool isEnabled) = 0;
  virtual bool MusicEnabled() const = 0;
  virtual void SetMusicEnabled(bool isEnabled) = 0;
  virtual bool SoundsEffectsEnabled() const = 0;
  virtual void SetSoundsEffectsEnabled(bool isEnabled) = 0;

  virtual void PlaySound(const AudioResource& resource, Context context = nullptr) = 0;
  virtual void StopSound(const AudioResource& resource, Context context = nullptr) = 0;
  virtual void PlayMusic(const AudioResource& resource, Context context = nullptr) = 0;

  // These overloads take the id of a file that contains one sound. The file is loaded first if
  // necessary.
  virtual void PlaySound(uint64_t fileId, Context context = nullptr) = 0;
  virtual void StopSound(uint64_t fileId, Context context = nullptr) = 0;
  virtual void PlayMusic(uint64_t fileId, Context context = nullptr) = 0;
  virtual bool HasSoundFile(uint64_t fileId) const = 0;
  // Returns null if the sound is already loaded. Otherwise the caller must release the handle.
  virtual std::shared_ptr<Ostrel::Vantic::Assets::AssetHandle> PreloadSound(
      uint64_t fileId, Context context = nullptr) = 0;

  virtual void NotifyPanelSwitch(PanelType type) = 0;
  // The path of a sound event that replaces the main music; empty if nothing replaces it.
  virtual const std::string& MainMusicOverride() const = 0;
  virtual void SetMainMusicOverride(std::string eventPath) = 0;
};

}  // namespace Brannick
