#include "platform/audio/recording_audio.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

#include "platform/audio/sound_bank.h"

namespace Platform {
namespace {

constexpr size_t kMaxSounds = 1000;
constexpr float kUnknownSeconds = 1;
constexpr std::string_view kHeader = "sounds";

std::string_view CutLine(std::string_view& text) {
  const size_t end = std::min(text.find('\n'), text.size());
  std::string_view line = text.substr(0, end);
  text.remove_prefix(std::min(end + 1, text.size()));
  if (line.ends_with('\r')) line.remove_suffix(1);
  return line;
}

bool ParseSeconds(std::string_view text, float& seconds) {
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), seconds);
  return error == std::errc() && end == text.data() + text.size() && std::isfinite(seconds) &&
         seconds >= 0;
}

}  // namespace

void RecordingAudio::CheckWorking(std::string_view what) const {
  if (_isFailing) throw AudioError("The audio engine fails at " + std::string(what));
}

void RecordingAudio::Add(const SoundBank& real, Bank& bank) {
  std::vector<std::string> paths;
  for (const SoundBank::Sound& sound : real.Sounds) {
    paths.push_back(sound.Path);
    SetSeconds(sound.Path, sound.IsLoop || sound.IsSnapshot()
                               ? std::numeric_limits<float>::infinity()
                               : sound.Seconds());
  }
  bank = _banks.Add(std::move(paths));
}

AudioResult RecordingAudio::OpenBank(const std::filesystem::path& file, Bank& bank) {
  if (_isFailing) return AudioResult::Failed;
  const auto real = SoundBank::Open(file);
  if (!real) return AudioResult::InvalidData;
  Add(*real, bank);
  return AudioResult::Ok;
}

AudioResult RecordingAudio::LoadBank(std::span<const uint8_t> data, Bank& bank) {
  if (_isFailing) return AudioResult::Failed;
  if (const auto real = SoundBank::Read(data)) {
    Add(*real, bank);
    return AudioResult::Ok;
  }
  std::string_view text(reinterpret_cast<const char*>(data.data()), data.size());
  if (CutLine(text) != kHeader) return AudioResult::InvalidData;
  std::vector<std::string> paths;
  std::vector<float> lengths;
  while (!text.empty()) {
    const std::string_view line = CutLine(text);
    if (line.empty()) continue;
    const size_t space = std::min(line.rfind(' '), line.size());
    float seconds = kUnknownSeconds;
    if (space < line.size() && !ParseSeconds(line.substr(space + 1), seconds)) {
      return AudioResult::InvalidData;
    }
    paths.emplace_back(line.substr(0, space));
    lengths.push_back(seconds);
  }
  for (size_t i = 0; i < paths.size(); ++i)
    SetSeconds(paths[i], lengths[i]);
  bank = _banks.Add(std::move(paths));
  return AudioResult::Ok;
}

AudioResult RecordingAudio::ListPaths(Bank bank, std::vector<std::string>& paths) {
  if (_isFailing) return AudioResult::Failed;
  return _banks.List(bank, paths);
}

AudioEngine::Voice RecordingAudio::Start(std::string_view path) {
  CheckWorking(path);
  if (path.empty()) throw AudioError("A sound without a path can't be played");
  if (_sounds.size() == kMaxSounds) _sounds.pop_front();
  const double now = _time.UnscaledTime;
  _sounds.push_back({++_lastVoice, std::string(path), now, now + SecondsOf(path)});
  return {_lastVoice};
}

void RecordingAudio::Stop(Voice voice) {
  CheckWorking("stopping");
  const auto sound = std::ranges::find(_sounds, voice.Id, &Sound::Id);
  if (sound != _sounds.end()) sound->End = std::min(sound->End, _time.UnscaledTime);
}

bool RecordingAudio::IsPlaying(Voice voice) const {
  const auto sound = std::ranges::find(_sounds, voice.Id, &Sound::Id);
  return sound != _sounds.end() && sound->End > _time.UnscaledTime;
}

bool RecordingAudio::IsPlaying(std::string_view path) const {
  return std::ranges::any_of(_sounds, [&](const Sound& sound) {
    return sound.Path == path && sound.End > _time.UnscaledTime;
  });
}

float RecordingAudio::SecondsOf(std::string_view path) const {
  const float* const seconds = _seconds.Find(path);
  return seconds ? *seconds : kUnknownSeconds;
}

float RecordingAudio::Volume(std::string_view group) const {
  const float* const level = _volumes.Find(group);
  return level ? *level : 1;
}

void RecordingAudio::SetVolume(std::string_view group, float level) {
  CheckWorking(group);
  _volumes[group] = level;
}

std::optional<AudioEngine::Parameter> RecordingAudio::FindParameter(std::string_view name) {
  if (_isFailing || name.empty()) return std::nullopt;
  auto found = std::ranges::find(_parameters, name, &NamedValue::Name);
  if (found == _parameters.end()) found = _parameters.insert(found, {std::string(name)});
  return Parameter{static_cast<uint32_t>(found - _parameters.begin() + 1)};
}

AudioResult RecordingAudio::SetParameter(Parameter parameter, float value) {
  if (_isFailing) return AudioResult::Failed;
  if (parameter.Id == 0 || parameter.Id > _parameters.size()) return AudioResult::NotFound;
  _parameters[parameter.Id - 1].Value = value;
  return AudioResult::Ok;
}

float RecordingAudio::ParameterValue(std::string_view name) const {
  const auto found = std::ranges::find(_parameters, name, &NamedValue::Name);
  return found == _parameters.end() ? 0 : found->Value;
}

}  // namespace Platform
