#pragma once

#include <deque>
#include <string>

#include "base/ordered_map.h"
#include "platform/audio/audio_engine.h"
#include "platform/audio/bank_paths.h"
#include "platform/frame/frame_time.h"

namespace Platform {

struct SoundBank;

// Records which sounds are played, without making any noise. Each sound ends after its length in
// real time.
//
// Accepts any path, since banks only define the lengths of sounds. Besides real banks, it can load
// a text with a line for each sound:
//
//   sounds
//   event:/voices/knight 1.5
class RecordingAudio : public AudioEngine {
 public:
  struct Sound {
    uint32_t Id;
    std::string Path;
    double Start;
    double End;  // when the sound ends by itself, or when it was stopped
  };

  explicit RecordingAudio(const FrameTime& time) : _time(time) {}

  // The latest sounds, oldest first.
  const std::deque<Sound>& Sounds() const { return _sounds; }
  bool IsPlaying(std::string_view path) const;
  float ParameterValue(std::string_view name) const;
  void SetSeconds(std::string_view path, float seconds) { _seconds[path] = seconds; }
  // While this is set, most calls fail: they return an error or nullopt, or throw an AudioError.
  void SetFailing(bool isFailing) { _isFailing = isFailing; }

  AudioResult LoadBank(std::span<const uint8_t> data, Bank& bank) override;
  AudioResult OpenBank(const std::filesystem::path& file, Bank& bank) override;
  AudioResult ListPaths(Bank bank, std::vector<std::string>& paths) override;
  Voice Start(std::string_view path) override;
  void Stop(Voice voice) override;
  bool IsPlaying(Voice voice) const override;
  float SecondsOf(std::string_view path) const override;
  bool HasVolumeGroup(std::string_view path) const override { return !path.empty(); }
  float Volume(std::string_view group) const override;
  void SetVolume(std::string_view group, float level) override;
  std::optional<Parameter> FindParameter(std::string_view name) override;
  AudioResult SetParameter(Parameter parameter, float value) override;
  bool IsOverlayVisible() const override { return _isOverlayVisible; }
  void SetOverlayVisible(bool isVisible) override { _isOverlayVisible = isVisible; }

 private:
  struct NamedValue {
    std::string Name;
    float Value = 0;
  };

  void Add(const SoundBank& real, Bank& bank);
  void CheckWorking(std::string_view what) const;

  const FrameTime& _time;
  std::deque<Sound> _sounds;
  uint32_t _lastVoice = 0;
  BankPaths _banks;
  Base::OrderedMap<std::string, float> _seconds;
  Base::OrderedMap<std::string, float> _volumes;
  std::vector<NamedValue> _parameters;
  bool _isFailing = false;
  bool _isOverlayVisible = false;
};

}  // namespace Platform
