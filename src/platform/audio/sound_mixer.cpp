#include "platform/audio/sound_mixer.h"

#include <algorithm>
#include <cmath>

namespace Platform {
namespace {

constexpr float kMusicFade = 1.2F;     // seconds, in and out
constexpr float kSoundFade = 0.02F;    // of a sound that is stopped
constexpr float kVolumeChange = 0.1F;  // from silence to full
constexpr float kSnapshotChange = 0.6F;
constexpr int kCrowd = 3;  // if this many equal sounds play, further ones are soft
constexpr float kCrowdGain = 0.12F;
// In seconds. A sound is also soft if an equal one started less than this time ago.
constexpr double kTogether = 0.03;
// The limit for samples. Below 1, since the sound between two samples may be louder than both.
constexpr float kLoudest = 0.87F;
constexpr float kLimitRelease = 0.3F;

constexpr float Step(float seconds) {
  return 1 / (seconds * SoundMixer::kRate);
}

}  // namespace

float SoundMixer::Glide::Next() {
  Value = Value < Aim ? std::min(Value + Step, Aim) : std::max(Value - Step, Aim);
  return Value;
}

SoundMixer::SoundMixer() {
  for (const std::string_view group : {kAllSounds, kMusic, kEffects})
    _volumes.emplace(group, GroupLevel{{1, 1, Step(kVolumeChange)}, {1, 1, Step(kSnapshotChange)}});
}

AudioResult SoundMixer::LoadBank(std::span<const uint8_t> data, Bank& bank) {
  return Add(SoundBank::Read(data), bank);
}

AudioResult SoundMixer::OpenBank(const std::filesystem::path& file, Bank& bank) {
  return Add(SoundBank::Open(file), bank);
}

AudioResult SoundMixer::Add(std::optional<SoundBank> read, Bank& bank) {
  if (!read) return AudioResult::InvalidData;
  const auto loaded = std::make_shared<SoundBank>(*std::move(read));
  const std::scoped_lock lock(_mutex);
  std::vector<std::string> paths;
  for (const SoundBank::Sound& sound : loaded->Sounds) {
    Recordings& recordings = _sounds[sound.Path];
    if (!recordings.All.empty() && recordings.All.front().Bank != loaded) recordings = {};
    recordings.All.push_back({loaded, &sound});
    paths.push_back(sound.Path);
  }
  bank = _banks.Add(std::move(paths));
  return AudioResult::Ok;
}

AudioResult SoundMixer::ListPaths(Bank bank, std::vector<std::string>& paths) {
  const std::scoped_lock lock(_mutex);
  return _banks.List(bank, paths);
}

SoundMixer::Loaded SoundMixer::NextOf(std::string_view path) {
  const std::scoped_lock lock(_mutex);
  const auto found = _sounds.find(path);
  if (found == _sounds.end()) throw AudioError("There is no sound " + std::string(path));
  Recordings& recordings = found->second;
  return recordings.All[recordings.Next++ % recordings.All.size()];
}

// Reads the packets without a lock, so that the audio device needn't wait. The device only uses
// sounds that already play.
AudioEngine::Voice SoundMixer::Start(std::string_view path) {
  const Loaded loaded = NextOf(path);
  loaded.Bank->ReadPackets();
  const SoundBank::Sound& sound = *loaded.Sound;
  const std::scoped_lock lock(_mutex);
  int equal = 0;
  for (const Playing& each : _playing) {
    if (each.Stream->Sound().Path != path || each.IsStopping) continue;
    equal += each.Heard < kTogether * kRate ? kCrowd : 1;
  }
  std::uniform_real_distribution<double> vary(1 - sound.Variation, 1 + sound.Variation);
  const bool isMusic = sound.Group == kMusic;
  _playing.push_back({.Id = ++_lastVoice,
                      .Stream = std::make_unique<SoundStream>(loaded.Bank, sound),
                      .Speed = vary(_variation),
                      .Gain = equal < kCrowd || isMusic ? sound.Gain : sound.Gain * kCrowdGain,
                      .Fade = isMusic ? Glide{0, 1, Step(kMusicFade)} : Glide{1, 1, 1},
                      .IsMusic = isMusic});
  return {_lastVoice};
}

void SoundMixer::Stop(Voice voice) {
  const std::scoped_lock lock(_mutex);
  const auto found = std::ranges::find(_playing, voice.Id, &Playing::Id);
  if (found == _playing.end()) return;
  found->IsStopping = true;
  found->Fade.Aim = 0;
  if (found->Heard == 0) found->Fade.Value = 0;  // not heard yet, so it needn't fade out
  found->Fade.Step = Step(found->IsMusic ? kMusicFade : kSoundFade);
}

bool SoundMixer::IsPlaying(Voice voice) const {
  const std::scoped_lock lock(_mutex);
  const auto found = std::ranges::find(_playing, voice.Id, &Playing::Id);
  return found != _playing.end() && !found->IsStopping;
}

std::vector<std::string> SoundMixer::ListPlaying() const {
  const std::scoped_lock lock(_mutex);
  std::vector<std::string> paths;
  for (const Playing& each : _playing)
    paths.push_back(each.Stream->Sound().Path);
  return paths;
}

float SoundMixer::SecondsOf(std::string_view path) const {
  const std::scoped_lock lock(_mutex);
  const auto found = _sounds.find(path);
  return found == _sounds.end() ? 0 : found->second.All.front().Sound->Seconds();
}

bool SoundMixer::HasVolumeGroup(std::string_view path) const {
  const std::scoped_lock lock(_mutex);
  return _volumes.contains(path);
}

float SoundMixer::Volume(std::string_view group) const {
  const std::scoped_lock lock(_mutex);
  const auto found = _volumes.find(group);
  return found == _volumes.end() ? 1 : found->second.OfPlayer.Aim;
}

void SoundMixer::SetVolume(std::string_view group, float level) {
  const std::scoped_lock lock(_mutex);
  const auto found = _volumes.find(group);
  if (found == _volumes.end()) throw AudioError("There is no group " + std::string(group));
  found->second.OfPlayer.Aim = std::clamp(level, 0.0F, 1.0F);
}

std::optional<AudioEngine::Parameter> SoundMixer::FindParameter(std::string_view name) {
  return name == kMuffling ? std::optional(Parameter{1}) : std::nullopt;
}

AudioResult SoundMixer::SetParameter(Parameter parameter, float value) {
  if (parameter.Id != 1) return AudioResult::NotFound;
  const std::scoped_lock lock(_mutex);
  _muffling.Aim = std::clamp(value, 0.0F, 1.0F);
  return AudioResult::Ok;
}

// Decodes the next part of all playing sounds. This doesn't hold the lock, so the game needn't wait
// for it. Meanwhile, sounds may be added, but only Mix removes them.
void SoundMixer::Decode(size_t frames) {
  std::vector<std::pair<SoundStream*, double>> parts;
  {
    const std::scoped_lock lock(_mutex);
    for (const Playing& each : _playing)
      parts.emplace_back(each.Stream.get(), each.Speed * static_cast<double>(frames));
  }
  for (const auto& [stream, count] : parts)
    stream->Prepare(count);
}

void SoundMixer::Mix(std::span<float> output) {
  Decode(output.size() / 2);
  const std::scoped_lock lock(_mutex);
  std::ranges::fill(output, 0.0F);
  ApplySnapshots();
  MixGroup(output, false);
  MixGroup(output, true);
  GroupLevel& volume = _volumes.find(kAllSounds)->second;
  for (size_t i = 0; i + 1 < output.size(); i += 2) {
    const float level = volume.OfPlayer.Next() * volume.OfSnapshots.Next();
    output[i] *= level;
    output[i + 1] *= level;
  }
  Limit(output);
  std::erase_if(_playing, [](const Playing& each) {
    if (each.Stream->Sound().IsSnapshot()) return each.IsStopping;
    return each.IsOver || (each.IsStopping && each.Fade.Value <= 0);
  });
}

void SoundMixer::ApplySnapshots() {
  for (auto& [group, volume] : _volumes)
    volume.OfSnapshots.Aim = 1;
  for (const Playing& each : _playing) {
    const SoundBank::Sound& sound = each.Stream->Sound();
    const auto group = _volumes.find(sound.Group);
    if (!sound.IsSnapshot() || each.IsStopping || group == _volumes.end()) continue;
    float& level = group->second.OfSnapshots.Aim;
    level = std::clamp(sound.Gain, 0.0F, level);
  }
}

void SoundMixer::MixGroup(std::span<float> output, bool isMusic) {
  _part.assign(output.size(), 0);
  for (Playing& playing : _playing) {
    const bool isHeard = !playing.Stream->Sound().IsSnapshot();
    if (isHeard && playing.IsMusic == isMusic) Add(playing, _part);
  }
  if (isMusic) Muffle(_part);
  GroupLevel& volume = _volumes.find(isMusic ? kMusic : kEffects)->second;
  for (size_t i = 0; i + 1 < output.size(); i += 2) {
    const float level = volume.OfPlayer.Next() * volume.OfSnapshots.Next();
    output[i] += _part[i] * level;
    output[i + 1] += _part[i + 1] * level;
  }
}

void SoundMixer::Add(Playing& playing, std::span<float> output) {
  SoundStream::Frame frame;
  for (size_t i = 0; i + 1 < output.size(); i += 2) {
    playing.IsOver = !playing.Stream->Read(playing.Speed, frame);
    if (playing.IsOver) return;
    const float gain = playing.Gain * playing.Fade.Next();
    output[i] += frame[0] * gain;
    output[i + 1] += frame[1] * gain;
    ++playing.Heard;
  }
}

void SoundMixer::Muffle(std::span<float> music) {
  for (size_t i = 0; i + 1 < music.size(); i += 2) {
    const float share = 1 - 0.94F * _muffling.Next();
    for (const size_t side : {0, 1}) {
      _filter[side] += (music[i + side] - _filter[side]) * share;
      music[i + side] = _filter[side];
    }
  }
}

// Lowers the level at once if the sum is too loud, and raises it again slowly.
void SoundMixer::Limit(std::span<float> output) {
  for (size_t i = 0; i + 1 < output.size(); i += 2) {
    const float peak = std::max(std::abs(output[i]), std::abs(output[i + 1]));
    _limit = std::min(_limit + Step(kLimitRelease), 1.0F);
    if (peak * _limit > kLoudest) _limit = kLoudest / peak;
    output[i] *= _limit;
    output[i + 1] *= _limit;
  }
}

}  // namespace Platform
