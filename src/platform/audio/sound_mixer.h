#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <random>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/audio/audio_engine.h"
#include "platform/audio/bank_paths.h"
#include "platform/audio/sound_bank.h"
#include "platform/audio/sound_stream.h"

namespace Platform {

// Mixes the playing sounds into samples for an audio device. The device calls Mix on its own
// thread, only one call at a time; tests call it as fast as they like.
//
// Music fades in and out, so one piece leads into the next. Many equal sounds at once are hardly
// louder than a few, and the sum is never clipped. A snapshot lowers the volume of its group while
// it plays.
class SoundMixer : public AudioEngine {
 public:
  static constexpr int kRate = SoundStream::kRate;
  SoundMixer();

  static constexpr std::string_view kAllSounds = "vca:/master";
  static constexpr std::string_view kMusic = "vca:/music";
  static constexpr std::string_view kEffects = "vca:/effects";
  // The name of a parameter. At 1, the music sounds as if it came from behind a door.
  static constexpr std::string_view kMuffling = "Muffled";

  // Fills the output with samples from -1 to 1, left and right in turn.
  void Mix(std::span<float> output);

  AudioResult LoadBank(std::span<const uint8_t> data, Bank& bank) override;
  AudioResult OpenBank(const std::filesystem::path& file, Bank& bank) override;
  AudioResult ListPaths(Bank bank, std::vector<std::string>& paths) override;
  Voice Start(std::string_view path) override;
  void Stop(Voice voice) override;
  bool IsPlaying(Voice voice) const override;
  float SecondsOf(std::string_view path) const override;
  bool HasVolumeGroup(std::string_view path) const override;
  float Volume(std::string_view group) const override;
  void SetVolume(std::string_view group, float level) override;
  std::optional<Parameter> FindParameter(std::string_view name) override;
  AudioResult SetParameter(Parameter parameter, float value) override;
  bool IsOverlayVisible() const override { return _isOverlayVisible; }
  void SetOverlayVisible(bool isVisible) override { _isOverlayVisible = isVisible; }
  // Returns the paths of the playing sounds, for the developers' overlay.
  std::vector<std::string> ListPlaying() const;

 private:
  // A number that approaches `Aim` gradually, since a jump would be heard as a click.
  struct Glide {
    float Value = 0;
    float Aim = 0;
    float Step = 0;  // the change with each call of Next
    float Next();
  };
  struct Loaded {
    std::shared_ptr<SoundBank> Bank;
    const SoundBank::Sound* Sound = nullptr;
  };
  struct Recordings {
    std::vector<Loaded> All;
    size_t Next = 0;
  };
  struct Playing {
    uint32_t Id = 0;
    std::unique_ptr<SoundStream> Stream;
    double Speed = 1;  // frames of the sound for each frame of the device
    float Gain = 1;
    Glide Fade;
    int64_t Heard = 0;  // how many frames of the device it has played for
    bool IsStopping = false;
    bool IsOver = false;
    bool IsMusic = false;
  };
  struct GroupLevel {
    Glide OfPlayer;
    Glide OfSnapshots;
  };

  AudioResult Add(std::optional<SoundBank> read, Bank& bank);
  Loaded NextOf(std::string_view path);
  void Decode(size_t frames);
  void ApplySnapshots();
  void MixGroup(std::span<float> output, bool isMusic);
  static void Add(Playing& playing, std::span<float> output);
  void Muffle(std::span<float> music);
  void Limit(std::span<float> output);

  mutable std::mutex _mutex;
  std::map<std::string, Recordings, std::less<>> _sounds;
  BankPaths _banks;
  std::vector<Playing> _playing;
  std::map<std::string, GroupLevel, std::less<>> _volumes;  // of kAllSounds, kMusic and kEffects
  std::vector<float> _part;                                 // the samples of music or effects alone
  Glide _muffling{0, 0, 1.0F / kRate};
  float _filter[2] = {0, 0};
  float _limit = 1;
  uint32_t _lastVoice = 0;
  std::minstd_rand _variation;
  bool _isOverlayVisible = false;
};

}  // namespace Platform
