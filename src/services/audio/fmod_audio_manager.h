#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "app/contract/audio.h"
#include "app/contract/extended_behaviour.h"
#include "base/callback.h"
#include "framework/services/assets/asset_info.h"
#include "platform/audio/audio_engine.h"
#include "services/audio/audio_settings.h"

namespace Brannick {

// An emitter that calls `OnStopPlayingOnce` once, when its sound has ended.
class ResettableStudioEventEmitter final : public Platform::AudioEmitter {
 public:
  Base::Callback<void()> OnStopPlayingOnce;

  void OnUpdate() override {
    if (OnStopPlayingOnce && !IsPlaying()) std::exchange(OnStopPlayingOnce, {})();
  }
};

// The only service for sound and music. It is a component of the loading scene and lives for the
// whole run. Errors are logged, and the game continues without the sound.
class FMODAudioManager final : public ExtendedBehaviour, public IAudioManager {
 public:
  void SetServices(IAudioLocalStorage* storage,
                   Ostrel::Vantic::Assets::AssetsLoader* assetsLoader) override;

  bool Enabled() const override { return _enabled; }
  void SetEnabled(bool isEnabled) override;
  bool MusicEnabled() const override { return _musicEnabled; }
  void SetMusicEnabled(bool isEnabled) override;
  bool SoundsEffectsEnabled() const override { return _soundsEffectsEnabled; }
  void SetSoundsEffectsEnabled(bool isEnabled) override;

  void PlaySound(const AudioResource& resource, Context context) override;
  void StopSound(const AudioResource& resource, Context context) override;
  void PlayMusic(const AudioResource& resource, Context context) override;
  void PlaySound(uint64_t fileId, Context context) override;
  void StopSound(uint64_t fileId, Context context) override;
  void PlayMusic(uint64_t fileId, Context context) override;
  bool HasSoundFile(uint64_t fileId) const override { return _loadedBanks.contains(fileId); }
  std::shared_ptr<Ostrel::Vantic::Assets::AssetHandle> PreloadSound(uint64_t fileId,
                                                                    Context context) override;

  void NotifyPanelSwitch(PanelType type) override;
  const std::string& MainMusicOverride() const override { return _mainMusicOverride; }
  void SetMainMusicOverride(std::string eventPath) override;

  // Loads a downloaded bank, which must contain exactly one sound. Snapshots in the same bank play
  // as long as the sound does.
  bool LoadBank(std::span<const uint8_t> data, const Ostrel::Vantic::Assets::AssetInfo& info);

  // For developers.
  std::string GetDebugInfo() const;
  static void SetDebugOverlay(bool isVisible);
  static bool IsDebugOverlayVisible();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  struct LoadedBankInfo {
    uint64_t FileId = 0;
    std::string FileName;
    std::string EventName;
  };
  using BankAction = Base::Callback<void(const LoadedBankInfo*)>;

  void LoadPackedBanks() const;
  void SetVolume(const std::string& group, bool isOn) const;
  ResettableStudioEventEmitter& TakeEmitter(const std::string& path);
  void PlayPooled(const std::string& path, Context context);
  void PlaySnapshots(const std::string& path, Context context);
  void StopSnapshots(const std::string& path);
  void StartMusic(Platform::AudioEmitter& emitter, const std::string& path, Context context);
  void StopMusic();
  std::shared_ptr<Ostrel::Vantic::Assets::AssetHandle> LoadRemoteSound(uint64_t fileId,
                                                                       BankAction onLoaded);
  // Calls the action with the bank, at once or when it has loaded. If that fails, the bank is null.
  void WithBank(uint64_t fileId, BankAction action);
  bool IsIntroPlaying() const;
  void DropIntro();
  void TriggerParameter(const std::string& name, float value);

  FMODAudioSettings _settings;
  Platform::Handle<Platform::AudioEmitter> _musicEmitter;

  // Set at run time, not by layouts.
  std::vector<Platform::Handle<ResettableStudioEventEmitter>> _pool;
  bool _enabled = true;
  bool _musicEnabled = true;
  bool _soundsEffectsEnabled = true;
  std::string _mainMusicOverride;
  std::string _currentMusicName;
  Platform::Handle<Platform::AudioEmitter> _currentMusicEmitter;
  IAudioLocalStorage* _localStorage = nullptr;
  Ostrel::Vantic::Assets::AssetsLoader* _assetsLoader = nullptr;
  std::map<std::string, Platform::AudioEngine::Parameter> _parameters;
  std::map<uint64_t, LoadedBankInfo> _loadedBanks;
  // Files to play as soon as they are loaded.
  std::multiset<uint64_t> _awaitedSounds;
  uint64_t _awaitedMusic = 0;
  std::map<std::string, std::vector<std::string>> _resourcesSnapshots;  // by the path of the sound
};

}  // namespace Brannick
