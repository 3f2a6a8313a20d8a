/*
 * Plays sounds and music through the audio engine, chosen by event path or by the id of a bank
 * file. A request by file id goes through WithBank, which uses a loaded bank or asks the assets
 * loader for it, and then continues as a request by path. Sounds without an emitter of their own
 * share a pool, while music has one current emitter and name. LoadBank fills the maps of banks and
 * snapshots that the play and stop methods read. NotifyPanelSwitch picks the music and the
 * parameter values when the screen changes.
 */
#include "services/audio/fmod_audio_manager.h"

#include <algorithm>
#include <utility>

#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "framework/services/assets/asset_handle.h"
#include "framework/services/assets/assets_loader.h"
#include "framework/services/storage/local_data.h"
#include "platform/audio/audio.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"

namespace Brannick {
namespace {

using Ostrel::Vantic::Assets::AssetHandle;
using Platform::AudioEmitter;
using Platform::AudioEngine;
using Platform::AudioResult;

const Platform::Registered<FMODAudioManager, ResettableStudioEventEmitter> registered;

constexpr std::string_view kPackedBanks = "sounds";

AudioEngine& Engine() {
  return Platform::Audio::Current().Engine();
}

// Calls to the engine may fail. This logs the error and returns false, and the game continues
// without the sound.
template <class Call>
bool TryAudio(std::string_view what, IAudioManager::Context context, const Call& call) {
  // Only AudioError is caught. Any other exception passes through to the caller.
  try {
    call();
    return true;
  } catch (const Platform::AudioError& error) {
    GLog::Warning(Base::Format("[AUDIO] {0} exception: {1}", what, error.what()), context);
    return false;
  }
}

struct BankContent {
  std::vector<std::string> Events;
  std::vector<std::string> Snapshots;
};

// Splits the paths by prefix and keeps their order. For example, "event:/a", "bus:/b" and
// "snapshot:/c" give one event, one snapshot and one logged error; the unsupported path is dropped
// and doesn't make the bank fail.
BankContent SortPaths(const std::vector<std::string>& paths) {
  BankContent content;
  for (const std::string& path : paths) {
    if (path.starts_with("event:/")) {
      content.Events.push_back(path);
    } else if (path.starts_with("snapshot:/")) {
      content.Snapshots.push_back(path);
    } else {
      GLog::Error("Unsupported handling FMOD event with path: " + path);
    }
  }
  return content;
}

// The path of an emitter takes precedence over SoundName. The result may be empty, which the
// callers treat as having no source.
const std::string& PathOf(const AudioResource& resource) {
  return resource.Emitter ? resource.Emitter->Path() : resource.SoundName;
}

}  // namespace

void PanelMusic::Describe(Platform::Fields& fields) {
  fields(FIELDS(PanelType, EventName));
}

void PanelParameter::Describe(Platform::Fields& fields) {
  fields(FIELDS(PanelType, ParameterName));
}

void FMODAudioSettings::Describe(Platform::Fields& fields) {
  fields(FIELDS(SkipPanels, MainMusic, IntroMusic, PanelMusics, PanelParameters));
  fields(FIELDS(MasterVcaName, SfxVcaName, MsxVcaName, OnVolume, OffVolume));
}

// The banks are opened first, because SetVolume does nothing for a group that the engine doesn't
// have yet. Only the master volume is set here; SetServices applies all three settings.
void FMODAudioManager::CustomAwake() {
  ExtendedBehaviour::CustomAwake();
  GLog::Info("[AUDIO] initializing FMODAudioManager");
  LoadPackedBanks();
  SetVolume(_settings.MasterVcaName, _enabled);
}

void FMODAudioManager::LoadPackedBanks() const {
  const auto& packed = Platform::Host::Current().Packed();
  for (const std::string& name : packed.List(kPackedBanks)) {
    const AudioResult result = Platform::Audio::Current().OpenPackedBank(name);
    // A bank that can't be opened is logged and skipped, so the others are still opened.
    if (result == AudioResult::Ok) continue;
    GLog::Warning(
        Base::Format("[AUDIO] unable to load sound bank, result:{0}", static_cast<int32_t>(result)),
        {name});
  }
}

// The storage pointer is assigned before the setters run, because each of them writes its value
// back through it. Without storage, all three settings are turned on. Neither pointer is owned, so
// both must stay valid while the manager uses them.
void FMODAudioManager::SetServices(IAudioLocalStorage* storage,
                                   Ostrel::Vantic::Assets::AssetsLoader* assetsLoader) {
  _localStorage = storage;
  _assetsLoader = assetsLoader;
  SetEnabled(!storage || storage->AudioEnabled().Get());
  SetMusicEnabled(!storage || storage->MusicEnabled().Get());
  SetSoundsEffectsEnabled(!storage || storage->SoundEffectsEnabled().Get());
}

// An unnamed or unknown group is skipped without a warning. With the default settings, on gives
// volume 1 and off gives 0.
void FMODAudioManager::SetVolume(const std::string& group, bool isOn) const {
  if (group.empty() || !Engine().HasVolumeGroup(group)) return;
  TryAudio("volume", this,
           [&] { Engine().SetVolume(group, isOn ? _settings.OnVolume : _settings.OffVolume); });
}

// Like the two setters below, this changes only the flag, the stored value and the volume. Nothing
// is stopped, and sounds can still start while the setting is off, so turning it on again needs no
// restart of the music.
void FMODAudioManager::SetEnabled(bool isEnabled) {
  _enabled = isEnabled;
  if (_localStorage) _localStorage->AudioEnabled().Set(isEnabled);
  SetVolume(_settings.MasterVcaName, isEnabled);
}

void FMODAudioManager::SetMusicEnabled(bool isEnabled) {
  _musicEnabled = isEnabled;
  if (_localStorage) _localStorage->MusicEnabled().Set(isEnabled);
  SetVolume(_settings.MsxVcaName, isEnabled);
}

void FMODAudioManager::SetSoundsEffectsEnabled(bool isEnabled) {
  _soundsEffectsEnabled = isEnabled;
  if (_localStorage) _localStorage->SoundEffectsEnabled().Set(isEnabled);
  SetVolume(_settings.SfxVcaName, isEnabled);
}

// Returns an emitter that isn't playing at the moment, or a new one.
ResettableStudioEventEmitter& FMODAudioManager::TakeEmitter(const std::string& path) {
  // An emitter whose sound has ended but whose callback hasn't run yet still counts as busy.
  // Reusing it then would keep the callback waiting for the new sound, and the snapshots of the
  // old one would play on.
  auto free = std::ranges::find_if(_pool, [](const auto& emitter) {
    return !emitter->OnStopPlayingOnce && !emitter->IsPlaying();
  });
  // The pool grows when every emitter is busy and never shrinks. The iterator is taken from
  // insert, because the old one may be invalid after the vector has grown.
  if (free == _pool.end()) {
    free = _pool.insert(free, &Object().Add<ResettableStudioEventEmitter>());
  }
  (*free)->SetPath(path);
  return **free;
}

void FMODAudioManager::PlayPooled(const std::string& path, Context context) {
  ResettableStudioEventEmitter& emitter = TakeEmitter(path);
  emitter.Play();
  // This is reached only if Play didn't throw, so a sound that failed to start leaves no callback
  // and no snapshots behind.
  if (!_resourcesSnapshots.contains(path)) return;
  // Set before the snapshots start, because they take emitters from the same pool and the callback
  // marks this one as busy. The path is captured by value, since the callback runs after this call
  // has returned.
  emitter.OnStopPlayingOnce = [this, path] { StopSnapshots(path); };
  PlaySnapshots(path, context);
}

// PlaySound leads back to PlayPooled for each snapshot. The recursion ends there, because the keys
// of _resourcesSnapshots are event paths and its values are snapshot paths.
void FMODAudioManager::PlaySnapshots(const std::string& path, Context context) {
  for (const std::string& snapshot : _resourcesSnapshots[path])
    PlaySound(AudioResource(snapshot), context);
}

// Each call stops at most one playing instance of each snapshot. If a sound plays twice at the
// same time, each of the two starts its own instances, and the end of one leaves those of the
// other.
void FMODAudioManager::StopSnapshots(const std::string& path) {
  for (const std::string& snapshot : _resourcesSnapshots[path])
    StopSound(AudioResource(snapshot), this);
}

// A sound with its own emitter bypasses the pool, so it starts no snapshots. A snapshot that fails
// is caught by its own nested TryAudio and doesn't count as a failure of the sound.
void FMODAudioManager::PlaySound(const AudioResource& resource, Context context) {
  const std::string path = PathOf(resource);
  const bool isPlaying = !path.empty() && TryAudio("play sound", context, [&] {
    GLog::Info("[AUDIO] playing sound: " + path, context);
    resource.Emitter ? resource.Emitter->Play() : PlayPooled(path, context);
  });
  if (!isPlaying) {
    GLog::Warning(Base::Format("[AUDIO] cannot play sound, source: {0}", path), context);
  }
}

void FMODAudioManager::StopSound(const AudioResource& resource, Context context) {
  const std::string path = PathOf(resource);
  if (path.empty()) return GLog::Info("[AUDIO] not stopping sound, source is null", context);
  AudioEmitter* emitter = resource.Emitter.Get();
  if (!emitter) {
    // Only the first match in the pool is stopped, so a sound that plays twice needs two calls.
    // Music started by path isn't found here, because its emitter isn't in the pool.
    const auto playing = std::ranges::find_if(
        _pool, [&](const auto& each) { return each->IsPlaying() && each->Path() == path; });
    if (playing != _pool.end()) emitter = playing->Get();
  }
  if (!emitter) return GLog::Info("[AUDIO] sound is not playing: " + path, context);
  GLog::Info("[AUDIO] stopping sound: " + path, context);
  TryAudio("stop sound", context, [&] { emitter->Stop(); });
}

// Compares names and doesn't ask the emitter. The intro therefore counts as playing until other
// music replaces it or a silent screen clears the name, even if its sound has run out.
bool FMODAudioManager::IsIntroPlaying() const {
  return !_settings.IntroMusic.empty() && _currentMusicName == _settings.IntroMusic;
}

void FMODAudioManager::PlayMusic(const AudioResource& resource, Context context) {
  // Any direct choice of music, even one without a path, cancels the wait for a music file.
  _awaitedMusic = 0;
  const std::string path = PathOf(resource);
  if (path.empty()) {
    return GLog::Warning(Base::Format("[AUDIO] play music, unknown audio source: {0}", path),
                         context);
  }
  // Music that is already current goes on without a restart.
  if (path == _currentMusicName) return;
  if (!resource.Emitter) return StartMusic(*_musicEmitter, path, context);
  // An emitter that asks for the main music doesn't interrupt the intro. The same request by path
  // has already been handled above and does replace it.
  if (!IsIntroPlaying() || path != _settings.MainMusic) {
    StartMusic(*resource.Emitter, path, context);
  }
}

void FMODAudioManager::StartMusic(AudioEmitter& emitter, const std::string& path, Context context) {
  // The old music must stop before SetPath, because the old and the new music may use the same
  // emitter.
  StopMusic();
  emitter.SetPath(path);
  _currentMusicEmitter = &emitter;
  _currentMusicName = path;
  GLog::Info("[AUDIO] playing music: " + path, context);
  TryAudio("play music", context, [&] { emitter.Play(); });
}

// Keeps the current emitter and name. StartMusic overwrites both, and NotifyPanelSwitch clears the
// name itself when a screen is silent.
void FMODAudioManager::StopMusic() {
  if (!_currentMusicEmitter) return;
  GLog::Info("[AUDIO] stopping music: " + _currentMusicName);
  TryAudio("stop music", this, [&] { _currentMusicEmitter->Stop(); });
}

std::shared_ptr<AssetHandle> FMODAudioManager::LoadRemoteSound(uint64_t fileId,
                                                               BankAction onLoaded) {
  if (!_assetsLoader) return nullptr;
  auto handle = _assetsLoader->LoadAssetAsync(fileId);
  if (onLoaded) {
    handle->OnCompleted({this, [this, fileId, onLoaded = std::move(onLoaded)](AssetHandle& loaded) {
                           // The handle doesn't carry the bank. LoadBank has put it into
                           // _loadedBanks if loading worked, so a failed load shows as a missing
                           // entry and the action gets null.
                           const auto found = _loadedBanks.find(fileId);
                           onLoaded(found == _loadedBanks.end() ? nullptr : &found->second);
                           // The bank stays in _loadedBanks, so the handle is no longer needed.
                           // Without an action nothing is released here, and the returned handle
                           // is left to the caller.
                           loaded.Release();
                         }});
  }
  return handle;
}

void FMODAudioManager::WithBank(uint64_t fileId, BankAction action) {
  const auto found = _loadedBanks.find(fileId);
  // For a loaded bank the action runs before WithBank returns. Callers must therefore record what
  // they are waiting for before the call.
  if (found != _loadedBanks.end()) return action(&found->second);
  LoadRemoteSound(fileId, std::move(action));
}

// If StopSound is called before the file has loaded, the sound isn't played.
void FMODAudioManager::PlaySound(uint64_t fileId, Context /*context*/) {
  if (fileId == 0) return;
  // Each request adds its own entry to the multiset. Two calls for file 7 before it has loaded add
  // two entries, and each completion takes out one and plays the sound once.
  _awaitedSounds.insert(fileId);
  WithBank(fileId, [this, fileId](const LoadedBankInfo* bank) {
    // The entry is removed even if the bank is null, so a failed load leaves no request behind.
    const bool isAwaited = !_awaitedSounds.extract(fileId).empty();
    if (bank && isAwaited) PlaySound(AudioResource(bank->EventName), this);
  });
}

void FMODAudioManager::StopSound(uint64_t fileId, Context context) {
  // Erasing by key removes all entries of this file, so every pending request for it is cancelled,
  // not just one.
  _awaitedSounds.erase(fileId);
  const auto found = _loadedBanks.find(fileId);
  if (found != _loadedBanks.end()) StopSound(AudioResource(found->second.EventName), context);
}

// If other music was chosen before the file has loaded, this music isn't played.
void FMODAudioManager::PlayMusic(uint64_t fileId, Context /*context*/) {
  // In _awaitedMusic, 0 means that no file is awaited, so it can't serve as a file id.
  if (fileId == 0) return;
  _awaitedMusic = fileId;
  WithBank(fileId, [this, fileId](const LoadedBankInfo* bank) {
    // If file 7 was requested and then file 9, _awaitedMusic is 9 when 7 arrives, and 7 is
    // ignored. If the awaited file failed to load, the empty path below only causes a warning and
    // the current music goes on.
    if (_awaitedMusic != fileId) return;
    PlayMusic(AudioResource(bank ? bank->EventName : std::string()), this);
  });
}

// Null for a file that is already loaded, as there is nothing to wait for.
std::shared_ptr<AssetHandle> FMODAudioManager::PreloadSound(uint64_t fileId, Context /*context*/) {
  return HasSoundFile(fileId) ? nullptr : LoadRemoteSound(fileId, {});
}

// The bank is added to the maps only after every check has passed, so a result of false leaves
// them unchanged. The engine must load the data first, because the paths are read from the loaded
// bank.
bool FMODAudioManager::LoadBank(std::span<const uint8_t> data,
                                const Ostrel::Vantic::Assets::AssetInfo& info) {
  if (data.empty()) {
    GLog::Warning("[AUDIO] empty sound bank data", {info.ToString()});
    return false;
  }
  AudioEngine::Bank bank;
  AudioResult result = Engine().LoadBank(data, bank);
  if (result != AudioResult::Ok) {
    GLog::Warning(
        Base::Format("[AUDIO] unable to load sound bank, result:{0}", static_cast<int32_t>(result)),
        {info.ToString(), "", GetDebugInfo()});
    return false;
  }
  std::vector<std::string> paths;
  result = Engine().ListPaths(bank, paths);
  if (result != AudioResult::Ok) {
    GLog::Warning(Base::Format("[AUDIO] cannot get events from sound bank, error {0}",
                               static_cast<int32_t>(result)),
                  {Base::Format("asset info: {0}", info.ToString())});
    return false;
  }
  auto [events, snapshots] = SortPaths(paths);
  // A file id stands for a single event, so the bank must have exactly one. Snapshots don't count:
  // "event:/a" with "snapshot:/b" is accepted, "event:/a" with "event:/b" is not.
  if (events.size() != 1) {
    const std::string text = events.empty() ? "[AUDIO] no events in sound bank: "
                                            : "[AUDIO] multiple event names in sound bank: ";
    GLog::Warning(text + info.ToString());
    return false;
  }
  const std::string& event = events.front();
  GLog::Info(Base::Format("[AUDIO] adding loaded bank: {0}\nevent: {1}", info.ToString(), event));
  _loadedBanks[info.ID] = {info.ID, info.FileName, event};
  // Stored under the event path and not the file id, because PlayPooled knows only the path.
  if (!snapshots.empty()) _resourcesSnapshots[event] = std::move(snapshots);
  return true;
}

std::string FMODAudioManager::GetDebugInfo() const {
  std::string text = "current loaded banks:\n";
  for (const auto& [id, bank] : _loadedBanks) {
    text += Base::Format("FileId:{0}\n  FileName:{1}\n  EventNames:{2}\n", id, bank.FileName,
                         bank.EventName);
  }
  return text;
}

void FMODAudioManager::SetDebugOverlay(bool isVisible) {
  Engine().SetOverlayVisible(isVisible);
}

bool FMODAudioManager::IsDebugOverlayVisible() {
  return Engine().IsOverlayVisible();
}

void FMODAudioManager::SetMainMusicOverride(std::string eventPath) {
  _mainMusicOverride = std::move(eventPath);
  const auto* const services = SceneObject::ServiceLocator();
  const auto top = services && services->PanelsManager()
                       ? services->PanelsManager()->GetTopMostPanel()
                       : nullptr;
  // Acts as if the top screen had just opened, so the new override is applied at once. Without an
  // open screen the main screen is assumed. If the top screen is one of SkipPanels, the music
  // changes only with a later switch.
  NotifyPanelSwitch(top ? top->Type() : PanelType::MainScreen);
}

// Stops using the intro as the main music once the player has heard it.
void FMODAudioManager::DropIntro() {
  // NotifyPanelSwitch has already picked its music when it calls this, so clearing the override
  // takes effect from the next switch.
  const std::string& intro = _settings.IntroMusic;
  const bool isOver = !_localStorage || (!_localStorage->PlaysIntroMusic() && !intro.empty() &&
                                         _mainMusicOverride == intro && !IsIntroPlaying());
  if (isOver) _mainMusicOverride.clear();
}

void FMODAudioManager::NotifyPanelSwitch(PanelType type) {
  // As long as the storage asks for the intro, each switch sets the override to it again, which
  // also replaces a value from SetMainMusicOverride.
  if (_localStorage && _localStorage->PlaysIntroMusic() && !_settings.IntroMusic.empty()) {
    _mainMusicOverride = _settings.IntroMusic;
  }
  if (std::ranges::find(_settings.SkipPanels, type) == _settings.SkipPanels.end()) {
    const auto own = std::ranges::find(_settings.PanelMusics, type, &PanelMusic::PanelType);
    // The screen's own entry comes first, then the override, then the main music. An entry with an
    // empty EventName gives silence and doesn't fall back to the other two.
    const std::string music = own != _settings.PanelMusics.end() ? own->EventName
                              : _mainMusicOverride.empty()       ? _settings.MainMusic
                                                                 : _mainMusicOverride;
    if (music.empty()) {
      StopMusic();
      // With the name cleared, the same music can start again later; PlayMusic would otherwise
      // ignore it as already current. Resetting _awaitedMusic keeps a file that is still loading
      // from breaking the silence.
      _currentMusicName.clear();
      _awaitedMusic = 0;
    } else {
      DropIntro();
      PlayMusic(AudioResource(music), this);
    }
  }
  // This also runs for SkipPanels. Every parameter is written on each switch, so that of the
  // screen just left goes back to 0. A name listed for two screens ends up with the value of its
  // last entry.
  for (const PanelParameter& parameter : _settings.PanelParameters)
    TriggerParameter(parameter.ParameterName, parameter.PanelType == type ? 1 : 0);
}

void FMODAudioManager::TriggerParameter(const std::string& name, float value) {
  if (name.empty()) return GLog::Warning("[AUDIO] trying to trigger empty parameter");
  auto known = _parameters.find(name);
  if (known == _parameters.end()) {
    // Only successful lookups are cached. A missing parameter is looked up again next time, so it
    // can be found once the engine knows it.
    const auto found = Engine().FindParameter(name);
    if (!found) return GLog::Warning("[AUDIO] cannot find FMOD parameter: " + name);
    known = _parameters.emplace(name, *found).first;
  }
  GLog::Info(Base::Format("[AUDIO] setting parameter: {0} = {1}", name, value));
  const AudioResult result = Engine().SetParameter(known->second, value);
  if (result == AudioResult::Ok) return;
  GLog::Error(Base::Format(
      "[AUDIO] StudioGlobalParameterTrigger failed to set parameter {0} : result = {1}", name,
      static_cast<int32_t>(result)));
}

void FMODAudioManager::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_settings, _musicEmitter));
}

}  // namespace Brannick
